/*
 * Decides where an edited level goes and keeps layers, scene and output in step. Target picks
 * mask, scene or live; CanRecordIntoScene and TakesSteps then tell whether the scene and its steps
 * take part. Apply and the two calls that set a channel level do a complete edit, with
 * show.editBusy held against nested ones. RecordFixtureChannel and the release calls for one
 * channel change only data, so a run of them has to end in FinishRecording. Step changes are
 * reported through StepsChanged, which AsOneDeed can gather into a single undo entry.
 */
#include "tarvik/document/editing/edit_levels.h"

#include <QtCore/QScopedValueRollback>
#include <algorithm>

#include "common/profiles/profile_policy.h"
#include "tarvik/document/editing/undo_kinds.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/pages/page.h"

namespace {

const QString kLevelUndo = QStringLiteral("DMX Level");

/// The edited scene when it is an effect scene, else null.
CEffectScene *EditedEffectScene(const ShowContent &content) {
    CScene *scene = content.editScene;
    return scene && scene->IsEffectScene() ? static_cast<CEffectScene *>(scene) : nullptr;
}

/// A single preset only says what the whole range does; a list begins with the second.
bool HasOwnPresets(const CProfileChannel &channel) {
    return channel.presets.Count() > 1;
}

// Tells whether a running effect owns the channel, so that setting it by hand is refused. A
// channel with a preset list of its own stays editable, even when it is a colour or dimmer
// channel.
bool DrivenByEffect(const CEffectMarks &marks, const CProfileChannel &channel) {
    return !HasOwnPresets(channel) &&
           ((marks.drivesColor && channel.IsColorComponent(kDeskProfiles)) ||
            (marks.drivesDimmer && channel.IsDimmer()) || (marks.drivesColorDimmer && channel.IsColorDimmer()) ||
            (marks.drivesPanTilt && channel.IsPosition()));
}

/// While an effect of the scene is edited, what is set goes under it. The preview isn't part of that.
void EditBackdrop(CScene &backdrop, const Layer &driven, const std::function<void(CStepRenderer &, CScene &)> &change) {
    // Lets the change run freely and then puts back what the effect drives. If a driven address
    // held 80 and the change made it 200, it returns to 80, while its neighbours keep their new
    // levels. The copy of the step and of the active marks must be taken before the change. The
    // backdrop needs at least one step, as the first is used unasked.
    CStepRenderer &step = *backdrop.steps.At(0);
    const CStepRenderer before(backdrop, step, nullptr);
    const ChannelMarks active = backdrop.active;
    change(step, backdrop);
    for (CFixtureLevelWriter writer : step.Writers()) {
        const CFixture &fixture = writer.Fixture();
        const auto former = before.FindWriter(&fixture);
        // A fixture can reach past the end of its universe, so the address is bounded as well as
        // the channel count.
        for (int i = 0; i < writer.Count() && fixture.Address() + i < kUniverseChannels; ++i) {
            const int universe = fixture.Universe(), address = fixture.Address() + i;
            if (driven[size_t(universe)][size_t(address)]) {
                // A fixture that the change has only now brought into the step has no former
                // level; its driven channels get 0.
                writer.StoreLevel(i, former ? former->Level(i) : quint8(0));
                backdrop.active.Set(universe, address, active.Test(universe, address));
            }
        }
    }
}

}  // namespace

// Mask mode wins even while a scene is open. The result Scene guarantees that editScene isn't
// null, and other code here relies on that.
EditLayer CEditLevels::Target() const {
    if (GetDesk().state.pagesMode == PagesMode::Masks) {
        return EditLayer::Mask;
    }
    return show.Content().editScene ? EditLayer::Scene : EditLayer::Live;
}

// An effect scene can be recorded into at any time, a scene with steps only while the current page
// has no entry for it. A true result also means that there is an edited scene.
bool CEditLevels::CanRecordIntoScene() const {
    const ShowContent &content = show.Content();
    const CScene *scene = content.editScene;
    return scene && (scene->IsEffectScene() || !content.currentPage->FindEntry(scene));
}

/// An effect that is edited becomes steps only when it is accepted.
bool CEditLevels::TakesSteps() const {
    return Target() == EditLayer::Scene && CanRecordIntoScene() && !EditedEffectScene(show.Content()) &&
           !show.effectMarks.effectEditing;
}

