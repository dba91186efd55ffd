#include "sorvane/link/net/session.h"

#include "common/network/network_addresses.h"
#include "sorvane/link/store/data_store.h"

namespace sorvane {
namespace {

constexpr int kTickMs = 200;  // one queued message leaves with each
constexpr int kPingMs = 2000, kSilentMs = 6000, kLoadingMs = 5000;
constexpr int kFirstTryMs = 1000, kSecondTryMs = 1500, kGiveUpPunchingMs = 2000;

}  // namespace

CSession::CSession(const CDataStore &store, CLinks &links) : store(store), links(links) {}

void CSession::Connect(const Peer &chosen, const QString &viaInterface) {
    Leave();
    if (!peer || !peer->IsSameAs(chosen)) {
        queue.Clear();
    }
    peer = chosen;
    interfaceAddress = viaInterface;
    isSuspended = false;
    StartLoading();
    emit connecting();
    if (!peer->isLocal) {
        return AskRelay(true);
    }
    const bool isDevice = peer->IsDevice();
    route = {isDevice ? Link::Device : Link::Software, QHostAddress(peer->address),
             isDevice ? kSpDevicePort : kSpServerPort};
    OpenLink();
    RequestState();
}

void CSession::Leave() {
    Send(SpKind::Leave);
    for (CCountdown *wait : {&firstTry, &secondTry, &giveUpPunching}) {
        wait->Stop();
    }
}

void CSession::Suspend() {
    isSuspended = true;
    StartLoading();
}

void CSession::Resume() {
    isSuspended = false;
    if (peer) {
        OpenLink();
        RequestState();
    }
}

bool CSession::OpenLink() {
    sinceSendMs = sinceAnswerMs = 0;
    return links.Open({route.link}, interfaceAddress);
}

bool CSession::IsViaRelay() const {
    return (store.internet && !store.lan) || (peer && !peer->isLocal);
}

void CSession::SetMasterSignal(bool signal) {
    if (peer) {
        peer->signal = signal;
    }
}

// --- Through the relay

void CSession::AskRelay(bool punching) {
    wantsPunching = punching;
    route = {Link::Relay, {}, 0};
    awaitsState = false;
    if (OpenLink()) {
        links.SendToRelay(SpText(
            SpKind::Announce, SpObject({SpMember("login", store.account.login), SpMember("pwd", store.account.password),
                                        SpMember("serial", peer->serial), SpMember("hp", punching)})));
    }
}

void CSession::OnIntroduction(const QJsonObject &content) {
    const QString address = content["ip"].toString();
    const int port = content["port"].toInt();
    // The relay's own port takes no commands.
    if (!peer || peer->isLocal || !ParseIpv4(address) || port < 1 || port > 0xFFFF || port == kSpRelayPort) {
        return;
    }
    route = {Link::Relay, QHostAddress(address), quint16(port)};
    if (!wantsPunching) {
        return RequestState();
    }
    Send(SpKind::Ping);  // opens the way through this side's router
    firstTry.Start(kFirstTryMs);
    secondTry.Start(kSecondTryMs);
    giveUpPunching.Start(kGiveUpPunchingMs);
}

void CSession::AdvancePunching(int elapsedMs) {
    for (CCountdown *attempt : {&firstTry, &secondTry}) {
        if (attempt->Advance(elapsedMs)) {
            RequestState();
        }
    }
    if (giveUpPunching.Advance(elapsedMs)) {
        AskRelay(false);
    }
}

// --- What goes out

void CSession::Send(SpKind kind, const QByteArray &content) {
    if (peer) {
        links.Send(SpText(kind, content), route);
        sinceSendMs = 0;
    }
}

void CSession::Queue(SpKind kind, const QByteArray &content, const QByteArray &subject) {
    if (!peer) {
        return;
    }
    queue.Add(kind, content, subject);
    // Pings rest while commands go out, and so must the watch for their echo. Offline, only a ping brings the peer
    // back.
    if (!isOffline) {
        sinceSendMs = sinceAnswerMs = 0;
    }
}

void CSession::DropWaitingTaps() {
    queue.Drop(SpKind::Scene);
    queue.Drop(SpKind::Trigger);
}

void CSession::RequestState() {
    awaitsState = true;
    if (!IsDevice()) {
        Send(SpKind::DiscoverRemote);  // so that the program numbers its buttons for this kind of client
    }
    Send(SpKind::Register);
}

void CSession::Advance(int elapsedMs) {
    if (loading.Advance(elapsedMs)) {
        if (!peer && !isSuspended) {
            links.Close();  // a desk on this computer needs the devices' port for its interfaces
        }
        SetOffline(true);
    }
    if (!peer || isSuspended) {
        return;
    }
    AdvancePunching(elapsedMs);
    sinceSendMs += elapsedMs;
    sinceAnswerMs = std::min(sinceAnswerMs + elapsedMs, 2 * kSilentMs);
    sinceTickMs += elapsedMs;
    if (sinceTickMs >= kTickMs) {
        sinceTickMs %= kTickMs;
        Tick();
    }
}

void CSession::Tick() {
    if (sinceAnswerMs > kSilentMs) {
        if (!isOffline) {
            SetOffline(true);
        }
        // A wireless network that comes back needs a new socket.
        if ((route.link == Link::Device || !links.IsOpen()) && OpenLink()) {
            return Send(SpKind::Ping);
        }
    }
    if (sinceSendMs > kPingMs) {
        if (awaitsState) {
            RequestState();
        }
        return Send(SpKind::Ping);
    }
    if (isOffline) {
        return;
    }
    if (const auto message = queue.Take()) {
        links.Send(*message, route);
    }
}

// --- What comes in

bool CSession::IsFromPeer(const Route &from) const {
    // Behind one router, peers differ in their ports alone.
    return peer && from.link == route.link && from.address == route.address &&
           (from.link != Link::Relay || from.port == route.port);
}

void CSession::OnState() {
    awaitsState = false;
    for (CCountdown *wait : {&loading, &firstTry, &secondTry, &giveUpPunching}) {
        wait->Stop();
    }
    sinceAnswerMs = 0;
    SetOffline(false);
    Queue(SpKind::HeldChannels, {}, "all");
}

void CSession::OnEcho() {
    sinceAnswerMs = 0;
    if (isOffline && !IsLoading()) {
        SetOffline(false);
        RequestState();  // much may have happened meanwhile
    }
}

void CSession::StartLoading() {
    loading.Start(kLoadingMs);
    wantsPunching = true;
    emit statusChanged();
}

void CSession::SetOffline(bool offline) {
    isOffline = offline;
    emit statusChanged();
}

}  // namespace sorvane
