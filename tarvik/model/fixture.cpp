/*
 * Turns values for a fixture into levels of its DMX channels, as far as the selected cells allow.
 * The Set functions send them to an edit layer of the published show, at the fixture's address
 * plus the channel's index; the Write functions send them to a step's writer, by the index alone.
 * Those that take an effect scene also mark there the channels they drove. Colours and positions
 * are looked up in the profile's tables by head, so these functions need a profile, while the
 * patch and name functions also work without one.
 */
#include "tarvik/model/fixture.h"

#include <QtCore/QFileInfo>
#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/effects/color_effect.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixture_level_writer.h"
#include "tarvik/model/fixture_profile_data.h"
#include "tarvik/model/head_levels.h"

namespace {

// One count for all fixtures, so a remembered value that differs only tells that something in the
// patch changed. The constructors do not raise it, and as the profile is a public field, whoever
// replaces it has to call PatchChanged.
int patchRevision = 0;

// Marks the place in the universe, not the index: channel index 3 of a fixture at address 10 marks
// 13. Without a scene or a channel it does nothing, so callers need not test for either.
void RecordUse(CEffectScene *scene, const CFixture &fixture, const CProfileChannel *channel) {
    if (scene && channel)
        scene->usedChannels.Set(fixture.Universe(), fixture.Address() + channel->index);
}

}  // namespace

CFixture::CFixture(int universe, int address) : universe(universe), address(address) {}

CFixture::CFixture(const FixtureSetup &setup)
    : universe(setup.universe),
      address(setup.address),
      profile(setup.profile),
      id(setup.id),
      matrixId(setup.matrixId),
      angle(setup.angle),
      invertPan(setup.invertPan),
      invertTilt(setup.invertTilt),
      name(setup.name) {
    if (!profile)
        return;
    selectedCells.fill(false, profile->GetBeamCount());
    // The three colour lists stay empty unless the profile has shared heads, even when it has
    // heads of its own.
    if (profile->tables.sharedHeads.empty())
        return;
    sharedHeadColors.fill(Qt::black, int(profile->tables.sharedHeads.size()));
    headColors.fill(Qt::black, int(profile->tables.heads.size()));
    headColorFlags.fill(false, int(profile->tables.heads.size()));
}

void CFixture::MoveTo(int newUniverse, int newAddress) {
    universe = newUniverse;
    address = newAddress;
    // Comes after the new place is set, so that whoever sees the new count also finds the new
    // place.
    PatchChanged();
}

int CFixture::PatchRevision() {
    return patchRevision;
}

void CFixture::PatchChanged() {
    ++patchRevision;
}

int CFixture::ChannelCount() const {
    // A record counts as one channel, which makes Covers match just its own address.
    return profile ? profile->GetChannelCount() : 1;
}

QString CFixture::GetBaseName() const {
    // Only the last dot counts: "Bar.left.7" gives "Bar.left", to which SetNameFromBase can add an
    // id again.
    const int dot = name.lastIndexOf('.');
    return dot < 0 ? name : name.left(dot);
}

void CFixture::SetNameFromBase(const QString &base) {
    name = base + '.' + QString::number(id);
}

void CFixture::CheckPicture() {
    if (!QFileInfo(picture).isFile())
        defaultPicture = true;
}

void CFixture::SetGroupDrawMode(int group, int mode) {
    // The cast turns a negative group into a huge number, so this one test rejects both ends. The
    // casts of heads and cells below do the same.
    if (size_t(group) < groupLayouts.size())
        groupLayouts[size_t(group)].drawMode = mode;
}

int CFixture::DefaultDrawMode() const {
    return profile && !profile->tables.heads.empty() ? 2 : 0;
}

bool CFixture::UsesChannel(const CProfileChannel &channel) const {
    if (channel.beams.empty())
        return true;
    // One selected beam is enough: a channel of beams 2 and 3 is used when only 3 is selected. A
    // beam beyond the selection list counts as not selected.
    return std::any_of(channel.beams.begin(), channel.beams.end(),
                       [this](int beam) { return selectedCells.value(beam, false); });
}

