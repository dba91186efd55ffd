/*
 * Puts fixtures on default levels: the profile's for the whole selection, or the values stored in
 * one fixture. ApplyDefaultLevels fills the edit layer first and then lets the selected steps
 * record it as a whole, while ApplyDefaultPresets writes layer and steps channel by channel. Both
 * use SetLevel, which also feeds an effect scene or the backdrop of an effect.
 */
#include "tarvik/document/editing/default_levels.h"

#include <QtCore/QScopedValueRollback>

#include "tarvik/document/editing/undo_kinds.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"

namespace {

constexpr quint8 kCentre = 127;
const QString kUndoName = QStringLiteral("Preset");

}  // namespace

// A null channel is accepted, so callers can pass empty slots of the profile tables unchecked.
void CDefaultLevels::SetLevel(CFixture &fixture, const CProfileChannel *channel, quint8 level) {
    if (!channel) {
        return;
    }
    const EditLayer target = show.edit.Target();
    show.edit.SetLevel(target, fixture.Universe(), fixture.Address() + channel->index, level);
    CScene *scene = show.Content().editScene;
    // The target is Scene only when an edited scene exists, so the pointer needs no test of its
    // own.
    if (target == EditLayer::Scene && scene->IsEffectScene()) {
        static_cast<CEffectScene *>(scene)->SetProfileLevel(*fixture.profile, channel->index, level);
    } else if (show.effectSteps.Backdrop()) {
        show.edit.SetStepLevel(fixture, channel->index, level);
    }
}

// Needs a profile with a mode; ApplyDefaultLevels checks both.
void CDefaultLevels::ApplyProfile(CFixture &fixture) {
    const ProfileTables &tables = fixture.profile->tables;
    for (const ColorHead &head : tables.heads) {
        if (!head.color[0].channel || !fixture.UsesChannel(*head.color[0].channel)) {
            continue;
        }
        for (const ChannelSlot &component : head.color) {
            // Both values mean white light: CMY at 0 filters nothing out, RGB at 255 gives full
            // output.
            SetLevel(fixture, component.channel, tables.colorModel == ColorModel::Cmy ? 0 : 255);
        }
        SetLevel(fixture, head.white.channel, 255);
    }
    for (const PanTiltPair &pair : tables.pairs) {
        if (pair.pans.empty() || !fixture.UsesChannel(*pair.pans.front().channel)) {
            continue;
        }
        for (const auto *axis : {&pair.pans, &pair.tilts}) {
            for (const PanTiltChannel &channel : *axis) {
                SetLevel(fixture, channel.channel, kCentre);
                // With both halves at 127 the 16-bit position is 127 * 256 + 127 = 32639 of 65535,
                // just below the middle.
                if (tables.pairs16Bit) {
                    SetLevel(fixture, channel.fine, kCentre);
                }
            }
        }
    }
    // Runs last, so a channel's own default preset replaces the general 255 or 127 from above.
    for (const auto &channel : *fixture.profile->Mode()) {
        if (const CProfilePreset *preset = channel->FindDefaultPreset()) {
            if (fixture.UsesChannel(*channel)) {
                SetLevel(fixture, channel.get(), preset->dmxDefault);
            }
        }
    }
}

void CDefaultLevels::ApplyDefaultLevels() {
    CEditLevels &edit = show.edit;
    const bool recorded = edit.TakesSteps() && !show.Content().editScene->selectedSteps.isEmpty();
    if (recorded) {
        show.layers.ClearSceneEditLevels();  // the steps take what is there
    }
    for (CFixture *fixture : show.selection.Fixtures()) {
        if (fixture->profile && fixture->profile->Mode()) {
            ApplyProfile(*fixture);
        }
    }
    if (recorded) {
        for (CStepRenderer *step : show.Content().editScene->selectedSteps) {
            step->RecordEditLevels(true);
        }
        edit.StepsChanged(UndoKind::Defaults, kUndoName);
    }
    // A full reload empties the edit levels and rebuilds them from the scene. It is asked for only
    // when steps have recorded the new levels, which would otherwise be lost.
    edit.UpdateEditLevels(recorded);
    edit.RefreshChannelStates();
    GetDesk().state.showChanges.Add();
}

void CDefaultLevels::ApplyDefaultPresets(CFixture &fixture) {
    const CProfileChannelList *mode = fixture.profile ? fixture.profile->Mode() : nullptr;
    // The stored values go by channel position, so a list of another length than the mode is not
    // applied at all.
    if (show.editBusy || !mode || fixture.defaultPresetValues.size() != mode->Count()) {
        return;
    }
    const QScopedValueRollback<bool> busy(show.editBusy, true);
    for (int i = 0; i < mode->Count() && i < fixture.defaultPresetStates.size(); ++i) {
        if (fixture.defaultPresetStates[i]) {
            SetLevel(fixture, mode->At(i), fixture.defaultPresetValues[i]);
            // SetLevel reaches steps only through a backdrop; this call covers the selected steps
            // of an ordinary scene.
            show.edit.SetStepLevel(fixture, i, fixture.defaultPresetValues[i]);
        }
    }
    show.edit.StepsChanged(UndoKind::Defaults, kUndoName);
}
