/*
 * Moves everything that refers to a DMX channel by address when fixtures are repatched.
 * CChannelMap turns the moved blocks into a table from former to new positions, and
 * MoveChannelUsers runs masks, effect scenes, custom channels, triggers and the layers of levels
 * through it. Each position is looked up once against the state before all moves, so the order of
 * the moves doesn't matter. A position is universe and address in one number.
 */
#include "tarvik/document/patching/channel_moves.h"

#include <QtCore/QHash>
#include <QtCore/QSet>
#include <map>

#include "tarvik/document/patching/patch_entry.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"

namespace {

// Answers for one channel at a time: it moves, stays, or has to go.
class CChannelMap {
public:
    explicit CChannelMap(const std::vector<ChannelMove> &moves) {
        for (const ChannelMove &move : moves) {
            // Ends where either block would leave the universe: with 512 channels, 10 channels
            // from 500 to 505 give 7 pairs, the last one 506 to 511.
            for (int i = 0; i < move.count && std::max(move.fromAddress, move.toAddress) + i < kUniverseChannels; ++i) {
                targets.insert(ChannelPosition(move.fromUniverse, move.fromAddress + i),
                               ChannelPosition(move.toUniverse, move.toAddress + i));
                taken.insert(ChannelPosition(move.toUniverse, move.toAddress + i));
            }
        }
    }

    /// For whatever has a universe and an address. False when it has to go, since a fixture has moved there to which it
    /// doesn't belong.
    template <class Channel>
    bool Move(Channel &channel) const {
        const int position = ChannelPosition(channel.universe, channel.address);
        // If 0 to 9 move to 10 to 19, channel 3 becomes 13, and what was at 13 gets -1 and goes.
        // If the two blocks swap, 13 has a target of its own and becomes 3.
        const int target = targets.value(position, taken.contains(position) ? -1 : position);
        if (target >= 0) {
            channel.universe = target / kUniverseChannels;
            channel.address = target % kUniverseChannels;
        }
        return target >= 0;
    }

    void MoveAll(std::vector<Mask::Channel> &channels) const {
        std::vector<Mask::Channel> moved;
        for (Mask::Channel channel : channels) {
            if (Move(channel)) {
                moved.push_back(channel);
            }
        }
        channels = std::move(moved);
    }

    /// `usual` stays behind.
    void MoveLevels(Layer &layer, quint8 usual = 0) const {
        const auto at = [](auto &levels, int position) -> auto & {
            return levels[size_t(position / kUniverseChannels)][size_t(position % kUniverseChannels)];
        };
        const Layer before = layer;
        for (auto move = targets.begin(); move != targets.end(); ++move) {
            // All sources are reset before any target is written, for a position can be both: with
            // moves 0 to 5 and 5 to 10, resetting 5 afterwards would wipe the level that came from
            // 0. The levels are read from the copy for the same reason.
            at(layer, move.key()) = usual;
        }
        for (auto move = targets.begin(); move != targets.end(); ++move) {
            at(layer, move.value()) = at(before, move.key());
        }
    }

    void MoveAddresses(CCustomChannel &fader) const {
        // Addresses of one universe may end up in several, so they are grouped anew. A universe
        // without any left drops out.
        std::map<int, QVector<int>> byUniverse;
        for (const CCustomChannel::Addresses &listed : fader.universes) {
            for (const int address : listed.addresses) {
                Mask::Channel channel{listed.universe, address};
                if (Move(channel)) {
                    byUniverse[channel.universe].append(channel.address);
                }
            }
        }
        fader.universes.clear();
        for (const auto &[universe, addresses] : byUniverse) {
            fader.universes.push_back({universe, addresses});
        }
    }

private:
    QHash<int, int> targets;  // positions
    QSet<int> taken;          // all targets
};

}  // namespace

void MoveChannelUsers(CShow &show, const std::vector<ChannelMove> &moves) {
    const CChannelMap map(moves);
    ShowContent &content = show.Content();
    for (const auto &mask : content.masks) {
        map.MoveAll(mask->channels);
    }
    // Running instances have levels of their own and must follow as well.
    for (const auto *scenes : {&content.effectScenes, &content.runningEffectScenes}) {
        for (const auto &scene : *scenes) {
            map.MoveAll(scene->dmxLevels);
        }
    }
    map.MoveAll(content.saDimmerChoices);
    for (const auto &fader : content.customChannels) {
        map.MoveAddresses(*fader);
    }
    // Backwards, since Take removes the trigger at i.
    for (int i = content.channelTriggers.Count() - 1; i >= 0; --i) {
        ChannelTrigger &trigger = *content.channelTriggers.At(i);
        // Taken before Move, which changes the trigger in place.
        const int before = ChannelPosition(trigger.universe, trigger.address);
        const bool stays = map.Move(trigger);
        if (stays && ChannelPosition(trigger.universe, trigger.address) == before) {
            continue;
        }
        if (!stays) {
            content.channelTriggers.Take(i);
        }
        GetDesk().state.triggerChanges.Add();
    }
    CLevelLayers &layers = show.layers;
    for (Layer *layer : {&layers.liveLevels, &layers.liveMarks, &layers.sceneEditLevels, &layers.sceneEditMarks,
                         &layers.maskLevels, &layers.maskMarks}) {
        map.MoveLevels(*layer);
    }
    // An address left behind returns to enabled: at 0, a live level set there later wouldn't reach
    // the output.
    map.MoveLevels(layers.liveEnable, 1);
}