void CEditLevels::EditSteps(const std::function<void(CStepRenderer &, CScene &)> &change, int undoKind,
                            const QString &undoName) {
    // Callers have to make sure that a scene is edited, as those in this class do by asking
    // CanRecordIntoScene first.
    CScene &scene = *show.Content().editScene;
    // A change to the backdrop returns without StepsChanged, so it makes no undo entry here.
    if (CScene *backdrop = show.effectSteps.Backdrop()) {
        return EditBackdrop(*backdrop, show.layers.effectMarks, change);
    }
    if (!TakesSteps() || scene.selectedSteps.isEmpty()) {
        return;
    }
    for (CStepRenderer *step : scene.selectedSteps) {
        change(*step, scene);
    }
    StepsChanged(undoKind, undoName);
}

// Stores one level without reporting it: the caller follows up with StepsChanged once its run of
// channels is done. On a backdrop, channels that the effect drives are left out, and IsChannel
// must come first because it guards the index into the marks.
void CEditLevels::SetStepLevel(CFixture &fixture, int offset, quint8 level) {
    if (CScene *backdrop = show.effectSteps.Backdrop()) {
        const int universe = fixture.Universe(), address = fixture.Address() + offset;
        if (show.Content().IsChannel(universe, address) &&
            !show.layers.effectMarks[size_t(universe)][size_t(address)]) {
            backdrop->steps.At(0)->SetFixtureChannelAt(fixture, offset, level);
        }
    } else if (TakesSteps()) {
        for (CStepRenderer *step : show.Content().editScene->selectedSteps) {
            step->SetFixtureChannelAt(fixture, offset, level);
        }
    }
}

void CEditLevels::StepsChanged(int undoKind, const QString &undoName) {
    if (!TakesSteps()) {
        return;
    }
    // Outside a deed the edit is reported at once. Inside one, the first report with a kind gives
    // the entry its kind and name, and later ones are absorbed; kind 0 stands for nothing reported
    // so far.
    if (!deed) {
        GetDesk().StepsEdited(undoKind, undoName);
    } else if (deed->undoKind == 0) {
        *deed = {undoKind, undoName};
    }
}

void CEditLevels::AsOneDeed(const std::function<void()> &edits) {
    // A nested call joins the deed that is already open, so only the outermost one reports.
    if (deed) {
        return edits();
    }
    deed.emplace();
    edits();
    // The deed is copied and closed before the report. With it still open, StepsChanged would find
    // a kind already set and drop the report. Edits of kinds Color and then Level thus end as one
    // entry of kind Color, and edits that touch no steps make none.
    const Deed done = *deed;
    deed.reset();
    if (done.undoKind != 0) {
        StepsChanged(done.undoKind, done.undoName);
    }
}

void CEditLevels::FinishLevelEdit() {
    show.output.RefreshOutput();
    GetDesk().ViewsOutdated(View::PresetValues);
    GetDesk().state.showChanges.Add();
}

// The layer is written for all fixtures first, then the effect scene or the steps, and the output
// is refreshed after both. The callbacks run inside this call and may refer to the caller's
// locals.
void CEditLevels::Apply(const SelectionEdit &edit) {
    if (show.editBusy) {
        return;
    }
    const QScopedValueRollback<bool> busy(show.editBusy, true);
    const EditLayer target = Target();
    for (CFixture *fixture : edit.fixtures) {
        edit.toLayer(*fixture, target);
    }
    // A mask edit stops at the layer, even when a scene is open that could be recorded into.
    if (target != EditLayer::Mask && CanRecordIntoScene()) {
        if (CEffectScene *scene = EditedEffectScene(show.Content())) {
            for (CFixture *fixture : edit.fixtures) {
                edit.toEffectScene(*scene, *fixture);
            }
            LoadEffectSceneLevels();  // fixtures of one profile share them
        } else if (edit.toStep) {
            EditSteps(edit.toStep, edit.undoKind, edit.undoName);
        }
    }
    if (edit.refreshesOutput) {
        show.output.RefreshOutput();
    }
    RefreshChannelStates();
    GetDesk().state.showChanges.Add();
}

void CEditLevels::SetChannelLevel(int universe, int address, quint8 level) {
    ShowContent &content = show.Content();
    if (show.editBusy || !content.IsChannel(universe, address)) {
        return;
    }
    const QScopedValueRollback<bool> busy(show.editBusy, true);
    const EditLayer target = Target();
    SetLevel(target, universe, address, level);
    // ReloadEditLevels clears only universes with this flag, so a level set in a fresh universe
    // has to raise it.
    content.universeUsed[size_t(universe)] = 1;
    if (target != EditLayer::Mask && CanRecordIntoScene()) {
        if (CEffectScene *scene = EditedEffectScene(content)) {
            scene->SetDmxLevel(universe, address, level);
        } else {
            CFixture &owner = *show.patch.GetOwner(universe, address);
            // Steps address a channel by its offset in the fixture: address 14 of a fixture that
            // starts at 10 is offset 4. The undo kind carries universe and address, which keeps
            // edits of different channels apart.
            EditSteps([&](CStepRenderer &step,
                          CScene &) { step.SetFixtureChannelAt(owner, address - owner.Address(), level); },
                      UndoKind::OfChannel(UndoKind::Level, universe, address), kLevelUndo);
        }
    }
    FinishLevelEdit();
}

