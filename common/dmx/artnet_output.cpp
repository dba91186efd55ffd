#include "common/dmx/artnet_output.h"

#include <algorithm>

#include "common/base/universe.h"
#include "common/network/artnet_manager.h"

namespace {

void SendByUniverse(CArtNetManager &manager, const UniverseBank &frame, int count,
                    const std::function<bool(int)> &isUsed) {
    quint8 levels[kUniverseChannels];
    for (int universe = 0; universe < count; ++universe) {
        if (!isUsed(universe)) {
            continue;
        }
        frame.Get(universe, levels);
        manager.SendUniverse(universe, levels);
    }
}

bool HasPort(const QVector<CArtNetNode> &nodes, const QHostAddress &address, int portAddress) {
    return std::any_of(nodes.begin(), nodes.end(), [&](const CArtNetNode &node) {
        return node.address == address &&
               std::any_of(node.ports.begin(), node.ports.end(),
                           [portAddress](const CArtNetPort &port) { return port.address == portAddress; });
    });
}

void SendByNode(CArtNetManager &manager, const UniverseBank &frame, int count) {
    quint8 levels[kUniverseChannels];
    const QVector<CArtNetNode> nodes = manager.Nodes();
    for (const CArtNetNode &node : nodes) {
        for (int port = 0; port < node.GetNbPorts(); ++port) {
            const int universe = node.GetPort(port).universe;
            if (universe < 0 || universe >= count) {
                continue;
            }
            frame.Get(universe, levels);
            manager.SendNodePort(node, port, levels);
        }
    }
    constexpr quint8 kDark[kUniverseChannels] = {};
    for (const CArtNetNode &node : manager.LeavingNodes()) {
        for (int port = 0; port < node.GetNbPorts(); ++port) {
            if (!HasPort(nodes, node.address, node.GetPort(port).address)) {
                manager.SendNodePort(node, port, kDark);
            }
        }
    }
}

}  // namespace

DmxEngine::ArtNetSender MakeArtNetSender(CArtNetManager &manager, std::function<bool(int)> isUsed) {
    return [&manager, isUsed](const UniverseBank &frame, int count, const DmxPassSettings &settings) {
        if (!manager.IsOpen()) {
            return;
        }
        if (settings.artNetByUniverse) {
            SendByUniverse(manager, frame, count, isUsed);
        } else {
            SendByNode(manager, frame, count);
        }
        manager.EndFrame(settings.artNetSync);
    };
}
