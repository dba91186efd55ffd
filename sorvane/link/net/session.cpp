#include "sorvane/link/net/session.h"

#include "common/network/network_addresses.h"
#include "sorvane/link/store/data_store.h"

namespace sorvane {
namespace {

constexpr int kPingMs = 2000, kSilentMs = 6000, kLoadingMs = 5000;
constexpr int kMovedMs = 20000;  // after which a peer may be back at another address; a restart is shorter
constexpr int kWakingMs = 2000;  // that a peer has to answer after a sleep, in which it may have moved
constexpr int kFirstTryMs = 1000, kSecondTryMs = 1500, kGiveUpPunchingMs = 2000;

}  // namespace

CSession::CSession(const CDataStore &store, CLinks &links) : store(store), links(links), agreement(kPingMs) {}

void CSession::Connect(const Peer &chosen, const QString &viaInterface) {
    Leave();
    queue.Clear();
    const bool isOther = !peer || !peer->IsSameAs(chosen);
    peer = chosen;
    interfaceAddress = viaInterface;
    isSuspended = isRefused = false;
    isOffline = true;  // until its state is known
    missedMs = 0;
    agreement.Begin();
    StartLoading();
    emit connecting(isOther);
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
    missedMs = 0;
    if (peer) {
        OpenLink();
        RequestState();
    }
}

void CSession::Distrust() {
    if (peer) {
        missedMs = std::max(missedMs, kMovedMs - kWakingMs);
        agreement.Distrust();
    }
}

void CSession::EndDoubt(bool isSameShow) {
    if (isSameShow && !queue.IsEmpty()) {
        agreement.OnDeed();  // the peer doesn't know of it yet
    } else {
        SetOffline(true);  // until `OnState`, so that nothing stays of what was shown
    }
}

bool CSession::OpenLink() {
    sinceEchoMs = 0;
    if (store.standIn.isEmpty()) {
        return links.Open({route.link}, interfaceAddress);
    }
    // The one for which this peer stands in is looked for.
    const bool leavesDevices = route.link != Link::Device && links.DisturbsDesk();
    const bool looksForDevice = Peer{store.serial, {}, {}}.IsDevice() && !leavesDevices;
    return links.Open({route.link, looksForDevice ? Link::Device : Link::Software}, interfaceAddress);
}

bool CSession::NeedsSearch() const {
    return !isSuspended && !IsLoading() && (!peer || !links.IsOpen() || missedMs > kMovedMs);
}

bool CSession::IsViaRelay() const {
    return (store.internet && !store.lan) || (peer && !peer->isLocal);
}

// --- Through the relay

void CSession::AskRelay(bool punching) {
    wantsPunching = punching;
    route = {Link::Relay, {}, 0};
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
    }
}

bool CSession::Queue(SpKind kind, const QByteArray &content, const QByteArray &subject) {
    if (isOffline) {
        return false;
    }
    queue.Add(kind, content, subject);
    if (kind != SpKind::HeldChannels) {
        agreement.OnDeed();
    }
    return true;
}

void CSession::RequestState() {
    agreement.RequestState();
    Ask(agreement.Advance(0));
}

void CSession::Ask(SpKind question) {
    if (question == SpKind::Register && !IsDevice()) {
        Send(SpKind::DiscoverRemote);  // so that the program numbers its buttons for this kind of client
    }
    Send(question, question == SpKind::Ping && !IsDevice() ? CSpAgreement::PingContent() : QByteArray());
}

void CSession::Advance(int elapsedMs) {
    if (loading.Advance(elapsedMs)) {
        if (!peer && !isSuspended) {
            links.Close();  // a desk on this computer needs the devices' port for its interfaces
        }
        SetOffline(true);
    }
    const bool wasAlone = IsAlone();
    aloneMs = peer ? 0 : std::min(aloneMs + elapsedMs, 2 * kAloneMs);
    if (IsAlone() != wasAlone) {
        emit statusChanged();
    }
    if (!peer || isSuspended) {
        return;
    }
    AdvancePunching(elapsedMs);
    missedMs = std::min(missedMs + elapsedMs, 2 * kMovedMs);
    sinceEchoMs = std::min(sinceEchoMs + elapsedMs, 2 * kSilentMs);
    Tick(elapsedMs);
}

void CSession::Tick(int elapsedMs) {
    const SpKind question = agreement.Advance(elapsedMs);
    if (agreement.IsSilent() && !isOffline) {
        SetOffline(true);
    }
    if (sinceEchoMs > kSilentMs && peer->isLocal) {
        OpenLink();  // a wireless network that comes back needs a new socket
    }
    if (question != SpKind::None) {
        return Ask(question);
    }
    if (const auto message = IsInDoubt() ? std::nullopt : queue.Take()) {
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
    agreement.OnState();
    isRefused = false;
    for (CCountdown *wait : {&loading, &firstTry, &secondTry, &giveUpPunching}) {
        wait->Stop();
    }
    sinceEchoMs = missedMs = 0;
    SetOffline(false);
    Queue(SpKind::HeldChannels, {}, "all");
}

/// It doesn't end being offline: much may have happened meanwhile, and a tap must not meet another show.
void CSession::OnEcho(const QJsonObject &content) {
    sinceEchoMs = missedMs = 0;
    agreement.OnEcho(content);
}

void CSession::OnRefused() {
    loading.Stop();
    agreement.OnRefusal();
    sinceEchoMs = missedMs = 0;
    const bool isNews = !std::exchange(isRefused, true);
    SetOffline(true);
    if (isNews) {
        emit refused();
    }
}

void CSession::StartLoading() {
    loading.Start(kLoadingMs);
    wantsPunching = true;
    emit statusChanged();
}

void CSession::SetOffline(bool offline) {
    isOffline = offline;
    if (isOffline) {
        queue.Clear();
    }
    emit statusChanged();
}

}  // namespace sorvane
