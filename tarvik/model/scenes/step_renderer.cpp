/*
 * Holds the levels of one scene step in a flat array, with a list of places that tells which
 * stretch belongs to which fixture. Steps with the same fixtures can share one list, and OwnPlaces
 * copies it before a step changes it. Recording fills the levels from the edit layer or the input,
 * and the setters change them while the step is edited. Render brings the places up to date with
 * the patch, merges the levels into a layer and puts the scene's masks on top.
 */
#include "tarvik/model/scenes/step_renderer.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/settings/options_store.h"

namespace {

const QVector<CFixture *> &SelectedFixtures() {
    return GetShow()->selection.Fixtures();
}

bool HasEditedChannel(const CFixture &fixture) {
    const Layer &marks = GetShow()->layers.sceneEditMarks;
    // A negative universe becomes a huge size_t and is turned away here as well.
    if (size_t(fixture.Universe()) >= marks.size()) {
        return false;
    }
    const Levels &row = marks[size_t(fixture.Universe())];
    // A fixture that reaches beyond the universe is checked only up to its last channel.
    const int end = std::min(fixture.Address() + fixture.ChannelCount(), kUniverseChannels);
    return std::any_of(row.begin() + fixture.Address(), row.begin() + end, [](quint8 mark) { return mark != 0; });
}

/// Writes levels into the channels that the scene controls.
void MergeRun(quint8 *out, const quint8 *levels, const quint8 *active, int count, bool replaces) {
    // Channels that aren't active keep what is there. For an active one with 100 in the output and
    // 60 in the step, replacing gives 60, while merging keeps the higher 100.
    if (replaces) {
        for (int i = 0; i < count; ++i) {
            out[i] = active[i] ? levels[i] : out[i];
        }
    } else {
        for (int i = 0; i < count; ++i) {
            out[i] = std::max(out[i], active[i] ? levels[i] : quint8(0));
        }
    }
}

}  // namespace

CStepRenderer::CStepRenderer(CScene &scene, int fade, int wait)
    : fade(fade), wait(wait), scene(&scene), places(std::make_shared<LevelPlaces>()) {
    // New places are made from the current patch, so UpdatePlaces has nothing to do until the
    // patch changes.
    places->patchRevision = CFixture::PatchRevision();
}

CStepRenderer::CStepRenderer(CScene &scene, int fade, int wait, CEffect &effect) : CStepRenderer(scene, fade, wait) {
    this->effect = &effect;
    for (const EffectFixture &place : effect.fixtures) {
        if (!place.enabled || !place.fixture) {
            continue;
        }
        CFixtureLevelWriter writer = AddWriter(*place.fixture);
        // In an effect scene the levels stay at the zeros that ResizeLevels has put in.
        if (!scene.IsEffectScene()) {
            writer.LoadEditLevels(true);
        }
    }
}

// Takes the other step's levels as a copy but shares its places, so thousands of steps don't each
// hold a list. The effect isn't taken over; the caller names it.
CStepRenderer::CStepRenderer(CScene &scene, const CStepRenderer &other, CEffect *effect)
    : fade(other.fade), wait(other.wait), scene(&scene), effect(effect), places(other.places), levels(other.levels) {}

// --- Fixtures

bool CStepRenderer::HasSameLevels(const CStepRenderer &other) const {
    // The order counts too: the same fixtures with the same levels in another order are not the
    // same.
    const auto isSame = [](const LevelPlace &a, const LevelPlace &b) { return a.fixture == b.fixture; };
    const std::vector<LevelPlace> &own = places->list, &others = other.places->list;
    return levels == other.levels && std::equal(own.begin(), own.end(), others.begin(), others.end(), isSame);
}

int CStepRenderer::FindWriterIndex(const CFixture *fixture) const {
    const std::vector<LevelPlace> &list = places->list;
    const int count = int(list.size());
    // Most callers walk through the fixtures in the order in which they joined.
    const int next = lastFound + 1;
    if (next < count && list[size_t(next)].fixture == fixture) {
        return lastFound = next;
    }
    for (int i = 0; i < count; ++i) {
        if (list[size_t(i)].fixture == fixture) {
            return lastFound = i;
        }
    }
    return -1;
}