bool CFixture::UsesChannelOnBeam(const CProfileChannel &channel, int beam) const {
    if (channel.beams.empty())
        return true;
    // The beam must belong to the channel, but need not be the selected one. A channel of beams 0
    // and 1 also passes for beam 0 when only 1 is selected.
    const bool ofBeam = std::find(channel.beams.begin(), channel.beams.end(), beam) != channel.beams.end();
    return ofBeam && UsesChannel(channel);
}

void CFixture::SelectAllCells(bool selected) {
    selectedCells.fill(selected);
}

int CFixture::FirstUsedColorHead(Heads heads) const {
    if (!profile)
        return 0;
    const auto &table = profile->ColorHeads(heads);
    // The head's first colour channel answers for the whole head, here and wherever colours are
    // set or written.
    const auto found = std::find_if(table.begin(), table.end(),
                                    [this](const ColorHead &head) { return UsesChannel(*head.color[0].channel); });
    return found == table.end() ? 0 : int(found - table.begin());
}

int CFixture::FirstUsedPanTiltHead(Heads heads) const {
    if (!profile)
        return 0;
    const auto &table = profile->Pairs(heads);
    const auto found = std::find_if(table.begin(), table.end(),
                                    [this](const PanTiltPair &pair) { return UsesChannel(*pair.pans[0].channel); });
    return found == table.end() ? 0 : int(found - table.begin());
}

// --- Levels set by hand

void CFixture::SetLevel(const CProfileChannel &channel, quint8 level, EditLayer layer) const {
    GetShow()->edit.SetLevel(layer, universe, address + channel.index, level);
}

void CFixture::SetChannelValue(const CProfileChannel &channel, quint8 value, EditLayer layer) const {
    if (UsesChannel(channel))
        SetLevel(channel, value, layer);
}

// Does not ask for the selection; SetColor does so for each head before it calls this.
void CFixture::SetHeadColor(int head, const HeadColor &color, Heads heads, EditLayer layer) const {
    const auto &table = profile->ColorHeads(heads);
    if (size_t(head) < table.size())
        SpreadColor(profile->tables, table[size_t(head)], color,
                    [&](const CProfileChannel &channel, quint8 level) { SetLevel(channel, level, layer); });
}

void CFixture::SetColor(const HeadColor &color, Heads heads, EditLayer layer) const {
    const auto &table = profile->ColorHeads(heads);
    for (size_t head = 0; head < table.size(); ++head)
        if (UsesChannel(*table[head].color[0].channel))
            SetHeadColor(int(head), color, heads, layer);
}

void CFixture::SetHeadPanTilt(int head, const PanTilt &position, Heads heads, EditLayer layer) const {
    const auto &table = profile->Pairs(heads);
    if (size_t(head) < table.size())
        SpreadPanTilt(
            profile->tables, table[size_t(head)], position,
            [this](const CProfileChannel &channel) { return UsesChannel(channel); },
            [&](const CProfileChannel &channel, quint8 level) { SetLevel(channel, level, layer); });
}

void CFixture::SetPanTilt(const PanTilt &position, Heads heads, EditLayer layer) const {
    for (size_t head = 0; head < profile->Pairs(heads).size(); ++head)
        SetHeadPanTilt(int(head), position, heads, layer);
}

// --- Levels in a step

void CFixture::WriteChannelLevel(CEffectScene *scene, CFixtureLevelWriter &writer, const CProfileChannel &channel,
                                 quint8 level) const {
    // Returns before both calls, so that a scene never records a channel whose level was not
    // written.
    if (!UsesChannel(channel))
        return;
    writer.SetLevel(channel.index, level);
    RecordUse(scene, *this, &channel);
}

void CFixture::WriteChannelLevelAt(CFixtureLevelWriter &writer, int channelIndex, quint8 level) const {
    // An index that the profile has no channel for is ignored.
    if (const CProfileChannel *channel = profile->GetChannel(channelIndex))
        WriteChannelLevel(nullptr, writer, *channel, level);
}

