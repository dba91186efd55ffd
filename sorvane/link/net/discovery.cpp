#include "sorvane/link/net/discovery.h"

#include "sorvane/link/store/data_store.h"

namespace sorvane {
namespace {

constexpr int kWindowMs = 500;
constexpr int kLongestStepMs = 100;  // while the program is held up, it reads no answers
constexpr int kAfterSwitchMs = 1000;
constexpr int kCallMs = 5000;  // for the desk, beside a device
constexpr int kMostPeers = 256;

}  // namespace

CDiscovery::CDiscovery(CDataStore &store, CLinks &links, CSession &session)
    : store(store), links(links), session(session) {}

void CDiscovery::RefreshInterfaces() {
    const QVector<NetworkInterface> found = listInterfaces();
    const auto isSame = [](const NetworkInterface &a, const NetworkInterface &b) { return a.display == b.display; };
    if (!std::equal(found.begin(), found.end(), interfaces.begin(), interfaces.end(), isSame)) {
        interfaces = found;
        chosenInterface = std::max(0, FindNetworkInterface(interfaces, store.interfaceAddress));
        emit interfacesChanged();
    }
}

void CDiscovery::ChooseInterface(int index) {
    chosenInterface = index;
    store.interfaceAddress = interfaces.value(index).address;
    RefreshCurNi();
}

void CDiscovery::Start() {
    FindNetworkInterface(interfaces, store.interfaceAddress) >= 0 ? RefreshCurNi() : RefreshAllNi();
    isUnasked = true;
}

void CDiscovery::RefreshCurNi() {
    scansAll = false;
    Begin(chosenInterface);
}

void CDiscovery::RefreshAllNi() {
    scansAll = true;
    Begin(0);
}

void CDiscovery::UpdateSingleIp() {
    scansAll = false;
    Begin(chosenInterface, true);
}

void CDiscovery::SwitchMasterSignal(bool signal) {
    if (const int selected = Selected(); selected >= 0) {
        peers[selected].signal = signal;
    }
    session.SetMasterSignal(signal);
    session.Queue(SpKind::SwitchMasterSignal);
    nextSearch.Start(kAfterSwitchMs);
}

void CDiscovery::Begin(int interface, bool singleAddress) {
    isUnasked = leavesDevices = false;
    emit starting();
    Search(interface, singleAddress);
}

void CDiscovery::SearchAgain() {
    isUnasked = scansAll = true;
    leavesDevices = links.DisturbsDesk();
    RefreshInterfaces();
    Search(0);
}

void CDiscovery::Search(int interface, bool singleAddress) {
    searchedInterface = interface;
    asksOne = singleAddress;
    peers.clear();
    window.Start(kWindowMs);
    session.Suspend();
    emit peersChanged();

    const QString own = interfaces.value(interface).address;
    if (!(leavesDevices ? links.Open({Link::Software, Link::Relay}, own)
                        : links.Open({Link::Software, Link::Device, Link::Relay}, own))) {
        return;
    }
    QStringList targets{singleAddress ? store.peerAddress : BroadcastAddressOf(own)};
    if (isUnasked) {
        targets << store.peerAddress;  // some networks carry no broadcasts
    }
    Call(targets);
    if (store.internet) {
        links.SendToRelay(SpText(SpKind::DiscoverPanel, SpObject({SpMember("login", store.account.login),
                                                                  SpMember("pwd", store.account.password)})));
    }
}

void CDiscovery::Call(const QStringList &targets) {
    for (const QString &target : targets) {
        links.Send(SpText(SpKind::DiscoverPanel), {Link::Device, QHostAddress(target), kSpDevicePort});
        links.Send(SpText(SpKind::DiscoverRemote), {Link::Software, QHostAddress(target), kSpServerPort});
    }
}

void CDiscovery::Advance(int elapsedMs) {
    if (window.Advance(std::min(elapsedMs, kLongestStepMs))) {
        EndWindow();
    }
    if (nextSearch.Advance(elapsedMs)) {
        RefreshCurNi();
    }
    if (nextCall.Advance(elapsedMs) && !store.standIn.isEmpty()) {
        Call({BroadcastAddressOf(interfaces.value(searchedInterface).address), store.peerAddress});
        nextCall.Start(kCallMs);
    }
    if (session.NeedsSearch()) {
        SearchAgain();
    }
}

void CDiscovery::EndWindow() {
    if (peers.isEmpty() && scansAll && searchedInterface + 1 < interfaces.size()) {
        return Search(searchedInterface + 1);
    }
    const int index = IndexOfLastPeer();
    if (index < 0 || peers[index].IsLinkedSlave() || !IsWanted(peers[index])) {
        session.Resume();
        return emit peersChanged();
    }
    if (scansAll) {
        chosenInterface = searchedInterface;
        store.interfaceAddress = interfaces.value(chosenInterface).address;
        emit interfacesChanged();
    }
    const bool isOther = !store.serial.isEmpty() && peers[index].serial != store.serial;
    const bool standsIn = isOther && !asksOne && (peers[index].IsDevice() || !HadDesk());
    standsIn ? Connect(index) : Choose(index);
}

bool CDiscovery::HadDesk() const {
    return !store.serial.isEmpty() && !Peer{store.serial, {}, {}}.IsDevice();
}

bool CDiscovery::IsWanted(const Peer &found) const {
    const std::optional<Peer> &lost = session.CurrentPeer();
    if (!lost || !store.standIn.isEmpty()) {
        // After a power cut, other programs may be there long before the desk of the last run.
        return !isUnasked || !HadDesk() || found.IsDevice() || found.serial == store.serial;
    }
    // The user expects the one that he has lost, and no other.
    return !isUnasked || found.IsSameAs(*lost) || (found.serial == lost->serial && !neighbours.contains(found.address));
}

int CDiscovery::IndexOfLastPeer() const {
    const auto likeness = [this](const Peer &peer) {
        return 8 * int(IsWanted(peer)) + 4 * int(peer.serial == store.serial) +
               2 * int(peer.address == store.peerAddress) + int(!neighbours.contains(peer.address));
    };
    const auto best = std::max_element(peers.begin(), peers.end(),
                                       [&](const Peer &a, const Peer &b) { return likeness(a) < likeness(b); });
    return best == peers.end() ? -1 : int(best - peers.begin());
}

int CDiscovery::Selected() const {
    for (int i = 0; session.CurrentPeer() && i < peers.size(); ++i) {
        if (peers[i].IsSameAs(*session.CurrentPeer()) && !peers[i].IsLinkedSlave()) {
            return i;
        }
    }
    return -1;
}

void CDiscovery::Choose(int index) {
    store.serial = peers.at(index).serial;
    store.peerAddress = peers.at(index).address;
    Connect(index);
}

void CDiscovery::Connect(int index) {
    const Peer peer = peers.at(index);
    neighbours.clear();
    for (const Peer &other : qAsConst(peers)) {
        if (other.address != peer.address) {
            neighbours << other.address;
        }
    }
    window.Stop();
    store.standIn = peer.serial == store.serial ? QString() : peer.serial;
    nextCall.Start(kCallMs);
    session.Connect(peer, interfaces.value(searchedInterface).address);
    emit peersChanged();
}

void CDiscovery::OnAnswer(const QJsonObject &content, const QString &address, bool isLocal) {
    const SpAnnouncement answer = ReadSpAnnouncement(content);
    const QString name = answer.name.isEmpty() ? address : answer.name;
    if (answer.serial.isEmpty() || address.isEmpty() ||
        !Add({answer.serial, name, address, answer.isMaster, answer.signal, isLocal}) || IsSearching()) {
        return;
    }
    const bool isMissed = !session.CurrentPeer() || (!store.standIn.isEmpty() && answer.serial == store.serial);
    isMissed ? EndWindow() : emit peersChanged();  // better a late peer than none
}

bool CDiscovery::Add(const Peer &peer) {
    for (Peer &known : peers) {
        if (known.IsSameAs(peer)) {
            const bool isNearer = peer.isLocal && !known.isLocal;
            if (isNearer) {
                known = peer;
            }
            return isNearer;
        }
    }
    if (peers.size() >= kMostPeers) {
        return false;
    }
    const auto bySerial = [](const Peer &a, const Peer &b) { return a.serial < b.serial; };
    peers.insert(std::upper_bound(peers.begin(), peers.end(), peer, bySerial), peer);
    return true;
}

}  // namespace sorvane