std::optional<CFixtureLevelWriter> CStepRenderer::FindWriter(const CFixture *fixture) {
    const int index = FindWriterIndex(fixture);
    return index < 0 ? std::nullopt : std::optional(Writers()[size_t(index)]);
}

std::optional<const CFixtureLevelWriter> CStepRenderer::FindWriter(const CFixture *fixture) const {
    return const_cast<CStepRenderer *>(this)->FindWriter(fixture);
}

CFixtureLevelWriter CStepRenderer::FindOrAddWriter(CFixture &fixture) {
    const std::optional<CFixtureLevelWriter> writer = FindWriter(&fixture);
    return writer ? *writer : AddWriter(fixture);
}

// Appends without looking whether the fixture is there already. Where that is possible,
// FindOrAddWriter is the one to call.
CFixtureLevelWriter CStepRenderer::AddWriter(CFixture &fixture) {
    return InsertWriter(int(places->list.size()), fixture);
}

CFixtureLevelWriter CStepRenderer::AddWriter(CFixture &fixture, const quint8 *newLevels, int count) {
    const CFixtureLevelWriter writer = AddWriter(fixture);
    const LevelPlace &place = writer.Place();
    // Surplus levels are dropped, and channels for which none are given stay at 0.
    std::copy_n(newLevels, std::min<int>(count, place.count), levels.begin() + place.first);
    return writer;
}

CFixtureLevelWriter CStepRenderer::InsertWriter(int position, CFixture &fixture) {
    std::vector<LevelPlace> &list = OwnPlaces();
    const auto place = list.insert(list.begin() + position, LevelPlace(fixture));
    // The start has to be right before ResizeLevels runs, since that puts the new levels there and
    // moves the later places. A fixture with 4 channels between ones with 5 and 3 starts at 5, and
    // the last one moves from 5 to 9.
    place->first = position == 0 ? 0 : quint32(place[-1].first + place[-1].count);
    ResizeLevels(size_t(position), fixture.ChannelCount());
    return Writers()[size_t(position)];
}

std::vector<LevelPlace> &CStepRenderer::OwnPlaces() {
    // A shared list would change for the other steps too, while their levels keep the old layout.
    // So a step that isn't the only owner goes on with a copy.
    if (places.use_count() > 1) {
        places = std::make_shared<LevelPlaces>(*places);
    }
    return places->list;
}

void CStepRenderer::SharePlaces(const CStepRenderer &other) {
    const auto isSame = [](const LevelPlace &a, const LevelPlace &b) {
        return a.fixture == b.fixture && a.count == b.count;
    };
    const std::vector<LevelPlace> &own = places->list, &others = other.places->list;
    // Each start is the sum of the counts before it, so the same fixtures with the same counts
    // have the same layout, and the levels fit the other list as they are.
    if (places != other.places && std::equal(own.begin(), own.end(), others.begin(), others.end(), isSame)) {
        places = other.places;
    }
}

void CStepRenderer::AddMissingFixtures(const std::vector<CFixture *> &fixtures) {
    // The thousands of steps that an effect makes have them all, in this order.
    const bool complete = places->list.size() >= fixtures.size() &&
                          std::equal(fixtures.begin(), fixtures.end(), places->list.begin(),
                                     [](const CFixture *a, const LevelPlace &b) { return a == b.fixture; });
    if (complete) {
        return;
    }
    // The set saves a search through the whole list for each fixture.
    QSet<const CFixture *> known;
    for (const LevelPlace &place : places->list) {
        known.insert(place.fixture);
    }
    for (CFixture *fixture : fixtures) {
        if (!known.contains(fixture)) {
            AddWriter(*fixture);
        }
    }
}

void CStepRenderer::RemoveWriter(int position) {
    // The levels go first, because ResizeLevels finds them through the entry that is erased
    // afterwards. It also moves the later places down.
    ResizeLevels(size_t(position), 0);
    std::vector<LevelPlace> &list = OwnPlaces();
    list.erase(list.begin() + position);
}

