/*
 * Keeps the patch of a show consistent: it adds, alters and deletes fixtures and matrices and
 * passes the change on to what refers to them, such as groups, pages, presets, effects, undo
 * states and copied steps. The show's lists own the objects and the rest holds plain pointers, so
 * a deletion clears those references first and takes the object out last. Address tables, used
 * universes and stand-alone dimmer marks are derived data, rebuilt by methods of their own. A
 * channel without a fixture gets a record on demand, which then stands in for one.
 */
#include "tarvik/document/structure/patch.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "tarvik/document/patching/channel_moves.h"
#include "tarvik/document/show.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

namespace {

// Kept as plain bytes in show.layers.saDimmerMarks and as the level of a user's choice. NoDimmer
// has to stay 0, since a cleared layer means that nothing is marked.
enum DimmerMark : quint8 { NoDimmer, Dimmer, ColorWithoutDimmer };

// Colour channels that carry the brightness of a fixture without a real dimmer.
// InitSaDimmerMarks() asks for this only after it has found no dimmer in the whole mode.
bool ActsAsDimmer(int channelType) {
    using namespace ChannelType;
    return channelType == Red || channelType == Green || channelType == Blue || channelType == White ||
           channelType == ColorDimmer;
}

/// What undo can bring back, what can be pasted, and what lies under an edited effect has to fit the patch too.
void ChangeKeptSteps(CShow &show, const std::function<void(CScene &)> &change) {
    // Each of the three places may be empty, so each is checked by itself.
    if (CSceneHistory *history = show.Content().editHistory) {
        history->ChangeStates(change);
    }
    if (CScene *copied = show.Content().copiedSteps.get()) {
        change(*copied);
    }
    if (CScene *backdrop = show.effectSteps.Backdrop()) {
        change(*backdrop);
    }
}

/// Else its lamp would stay lit with nothing to select, and the next fixture on these channels would start so.
void ReleaseLiveLevels(CShow &show, const CFixture &fixture) {
    for (int address = fixture.Address(); address < fixture.Address() + fixture.ChannelCount(); ++address) {
        // A fixture may reach past the end of its universe; those channels have no entry in the
        // tables and are skipped.
        if (show.Content().IsChannel(fixture.Universe(), address)) {
            show.layers.liveLevels[size_t(fixture.Universe())][size_t(address)] = 0;
            show.layers.liveMarks[size_t(fixture.Universe())][size_t(address)] = 0;
        }
    }
}

/// Calls use(CEffect &) for all effects of the show, wherever they wait or play.
template <class Use>
void ForEachEffect(CShow &show, Use use) {
    ShowContent &content = show.Content();
    // Works for lists of owned scenes and of plain pointers alike, since it needs no more than
    // `->`. That is why a single scene can be passed below as an array of one pointer.
    const auto useAll = [&use](const auto &scenes) {
        for (const auto &scene : scenes) {
            for (const auto &effect : scene->effects) {
                use(*effect);
            }
        }
    };
    for (const auto &page : content.pages) {
        useAll(page->scenes);
    }
    ChangeKeptSteps(show, [&useAll](CScene &scene) { useAll(std::array{&scene}); });
    useAll(content.effectScenes);
    useAll(content.runningEffectScenes);
    useAll(content.playingPage->QueuedEffects());
    if (CEffect *edited = show.effectRuntime.Effect()) {
        use(*edited);
    }
}

}  // namespace

CFixture &CPatch::AddFixture(const FixtureSetup &setup, const GroupLayout &layout) {
    ShowContent &content = show.Content();
    CFixture &fixture = *content.fixtures.Append(std::make_unique<CFixture>(setup));
    // The cells of a matrix lie where their matrix lies.
    const int layouts = fixture.matrixId < 0 ? content.groups.Count() : 1;
    for (int i = 0; i < layouts; ++i) {
        fixture.AddGroupLayout(layout);
    }
    content.allFixturesGroup->AddFixture(fixture);
    // The current group may be the one with all fixtures; without this check the fixture would be
    // added to it twice.
    if (content.currentGroup != content.allFixturesGroup) {
        content.currentGroup->AddFixture(fixture);
    }
    // The list holds just the fixtures with at least one inverted axis. SetInversion() relies on
    // that.
    if (fixture.invertPan || fixture.invertTilt) {
        content.invertedFixtures.append(&fixture);
    }
    return fixture;
}

