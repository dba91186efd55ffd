/*
 * Keeps one fixture's levels for a step and merges them into the output of its universe. Levels
 * come in through the setters and loaders, which write into the step's block from `first` on; most
 * of these also mark channels in the scene's `active` marks. Write() then builds a short-lived
 * CFixtureMerge, which puts the levels, dimmed if the scene asks for it, into active channels and
 * applies black-out, beam-on or live colour last. These switches note their channels in the
 * scene's `forced` marks, which Write() has cleared for the fixture beforehand. Merging reads the
 * cached universe and address, so UpdatePlace() must follow a change of the patch before the next
 * Write().
 */
#include "tarvik/model/fixture_level_writer.h"

#include <algorithm>
#include <array>

#include "common/base/color_math.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/color_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixture.h"
#include "tarvik/model/fixture_profile_data.h"
#include "tarvik/model/head_levels.h"
#include "tarvik/model/options_store.h"
#include "tarvik/model/scene.h"

namespace {

/// What the black-out and beam-on switches of a scene do to a channel.
enum class Light { None, Emits, Lets, Absorbs };

/// A channel that emits goes from 0 to 255; one that lets the beam through opens at its default preset; cyan, magenta
/// and yellow take light away.
constexpr Light LightOfType(int type) {
    switch (type) {
        case ChannelType::Red:
        case ChannelType::Green:
        case ChannelType::Blue:
        case ChannelType::White:
        case ChannelType::ColorDimmer:
        case ChannelType::Hue:
        case ChannelType::Saturation:
        case ChannelType::Value:
            return Light::Emits;
        case ChannelType::Dimmer:
        case ChannelType::Iris:
        case ChannelType::Zoom:
        case ChannelType::Shutter:
        case ChannelType::Lamp:
            return Light::Lets;
        case ChannelType::Cyan:
        case ChannelType::Magenta:
        case ChannelType::Yellow:
            return Light::Absorbs;
        // Types not named above keep their merged level under black-out and beam-on.
        default:
            return Light::None;
    }
}

quint8 OpenLevel(const CProfileChannel &channel) {
    switch (LightOfType(channel.type)) {
        // A profile without a default preset for the channel opens it fully.
        case Light::Lets: {
            const CProfilePreset *preset = channel.FindDefaultPreset();
            return preset ? preset->dmxDefault : 255;
        }
        case Light::Absorbs:
            return 0;
        default:
            return 255;
    }
}

// Cyan, magenta and yellow block light when full, so they go dark at 255 and the others at 0.
quint8 DarkLevel(const CProfileChannel &channel) {
    return LightOfType(channel.type) == Light::Absorbs ? 255 : 0;
}

}  // namespace

/// Writes one fixture's levels into the channels that it has in a universe, as the scene's priority says.
class CFixtureMerge {
public:
    // Keeps references to the writer and the universe, so it must not outlive them. `count` is cut
    // at the end of the universe: 5 channels that start at kUniverseChannels - 2 give 2.
    CFixtureMerge(const CFixtureLevelWriter &writer, Levels &universe)
        : writer(writer),
          scene(*writer.step->scene),
          active(scene.active.Row(writer.universe)),
          out(universe.data() + writer.address),
          count(std::min<int>(writer.count, kUniverseChannels - writer.address)),
          replaces(scene.priority != 0) {
        // The copy must be taken before the first Put(). A channel that this merge writes twice is
        // then compared with what earlier writers left, not with its own first value: over 100,
        // writing 200 and then 150 ends at 150.
        std::copy_n(out, count, before.begin());
    }

    void WriteLevels();
    void WriteDimmed(int dimmer);
    void WriteSwitches();

private:
    // The row may be null, and then no channel counts as active. The index is tested first because
    // `active` ends with the universe.
    bool IsActive(int index) const { return index < count && active && (*active)[size_t(writer.address + index)]; }
    bool IsActive(const ChannelSlot &slot) const { return slot.channel && IsActive(slot.channel->index); }

