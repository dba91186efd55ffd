/*
 * Sends DMX frames to Art-Net and remembers who got them. Send serves either the used universes to
 * the whole network or the ports of each known node, and marks these targets as served. SendDark
 * then finds the targets without a mark, lets them have dark frames until their count runs out,
 * and clears the marks for the next frame. So serving has to come before darkening in each frame.
 */
#include "common/dmx/artnet_output.h"

#include <algorithm>
#include <memory>

#include "common/base/erase_if.h"
#include "common/base/universe.h"
#include "common/network/artnet_manager.h"

namespace {

constexpr size_t kUsualTargets = 512;  // so that nothing is allocated between two frames

/// Receivers hold the last frame that they got. So whoever falls silent, for whatever reason, gets dark ones for a
/// while.
class CArtNetOutput {
public:
    CArtNetOutput(CArtNetManager &manager, std::function<bool(int)> isUsed)
        : manager(manager), isUsed(std::move(isUsed)) {
        targets.reserve(kUsualTargets);
    }

    void Send(const UniverseBank &frame, int count, const DmxPassSettings &settings) {
        if (!manager.IsOpen()) {
            targets.clear();  // they keep their light until the network is back
            return;
        }
        // With Art-Net off neither branch runs, so all remembered targets count as silent and go
        // dark.
        if (settings.artNet && settings.artNetByUniverse) {
            SendByUniverse(frame, count);
        } else if (settings.artNet) {
            SendByNode(frame, count);
        }
        // As many frames as fit into kLastLookMs: a period of 25 ms gives 2000 / 25 = 80. The
        // inner limit prevents a division by zero, the outer one leaves at least one dark frame
        // for periods above 2000.
        const bool hasDark = SendDark(std::max(kLastLookMs / std::max(settings.artNetPeriodMs, 1), 1));
        if (settings.artNet || hasDark) {
            manager.EndFrame(settings.artNetSync);
        }
    }

private:
    struct Target {
        QHostAddress node;  ///< null for the whole network
        int port, physical;
        bool isServed;   ///< in this frame
        int darkFrames;  ///< that are still to come when it falls silent

        // A null node on either side matches any node. Port 3 to the whole network reaches port 3
        // of node A, but port 3 of A has nothing to do with port 3 of B.
        bool Reaches(const Target &other) const {
            return port == other.port && (node.isNull() || other.node.isNull() || node == other.node);
        }
    };

    void SendByUniverse(const UniverseBank &frame, int count) {
        for (int universe = 0; universe < count; ++universe) {
            if (isUsed(universe)) {
                Serve(toAll, universe, 0, frame, universe);
            }
        }
    }

    void SendByNode(const UniverseBank &frame, int count) {
        for (const CArtNetNode &node : manager.Receivers()) {
            for (int port = 0; port < node.GetNbPorts(); ++port) {
                const int universe = node.GetPort(port).universe;
                // A port that is skipped here gets no mark, so it goes dark if it was served
                // before.
                if (universe >= 0 && universe < count) {
                    Serve(node.address, node.GetPort(port).address, port, frame, universe);
                }
            }
        }
    }

    void Serve(const QHostAddress &node, int port, int physical, const UniverseBank &frame, int universe) {
        // The reference holds only until the next Find, which may move the vector.
        Target &target = Find(node, port, physical);
        if (target.isServed) {
            return;  // several sockets of a node may have one port address
        }
        quint8 levels[kUniverseChannels];
        frame.Get(universe, levels);
        manager.SendPort(node, port, physical, levels);
        target.isServed = true;
    }

    /// Each frame has the same order, so the next one is mostly right.
    Target &Find(const QHostAddress &node, int port, int physical) {
        // Starts behind the last hit and wraps round: with 4 targets and next = 3 it tries 3, 0,
        // 1, 2. The modulo also brings `next` back into range after targets were erased.
        for (size_t i = 0; i < targets.size(); ++i) {
            const size_t at = (next + i) % targets.size();
            if (targets[at].port == port && targets[at].node == node) {
                next = at + 1;
                return targets[at];
            }
        }
        next = 0;
        return targets.emplace_back(Target{node, port, physical, false, 0});
    }

    bool SendDark(int darkFrames) {
        bool hasSilent = false;
        for (Target &target : targets) {
            // Served targets get a full count each time; silent ones keep what Darken has left
            // them.
            target.darkFrames = target.isServed ? darkFrames : target.darkFrames;
            hasSilent = hasSilent || !target.isServed;
        }
        // While nodes are due no dark frame is sent, and none is counted either.
        if (hasSilent && !manager.AreNodesDue()) {
            Darken();
        }
        for (Target &target : targets) {
            target.isServed = false;
        }
        return hasSilent;
    }

    void Darken() {
        constexpr quint8 kDark[kUniverseChannels] = {};
        for (Target &target : targets) {
            // After a change from nodes to the whole network the old targets are silent, but their
            // ports are still lit by the new ones. Darkness sent there would make them flicker.
            const bool isReached = std::any_of(targets.begin(), targets.end(), [&target](const Target &other) {
                return other.isServed && other.Reaches(target);
            });
            if (!target.isServed && !isReached) {
                manager.SendPort(target.node, target.port, target.physical, kDark);
            }
            // Takes 1 from silent targets and 0 from served ones, also where no dark frame was
            // sent because another target reaches the port.
            target.darkFrames -= !target.isServed;
        }
        EraseIf(targets, [](const Target &target) { return target.darkFrames <= 0; });
    }

    CArtNetManager &manager;
    const std::function<bool(int)> isUsed;
    const QHostAddress toAll;  // making one allocates
    std::vector<Target> targets;
    size_t next = 0;
};

}  // namespace

DmxEngine::ArtNetSender MakeArtNetSender(CArtNetManager &manager, std::function<bool(int)> isUsed) {
    // Copies of a std::function copy what it captured, so they share one output and its list of
    // targets.
    return [output = std::make_shared<CArtNetOutput>(manager, std::move(isUsed))](const UniverseBank &frame, int count,
                                                                                  const DmxPassSettings &settings) {
        output->Send(frame, count, settings);
    };
}