CMatrix &CPatch::AddMatrix(CFixtureProfileData *profile, int id, int columns, int rows, const GroupLayout &layout) {
    ShowContent &content = show.Content();
    CMatrix &matrix = *content.matrices.Append(std::make_unique<CMatrix>(profile, id, columns, rows));
    for (int i = 0; i < content.groups.Count(); ++i) {
        matrix.AddGroupLayout(layout);
    }
    content.allFixturesGroup->AddMatrix(matrix);
    if (content.currentGroup != content.allFixturesGroup) {
        content.currentGroup->AddMatrix(matrix);
    }
    return matrix;
}

// Tries the numbers from 1 upwards, so gaps are filled first: with 1, 2 and 4 in use the result is
// 3.
int CPatch::NextFreeMatrixId() const {
    int id = 1;
    while (show.Content().allFixturesGroup->FindMatrix(id)) {
        ++id;
    }
    return id;
}

void CPatch::RemoveMatrix(CMatrix &matrix) {
    ShowContent &content = show.Content();
    for (const auto &group : content.groups) {
        group->RemoveMatrix(matrix);
    }
    // Effects compare and hold the matrix by its address, so they have to let go of it while it is
    // still in the show's list.
    ForEachEffect(show, [&matrix](CEffect &effect) {
        if (effect.Matrix() == &matrix) {
            effect.ReleaseMatrix();
        }
    });
    content.matrices.Take(content.matrices.IndexOf(&matrix));
}

void CPatch::SetInversion(CFixture &fixture, bool pan, bool tilt) {
    QVector<CFixture *> &inverted = show.Content().invertedFixtures;
    // The old flags tell whether the fixture is in the list, so this has to come before they are
    // overwritten. A change from pan alone to pan and tilt takes it out and appends it again,
    // which leaves one entry.
    if (fixture.invertPan || fixture.invertTilt) {
        inverted.removeAll(&fixture);
    }
    fixture.invertPan = pan;
    fixture.invertTilt = tilt;
    if (pan || tilt) {
        inverted.append(&fixture);
    }
}

void CPatch::ChangeProfile(CFixture &fixture, CFixtureProfileData &profile) {
    ShowContent &content = show.Content();
    // Remembered before SetProfile() replaces it, to find out afterwards whether another fixture
    // still uses it.
    const CFixtureProfileData *former = fixture.profile;
    fixture.SetProfile(profile);
    // Groups keep data for the cells of a fixture, and the new profile may have other cells than
    // the former one.
    for (const auto &group : content.groups) {
        group->FitCells(fixture);
    }
    if (!content.allFixturesGroup->UsesProfile(former)) {
        content.allFixturesGroup->RemoveProfileConfigs(former);
    }
}

// While effects are shown or edited the answer is no for whichever fixtures are asked about.
// Otherwise one page that uses one of them is enough to refuse.
bool CPatch::CanChangeFixtures(const QVector<CFixture *> &fixtures) const {
    const PagesMode mode = GetDesk().state.pagesMode;
    if (mode == PagesMode::EffectEditor || mode == PagesMode::Effects) {
        return false;
    }
    const OwnedList<CPage> &pages = show.Content().pages;
    return std::all_of(pages.begin(), pages.end(),
                       [&fixtures](const auto &page) { return page->UsesNoFixtureOf(fixtures); });
}