    /// The other writers of the scene came before: what they left counts only where the higher level wins.
    bool Put(int index, quint8 level) {
        // With priority 0 an earlier 180 beats a new 120 and Put() returns false; with another
        // priority the 120 is written, and so would be a 0. Equal levels count as written.
        if (!IsActive(index) || (!replaces && before[size_t(index)] > level))
            return false;
        out[index] = level;
        return true;
    }
    // Tests neither the range nor the active marks, so the index has to be below `count`.
    void Force(int index, quint8 level) {
        out[index] = level;
        writer.step->scene->forced.Set(writer.universe, writer.address + index);
    }
    void WriteLiveColor(const ProfileTables &tables);

    const CFixtureLevelWriter &writer;
    const CScene &scene;
    const Levels *active;
    quint8 *out;
    int count;
    bool replaces;
    Levels before;  // the first `count` levels as they were
};

void CFixtureMerge::WriteLevels() {
    for (int i = 0; i < count; ++i)
        Put(i, writer.Level(i));
}

// Dimmers and colour heads go first, scaled, and are ticked in `done`; the last loop writes what
// is left at its plain level.
void CFixtureMerge::WriteDimmed(int dimmer) {
    std::array<bool, kUniverseChannels> done;
    // The array starts uninitialised. The first `count` entries are filled because no others are
    // read.
    std::fill_n(done.begin(), count, false);
    const auto put = [&](int index, quint8 level) {
        // Ticked even if Put() then refuses the level. Over an earlier 150, a level of 200 dimmed
        // to 100 loses, and without the tick the last loop would put the full 200 there.
        if (index < count)
            done[size_t(index)] = true;
        Put(index, level);
    };

    const ProfileTables &tables = writer.Profile()->tables;
    for (const DimmerChannel &dimmerChannel : tables.dimmers) {
        quint8 level = writer.Level(dimmerChannel.channel->index);
        DimLevel(level, dimmer);
        put(dimmerChannel.channel->index, level);
    }
    for (const ColorHead &head : tables.heads) {
        const int c1 = head.color[0].channel->index, c2 = head.color[1].channel->index,
                  c3 = head.color[2].channel->index;
        // The three components are dimmed together, as DimColor() works on the whole colour, so
        // one active channel is enough to start. Put() still holds back those that aren't active.
        if (IsActive(c1) || IsActive(c2) || IsActive(c3)) {
            quint8 levels[3] = {writer.Level(c1), writer.Level(c2), writer.Level(c3)};
            DimColor(levels[0], levels[1], levels[2], dimmer);
            put(c1, levels[0]);
            put(c2, levels[1]);
            put(c3, levels[2]);
        }
        if (tables.headsHaveWhite && IsActive(head.white)) {
            quint8 level = writer.Level(head.white.channel->index);
            DimLevel(level, dimmer);
            put(head.white.channel->index, level);
        }
    }
    // Channels of a head that was passed over arrive here unticked, but they aren't active, so
    // Put() refuses them.
    for (int i = 0; i < count; ++i)
        if (!done[size_t(i)])
            Put(i, writer.Level(i));
}

void CFixtureMerge::WriteSwitches() {
    const CFixtureProfileData *profile = writer.Profile();
    // Black-out wins when both switches are on, and either of them keeps the live colour from
    // being applied.
    if (scene.blackOut || scene.beamOn) {
        // A single channel without a profile goes to 0 at black-out; beam-on leaves it alone, as
        // its type isn't known.
        if (!profile && scene.blackOut)
            Force(0, 0);
        if (!profile || !profile->Mode())
            return;
        // These levels ignore both the active marks and the priority. A dimmer whose default
        // preset has 200 gets 200 for beam-on and 0 for black-out, a cyan channel 0 and 255.
        for (const auto &channel : *profile->Mode())
            if (channel->index < count && LightOfType(channel->type) != Light::None)
                Force(channel->index, scene.blackOut ? DarkLevel(*channel) : OpenLevel(*channel));
    } else if (scene.liveColor && profile) {
        WriteLiveColor(profile->tables);
    }
}