// Moves what stays to the front in one pass and keeps its order. With counts of 5, 4 and 3, when
// the second fixture leaves, the third moves from 9 to 5 and 8 levels remain.
void CStepRenderer::RemoveFixtures(const QSet<const CFixture *> &leaving) {
    std::vector<LevelPlace> &list = OwnPlaces();
    size_t kept = 0, end = 0;
    for (LevelPlace &place : list) {
        if (leaving.contains(place.fixture)) {
            continue;
        }
        // The target never lies behind the source, since `end` counts only what has been kept so
        // far. So no level is overwritten before it has moved.
        std::copy_n(levels.begin() + place.first, place.count, levels.begin() + long(end));
        place.first = quint32(end);
        end += place.count;
        list[kept++] = place;
    }
    list.erase(list.begin() + long(kept), list.end());
    levels.resize(end);
}

// Levels are added or cut at the end of the fixture's stretch, so its first channels keep theirs.
// Going from 4 to 6 channels adds two zeros and moves all later places by 2.
void CStepRenderer::ResizeLevels(size_t writer, int count) {
    std::vector<LevelPlace> &list = OwnPlaces();
    LevelPlace &place = list[writer];
    const int more = count - place.count;
    // Taken before place.count changes, since it marks the old end of the stretch.
    const auto end = levels.begin() + place.first + place.count;
    if (more > 0) {
        levels.insert(end, size_t(more), 0);
    } else {
        levels.erase(end + more, end);
    }
    place.count = quint16(count);
    for (size_t next = writer + 1; next < list.size(); ++next) {
        // A negative `more` wraps around as quint32, and the unsigned sum then comes out lower by
        // that amount.
        list[next].first += quint32(more);
    }
}

void CStepRenderer::UpdatePlaces() const {
    // The revision belongs to the shared list, so the first step that renders after a patch change
    // updates it for all steps that share it.
    if (places->patchRevision == CFixture::PatchRevision()) {
        return;
    }
    places->patchRevision = CFixture::PatchRevision();
    for (LevelPlace &place : places->list) {
        place.Update();
    }
}

// --- Recording

void CStepRenderer::RecordEditLevels(bool selectedOnly) {
    CShow &show = *GetShow();
    // The selected fixtures are recorded whether or not one of their channels is marked as edited.
    // Without the selection, the marks decide. Both ways append, so the step must not hold these
    // fixtures yet.
    if (selectedOnly) {
        for (CFixture *fixture : SelectedFixtures()) {
            AddWriter(*fixture).LoadEditLevels(true);
        }
        return;
    }
    for (const auto &fixture : show.Content().fixtures) {
        if (HasEditedChannel(*fixture)) {
            AddWriter(*fixture).LoadEditLevels(false);
        }
    }

    const Layer &marks = show.layers.sceneEditMarks;
    const auto &patched = show.Content().addressFixtures;
    for (size_t u = 0; u < marks.size(); ++u) {
        for (size_t a = 0; a < kUniverseChannels; ++a) {
            // What is left are marked channels that no fixture of the show covers and that the
            // scene doesn't control yet. Each gets the fixture that the patch has for a single
            // channel, if there is one.
            if (marks[u][a] && !patched[u][a] && !scene->active.Test(int(u), int(a))) {
                if (CFixture *channel = show.patch.GetChannelFixture(int(u), int(a))) {
                    AddWriter(*channel).LoadEditLevels(false);
                }
            }
        }
    }
}

void CStepRenderer::RecordFromInput(int universe) {
    CShow &show = *GetShow();
    const Layer &input = show.layers.inputLevels;
    if (size_t(universe) >= input.size()) {
        return;
    }
    const auto range = GetOptions()->recordedChannels[size_t(universe)];
    for (int a = std::max(range.first, 0); a <= std::min(range.last, kUniverseChannels - 1); ++a) {
        CFixture *fixture = show.Content().addressFixtures[size_t(universe)][size_t(a)];
        if (fixture) {
            // Goes on behind the fixture, so it is recorded once. One that starts at 8 with 6
            // channels is met at 10 if the range begins there; it is taken whole, and the loop
            // continues at 14.
            a = fixture->Address() + fixture->ChannelCount() - 1;
        } else if (input[size_t(universe)][size_t(a)]) {
            fixture = show.patch.GetChannelFixture(universe, a);
        }
        if (fixture) {
            AddWriter(*fixture).LoadInputLevels();
        }
    }
}