void CEditLevels::SetFixtureChannelLevel(CFixture &fixture, const CProfileChannel &channel, quint8 level, quint8 fine) {
    // The effect's claim on a channel is checked before anything is written, so a refused edit
    // leaves no trace in layer or steps.
    if (show.editBusy || DrivenByEffect(show.effectMarks, channel)) {
        return;
    }
    const QScopedValueRollback<bool> busy(show.editBusy, true);
    // Only the coarse half brings its partner along. When the channel is 8 bit or is itself a fine
    // half, the level goes to it alone and the fine value is ignored. A coarse 128 with fine 64
    // stands for 128 * 256 + 64 = 32832.
    const CProfileChannel *fineChannel = channel.msb ? channel.pair : nullptr;
    const auto forBoth = [&](const auto &set) {
        set(channel, level);
        if (fineChannel) {
            set(*fineChannel, fine);
        }
    };
    const EditLayer target = Target();
    forBoth([&](const CProfileChannel &part, quint8 value) {
        SetLevel(target, fixture.Universe(), fixture.Address() + part.index, value);
    });
    if (target != EditLayer::Mask && CanRecordIntoScene()) {
        if (CEffectScene *scene = EditedEffectScene(show.Content())) {
            forBoth([&](const CProfileChannel &part, quint8 value) {
                scene->SetProfileLevel(*fixture.profile, part.index, value);
            });
            // The effect scene stores levels per profile, so other selected fixtures with this
            // profile take the new level as well.
            LoadEffectSceneLevels();
        } else {
            // Coarse and fine halves go into a step within one change, under the undo kind of the
            // channel that was passed in, so both make one entry.
            EditSteps(
                [&](CStepRenderer &step, CScene &) {
                    forBoth([&](const CProfileChannel &part, quint8 value) {
                        step.SetFixtureChannel(fixture, part, value, false);
                    });
                },
                UndoKind::OfChannel(UndoKind::Level, fixture.Universe(), fixture.Address() + channel.index),
                kLevelUndo);
        }
    }
    FinishLevelEdit();
}

// Writes a level and switches its channel on in the scene. Neither output nor undo is handled
// here; FinishRecording does that after the last channel.
void CEditLevels::RecordFixtureChannel(CFixture &fixture, int offset, quint8 level) {
    ShowContent &content = show.Content();
    const int universe = fixture.Universe();
    const int address = fixture.Address() + offset;
    if (!content.IsChannel(universe, address)) {
        return;
    }
    const EditLayer target = Target();
    // When the open scene can't be recorded into, Target still says Scene, but the level goes to
    // the live layer instead.
    if (target == EditLayer::Mask || !CanRecordIntoScene()) {
        SetLevel(target == EditLayer::Mask ? target : EditLayer::Live, universe, address, level);
        return;
    }
    SetLevel(EditLayer::Scene, universe, address, level);
    show.layers.sceneLevels[size_t(universe)][size_t(address)] = level;
    if (CEffectScene *scene = EditedEffectScene(content)) {
        if (fixture.profile) {
            scene->SetProfileLevel(*fixture.profile, offset, level);
        }
    }
    // The order matters: the channel is switched on before the marks are saved, so the rollback
    // keeps this switch and undoes just the ones that SetStepLevel may add.
    content.editScene->active.Set(universe, address);
    // Each component of a colour has a switch of its own: the others don't join.
    const QScopedValueRollback<ChannelMarks> marks(content.editScene->active);
    SetStepLevel(fixture, offset, level);
}

void CEditLevels::ReleaseFixtureChannel(CFixture &fixture, int offset) {
    Release(fixture.Universe(), fixture.Address() + offset,
            [&fixture, offset](CScene &scene, CEffectScene *effectScene) {
                if (effectScene && fixture.profile) {
                    effectScene->RemoveProfileLevel(*fixture.profile, offset);
                }
                scene.ReleaseFixtureChannel(fixture, offset);
            });
}

void CEditLevels::ReleaseChannel(int universe, int address) {
    Release(universe, address, [universe, address](CScene &scene, CEffectScene *effectScene) {
        if (effectScene) {
            effectScene->RemoveDmxLevel(universe, address);
        }
        scene.ReleaseChannel(universe, address);
    });
}

