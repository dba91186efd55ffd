#include "common/network/artnet_manager.h"

#include <algorithm>
#include <cstring>
#include <utility>

#include "common/base/erase_if.h"
#include "common/network/network_addresses.h"

namespace {

/// More than any network has; keeps forged answers from filling the memory.
constexpr int kMaxNodes = 1024;
/// Large nodes announce themselves once for each universe, or for each four. One that changes its names all the time
/// must not take the place of others.
constexpr int kMaxNodesOfAddress = 256;
constexpr int kAnswersDueMs = 4000;  // to the second poll, as the first may get lost
/// After a power cut, one node may be ready half a minute before another.
constexpr int kPollsToReturn = 10;
/// Where nobody could tell which of several it was, the right one may be switched on much later.
constexpr int kPollsAfterGuess = 100'000;

int IndexOf(const QVector<CArtNetNode> &nodes, const CArtNetNode &node) {
    const auto found =
        std::find_if(nodes.begin(), nodes.end(), [&node](const CArtNetNode &other) { return other.SharesPort(node); });
    return found == nodes.end() ? -1 : int(found - nodes.begin());
}

/// The one that is away and may be this node at another address; -1 when there is none, or nobody knows which.
int IndexOfMoved(const QVector<CArtNetNode> &nodes, const CArtNetNode &node) {
    int moved = -1;
    for (int i = 0; i < nodes.size(); ++i) {
        if (nodes[i].IsAway() && nodes[i].IsTwin(node)) {
            if (moved >= 0) {
                return -1;
            }
            moved = i;
        }
    }
    return moved;
}

/// Until it answers from its former address, nobody can tell it from one that looks like it.
void Move(CArtNetNode &node, const QHostAddress &to) {
    const bool isHome = to == node.formerAddress;
    node.formerAddress = std::exchange(node.address, to);
    if (isHome) {
        node.formerAddress.clear();  // who has played for it meanwhile has no right to its place
    }
    node.pollsSinceMove = 0;
    node.wasHeard = true;
    node.silentPolls = 0;
}

/// One that looks like a node that is away may be that one at another address, and has its universes then. Tells
/// whether it does.
bool FillPlace(QVector<CArtNetNode> &nodes, const CArtNetNode &node) {
    const int moved = IndexOfMoved(nodes, node);
    if (moved < 0) {
        return false;
    }
    Move(nodes[moved], node.address);
    return true;
}

/// A node that seemed to have moved answers from where it was: another one had taken its place, unless it has only
/// come back. Tells as what it was listed.
std::optional<CArtNetNode> TakeBack(QVector<CArtNetNode> &nodes, const CArtNetNode &node) {
    for (CArtNetNode &listed : nodes) {
        if (listed.formerAddress == node.address && listed.pollsSinceMove <= kPollsToReturn && listed.IsTwin(node)) {
            const CArtNetNode before = listed;
            listed.formerAddress.clear();
            listed.address = node.address;
            listed.silentPolls = 0;
            return before;
        }
    }
    return {};
}

/// Nodes of a show from elsewhere would have answered before, if they were here. One of their make that is plays their
/// part at once.
void FillPlaces(QVector<CArtNetNode> &nodes, const QVector<CArtNetNode> &here, const QVector<CArtNetNode> &removed) {
    QVector<CArtNetNode> missing = nodes;
    EraseIf(missing, [&here](const CArtNetNode &node) { return IndexOf(here, node) >= 0; });
    for (const CArtNetNode &other : here) {
        if (other.isVirtual || !other.IsThere() || IndexOf(nodes, other) >= 0) {
            continue;
        }
        CArtNetNode *place = nullptr;
        const bool isGuess = std::count_if(missing.begin(), missing.end(),
                                           [&other](const CArtNetNode &node) { return node.IsTwin(other); }) > 1;
        for (CArtNetNode &node : nodes) {
            if (node.IsTwin(other) && IndexOf(here, node) < 0 && IndexOf(removed, node) < 0) {
                node.SetAway();
                place = place ? place : &node;
            }
        }
        if (place) {
            Move(*place, other.address);
            place->pollsSinceMove = isGuess ? -kPollsAfterGuess : 0;
        }
    }
}

/// A network may deal its addresses anew, as after a power cut. Then the node isn't the one that had its address, but
/// the one with its names, which had another. False while that one may still answer from there.
bool TradeAddresses(QVector<CArtNetNode> &nodes, const CArtNetNode &node) {
    CArtNetNode *before = nullptr, *twin = nullptr;
    for (CArtNetNode &listed : nodes) {
        if (listed.IsTwin(node)) {
            if (twin || listed.address == node.address) {
                return true;
            }
            twin = &listed;
        } else if (listed.SharesPort(node) && !listed.isVirtual) {
            before = &listed;
        }
    }
    if (!before || !twin || before->IsThere() || twin->IsThere()) {
        return true;  // its names are new
    }
    if (before->wasHeard && !twin->wasHeard) {
        return true;  // one was at home all evening, and this is a spare for the other
    }
    before->isReplaced = true;
    if (!twin->isReplaced && !twin->IsAway()) {
        return false;
    }
    std::swap(before->address, twin->address);
    return true;
}

void RemoveSharedPorts(CArtNetNode &node, const CArtNetNode &from) {
    if (node.address == from.address) {
        EraseIf(node.ports, [&from](const CArtNetPort &port) { return from.HasPort(port.address); });
    }
}

/// Older files list a node twice that was renamed, or entered by hand and found as well. What was entered by hand
/// counts, then what came first.
QVector<CArtNetNode> WithoutDoubles(QVector<CArtNetNode> nodes) {
    for (int i = 0; i < nodes.size(); ++i) {
        for (int other = 0; other < nodes.size(); ++other) {
            const bool isFirst = nodes[other].isVirtual == nodes[i].isVirtual ? other < i : nodes[other].isVirtual;
            if (isFirst) {
                RemoveSharedPorts(nodes[i], nodes[other]);
            }
        }
    }
    EraseIf(nodes, [](const CArtNetNode &node) { return node.ports.isEmpty(); });
    for (CArtNetNode &node : nodes) {
        node.TakeUniverses(node);  // several ports may have one address, and get the same frames
    }
    return nodes;
}

}  // namespace