// Clears the references place by place while the fixtures still exist, then deletes them and
// rebuilds the address tables. An empty list changes nothing, not even the tables.
void CPatch::DeleteFixtures(const QVector<CFixture *> &fixtures, bool fromMatrices, bool unlinkEffects) {
    if (fixtures.isEmpty()) {
        return;
    }
    ShowContent &content = show.Content();
    for (const auto &page : content.pages) {
        page->UpdateStepFixtures(fixtures, unlinkEffects);
    }
    ChangeKeptSteps(show, [&](CScene &scene) { scene.UpdateStepFixtures(fixtures, unlinkEffects); });
    // A set, because the membership is asked for again and again in the steps below.
    const QSet<const CFixture *> leaving(fixtures.begin(), fixtures.end());
    const auto leaves = [&leaving](const CFixture *fixture) { return leaving.contains(fixture); };
    for (const auto &preset : content.posPresets) {
        preset->RemoveFixtures(leaving);
    }
    for (const auto &group : content.groups) {
        group->RemoveFixtures(leaving);
    }
    // The flag is part of the loop condition: without it no matrix is touched and the loop ends at
    // once.
    for (int i = 0; fromMatrices && i < content.matrices.Count(); ++i) {
        content.matrices.At(i)->RemoveFixtures(leaving);
    }
    EraseIf(content.invertedFixtures, leaves);
    EraseIf(show.standAlone.fixtures, leaves);
    ForgetOutsidePages(leaving);
    // Has to follow the removal from the groups, since UsesProfile() should count only the
    // fixtures that remain.
    EraseIf(content.allFixturesGroup->presetConfigs, [&content](const CGroup::ProfileConfigs &configs) {
        return !content.allFixturesGroup->UsesProfile(configs.profile);
    });
    // Backwards, because Take() moves the later entries down. If 2 and 3 leave, taking 3 first
    // keeps 2 at its place; forwards, the former 3 would slip to 2 and be missed.
    for (int i = content.fixtures.Count() - 1; i >= 0; --i) {
        if (leaves(content.fixtures.At(i))) {
            // Needs the address and channel count of the fixture, so it comes before Take().
            ReleaseLiveLevels(show, *content.fixtures.At(i));
            content.fixtures.Take(i);
        }
    }
    GetDesk().state.levelsChanged = true;
    // The tables hold plain pointers to fixtures and to channels of their profiles; until they are
    // rebuilt they still name the deleted ones.
    BuildAddressTables();
}

// Called by DeleteFixtures() while the fixtures still exist. Effects here let them go in any case,
// whatever `unlinkEffects` says, as that flag covers only steps on pages and kept steps.
void CPatch::ForgetOutsidePages(const QSet<const CFixture *> &leaving) {
    ShowContent &content = show.Content();
    show.effectPlayback.ForgetFixtures(leaving);
    // The cells of the edited effect are rebuilt only if RemoveFixtures() returns true.
    if (show.effectRuntime.Effect() && show.effectRuntime.Effect()->RemoveFixtures(leaving)) {
        show.effectRuntime.RebuildCells();
    }
    for (const auto &scene : content.effectScenes) {
        for (const auto &effect : scene->effects) {
            effect->RemoveFixtures(leaving);
        }
    }
    if (content.recordScene) {
        for (const auto &step : content.recordScene->steps) {
            step->RemoveFixtures(leaving);
        }
    }
}

CFixture *CPatch::GetChannelFixture(int universe, int address) {
    ShowContent &content = show.Content();
    if (!content.IsChannel(universe, address)) {
        return nullptr;
    }
    // A reference to the table entry, so the assignment below also fills the table and a second
    // call for the same channel returns the same record.
    CFixture *&record = content.channelRecordTable[size_t(universe)][size_t(address)];
    if (!record) {
        record = content.channelRecords.Append(std::make_unique<CFixture>(universe, address));
        // Marks the universe as used at once, without waiting for the next UpdateUsedUniverses().
        content.universeUsed[size_t(universe)] = 1;
    }
    return record;
}