// Finds the place that holds the level in the same order as recording does: mask, live, then
// scene. The callback removes the channel from a scene by offset or by address, and gets the
// effect scene as a second argument only where there is one.
void CEditLevels::Release(int universe, int address, const std::function<void(CScene &, CEffectScene *)> &fromScene) {
    ShowContent &content = show.Content();
    if (!content.IsChannel(universe, address)) {
        return;
    }
    if (Target() == EditLayer::Mask) {
        show.masks.ReleaseMaskChannel(universe, address);
        return;
    }
    CLevelLayers &layers = show.layers;
    const auto clear = [universe, address](Layer &layer) { layer[size_t(universe)][size_t(address)] = 0; };
    if (!CanRecordIntoScene()) {
        ReleaseLiveLevel(universe, address);
        return;
    }
    CEffectScene *effectScene = EditedEffectScene(content);
    if (effectScene && layers.effectMarks[size_t(universe)][size_t(address)]) {
        return;  // belongs to the effect
    }
    fromScene(*content.editScene, effectScene);
    // The backdrop has its own copy of the level. It is passed without an effect scene, so the
    // callback skips the effect's stored levels, which the first call has already removed.
    if (CScene *backdrop = show.effectSteps.Backdrop()) {
        fromScene(*backdrop, nullptr);
    }
    // The scene no longer holds the channel, so its copies in the layers have to go too. With the
    // mark cleared, the next SetLevel counts the address as new and raises levelsChanged again.
    clear(layers.sceneEditLevels);
    clear(layers.sceneEditMarks);
    clear(layers.sceneLevels);
}

// Releasing either half of a 16-bit channel releases both, since a lone half would keep part of
// the old value. Without a profile there are no pairs, and index is taken as a plain offset.
void CEditLevels::ReleaseFixtureChannelPair(CFixture &fixture, int index) {
    if (!fixture.profile) {
        ReleaseFixtureChannel(fixture, index);
        return;
    }
    const CProfileChannel *channel = fixture.profile->GetChannel(index);
    if (!channel || !fixture.UsesChannel(*channel)) {
        return;
    }
    ReleaseFixtureChannel(fixture, index);
    if (channel->pair) {
        ReleaseFixtureChannel(fixture, channel->pair->index);
    }
}

// Goes by channel index alone, whatever the profile of each selected fixture; ReleaseSameChannels
// compares the channels themselves and suits mixed selections.
void CEditLevels::ReleaseChannelOfSelection(const CProfileChannel &channel) {
    for (CFixture *fixture : show.selection.Fixtures()) {
        ReleaseFixtureChannelPair(*fixture, channel.index);
    }
    FinishRecording();
}

void CEditLevels::ReleaseSameChannels(const CProfileChannel &like, bool matchOrdinal) {
    for (CFixture *fixture : show.selection.Fixtures()) {
        const CProfileChannelList *mode = fixture->profile ? fixture->profile->Mode() : nullptr;
        if (!mode) {
            continue;
        }
        for (const auto &channel : *mode) {
            // A fine half goes with its coarse one, and has no number of its own.
            if (!channel->lsb && channel->IsSameChannel(like, matchOrdinal, fixture->profile->GetBeamCount())) {
                ReleaseFixtureChannelPair(*fixture, channel->index);
            }
        }
    }
    FinishRecording();
}

// Ends a run of recorded or released channels. Those calls leave the output and the channel marks
// outdated, so both are brought up to date here, once for the whole run.
void CEditLevels::FinishRecording(const QString &undoName) {
    StepsChanged(UndoKind::Release, undoName);
    GetDesk().state.levelsChanged = true;
    show.output.RefreshOutput();
    RefreshChannelStates();
}

// The lowest level of writing: it checks the address and stores level and mark, but records
// nothing into a scene and refreshes nothing. Mask levels are handed to the mask code instead of a
// layer.
void CEditLevels::SetLevel(EditLayer layer, int universe, int address, quint8 level) {
    if (!show.Content().IsChannel(universe, address)) {
        return;
    }
    if (layer == EditLayer::Mask) {
        show.masks.SetMaskChannel(universe, address, level);
        return;
    }
    CLevelLayers &layers = show.layers;
    const bool live = layer == EditLayer::Live;
    quint8 &stored = (live ? layers.liveLevels : layers.sceneEditLevels)[size_t(universe)][size_t(address)];
    quint8 &mark = (live ? layers.liveMarks : layers.sceneEditMarks)[size_t(universe)][size_t(address)];
    // Setting a live channel to the level it already has is no change to the show, unless the
    // channel wasn't marked before: a first level of 0 counts.
    if (live && (!mark || stored != level)) {
        GetDesk().state.showChanges.Add();  // the show remembers them
    }
    stored = level;
    // An address that is already marked just gets its new level; levelsChanged is raised when one
    // joins.
    if (mark) {
        return;
    }
    mark = 1;
    GetDesk().state.levelsChanged = true;
}

