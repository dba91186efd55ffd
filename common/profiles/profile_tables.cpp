/*
 * Groups the channels of a mode into pan/tilt pairs, colour heads, dimmers and others, and then
 * finds the nth channel of a type in these groups. The builder walks the mode once in DMX order;
 * whites and unpaired pans or tilts wait until the heads and pairs are known. Building also
 * changes the mode: it sets indexes, clips beam lists and may add presets. The links between
 * 16-bit halves must be resolved before. The tables point into the mode, so they have to be built
 * again once channels are deleted or regrouped.
 */
#include "common/profiles/profile_tables.h"

#include <algorithm>
#include <deque>

#include "common/profiles/profile_policy.h"

namespace {

using Channels = std::deque<CProfileChannel *>;

ChannelSlot SlotOf(CProfileChannel *channel) {
    // Only a coarse half brings its partner along. Build skips fine halves, so this is how they
    // get into the tables.
    return {channel, channel->msb ? channel->pair : nullptr};
}

struct ColorPlace {
    ColorModel model;
    int component;
};

/// Where a colour type belongs; the types stand in the order of the models.
bool FindColorPlace(int type, ColorPlace &place) {
    // The difference later indexes an array of three, so the types of each model must be
    // consecutive: Red gives component 0 and Blue 2.
    if (type >= ChannelType::Red && type <= ChannelType::Blue) {
        place = {ColorModel::Rgb, type - ChannelType::Red};
    } else if (type >= ChannelType::Cyan && type <= ChannelType::Yellow) {
        place = {ColorModel::Cmy, type - ChannelType::Cyan};
    } else if (type >= ChannelType::Hue && type <= ChannelType::Value) {
        place = {ColorModel::Hsv, type - ChannelType::Hue};
    } else {
        return false;
    }
    return true;
}

/// The three kinds of white light that a head may have beside its colour.
struct WhiteKind {
    int type;
    // The member pointers let the same code fill the slot and set the flag of whichever kind it is
    // given.
    ChannelSlot ColorHead::*slot;
    bool ProfileTables::*present;
};
constexpr WhiteKind kWhiteKinds[] = {
    {ChannelType::White, &ColorHead::white, &ProfileTables::headsHaveWhite},
    {ChannelType::HotWhite, &ColorHead::hotWhite, &ProfileTables::headsHaveHotWhite},
    {ChannelType::Uv, &ColorHead::uv, &ProfileTables::headsHaveUv},
};
// Sizes the lists of waiting whites and bounds the loops, so it must match the rows of
// kWhiteKinds.
constexpr int kWhiteKindCount = 3;

// Good for one Build, which moves the tables out.
class TablesBuilder {
public:
    // A count of 0 becomes 1, so that ClipBeams keeps beam 0 for a profile without beam positions.
    TablesBuilder(CProfileChannelList &mode, int beamCount, const ProfilePolicy &policy)
        : mode(mode), beamCount(std::max(1, beamCount)), policy(policy) {}

    ProfileTables Build() {
        int position = 0;
        for (const auto &channel : mode) {
            channel->index = position++;
            // The order matters: UpdateMultiBeam counts the clipped beams, and Sort chooses
            // between shared and plain lists by its result.
            ClipBeams(*channel);
            channel->UpdateMultiBeam(beamCount);
            if (!channel->lsb) {
                Sort(*channel);
            }
        }
        // Whites need the complete lists of heads, and leftovers the complete lists of pairs. The
        // shared lists may only be swapped after that, because both steps still tell shared from
        // plain ones, and the 16-bit checks look at the final lists.
        PlaceWhites();
        AddLeftovers(pans, &PanTiltPair::pans, PresetType::Pan);
        AddLeftovers(tilts, &PanTiltPair::tilts, PresetType::Tilt);
        UsePlainLists();
        tables.heads16Bit = AreHeads16Bit();
        tables.pairs16Bit = ArePairs16Bit();
        return std::move(tables);
    }

private:
    void ClipBeams(CProfileChannel &channel) const {
        // A channel whose listed beams all lie outside ends up with an empty list, which stands
        // for all beams.
        const auto outside = [this](int beam) { return beam < 0 || beam >= beamCount; };
        channel.beams.erase(std::remove_if(channel.beams.begin(), channel.beams.end(), outside), channel.beams.end());
    }

