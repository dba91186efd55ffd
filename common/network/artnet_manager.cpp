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

}  // namespace

CArtNetManager::CArtNetManager(int universeCount, std::function<ArtNetInputInfo()> input, QObject *parent)
    : QObject(parent), universeCount(universeCount), input(std::move(input)), sentFrames(universeCount) {
    connect(&endpoint, &CUdpEndpoint::datagram, this, &CArtNetManager::OnDatagram);
    listeningEnd.setSingleShot(true);
    connect(&listeningEnd, &QTimer::timeout, this, [this] { listening = false; });
    pollEnd.setSingleShot(true);
    connect(&pollEnd, &QTimer::timeout, this, &CArtNetManager::pollFinished);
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

void CArtNetManager::SetListening(bool always, int forMs) {
    listening = always || forMs > 0;
    listeningEnd.stop();
    if (!always && forMs > 0) {
        listeningEnd.start(forMs);
    }
}

void CArtNetManager::PollNodes(int waitMs) {
    const QByteArray poll = ArtPoll();
    endpoint.SendToAll(poll.constData(), poll.size(), kArtNetPort);
    pollEnd.start(waitMs);
}

QVector<CArtNetNode> CArtNetManager::Nodes() const {
    std::lock_guard lock(nodeLock);
    return nodes;
}

namespace {

int IndexOf(const QVector<CArtNetNode> &nodes, const CArtNetNode &node) {
    const auto found =
        std::find_if(nodes.begin(), nodes.end(), [&node](const CArtNetNode &other) { return other.Equals(node); });
    return found == nodes.end() ? -1 : int(found - nodes.begin());
}

}  // namespace

bool CArtNetManager::HasNode(const CArtNetNode &node) const {
    return IndexOf(Nodes(), node) >= 0;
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
    }
}

void CArtNetManager::RemoveNode(int index) {
    {
        std::lock_guard lock(nodeLock);
        if (index < 0 || index >= nodes.size()) {
            return;
        }
        nodes.remove(index);
    }
    emit nodeDetected();
}

void CArtNetManager::RemoveAllNodes() {
    {
        std::lock_guard lock(nodeLock);
        nodes.clear();
    }
    emit nodeDetected();
}

void CArtNetManager::RemoveDetectedNodes() {
    std::lock_guard lock(nodeLock);
    nodes.erase(std::remove_if(nodes.begin(), nodes.end(), [](const CArtNetNode &node) { return !node.isVirtual; }),
                nodes.end());
}

void CArtNetManager::AddSavedNode(const CArtNetNode &node) {
    savedNodes << node;
}

void CArtNetManager::ClearSavedNodes() {
    savedNodes.clear();
}

void CArtNetManager::StoreNodePorts(int index) {
    const QVector<CArtNetNode> listed = Nodes();
    if (index < 0 || index >= listed.size() || listed[index].isVirtual) {
        return;
    }
    const int saved = IndexOf(savedNodes, listed[index]);
    if (saved < 0) {
        savedNodes << listed[index];
    } else {
        savedNodes[saved].TakeUniverses(listed[index]);
    }
}

void CArtNetManager::UseSavedNodes() {
    {
        std::lock_guard lock(nodeLock);
        for (const CArtNetNode &saved : savedNodes) {
            if (IndexOf(nodes, saved) < 0) {
                nodes << saved;
            }
        }
    }
    savedNodes.clear();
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

void CArtNetManager::OnDatagram(const QByteArray &data, const QHostAddress &from) {
    if (!listening) {
        return;
    }
    switch (ArtNetKindOf(data)) {
        case ArtNetKind::Poll:
            endpoint.Send(ArtPollReply(endpoint.LocalAddress(), hardwareAddress, input(), shortName, longName), from,
                          kArtNetPort);
            break;
        case ArtNetKind::PollReply:
            OnPollReply(data, from);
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
    {
        std::lock_guard lock(nodeLock);
        const auto ofAddress = std::count_if(
            nodes.begin(), nodes.end(), [&](const CArtNetNode &listed) { return listed.address == node->address; });
        if (nodes.size() >= kMaxNodes || ofAddress >= kMaxNodesOfAddress || IndexOf(nodes, *node) >= 0) {
            return;
        }
        const int saved = IndexOf(savedNodes, *node);
        if (saved >= 0) {
            node->TakeUniverses(savedNodes[saved]);
        }
        nodes << *node;
    }
    emit nodeDetected();
}
