#include "common/network/artnet_manager.h"

#include <algorithm>
#include <cstring>

#include "common/network/network_addresses.h"

namespace {

/// More than any network has; keeps forged answers from filling the memory.
constexpr int kMaxNodes = 1024;
/// Large nodes announce themselves once for each four universes. One that changes its names all the time must not take
/// the place of others.
constexpr int kMaxNodesOfAddress = 64;
constexpr int kDarkMs = 2000;

int IndexOf(const QVector<CArtNetNode> &nodes, const CArtNetNode &node) {
    const auto found =
        std::find_if(nodes.begin(), nodes.end(), [&node](const CArtNetNode &other) { return other.Equals(node); });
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

}  // namespace

CArtNetManager::CArtNetManager(int universeCount, std::function<std::optional<ArtNetInputInfo>()> input,
                               QObject *parent)
    : QObject(parent), universeCount(universeCount), input(std::move(input)), sentFrames(universeCount) {
    connect(&endpoint, &CUdpEndpoint::datagram, this, &CArtNetManager::OnDatagram);
    connect(&pollTimer, &QTimer::timeout, this, &CArtNetManager::Poll);
    leavingTimer.setSingleShot(true);
    connect(&leavingTimer, &QTimer::timeout, this, [this] {
        std::lock_guard lock(nodeLock);
        leaving.clear();
    });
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
    pollTimer.start(pollMs);
    Poll();
}

void CArtNetManager::Poll() {
    if (!IsOpen()) {
        return;
    }
    bool isOneGone = false;
    {
        std::lock_guard lock(nodeLock);
        for (CArtNetNode &node : nodes) {
            const bool wasAway = node.IsAway();
            node.silentPolls++;
            isOneGone = isOneGone || node.IsAway() != wasAway;
        }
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

QVector<CArtNetNode> CArtNetManager::LeavingNodes() const {
    std::lock_guard lock(nodeLock);
    return leaving;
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
        Darken(nodes[index]);
        nodes[index] = node;
    }
}

void CArtNetManager::Darken(const CArtNetNode &node) {
    leaving << node;
    leavingTimer.start(kDarkMs);
}

void CArtNetManager::RemoveNode(int index) {
    {
        std::lock_guard lock(nodeLock);
        if (index < 0 || index >= nodes.size()) {
            return;
        }
        if (!nodes[index].isVirtual) {
            removed << nodes[index];
        }
        Darken(nodes[index]);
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
}

void CArtNetManager::SetNodes(const QVector<CArtNetNode> &stored, int universesThen) {
    {
        std::lock_guard lock(nodeLock);
        for (const CArtNetNode &node : qAsConst(nodes)) {
            if (node.isVirtual || !IsPolling()) {  // others will answer, and get the levels of the new show
                Darken(node);
            }
        }
        nodes = stored;
        for (CArtNetNode &node : nodes) {
            node.WrapAnew(universesThen, universeCount);
        }
    }
    removed.clear();
    awaited.clear();
    emit nodeDetected();
}

void CArtNetManager::SendLevels(int portAddress, int physical, const quint8 *levels, const CArtNetNode *to) {
    dmx.Fill(sequence, physical, portAddress, levels);
    sentFrames.Sent(portAddress, sequence, levels);
    if (to) {
        endpoint.Send(dmx.Data(), dmx.Size(), to->address, kArtNetPort);
    } else {
        endpoint.SendToAll(dmx.Data(), dmx.Size(), kArtNetPort);
    }
}

void CArtNetManager::SendUniverse(int universe, const quint8 *levels) {
    SendLevels(universe, 0, levels, nullptr);
}

void CArtNetManager::SendNodePort(const CArtNetNode &node, int port, const quint8 *levels) {
    SendLevels(node.GetPort(port).address, port, levels, &node);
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
    bool isListed = false;
    {
        std::lock_guard lock(nodeLock);
        const int index = IndexOf(nodes, *node);
        isListed = index >= 0;
        if (isListed && nodes[index].wasHeard && !nodes[index].IsAway()) {
            nodes[index].silentPolls = 0;
            return;
        }
        if (isListed) {
            nodes[index].wasHeard = true;
            nodes[index].silentPolls = 0;
        } else if (!List(*node)) {
            return;
        }
    }
    if (isListed) {
        emit presenceChanged();
    } else {
        emit nodeDetected();
    }
}

/// One that looks like a node that is away may be that one at another address, and keeps its universes. False when it
/// isn't listed, or not yet.
bool CArtNetManager::List(const CArtNetNode &node) {
    const auto ofAddress = std::count_if(nodes.begin(), nodes.end(),
                                         [&](const CArtNetNode &listed) { return listed.address == node.address; });
    if (nodes.size() >= kMaxNodes || ofAddress >= kMaxNodesOfAddress || IndexOf(removed, node) >= 0) {
        return false;
    }
    const auto mayAnswerYet = [&node](const CArtNetNode &listed) {
        return !listed.wasHeard && !listed.IsAway() && listed.IsTwin(node);
    };
    if (std::any_of(nodes.begin(), nodes.end(), mayAnswerYet)) {
        return false;  // where it was; the next polls will tell
    }
    if (const int moved = IndexOfMoved(nodes, node); moved >= 0) {
        nodes[moved].address = node.address;
        nodes[moved].wasHeard = true;
        nodes[moved].silentPolls = 0;
        return true;
    }
    nodes << node;
    const int same = IndexOf(awaited, node);
    if (const int known = same >= 0 ? same : IndexOfMoved(awaited, node); known >= 0) {
        nodes.last().ports = awaited.takeAt(known).ports;
    }
    return true;
}