    void Sort(CProfileChannel &channel) {
        ColorPlace place;
        if (channel.type == ChannelType::Pan || channel.type == ChannelType::Tilt) {
            (channel.type == ChannelType::Pan ? pans : tilts).push_back(&channel);
            // Trying after every channel means that at most one pair can be complete, and that
            // only pans or only tilts are left waiting at the end.
            AddPair();
        } else if (FindColorPlace(channel.type, place)) {
            auto &components = colors[static_cast<size_t>(place.model)];
            components[static_cast<size_t>(place.component)].push_back(&channel);
            AddHead(place.model, components);
        } else if (const int kind = WhiteKindOf(channel.type); kind >= 0) {
            (channel.multiBeam ? sharedWhites : whites)[static_cast<size_t>(kind)].push_back(&channel);
        } else {
            AddOther(channel);
        }
    }

    int WhiteKindOf(int type) const {
        for (int kind = 0; kind < kWhiteKindCount; ++kind) {
            // A white type that the policy does not know yields -1, and Sort then files the
            // channel under the others.
            if (kWhiteKinds[kind].type == type && type <= policy.lastChannelType) {
                return kind;
            }
        }
        return -1;
    }

    static CProfileChannel *TakeFirst(Channels &channels) {
        CProfileChannel *first = channels.front();
        channels.pop_front();
        return first;
    }

    void AddPair() {
        if (pans.empty() || tilts.empty()) {
            return;
        }
        // The first waiting pan meets the first waiting tilt, so the order Pan, Pan, Tilt, Tilt
        // joins channels 1 with 3 and 2 with 4. The pair is shared only if both halves act on
        // several beams.
        CProfileChannel *pan = TakeFirst(pans);
        CProfileChannel *tilt = TakeFirst(tilts);
        auto &pairs = pan->multiBeam && tilt->multiBeam ? tables.sharedPairs : tables.pairs;
        pairs.push_back({{WithPreset(pan, PresetType::Pan)}, {WithPreset(tilt, PresetType::Tilt)}});
    }

    static PanTiltChannel WithPreset(CProfileChannel *channel, int presetType) {
        // The preset may stay null: a channel without presets, or without a large enough first
        // gap, gets none.
        CProfilePreset *preset = channel->FindPresetOfType(presetType);
        if (!preset) {
            preset = channel->AddPresetInFreeRange(presetType);
        }
        return {SlotOf(channel), preset};
    }

    void AddHead(ColorModel model, std::array<Channels, 3> &components) {
        if (std::any_of(components.begin(), components.end(), [](const Channels &list) { return list.empty(); })) {
            return;
        }
        ColorHead head;
        bool shared = true;
        for (size_t i = 0; i < components.size(); ++i) {
            // The channels leave the waiting lists even if the head is dropped below; otherwise
            // they would mix with the components of the next head.
            head.color[i] = SlotOf(TakeFirst(components[i]));
            shared = shared && head.color[i].channel->multiBeam;
        }
        // A fixture mixes its colours in one way; the channels of another way would only work against it.
        if (HasHeads() && model != tables.colorModel) {
            return;
        }
        // The first complete head fixes the model. With red, green and blue on channels 1 to 3 and
        // cyan, magenta and yellow on 4 to 6, only the first three form a head.
        tables.colorModel = model;
        (shared ? tables.sharedHeads : tables.heads).push_back(head);
    }

    bool HasHeads() const { return !tables.heads.empty() || !tables.sharedHeads.empty(); }

    void PlaceWhites() {
        // Whites are attached only to red, green and blue heads. Without such heads, the policy
        // decides whether they get cells at all.
        const bool ownCells = !HasHeads() || tables.colorModel != ColorModel::Rgb;
        if (ownCells && !policy.ownWhiteCells) {
            return;
        }
        for (size_t kind = 0; kind < kWhiteKindCount; ++kind) {
            if (ownCells) {
                AddOwnCells(kWhiteKinds[kind], sharedWhites[kind], tables.sharedHeads);
                AddOwnCells(kWhiteKinds[kind], whites[kind], tables.heads);
            } else {
                AttachToHeads(kWhiteKinds[kind], sharedWhites[kind], whites[kind]);
            }
        }
    }

    void AddOwnCells(const WhiteKind &kind, const Channels &channels, std::vector<ColorHead> &heads) {
        if (channels.empty()) {
            return;
        }
        // Kinds share cells by position: four whites and two UV channels make four cells, and the
        // first two hold both. Cells added here have no colour channels.
        if (heads.size() < channels.size()) {
            heads.resize(channels.size());
        }
        for (size_t i = 0; i < channels.size(); ++i) {
            heads[i].*kind.slot = SlotOf(channels[i]);
        }
        tables.*kind.present = true;
    }

