#include "common/dmx/artnet_output.h"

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