void CFixtureMerge::WriteLiveColor(const ProfileTables &tables) {
    // The scene keeps its colour as red, green and blue; it is converted once, as all heads of a
    // profile share one colour model.
    quint8 levels[3] = {scene.color.red, scene.color.green, scene.color.blue};
    ConvertToModel(tables.colorModel, levels[0], levels[1], levels[2]);
    const auto put = [this](const ChannelSlot &slot, quint8 level) {
        // Unlike the other switches, the live colour respects active marks and priority. Force()
        // writes the same level again, but adds the mark in `forced`.
        if (slot.channel && Put(slot.channel->index, level))
            Force(slot.channel->index, level);
    };
    for (const ColorHead &head : tables.heads) {
        for (size_t i = 0; i < 3; ++i)
            put(head.color[i], levels[i]);
        // The scene's white belongs to a red, green and blue mix; with other models the white
        // channel keeps its merged level.
        if (tables.headsHaveWhite && tables.colorModel == ColorModel::Rgb)
            put(head.white, scene.color.white);
    }
}

// `first` and `count` stay 0 here; the levels get their room in the step's block later.
CFixtureLevelWriter::CFixtureLevelWriter(CStepRenderer &step, CFixture &fixture) : step(&step), fixture(&fixture) {
    UpdatePlace();
}

// Needs the profile's tables to be built already, because `hasPairs` comes from the fade table. A
// quint8 is enough for the universe, as there are at most kMaxUniverses, 128.
void CFixtureLevelWriter::UpdatePlace() {
    universe = quint8(fixture->Universe());
    address = quint16(fixture->Address());
    hasPairs = fixture->profile && !fixture->profile->FadeTable().empty();
}

const quint8 *CFixtureLevelWriter::Levels() const {
    return step->levels.data() + first;
}

quint8 CFixtureLevelWriter::Level(int index) const {
    return index >= 0 && index < count ? Levels()[index] : 0;
}

const CFixtureProfileData *CFixtureLevelWriter::Profile() const {
    return fixture->profile;
}

void CFixtureLevelWriter::StoreLevel(int index, quint8 level) {
    if (index < 0 || index >= kUniverseChannels)
        return;
    // A write beyond the last level makes the fixture's part of the block grow. `first` is read
    // after that, and a pointer taken from Levels() before may no longer hold.
    if (index >= count)
        step->ResizeLevels(*this, index + 1);
    step->levels[first + size_t(index)] = level;
}

void CFixtureLevelWriter::SetLevel(int index, quint8 level) {
    StoreLevel(index, level);
    // A channel that is active already skips MarkChannel(), so setting it again doesn't flag the
    // show as modified from here.
    if (!step->scene->active.Test(fixture->Universe(), fixture->Address() + index))
        MarkChannel(index);
}

void CFixtureLevelWriter::MarkChannel(int index) {
    ChannelMarks &active = step->scene->active;
    active.Set(fixture->Universe(), fixture->Address() + index);
    const CProfileChannel *channel = Profile() ? Profile()->GetChannel(index) : nullptr;
    // Put() refuses unmarked channels, so without this the output would get one half of a 16-bit
    // value. If channel 3 has its pair at 4, marking 3 marks 4 too.
    if (channel && channel->pair)
        active.Set(fixture->Universe(), fixture->Address() + channel->pair->index);
    GetDesk().state.showModified = true;
}

// Replaces all levels that the writer has: a channel without an edit mark is loaded as 0.
bool CFixtureLevelWriter::LoadEditLevels(bool checkUse) {
    const CLevelLayers &layers = GetShow()->layers;
    const size_t u = size_t(fixture->Universe());
    bool joined = false;
    for (int i = 0; i < count; ++i) {
        const size_t a = size_t(fixture->Address() + i);
        // Channels past the end of the universe count as not edited, which also keeps the lookups
        // below within the layer.
        const bool edited = u < layers.sceneEditMarks.size() && a < kUniverseChannels && layers.sceneEditMarks[u][a];
        quint8 level = edited ? layers.sceneEditLevels[u][a] : 0;
        if (level && !step->scene->active.Test(int(u), int(a))) {
            // The channel stays null without `checkUse` or without a profile, and then any level
            // above 0 joins.
            const CProfileChannel *channel = checkUse && Profile() ? Profile()->GetChannel(i) : nullptr;
            if (channel && !fixture->UsesChannel(*channel)) {
                level = 0;
            } else {
                MarkChannel(i);
                joined = true;
            }
        }
        // Stored after the test, so a refused level arrives as 0. An edited 90 on a channel that
        // was active before is kept whatever the cell selection says.
        StoreLevel(i, level);
    }
    return joined;
}