    /// Each head gets its white channel, or none does.
    void AttachToHeads(const WhiteKind &kind, const Channels &shared, const Channels &single) {
        // The numbers must match exactly, because the nth white goes to the nth head.
        const bool fitsHeads = !single.empty() && single.size() == tables.heads.size();
        if (!shared.empty() && shared.size() == tables.sharedHeads.size()) {
            for (size_t i = 0; i < shared.size(); ++i) {
                ColorHead &head = tables.sharedHeads[i];
                // Returning here can leave earlier slots filled while the flag stays unset.
                // Readers must therefore test the flag before they use a slot.
                if (!DrivesSameBeams(*shared[i], *head.color[0].channel)) {
                    return;
                }
                head.*kind.slot = SlotOf(shared[i]);
            }
            // Where plain heads exist too, the shared whites alone are not enough; the single ones
            // below then set the flag.
            tables.*kind.present = tables.heads.empty();
        }
        if (!fitsHeads) {
            return;
        }
        for (size_t i = 0; i < single.size(); ++i) {
            tables.heads[i].*kind.slot = SlotOf(single[i]);
        }
        tables.*kind.present = true;
    }

    static bool DrivesSameBeams(const CProfileChannel &white, const CProfileChannel &color) {
        const auto driven = [&color](int beam) {
            return std::find(color.beams.begin(), color.beams.end(), beam) != color.beams.end();
        };
        // The order of the beams does not matter: 0, 1 matches 1, 0. Two empty lists match as
        // well, but an empty list does not match one that names each beam.
        return white.beams.size() == color.beams.size() && std::all_of(white.beams.begin(), white.beams.end(), driven);
    }

    /// Channels without a partner join the pairs in turn.
    void AddLeftovers(const Channels &channels, std::vector<PanTiltChannel> PanTiltPair::*axis, int presetType) {
        // Shared and plain pairs take turns separately. Three leftover pans over two pairs go to
        // the first, the second and the first again; without a pair of their sort they become
        // other channels.
        size_t nextShared = 0;
        size_t next = 0;
        for (CProfileChannel *channel : channels) {
            auto &pairs = channel->multiBeam ? tables.sharedPairs : tables.pairs;
            size_t &turn = channel->multiBeam ? nextShared : next;
            if (pairs.empty()) {
                AddOther(*channel);
            } else {
                (pairs[turn++ % pairs.size()].*axis).push_back(WithPreset(channel, presetType));
            }
        }
    }

    void AddOther(CProfileChannel &channel) {
        tables.others.push_back(SlotOf(&channel));
        channel.NumberPresets();
        // The type indexes typeCount, so one outside the known range must not get there. Only
        // channels that reach this function are numbered.
        if (channel.type >= 0 && channel.type < ChannelType::Count) {
            channel.typeIndex = tables.typeCount[static_cast<size_t>(channel.type)]++;
        }
        if (channel.IsColorDimmer() && !channel.multiBeam) {
            tables.colorDimmers.push_back(&channel);
        }
        if (!channel.IsDimmer()) {
            return;
        }
        // A dimmer without presets gets one over the full range. One that has presets, but none of
        // the dimmer type, is left out of the dimmer lists.
        CProfilePreset *preset = channel.presets.IsEmpty() ? channel.AddDimmerPreset(0, 255, true)
                                                           : channel.FindPresetOfType(PresetType::Dimmer);
        if (preset) {
            (channel.multiBeam ? tables.sharedDimmers : tables.dimmers).push_back({&channel, preset});
        }
    }

    void UsePlainLists() {
        // Code that reads the plain lists then also finds groups that act on several beams: a
        // single head for all beams moves to heads and leaves sharedHeads empty.
        if (tables.heads.empty()) {
            tables.heads.swap(tables.sharedHeads);
        }
        if (tables.pairs.empty()) {
            tables.pairs.swap(tables.sharedPairs);
        }
        if (tables.dimmers.empty()) {
            tables.dimmers.swap(tables.sharedDimmers);
        }
    }