void CStepRenderer::AddFixture(CFixture &fixture, bool checkUse) {
    // Without checkUse, a fixture is left out unless one of its channels is marked as edited.
    if (!checkUse && !HasEditedChannel(fixture)) {
        return;
    }
    // The scene's other steps hear of the fixture only if levels were really loaded.
    if (AddWriter(fixture).LoadEditLevels(checkUse)) {
        scene->AddFixtureToSteps(fixture);
    }
}

void CStepRenderer::ReloadFixture(CFixture &fixture) {
    if (auto writer = FindWriter(&fixture)) {
        writer->LoadEditLevels(true);
    } else {
        AddFixture(fixture, true);
    }
}

// Fills fixtures that the step has already in their place and adds the others, so unlike
// RecordEditLevels it can run on a step with content.
void CStepRenderer::CopyToFixtures(bool selectedOnly) {
    const auto copy = [this, selectedOnly](CFixture &fixture) {
        if (auto writer = FindWriter(&fixture)) {
            writer->LoadEditLevels(selectedOnly);
        } else {
            AddFixture(fixture, selectedOnly);
        }
    };
    if (selectedOnly) {
        for (CFixture *fixture : SelectedFixtures()) {
            copy(*fixture);
        }
    } else {
        for (const auto &fixture : GetShow()->Content().fixtures) {
            copy(*fixture);
        }
    }
}

// --- Rendering

void CStepRenderer::Render(Layer &out, bool withScene, int morePhasing) const {
    UpdatePlaces();
    // A dimmer of 50 is the neutral value. If none of these is set, the levels go out as stored,
    // and WriteRuns can take the quicker way.
    const bool changesLevels = scene->dimmer != 50 || scene->blackOut || scene->beamOn || scene->liveColor;
    const int phasing = scene->phasing + morePhasing;
    // WritePhased divides by the number of steps, so a scene without any must not get there.
    if (withScene && phasing > 0 && !scene->steps.IsEmpty()) {
        WritePhased(out, phasing);
    } else if (withScene && changesLevels) {
        for (const CFixtureLevelWriter &writer : Writers()) {
            writer.Write(out, true);
        }
    } else {
        WriteRuns(out);
    }
    // Comes last, since masks replace what the step has written.
    WriteMasks(out);
}

/// What CFixtureLevelWriter::Write does while the scene changes no level, for all fixtures at once.
void CStepRenderer::WriteRuns(Layer &out) const {
    ForEachRun([&](const LevelRun &run) {
        // A run that would go past the end of the universe is cut there.
        const int count = std::min(run.count, kUniverseChannels - run.address);
        if (Levels *forced = scene->forced.Row(run.universe)) {
            // Clears marks that an earlier step or a changed setting may have left on these
            // channels.
            std::fill_n(forced->begin() + run.address, count, 0);
        }
        const Levels *active = scene->active.Row(run.universe);
        if (active && size_t(run.universe) < out.size()) {
            // With a priority the scene replaces what is in the layer; without one the higher
            // level wins.
            MergeRun(out[size_t(run.universe)].data() + run.address, run.levels, active->data() + run.address, count,
                     scene->priority != 0);
        }
    });
}

/// Each fixture shows the step that lies so many steps behind that of the fixture before it.
void CStepRenderer::WritePhased(Layer &out, int phasing) const {
    const int steps = scene->steps.Count();
    // With 8 steps and a phasing of 25 the shift is 2. If step 1 is current, the fixtures show
    // steps 1, 7, 5, 3 and then 1 again. A phasing of 100 is a full round and shifts nothing.
    const int shift = phasing * steps / 100 % steps;
    // A step that isn't in the scene's list counts as the first one.
    int shown = std::max(scene->steps.IndexOf(this), 0);
    for (size_t i = 0; i < places->list.size(); ++i) {
        const CStepRenderer &step = *scene->steps.At(shown);
        step.UpdatePlaces();
        // Fixtures are matched by their position in the list, so the steps need the same order. A
        // step with fewer fixtures leaves the rest of them out.
        if (i < step.places->list.size()) {
            step.Writers()[i].Write(out, true);
        }
        shown = (shown - shift + steps) % steps;
    }
}