void CFixture::WriteColor(CFixtureLevelWriter &writer, const HeadColor &color, bool convert, Heads heads) const {
    const auto &table = profile->ColorHeads(heads);
    for (size_t head = 0; head < table.size(); ++head)
        if (UsesChannel(*table[head].color[0].channel))
            writer.SetHeadColor(int(head), color, convert, heads);
}

void CFixture::WriteHeadPanTilt(CEffectScene *scene, CFixtureLevelWriter &writer, int head, const PanTilt &position,
                                Heads heads) const {
    const auto &table = profile->Pairs(heads);
    if (size_t(head) >= table.size())
        return;
    SpreadPanTilt(
        profile->tables, table[size_t(head)], position,
        [this](const CProfileChannel &channel) { return UsesChannel(channel); },
        [&](const CProfileChannel &channel, quint8 level) {
            writer.SetLevel(channel.index, level);
            RecordUse(scene, *this, &channel);
        });
}

void CFixture::WritePanTilt(CFixtureLevelWriter &writer, const PanTilt &position, Heads heads) const {
    for (size_t head = 0; head < profile->Pairs(heads).size(); ++head)
        WriteHeadPanTilt(nullptr, writer, int(head), position, heads);
}

// The target decides what the cell counts: colour heads, dimmers, or, for the remaining targets,
// beams. A target that is none of the three named ones is an index into the profile's other
// channels, so the named ones have to be tested first. Where a channel takes one level instead of
// a colour, it comes from the mean of the three parts: 255, 128 and 0 give 127.
bool CFixture::WriteColorLevels(int target, CEffectScene *scene, CFixtureLevelWriter &writer, int cell,
                                const HeadColor &color, bool convert) const {
    const ProfileTables &tables = profile->tables;
    const int mean = (color.c1 + color.c2 + color.c3) / 3;
    const auto write = [&](const CProfileChannel &channel, quint8 level) {
        writer.SetLevel(channel.index, level);
        RecordUse(scene, *this, &channel);
        return true;
    };

    if (target == CColorEffect::ColorHeads) {
        if (size_t(cell) >= tables.heads.size() || !UsesChannel(*tables.heads[size_t(cell)].color[0].channel))
            return false;
        const ColorHead &head = tables.heads[size_t(cell)];
        writer.SetHeadColor(cell, color, convert);
        // The writer spreads the colour by itself and does not know the scene, so the head's
        // channels are recorded here.
        for (const ChannelSlot &slot : head.color)
            RecordUse(scene, *this, slot.channel);
        if (tables.headsHaveWhite)
            RecordUse(scene, *this, head.white.channel);
        return true;
    }
    if (target == CColorEffect::Dimmers) {
        if (size_t(cell) >= tables.dimmers.size())
            return false;
        const DimmerChannel &dimmer = tables.dimmers[size_t(cell)];
        // The selection is tested first, so a dimmer of unselected cells is neither written nor
        // recorded.
        return UsesChannel(*dimmer.channel) && write(*dimmer.channel, DimmerCellLevel(mean, dimmer.preset));
    }
    if (target == CColorEffect::ColorDimmers) {
        // Several of these dimmers may serve the same beam. Each used one gets the level, and a
        // single one is enough for true.
        bool written = false;
        for (const CProfileChannel *channel : tables.colorDimmers)
            if (UsesChannelOnBeam(*channel, cell))
                written = write(*channel, quint8(mean));
        return written;
    }
    if (size_t(target) >= tables.others.size())
        return false;
    const CProfileChannel &channel = *tables.others[size_t(target)].channel;
    return UsesChannelOnBeam(channel, cell) && write(channel, quint8(mean));
}

void CFixture::FitDefaultPresets() {
    const int count = profile->GetChannelCount();
    // Only the number is compared: after a change to a mode with as many channels, the old values
    // stay. Otherwise both lists are renewed together, with no state set, so that no default
    // applies.
    if (defaultPresetValues.size() == count)
        return;
    defaultPresetValues = QVector<quint8>(count, 0);
    defaultPresetStates = QVector<bool>(count, false);
}