    bool AreHeads16Bit() const {
        // An empty slot passes, since cells made for whites alone have no colour channels.
        const auto is16Bit = [](const ChannelSlot &slot) { return !slot.channel || slot.fine; };
        return !tables.heads.empty() &&
               std::all_of(tables.heads.begin(), tables.heads.end(), [&](const ColorHead &head) {
                   return std::all_of(head.color.begin(), head.color.end(), is16Bit) &&
                          std::all_of(std::begin(kWhiteKinds), std::end(kWhiteKinds), [&](const WhiteKind &kind) {
                              // A slot may be filled although its kind does not count, so the flag
                              // is tested first.
                              return !(tables.*kind.present) || is16Bit(head.*kind.slot);
                          });
               });
    }

    bool ArePairs16Bit() const {
        const auto all16Bit = [](const std::vector<PanTiltChannel> &channels) {
            return std::all_of(channels.begin(), channels.end(), [](const PanTiltChannel &one) { return one.fine; });
        };
        const auto is16Bit = [&](const PanTiltPair &pair) { return all16Bit(pair.pans) && all16Bit(pair.tilts); };
        // all_of accepts an empty list, hence the separate test; having no shared pairs does no
        // harm.
        return !tables.pairs.empty() && std::all_of(tables.pairs.begin(), tables.pairs.end(), is16Bit) &&
               std::all_of(tables.sharedPairs.begin(), tables.sharedPairs.end(), is16Bit);
    }

    CProfileChannelList &mode;
    const int beamCount;
    const ProfilePolicy &policy;
    ProfileTables tables;

    // Channels that wait for the others of their pair or head.
    Channels pans;
    Channels tilts;
    // By colour model, then by component; the oldest channel is taken first.
    std::array<std::array<Channels, 3>, 3> colors;
    std::array<Channels, kWhiteKindCount> whites;
    std::array<Channels, kWhiteKindCount> sharedWhites;
};

}  // namespace

ProfileTables ProfileTables::Build(CProfileChannelList &mode, int beamCount, const ProfilePolicy &policy) {
    return TablesBuilder(mode, beamCount, policy).Build();
}

CProfileChannel *ProfileTables::GetChannelOfType(int type, int n) const {
    if (n < 0) {
        return nullptr;
    }
    ColorPlace place;
    if (FindColorPlace(type, place)) {
        const ColorHead *head = GetHead(n);
        return head ? head->color[static_cast<size_t>(place.component)].channel : nullptr;
    }
    for (const WhiteKind &kind : kWhiteKinds) {
        // Without the flag, the search goes on to the others, where whites unknown to the policy
        // are.
        if (kind.type != type || !(this->*kind.present)) {
            continue;
        }
        const ColorHead *head = GetHead(n);
        return head ? (head->*kind.slot).channel : nullptr;
    }
    if (type == ChannelType::Pan || type == ChannelType::Tilt) {
        const auto axis = type == ChannelType::Pan ? &PanTiltPair::pans : &PanTiltPair::tilts;
        for (const auto *list : {&sharedPairs, &pairs}) {
            for (const PanTiltPair &pair : *list) {
                // A pair can hold several channels of an axis, so n shrinks by what each pair has.
                // With one pan in a shared pair and two in the first plain pair, n = 2 becomes 1
                // and finds the second of those two. What remains of n counts on through the
                // others.
                const int count = static_cast<int>((pair.*axis).size());
                if (n < count) {
                    return (pair.*axis)[static_cast<size_t>(n)].channel;
                }
                n -= count;
            }
        }
    }
    for (const ChannelSlot &other : others) {
        // n only goes down for channels of the type, because the comparison before it stops the
        // test.
        if (other.channel->type == type && n-- == 0) {
            return other.channel;
        }
    }
    return nullptr;
}

const ColorHead *ProfileTables::GetHead(int n) const {
    // Shared heads come first: with one shared and four plain heads, 0 is the shared one, 1 to 4
    // are the plain ones, and 5 gives null.
    const int shared = static_cast<int>(sharedHeads.size());
    if (n >= 0 && n < shared) {
        return &sharedHeads[static_cast<size_t>(n)];
    }
    const int count = static_cast<int>(heads.size());
    return n >= shared && n < shared + count ? &heads[static_cast<size_t>(n - shared)] : nullptr;
}

bool HasSeveralOfType(const CProfileChannelList &mode, int type) {
    // Fine halves do not count, so a 16-bit pair is one channel.
    const auto counts = [type](const auto &channel) { return channel->type == type && !channel->lsb; };
    return HasPresetButtons(type) && std::count_if(mode.begin(), mode.end(), counts) > 1;
}
