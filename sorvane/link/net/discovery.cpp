/*
 * Finds peers on the network and decides which one to connect to. Search opens the links on one
 * card, calls and starts a window; OnAnswer collects the answers, and when Advance sees the window
 * end, EndWindow connects, tries the next card or resumes the session. The store remembers the
 * home peer by serial and address, while `standIn` names one that plays in its place. Choose makes
 * a peer the home one, whereas Connect alone leaves the home as it is. Calls go on beside a
 * connected peer, so that the home one can be found again.
 */
#include "sorvane/link/net/discovery.h"

#include "sorvane/link/store/data_store.h"

namespace sorvane {
namespace {

constexpr int kWindowMs = 500;
constexpr int kAfterSwitchMs = 1000;
constexpr int kCallMs = 5000;  // for the desk, beside a device
constexpr int kMostPeers = 256;
constexpr int kReplacedMs = 300000;  // no computer needs so long to start

}  // namespace

CDiscovery::CDiscovery(CDataStore &store, CLinks &links, CSession &session)
    : store(store), links(links), session(session) {}

void CDiscovery::RefreshInterfaces() {
    const QVector<NetworkInterface> found = listInterfaces();
    const auto isSame = [](const NetworkInterface &a, const NetworkInterface &b) { return a.display == b.display; };
    if (!std::equal(found.begin(), found.end(), interfaces.begin(), interfaces.end(), isSame)) {
        interfaces = found;
        // A card that isn't found gives a negative index, and the first one is taken. The stored
        // address stays, so the card is chosen again when it returns.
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
    // Set after the search has begun, because Begin clears it; IsWanted reads it when the window
    // ends.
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

void CDiscovery::SwitchMasterSignal() {
    if (session.Queue(SpKind::SwitchMasterSignal)) {
        nextSearch.Start(kAfterSwitchMs);
    } else {
        emit peersChanged();  // the switch goes back
    }
}

// For searches the user asks for: with `isUnasked` cleared, IsWanted accepts whatever answers.
void CDiscovery::Begin(int interface, bool singleAddress) {
    isUnasked = leavesDevices = false;
    emit starting();
    peers.clear();
    Search(interface, singleAddress);
}

// Unlike Begin, this keeps the search marked as unasked, so that only a fitting peer replaces the
// lost one. The flags have to be set before Search, which picks links and targets by them.
void CDiscovery::SearchAgain() {
    isUnasked = scansAll = true;
    leavesDevices = links.DisturbsDesk();
    RefreshInterfaces();
    peers.clear();
    Search(0);
}

void CDiscovery::Search(int interface, bool singleAddress) {
    searchedInterface = interface;
    asksOne = singleAddress;
    // Started before the links are opened: if that fails, the window still ends, and EndWindow can
    // go on to the next card.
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
    // Holds the addresses that answer this one call, from which OnAnswer tells who is there at the
    // same time.
    answered.clear();
    for (const QString &target : targets) {
        links.Send(SpText(SpKind::DiscoverPanel), {Link::Device, QHostAddress(target), kSpDevicePort});
        links.Send(SpText(SpKind::DiscoverRemote), {Link::Software, QHostAddress(target), kSpServerPort});
    }
}

void CDiscovery::Advance(int elapsedMs) {
    if (window.Advance(elapsedMs)) {
        EndWindow();
    }
    if (nextSearch.Advance(elapsedMs)) {
        RefreshCurNi();
    }
    if (nextCall.Advance(elapsedMs)) {
        nextCall.Start(kCallMs);
        CallBesidePeer();
    }
    AdvanceHome(elapsedMs);
    if (session.NeedsSearch()) {
        SearchAgain();
    }
}

void CDiscovery::CallBesidePeer() {
    const bool isHomeDevice = session.IsDevice() && store.standIn.isEmpty();  // it has a serial of its own
    if (!isHomeDevice && !IsSearching()) {
        // OnAnswer takes the card of a found peer from this index, so it has to match the card
        // that is called on.
        searchedInterface = std::max(0, FindNetworkInterface(interfaces, session.CurrentPeer()->card));
        Call({BroadcastAddressOf(interfaces.value(searchedInterface).address), store.peerAddress});
    }
}

void CDiscovery::AdvanceHome(int elapsedMs) {
    const bool isWithAnother = HadDesk() && store.standIn == store.serial && !session.IsOffline();
    withAnotherMs = isWithAnother ? withAnotherMs + elapsedMs : 0;
    if (withAnotherMs > kReplacedMs) {
        store.peerAddress = session.CurrentPeer()->address;
        store.standIn.clear();
        emit peersChanged();
    }
}

void CDiscovery::EndWindow() {
    const int index = IndexOfLastPeer();
    if (index < 0 || peers[index].IsLinkedSlave() || !IsWanted(peers[index])) {
        // With three cards the search goes on after indexes 0 and 1; after 2 the session resumes
        // with what it had.
        if (scansAll && searchedInterface + 1 < interfaces.size()) {
            return Search(searchedInterface + 1);
        }
        session.Resume();
        return emit peersChanged();
    }
    const Peer &found = peers[index];
    const bool isAlike = found.serial == store.serial;
    const bool isOther = !store.serial.isEmpty() && !IsHome(found);
    const bool standsIn = isOther && !asksOne && (found.IsDevice() || isAlike || !HadDesk());
    standsIn ? Connect(index) : Choose(index);
}

bool CDiscovery::HadDesk() const {
    // The temporary peer is there only to learn from the serial whether it belongs to a device.
    return !store.serial.isEmpty() && !Peer{store.serial, {}, {}}.IsDevice();
}

bool CDiscovery::IsHome(const Peer &found) const {
    // Where several peers can share a serial, a local one must also have the stored address. One
    // that isn't local, or an empty stored address, leaves the serial to decide.
    const bool isThere = !found.isLocal || store.peerAddress.isEmpty() || found.address == store.peerAddress;
    return found.serial == store.serial && (!found.SharesSerial() || isThere);
}

bool CDiscovery::IsWanted(const Peer &found) const {
    const std::optional<Peer> &lost = session.CurrentPeer();
    if (!lost || lost->serial != store.serial) {
        // After a power cut, other programs may be there long before the desk of the last run.
        return !isUnasked || !HadDesk() || found.IsDevice() || found.serial == store.serial;
    }
    // The user expects the one that he has lost, and no other. A device plays on when the desk's computer has gone
    // home, but not from another card, where the desk wouldn't be heard when it comes back.
    const bool isBeside = found.card == lost->card || FindNetworkInterface(interfaces, lost->card) < 0;
    // The last condition lets the lost peer return at a new address, but not if a neighbour with
    // the same serial is known there.
    return !isUnasked || found.IsSameAs(*lost) || IsHome(found) ||
           (found.IsDevice() && !lost->IsDevice() && isBeside) ||
           (found.serial == lost->serial && !neighbours.contains(found.address));
}

int CDiscovery::IndexOfLastPeer() const {
    const auto likeness = [this](const Peer &peer) {
        // Each weight exceeds the sum of those below it, so a lower trait only breaks ties: the
        // right serial gives 8 and beats a wrong one with both addresses and no neighbour, 4 + 2 +
        // 1 = 7. Among equals the first in the list wins.
        return 16 * int(IsWanted(peer)) + 8 * int(peer.serial == store.serial) +
               4 * int(peer.address == store.peerAddress) + 2 * int(peer.address == store.playedAddress) +
               int(!neighbours.contains(peer.address));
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
    const QString left = std::exchange(store.playedAddress, peer.address);
    if (!peer.IsDevice()) {  // one may stand in for a desk, whose neighbours may answer late
        neighbours.clear();
    }
    // Whoever is found beside the peer is known to be another one, even with the same serial, and
    // is later not mistaken for the peer at a new address.
    for (const Peer &other : qAsConst(peers)) {
        if (other.address != peer.address) {
            neighbours << other.address;
        }
    }
    neighbours.remove(left);  // it may be the same one at its last address, unless it still answers
    window.Stop();
    searchedInterface = std::max(0, FindNetworkInterface(interfaces, peer.card));
    // A scan of all cards also settles the card, which later searches of a single card then use.
    if (scansAll) {
        chosenInterface = searchedInterface;
        store.interfaceAddress = peer.card;
        emit interfacesChanged();
    }
    store.standIn = IsHome(peer) ? QString() : peer.serial;
    nextCall.Start(kCallMs);
    session.Connect(peer, peer.card);
    emit peersChanged();
}

void CDiscovery::OnAnswer(const QJsonObject &content, const QString &address, bool isLocal) {
    const SpAnnouncement answer = ReadSpAnnouncement(content);
    if (answer.serial == store.serial && neighbours.size() + answered.size() < kMostPeers) {
        answered << address;
    }
    // Beside one that stands in, the own one may be back at another address.
    if (!session.IsOffline() && store.standIn.isEmpty() && answered.contains(session.CurrentPeer()->address)) {
        // The current peer has answered the same call, so the others are separate from it and not
        // the same one moved.
        neighbours += answered;
        neighbours.remove(session.CurrentPeer()->address);
    }
    const QString name = answer.name.isEmpty() ? address : answer.name;
    Peer found{answer.serial, name, address, answer.isMaster, answer.signal, isLocal};
    found.card = interfaces.value(searchedInterface).address;
    // Add comes late in the condition, so that incomplete answers never reach the list. While a
    // window runs the answer is only kept, and EndWindow weighs it against the rest.
    if (answer.serial.isEmpty() || address.isEmpty() || !Add(found) || IsSearching()) {
        return;
    }
    const bool mayBeHome = found.serial == store.serial && !neighbours.contains(address);
    // When a device stands in, the home serial at an address no neighbour has is enough to go
    // back. When a program does, IsHome has to hold.
    const bool isBetter = IsHome(found) || (session.IsDevice() && mayBeHome);
    const bool isMissed = !session.CurrentPeer() || (!store.standIn.isEmpty() && isBetter);
    isMissed ? EndWindow() : emit peersChanged();  // better a late peer than none
}

// True only when the list has changed. A peer already known is replaced just when it now answers
// locally and didn't before, so repeated answers have no effect.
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
    // Keeps the list sorted by serial, with equal serials in the order of their arrival.
    peers.insert(std::upper_bound(peers.begin(), peers.end(), peer, bySerial), peer);
    return true;
}

}  // namespace sorvane
