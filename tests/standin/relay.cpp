/*
 * Keeps accounts and registrations in memory and answers JSON messages on one port, while a second
 * port passes bytes between two addresses. Handle takes what arrives on the first port, records it
 * in state.heard, then lists devices, sends back a ReplyCode or calls Introduce. Introduce without
 * punching sets the pair that the second port serves.
 */
#include "tests/standin/relay.h"

namespace {

constexpr quint16 kPort = 8020, kForwardingPort = 8021, kDeadPort = 9;
// Numbered in the order of the constructor's Listen calls; the two must stay in step.
enum Socket { kMainSocket, kForwardingSocket };
enum Typ {
    kListDevices = 14,
    kRegisterOrConnect = 15,
    kCheck = 100,
    kIntroduce = 101,
    kDevice = 102,
    kCreate = 103,
    kRemove = 105,
    kAddSerial = 107,
    kRemoveSerial = 108,
    kPasswordLost = 110
};
// The position is the number sent as "reply": kDone goes out as 0, kForeignSerial as 4.
enum Reply { kDone, kWrongPassword, kWrongLogin, kUnknownSerial, kForeignSerial };

}  // namespace

CRelay::CRelay(const QString &address, RelayState initial) : address(address), state(std::move(initial)) {
    sockets.Listen({address, kPort}, [this](const Message &message) { Handle(message); });
    sockets.Listen({address, kForwardingPort}, [this](const Message &message) {
        // What comes from a third address is dropped.
        if (message.from == forwardedClient || message.from == forwardedDevice) {
            sockets.Send(kForwardingSocket, message.bytes,
                         message.from == forwardedClient ? forwardedDevice : forwardedClient);
        }
    });
    sockets.Start();
}

RelayState::Account *CRelay::AccountOf(const QJsonObject &request) {
    const auto account = state.accounts.find(request["login"].toString());
    // The pointer leads into the map and holds only until the account is removed.
    return account != state.accounts.end() && account->password == request["pwd"].toString() ? &*account : nullptr;
}

void CRelay::Handle(const Message &message) {
    state.heard.push_back(message);
    const RelayState::Account *account = AccountOf(message.content);
    const QString serial = message.content["serial"].toString();
    switch (message.typ) {
        case kListDevices:
            // A wrong login or password gives an empty list, so the client hears nothing rather
            // than an error.
            for (const QString &own : account ? account->serials : QStringList()) {
                if (registered.contains(own)) {
                    QJsonObject entry = registered[own].content;
                    entry["ip"] = registered[own].from.host;
                    sockets.Send(kMainSocket, CJsonSockets::Text(kDevice, entry), message.from);
                }
            }
            return;
        case kRegisterOrConnect:
            // Without a login it is a device that registers and replaces its earlier entry; with
            // one it is a client, which gets no answer unless account, serial and registration all
            // fit.
            if (!message.content.contains("login")) {
                registered[serial] = message;
            } else if (account && account->serials.contains(serial) && registered.contains(serial)) {
                Introduce(message, registered[serial].from);
            }
            return;
        case kCheck:
        case kCreate:
        case kRemove:
        case kAddSerial:
        case kRemoveSerial:
        case kPasswordLost:
            return sockets.Send(kMainSocket,
                                CJsonSockets::Text(message.typ, {{"reply", ReplyCode(message.typ, message.content)}}),
                                message.from);
        default:
            return;
    }
}

int CRelay::ReplyCode(int typ, const QJsonObject &request) {
    const QString login = request["login"].toString(), serial = request["serial"].toString();
    if (typ == kCreate || typ == kPasswordLost) {
        // One comparison for both: creating fails when the login is there (true == true), a lost
        // password when it isn't (false == false).
        if (state.accounts.contains(login) == (typ == kCreate)) {
            return kWrongLogin;
        }
        if (typ == kCreate) {
            state.accounts[login] = {request["pwd"].toString(), request["mail"].toString(), {}};
        }
        state.mailsSent++;
        return kDone;
    }
    RelayState::Account *account = AccountOf(request);
    if (!account) {
        return kWrongPassword;
    }
    if (typ == kRemove) {
        state.accounts.remove(login);
        state.mailsSent++;
    } else if (typ == kAddSerial) {
        if (!registered.contains(serial)) {
            return kUnknownSerial;
        }
        // Taken out first, so that a serial added twice is listed once.
        account->serials.removeAll(serial);
        account->serials << serial;
    } else if (typ == kRemoveSerial && account->serials.removeAll(serial) == 0) {
        return kForeignSerial;
    }
    return kDone;
}

void CRelay::Introduce(const Message &request, const Address &device) {
    const auto tell = [this](const Address &who, const Address &other) {
        sockets.Send(kMainSocket, CJsonSockets::Text(kIntroduce, {{"ip", other.host}, {"port", other.port}}), who);
    };
    if (request.content["hp"].toBool()) {
        tell(device, request.from);
        tell(request.from, state.punchingFails ? Address{device.host, kDeadPort} : device);
        return;
    }
    // Replaces the former pair, whose bytes are no longer passed on.
    forwardedClient = request.from;
    forwardedDevice = device;
    tell(device, {address, kForwardingPort});
    tell(request.from, {address, kForwardingPort});
}