void CStepRenderer::WriteMasks(Layer &out) const {
    for (const Mask *mask : scene->masks) {
        for (const Mask::Channel &channel : mask->channels) {
            if (size_t(channel.universe) < out.size()) {
                out[size_t(channel.universe)][size_t(channel.address)] = channel.level;
            }
        }
    }
}

void CStepRenderer::RenderMatrix(Layer &out, CMatrixVideoEffect &video, bool withScene, int morePhasing) {
    // The search is made once, and the indexes stay with the effect. They hold only while the
    // step's fixtures keep their order, so a change of that order needs an empty cellWriters.
    if (video.cellWriters.empty()) {
        for (const EffectCell &cell : video.cells) {
            video.cellWriters.push_back(FindWriterIndex(cell.fixture));
        }
    }

    const QImage frame = video.GetFrameImage();
    // Without a frame nothing is written, not even the masks.
    if (frame.isNull()) {
        return;
    }
    const int cells = std::min(int(video.cellWriters.size()), frame.width() * frame.height());
    for (int i = 0; i < cells; ++i) {
        const int writer = video.cellWriters[size_t(i)];
        // A cell whose fixture isn't in the step has -1, which as size_t is beyond any list.
        if (size_t(writer) >= places->list.size()) {
            continue;
        }
        // Cells run through the frame row by row: in a frame 10 pixels wide, cell 23 takes column
        // 3 of row 2.
        const Rgbw color = video.ColorOf(frame.pixel(i % frame.width(), i / frame.width()));
        Writers()[size_t(writer)].SetCellColor(video.channel, video.cells[size_t(i)].head, color.red, color.green,
                                               color.blue);
    }
    // The colors stand in the step's own levels now, so the usual way out applies the scene's
    // settings and masks to them.
    Render(out, withScene, morePhasing);
}

// --- Setting levels while the step is edited

void CStepRenderer::SetFixtureChannel(CFixture &fixture, const CProfileChannel &channel, quint8 level, bool checkUse) {
    if (checkUse && !fixture.UsesChannel(channel)) {
        return;
    }
    if (auto writer = FindWriter(&fixture)) {
        writer->SetLevel(channel.index, level);
        writer->MarkColorOf(channel.index);
    } else {
        // A new fixture comes in with its levels from the edit layer, so `level` isn't used on
        // this path.
        AddFixture(fixture, true);
    }
}

void CStepRenderer::SetFixtureChannelAt(CFixture &fixture, int channelIndex, quint8 level, bool checkUse) {
    if (checkUse) {
        const CProfileChannel *channel = fixture.profile ? fixture.profile->GetChannel(channelIndex) : nullptr;
        if (!channel || !fixture.UsesChannel(*channel)) {
            return;
        }
    }
    // Unlike SetFixtureChannel, this adds a missing fixture with zeros, and only the given channel
    // gets a level.
    CFixtureLevelWriter writer = FindOrAddWriter(fixture);
    writer.SetLevel(channelIndex, level);
    writer.MarkColorOf(channelIndex);
}

void CStepRenderer::SetFixtureColor(CFixture &fixture, int head, const HeadColor &color, Heads heads) {
    if (!fixture.profile || fixture.profile->ColorHeads(heads).empty()) {
        return;
    }
    if (auto writer = FindWriter(&fixture)) {
        writer->SetHeadColor(head, color, false, heads);
    } else {
        // A missing fixture joins only if one of its channels is marked as edited.
        AddFixture(fixture, false);
    }
}

template <class Write>
void CStepRenderer::WriteFixture(CFixture &fixture, Write write) {
    // `write` runs only on a fixture that the step has already. Another one is loaded whole from
    // the edit layer instead, without calling it.
    if (auto writer = FindWriter(&fixture)) {
        write(*writer);
    } else {
        AddFixture(fixture, true);
    }
}