CArtNetManager::CArtNetManager(int universeCount, std::function<std::optional<ArtNetInputInfo>()> input,
                               QObject *parent)
    : QObject(parent), universeCount(universeCount), input(std::move(input)), sentFrames(universeCount) {
    connect(&endpoint, &CUdpEndpoint::datagram, this, &CArtNetManager::OnDatagram);
    connect(&pollTimer, &QTimer::timeout, this, &CArtNetManager::Poll);
}

bool CArtNetManager::Open(const QString &localAddress) {
    Close();
    if (localAddress.isEmpty() || !endpoint.Open(localAddress, kArtNetPort)) {
        return false;
    }
    hardwareAddress = MacAddressOf(localAddress);
    return true;
}

void CArtNetManager::Close() {
    endpoint.Close();
}

void CArtNetManager::SetNodeNames(const QString &newShortName, const QString &newLongName) {
    shortName.Set(newShortName);
    longName.Set(newLongName);
}

void CArtNetManager::StartPolling() {
    removed.clear();
    isListKept = false;
    pollTimer.start(pollMs);
    Poll();
}

void CArtNetManager::StopPolling() {
    isListKept = true;
    pollTimer.stop();
}

void CArtNetManager::Poll() {
    bool isOneGone = false;
    {
        std::lock_guard lock(nodeLock);
        for (CArtNetNode &node : nodes) {
            const bool wasAway = node.IsAway();
            node.silentPolls++;
            node.pollsSinceMove++;
            isOneGone = isOneGone || node.IsAway() != wasAway;
        }
    }
    if (!IsOpen()) {
        return;  // the nodes are silent all the same, and may have other addresses afterwards
    }
    const QByteArray poll = ArtPoll();
    endpoint.SendToAll(poll.constData(), poll.size(), kArtNetPort);
    if (isOneGone) {
        emit presenceChanged();
    }
    emit polled();
}

QVector<CArtNetNode> CArtNetManager::Nodes() const {
    std::lock_guard lock(nodeLock);
    return nodes;
}