void CFixtureLevelWriter::LoadInputLevels() {
    const Layer &input = GetShow()->layers.inputLevels;
    const size_t u = size_t(fixture->Universe());
    const auto &recorded = GetOptions()->recordedChannels;
    if (u >= input.size() || u >= recorded.size())
        return;
    // `last` is included: from address 10 with 8 channels and a last of 12, three are loaded. A
    // last of 5 gives -4 and the loop doesn't run. Channels beyond keep the levels they had.
    const int recordedCount = std::min<int>(count, recorded[u].last - fixture->Address() + 1);
    for (int i = 0; i < recordedCount; ++i) {
        const quint8 level = input[u][size_t(fixture->Address() + i)];
        StoreLevel(i, level);
        // A 0 is stored but doesn't make its channel join the scene.
        if (level && !step->scene->active.Test(int(u), fixture->Address() + i))
            MarkChannel(i);
    }
}

void CFixtureLevelWriter::SetHeadColor(int head, const HeadColor &color, bool convert, Heads heads) {
    // A negative head turns into a huge size_t and is refused by the same test.
    if (!Profile() || size_t(head) >= Profile()->ColorHeads(heads).size())
        return;
    const ProfileTables &tables = Profile()->tables;
    HeadColor own = color;
    // Converts the coarse components alone; the fine bytes go on as they came.
    if (convert)
        ConvertToModel(tables.colorModel, own.c1, own.c2, own.c3);
    // Goes through SetLevel(), so the channels that get the colour also become active in the
    // scene.
    SpreadColor(tables, Profile()->ColorHeads(heads)[size_t(head)], own,
                [this](const CProfileChannel &channel, quint8 level) { SetLevel(channel.index, level); });
}

void CFixtureLevelWriter::SetCellColor(int target, int cell, quint8 red, quint8 green, quint8 blue) {
    if (!Profile())
        return;
    const ProfileTables &tables = Profile()->tables;
    const size_t index = size_t(cell);
    // Has to come before ConvertToModel(), which changes the three values in place. 255, 128 and 0
    // give 383 / 3 = 127.
    const int mean = (red + green + blue) / 3;
    if (target == CColorEffect::ColorHeads && index < tables.heads.size()) {
        ConvertToModel(tables.colorModel, red, green, blue);
        const ColorHead &head = tables.heads[index];
        StoreLevel(head.color[0].channel->index, red);
        StoreLevel(head.color[1].channel->index, green);
        StoreLevel(head.color[2].channel->index, blue);
    } else if (target == CColorEffect::Dimmers && index < tables.dimmers.size()) {
        const DimmerChannel &dimmer = tables.dimmers[index];
        StoreLevel(dimmer.channel->index, DimmerCellLevel(mean, dimmer.preset));
    } else if (target == CColorEffect::ColorDimmers && index < tables.colorDimmers.size()) {
        StoreLevel(tables.colorDimmers[index]->index, quint8(mean));
    } else if (target >= 0 && size_t(target) < tables.others.size()) {
        // Here `target` itself picks the channel and the cell plays no part, so of several pixels
        // the last one written stays.
        StoreLevel(tables.others[size_t(target)].channel->index, quint8(mean));
    }
}

void CFixtureLevelWriter::Write(Layer &out, bool withScene) const {
    if (universe >= out.size())
        return;
    const CScene &scene = *step->scene;
    // Cleared even without `withScene`, so marks of a switch that is now off don't linger. It must
    // happen before the merge sets new ones.
    if (::Levels *forced = step->scene->forced.Row(universe))
        std::fill_n(forced->begin() + address, std::min<int>(count, kUniverseChannels - address), 0);

    CFixtureMerge merge(*this, out[universe]);
    // A dimmer of 50 is neutral and takes the plain path, as does a channel without a profile.
    if (withScene && scene.dimmer != 50 && Profile())
        merge.WriteDimmed(scene.dimmer);
    else
        merge.WriteLevels();
    // Comes after the levels, which would otherwise overwrite what the switches force.
    if (withScene)
        merge.WriteSwitches();
}