// Reads the table as BuildAddressTables() left it. On an unpatched channel the call isn't a mere
// lookup: it may create the record.
CFixture *CPatch::GetOwner(int universe, int address) {
    const ShowContent &content = show.Content();
    if (!content.IsChannel(universe, address)) {
        return nullptr;
    }
    CFixture *fixture = content.addressFixtures[size_t(universe)][size_t(address)];
    return fixture ? fixture : GetChannelFixture(universe, address);
}

int CPatch::GetUniverseEnd(int universe) const {
    return show.Content().allFixturesGroup->NextFreeAddress(universe);
}

// Asks the fixtures themselves and not the address table, so the answer doesn't depend on when the
// table was last built.
bool CPatch::IsAddressFree(int universe, int address) const {
    const QVector<CFixture *> &fixtures = show.Content().allFixturesGroup->fixtures;
    return std::none_of(fixtures.begin(), fixtures.end(),
                        [universe, address](const CFixture *fixture) { return fixture->Covers(universe, address); });
}

// Moves go to the scenes on pages, the kept steps, the effect playback and the remaining users of
// channels. All get the same list, so that they agree on the new addresses.
void CPatch::RepatchScenes(const std::vector<ChannelMove> &moves) {
    if (moves.empty()) {
        return;
    }
    ShowContent &content = show.Content();
    for (const auto &page : content.pages) {
        for (const auto &scene : page->scenes) {
            scene->Repatch(moves);
        }
    }
    ChangeKeptSteps(show, [&moves](CScene &scene) { scene.Repatch(moves); });
    show.effectPlayback.Repatch(moves);
    MoveChannelUsers(show, moves);
}

void CPatch::AbsorbChannelLevels(const QVector<CFixture *> &fixtures) {
    if (fixtures.isEmpty()) {
        return;
    }
    for (const auto &page : show.Content().pages) {
        page->AdoptChannelRecords(fixtures);
    }
    ChangeKeptSteps(show, [&fixtures](CScene &scene) { scene.AdoptChannelRecords(fixtures); });
}

// Starts from nothing and collects the universes with a fixture, a channel record, a live mark or
// a mask channel.
void CPatch::UpdateUsedUniverses() {
    ShowContent &content = show.Content();
    std::vector<quint8> &used = content.universeUsed;
    std::fill(used.begin(), used.end(), quint8(0));
    for (const auto *list : {&content.fixtures, &content.channelRecords}) {
        for (const auto &fixture : *list) {
            // The cast also catches negative numbers: -1 becomes a huge value and fails the
            // comparison.
            if (size_t(fixture->Universe()) < used.size()) {
                used[size_t(fixture->Universe())] = 1;
            }
        }
    }
    // A hand may light what isn't patched, and so may a mask.
    for (size_t universe = 0; universe < used.size(); ++universe) {
        // One marked channel makes the universe differ from an empty one. The `|=` keeps a 1 that
        // a fixture has already set.
        used[universe] |= show.layers.liveMarks[universe] != Levels{};
    }
    for (const auto &mask : content.masks) {
        for (const Mask::Channel &channel : mask->channels) {
            if (size_t(channel.universe) < used.size()) {
                used[size_t(channel.universe)] = 1;
            }
        }
    }
    // The others aren't merged any more: what was sent last would stay on for good.
    for (size_t universe = 0; universe < used.size(); ++universe) {
        if (!used[universe]) {
            show.layers.outputLevels[universe].fill(0);
        }
    }
}