QVector<CArtNetNode> CArtNetManager::Receivers() const {
    std::lock_guard lock(nodeLock);
    return awaited.isEmpty() || answersDue.hasExpired() ? nodes : nodes + awaited;
}

bool CArtNetManager::AreNodesDue() const {
    std::lock_guard lock(nodeLock);
    return !answersDue.hasExpired();
}

bool CArtNetManager::IsAnyThere() const {
    const QVector<CArtNetNode> all = Nodes();
    return std::any_of(all.begin(), all.end(),
                       [this](const CArtNetNode &node) { return node.isVirtual || node.wasHeard || !IsPolling(); });
}

QStringList CArtNetManager::MissingNodes() const {
    QStringList names;
    for (const CArtNetNode &node : Nodes()) {
        if (node.IsAway()) {
            names += (node.ShortName() + ' ' + node.address.toString()).trimmed();
        }
    }
    return names;
}

void CArtNetManager::AddNode(const CArtNetNode &node) {
    {
        std::lock_guard lock(nodeLock);
        nodes << node;
    }
    emit nodeDetected();
}

void CArtNetManager::SetNode(int index, const CArtNetNode &node) {
    std::lock_guard lock(nodeLock);
    if (index >= 0 && index < nodes.size()) {
        nodes[index] = node;
        nodes[index].formerAddress.clear();  // the user means the one that is here
    }
}

void CArtNetManager::RemoveNode(int index) {
    {
        std::lock_guard lock(nodeLock);
        if (index < 0 || index >= nodes.size()) {
            return;
        }
        removed << nodes[index];  // also one that was entered by hand, as it may answer
        nodes.remove(index);
    }
    emit nodeDetected();
}

void CArtNetManager::RemoveDetectedNodes() {
    std::lock_guard lock(nodeLock);
    const auto firstDetected =
        std::stable_partition(nodes.begin(), nodes.end(), [](const CArtNetNode &node) { return node.isVirtual; });
    std::copy(firstDetected, nodes.end(), std::back_inserter(awaited));
    nodes.erase(firstDetected, nodes.end());
    answersDue.setRemainingTime(kAnswersDueMs);
}

void CArtNetManager::SetNodes(const QVector<CArtNetNode> &stored, int universesThen) {
    {
        std::lock_guard lock(nodeLock);
        const QVector<CArtNetNode> before = std::exchange(nodes, WithoutDoubles(stored));
        for (CArtNetNode &node : nodes) {
            node.WrapAnew(universesThen, universeCount);
        }
        if (IsPolling()) {
            FillPlaces(nodes, before, removed);
        }
        awaited.clear();
        answersDue.setRemainingTime(IsPolling() ? kAnswersDueMs : 0);
    }
    removed.clear();
    emit nodeDetected();
}

void CArtNetManager::SendPort(const QHostAddress &to, int portAddress, int physical, const quint8 *levels) {
    dmx.Fill(sequence, physical, portAddress, levels);
    sentFrames.Sent(portAddress, sequence, levels);
    if (to.isNull()) {
        endpoint.SendToAll(dmx.Data(), dmx.Size(), kArtNetPort);
    } else {
        endpoint.Stream(dmx.Data(), dmx.Size(), to, kArtNetPort);
    }
}

void CArtNetManager::EndFrame(bool withSync) {
    if (withSync) {
        endpoint.SendToAll(sync.Data(), sync.Size(), kArtNetPort);
    }
    sequence++;
    if (withSync) {
        sync.SetCounter(sequence);
        endpoint.SendToAll(sync.Data(), sync.Size(), kArtNetPort);
    }
}

void CArtNetManager::OnDatagram(const QByteArray &data, const QHostAddress &from, quint16, bool isForAll) {
    switch (ArtNetKindOf(data)) {
        case ArtNetKind::Poll:
            if (const auto own = input()) {
                endpoint.Send(ArtPollReply(endpoint.LocalAddress(), hardwareAddress, *own, shortName, longName), from,
                              kArtNetPort);
            }
            break;
        case ArtNetKind::PollReply:
            OnPollReply(data, from);
            if (!isForAll && from.toString() != endpoint.LocalAddress()) {
                endpoint.HandOn(data, from);  // another program here may have asked, or have the same nodes
            }
            break;
        case ArtNetKind::Dmx:
            if (const auto levels = ReadArtDmx(data)) {
                OnLevels(*levels, from);
            }
            break;
        case ArtNetKind::None:
            break;
    }
}