// Indexes the layers without a check, so the address must have passed IsChannel, as it has in
// Release.
void CEditLevels::ReleaseLiveLevel(int universe, int address) {
    CLevelLayers &layers = show.layers;
    layers.liveLevels[size_t(universe)][size_t(address)] = 0;
    // The old mark tells whether there was anything to release; a second release of the same
    // address adds no change.
    if (std::exchange(layers.liveMarks[size_t(universe)][size_t(address)], 0)) {
        GetDesk().state.showChanges.Add();
    }
}

// A full reload rebuilds the scene's edit levels from nothing: universes in use are zeroed, the
// effect scene's levels go in, and the current step is rendered last. Edit levels that neither of
// them holds are lost. Otherwise only the output and views are refreshed.
void CEditLevels::ReloadEditLevels(bool full) {
    const QScopedValueRollback<bool> busy(show.editBusy, true);
    ShowContent &content = show.Content();
    if (full && content.editScene) {
        Layer &levels = show.layers.sceneEditLevels;
        for (size_t universe = 0; universe < levels.size(); ++universe) {
            if (content.universeUsed[universe]) {
                levels[universe].fill(0);
            }
        }
        LoadEffectSceneLevels();
        if (content.editScene->currentStep) {
            content.editScene->currentStep->Render(levels, true);
        }
    }
    show.output.RefreshOutput();
    GetDesk().ViewsOutdated(View::PresetValues | View::ChannelValues);
}

// The form to call from code that may itself run inside an edit: it does nothing while editBusy is
// set, whereas ReloadEditLevels doesn't ask.
void CEditLevels::UpdateEditLevels(bool full) {
    if (!show.editBusy) {
        ReloadEditLevels(full);
    }
}

// Levels stored by address go first, so where a profile level covers the same address, the profile
// level stays. Does nothing when an ordinary scene or none is edited.
void CEditLevels::LoadEffectSceneLevels() {
    CEffectScene *scene = EditedEffectScene(show.Content());
    if (!scene) {
        return;
    }
    for (const Mask::Channel &channel : scene->dmxLevels) {
        SetSceneEditLevel(channel.universe, channel.address, channel.level);
    }
    if (scene->profileLevels.empty()) {
        return;
    }
    // Only selected fixtures take profile levels. With three selected fixtures of one profile, a
    // single stored level reaches all three.
    for (const CFixture *fixture : show.selection.Fixtures()) {
        const auto *stored = fixture->profile ? scene->FindProfileEntry(*fixture->profile) : nullptr;
        if (!stored) {
            continue;
        }
        for (const auto &level : stored->levels) {
            // A stored channel number that the profile doesn't know is passed over.
            if (const CProfileChannel *channel = fixture->profile->GetChannel(level.channel)) {
                fixture->SetChannelValue(*channel, level.level, EditLayer::Scene);
            }
        }
    }
}

// Tells where editing stands without changing anything. The mask test has to come first, because
// mask mode outranks an open scene in Target too.
EditState CEditLevels::GetEditState() const {
    const ShowContent &content = show.Content();
    if (Target() == EditLayer::Mask) {
        return EditState::Recording;
    }
    if (!content.editScene) {
        return EditState::Live;
    }
    if (!content.editScene->IsEffectScene()) {
        return CanRecordIntoScene() ? EditState::Recording : EditState::Refused;
    }

    CEffect *effect = show.effectRuntime.Effect();
    // These two effect types, and an effect scene without an effect, accept any selection, so the
    // fixtures aren't examined.
    if (!effect || effect->Type() == EffectType::Curve || effect->Type() == EffectType::Preset) {
        return EditState::Recording;
    }
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    // One unsuited fixture among four is enough for Refused. An empty selection passes, because
    // all_of is true for an empty range.
    const bool suitsAll = std::all_of(selected.begin(), selected.end(), [this, effect](const CFixture *fixture) {
        return show.effectBinding.EffectAppliesToFixture(*effect, *fixture);
    });
    return suitsAll ? EditState::Recording : EditState::Refused;
}

void CEditLevels::RefreshChannelStates() {
    GetDesk().ViewsOutdated(View::EditMarks);
}
