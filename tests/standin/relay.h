#pragma once

#include <QMap>

#include "tests/standin/json_sockets.h"

struct RelayState {
    struct Account {
        QString password, mail;
        QStringList serials;
    };

    QMap<QString, Account> accounts;  ///< by login
    /// The routers let nothing through, so only a client that asks without punching reaches its device: through the
    /// relay's second port.
    bool punchingFails = false;
    int mailsSent = 0;
    std::vector<CJsonSockets::Message> heard;  ///< on its first port
};

/// A relay server: keeps accounts and their serials, lists the devices and programs that have registered, and tells
/// them and their clients of each other. It forwards for one pair at a time.
class CRelay {
public:
    /// The address must belong to this machine. Throws std::runtime_error when it can't be used.
    explicit CRelay(const QString &address, RelayState state = {});

    /// Looks at it or changes it while its thread keeps away.
    template <class Task>
    auto With(Task task) {
        const std::lock_guard lock(sockets.mutex);
        return task(state);
    }
    RelayState State() {
        return With([](const RelayState &now) { return now; });
    }

private:
    using Address = CJsonSockets::Address;
    using Message = CJsonSockets::Message;

    void Handle(const Message &message);
    int ReplyCode(int typ, const QJsonObject &request);
    /// Null unless login and password are right.
    RelayState::Account *AccountOf(const QJsonObject &request);
    void Introduce(const Message &request, const Address &device);

    const QString address;
    RelayState state;
    QMap<QString, Message> registered;  ///< by serial
    Address forwardedClient, forwardedDevice;
    CJsonSockets sockets;  ///< last, so that its thread ends first
};