void CArtNetManager::OnLevels(const ArtDmxLevels &levels, const QHostAddress &from) {
    if (from.toString() == endpoint.LocalAddress() && sentFrames.HaveComeBack(levels)) {
        return;
    }
    std::memcpy(received.data(), levels.levels, size_t(levels.count));
    emit artDmx(levels.portAddress / 16, levels.portAddress % 16, levels.count);
}

void CArtNetManager::OnPollReply(const QByteArray &data, const QHostAddress &from) {
    auto node = ReadArtPollReply(data, from, universeCount);
    // Nodes can't keep all characters of a name, so the own names are compared as a node has them.
    const CArtNetNode own(0, from, shortName.Text(), longName.Text(), false);
    if (!node || (node->ShortName() == own.ShortName() && node->LongName() == own.LongName())) {
        return;  // without ports, or the program's own answer
    }
    node->wasHeard = true;
    bool isChanged = false, isNew = false;
    {
        std::lock_guard lock(nodeLock);
        TradeAddresses(awaited, *node);
        if (!TradeAddresses(nodes, *node)) {
            return;
        }
        isChanged = Hear(*node);
        const bool mayJoin = !isListKept || IndexOf(awaited, *node) >= 0;
        isNew = mayJoin && !node->ports.isEmpty() && List(*node);
    }
    if (isNew) {
        emit nodeDetected();
    } else if (isChanged) {
        emit presenceChanged();
    }
}

/// Leaves the node those ports that aren't listed yet. Tells whether the list looks another way now.
bool CArtNetManager::Hear(CArtNetNode &node) {
    bool isChanged = false;
    for (CArtNetNode &listed : nodes) {
        if (!listed.SharesPort(node)) {
            continue;
        }
        const bool isRenamed = listed.ShortName() != node.ShortName() || listed.LongName() != node.LongName();
        if (isRenamed && !listed.isVirtual) {
            listed.SetNames(node.ShortName(), node.LongName());
        }
        isChanged = isChanged || !listed.wasHeard || listed.IsAway() || (isRenamed && !listed.isVirtual);
        listed.wasHeard = true;
        listed.isReplaced = false;
        listed.silentPolls = 0;
        RemoveSharedPorts(node, listed);
    }
    return isChanged;
}

/// False when it isn't listed, or not yet.
bool CArtNetManager::List(const CArtNetNode &node) {
    const auto ofAddress = std::count_if(nodes.begin(), nodes.end(),
                                         [&](const CArtNetNode &listed) { return listed.address == node.address; });
    if (nodes.size() >= kMaxNodes || ofAddress >= kMaxNodesOfAddress || IndexOf(removed, node) >= 0) {
        return false;
    }
    TakeBack(awaited, node);
    if (const auto before = TakeBack(nodes, node)) {
        if (before->IsThere()) {
            CArtNetNode twin = node;
            twin.address = before->address;
            List(twin);
        }
        return true;
    }
    const auto mayAnswerYet = [&node](const CArtNetNode &listed) {
        return !listed.wasHeard && !listed.IsAway() && listed.IsTwin(node);
    };
    if (std::any_of(nodes.begin(), nodes.end(), mayAnswerYet)) {
        return false;  // where it was; the next polls will tell
    }
    if (FillPlace(nodes, node)) {
        return true;
    }
    nodes << node;
    int known = IndexOf(awaited, node);
    known = known >= 0 ? known : IndexOfMoved(awaited, node);
    for (; known >= 0; known = IndexOf(awaited, node)) {  // its ports may have been found one after the other
        const CArtNetNode before = awaited.takeAt(known);
        nodes.last().TakeUniverses(before);
        if (before.address == node.address) {
            nodes.last().formerAddress = before.formerAddress;
            nodes.last().pollsSinceMove = before.pollsSinceMove;
        } else {
            nodes.last().formerAddress = before.address;
        }
    }
    return true;
}