void CStepRenderer::SetFixturePanTilt(CFixture &fixture, const PanTilt &position, Heads heads) {
    if (fixture.profile && !fixture.profile->Pairs(heads).empty()) {
        WriteFixture(fixture, [&](CFixtureLevelWriter &writer) { fixture.WritePanTilt(writer, position, heads); });
    }
}

void CStepRenderer::SetFixtureHeadPanTilt(CFixture &fixture, int head, const PanTilt &position, Heads heads) {
    // The cast turns away a negative head together with one beyond the last pair.
    if (fixture.profile && size_t(head) < fixture.profile->Pairs(heads).size()) {
        WriteFixture(fixture, [&](CFixtureLevelWriter &writer) {
            fixture.WriteHeadPanTilt(nullptr, writer, head, position, heads);
        });
    }
}

void CStepRenderer::SetChannelOnSelected(const CProfileChannel &channel, quint8 level) {
    for (CFixture *fixture : SelectedFixtures()) {
        WriteFixture(*fixture,
                     [&](CFixtureLevelWriter &writer) { fixture->WriteChannelLevel(nullptr, writer, channel, level); });
    }
}

void CStepRenderer::SetAllFixturesColor(const HeadColor &color, Heads heads) {
    const bool isRgb = ColorModel(GetShow()->Content().selectionInfo.colorMode) == ColorModel::Rgb;
    for (CFixture *fixture : SelectedFixtures()) {
        if (fixture->profile && !fixture->profile->ColorHeads(heads).empty()) {
            WriteFixture(*fixture,
                         [&](CFixtureLevelWriter &writer) { fixture->WriteColor(writer, color, isRgb, heads); });
        }
    }
}

void CStepRenderer::SetAllPanTilt(const PanTilt &position, Heads heads) {
    for (CFixture *fixture : SelectedFixtures()) {
        SetFixturePanTilt(*fixture, position, heads);
    }
}

void CStepRenderer::SetAllHeadPanTilt(int head, const PanTilt &position, Heads heads) {
    for (CFixture *fixture : SelectedFixtures()) {
        SetFixtureHeadPanTilt(*fixture, head, position, heads);
    }
}

void CStepRenderer::SetCommonChannelOnSelected(const CProfileChannel &channel, const CProfilePreset *preset,
                                               quint8 level, bool strict, bool fine) {
    for (CFixture *fixture : SelectedFixtures()) {
        if (fixture->profile) {
            SetCommonChannel(*fixture, channel, preset, level, strict, fine);
        }
    }
}

// Goes through the profile's other channels and sets those of the same kind as `like`. The first
// channel of a different kind ends this and reloads the whole fixture, which also replaces what
// the loop has written before.
void CStepRenderer::SetCommonChannel(CFixture &fixture, const CProfileChannel &like, const CProfilePreset *preset,
                                     quint8 level, bool strict, bool fine) {
    for (const ChannelSlot &slot : fixture.profile->tables.others) {
        const CProfileChannel &channel = *slot.channel;
        // What the profile has beside channels of this kind comes from the edit layer, which holds the change already.
        if (!channel.IsSameChannel(like, strict, fixture.profile->GetBeamCount())) {
            ReloadFixture(fixture);
            return;
        }
        const std::optional<CFixtureLevelWriter> writer = FindWriter(&fixture);
        if (!writer) {
            // The loop goes on without a writer, since a later channel of another kind can still
            // bring the fixture in through ReloadFixture.
            continue;
        }
        // A fine level goes to the paired channel alone. The channel itself stays as it is, and
        // without a pair nothing is written.
        if (fine) {
            if (channel.pair) {
                fixture.WriteChannelLevel(nullptr, *writer, *channel.pair, level);
            }
            continue;
        }
        // If the preset yields no level for this channel, it keeps the one it has.
        if (const std::optional<quint8> own = LevelThroughPreset(channel, preset, level)) {
            fixture.WriteChannelLevel(nullptr, *writer, channel, *own);
        }
    }
}