// Computes the usual marks from the profiles, then lays the user's choices over them. A fixture
// with red, green and blue at addresses 10 to 12 and no dimmer gets ColorWithoutDimmer on all
// three; with a dimmer at 13 only that one is marked, as Dimmer.
void CPatch::InitSaDimmerMarks() {
    Layer &marks = show.layers.saDimmerMarks;
    std::fill(marks.begin(), marks.end(), Levels{});
    for (const CFixture *fixture : qAsConst(show.standAlone.fixtures)) {
        const CProfileChannelList *mode = fixture->profile ? fixture->profile->Mode() : nullptr;
        if (!mode || size_t(fixture->Universe()) >= marks.size()) {
            continue;
        }
        const bool hasDimmer = std::any_of(mode->begin(), mode->end(),
                                           [](const auto &channel) { return channel->IsDimmer() && !channel->lsb; });
        for (const auto &channel : *mode) {
            const int address = fixture->Address() + channel->index;
            // Skips the fine half of a 16-bit channel and whatever lies past the end of the
            // universe.
            if (channel->lsb || address >= kUniverseChannels) {
                continue;
            }
            quint8 &mark = marks[size_t(fixture->Universe())][size_t(address)];
            if (channel->IsDimmer()) {
                mark = Dimmer;
            } else if (!hasDimmer && ActsAsDimmer(channel->type)) {
                mark = ColorWithoutDimmer;
            }
        }
    }
    // Last, so that a choice wins over the usual mark. A choice of 0 takes a mark away.
    for (const Mask::Channel &choice : show.Content().saDimmerChoices) {
        marks[size_t(choice.universe)][size_t(choice.address)] = choice.level;
    }
}

void CPatch::ChooseSaDimmerMarks(const Layer &marks) {
    std::vector<Mask::Channel> &choices = show.Content().saDimmerChoices;
    // InitSaDimmerMarks() applies the choices too. They have to be gone before it runs, else the
    // comparison below would not be with the usual marks.
    choices.clear();
    InitSaDimmerMarks();
    const Layer &usual = show.layers.saDimmerMarks;
    for (int universe = 0; universe < int(usual.size()); ++universe) {
        for (int address = 0; address < kUniverseChannels; ++address) {
            const quint8 mark = marks[size_t(universe)][size_t(address)];
            // Only differences are kept. If a channel is usually a Dimmer (1) and the user wants
            // none, the choice holds 0; channels left as usual go on following the patch.
            if (mark != usual[size_t(universe)][size_t(address)]) {
                choices.push_back({universe, address, mark});
            }
        }
    }
    // `usual` refers to this very layer, so it may be overwritten only after the comparison. For
    // the same reason `marks` has to be a layer of its own.
    show.layers.saDimmerMarks = marks;
}

// Clears both tables first, so that channels without a fixture read as null. Where two fixtures
// overlap, the later one in the group takes the channel.
void CPatch::BuildAddressTables() {
    ShowContent &content = show.Content();
    for (auto &universe : content.addressFixtures) {
        universe.fill(nullptr);
    }
    for (auto &universe : content.addressChannels) {
        universe.fill(nullptr);
    }
    for (CFixture *fixture : qAsConst(content.allFixturesGroup->fixtures)) {
        for (int i = 0; i < fixture->ChannelCount(); ++i) {
            if (!content.IsChannel(fixture->Universe(), fixture->Address() + i)) {
                // The addresses of a fixture run upwards, so once one lies outside the universe
                // the rest do too.
                break;
            }
            const size_t universe = size_t(fixture->Universe());
            const size_t address = size_t(fixture->Address() + i);
            content.addressFixtures[universe][address] = fixture;
            content.addressChannels[universe][address] = fixture->profile ? fixture->profile->GetChannel(i) : nullptr;
        }
    }
}

// Returns the first free number: with Untitled1.op1 and Untitled3.op1 present the name is
// Untitled2.op1.
QString CPatch::NewProfileName() const {
    const OwnedList<CFixtureProfileData> &profiles = show.Content().profiles;
    for (int i = 1;; ++i) {
        const QString name = QStringLiteral("Untitled%1.op1").arg(i);
        if (std::none_of(profiles.begin(), profiles.end(),
                         [&name](const auto &profile) { return profile->fixtPath == name; })) {
            return name;
        }
    }
}
