/*
 * Calls up stored positions for those selected fixtures that have an entry in the preset. The two
 * public methods differ only in the setters that they pass, for all heads or for one; the private
 * Apply looks up each position, joins it to these setters and hands one SelectionEdit to
 * show.edit. The presets live in the show's content and are created on demand.
 */
#include "tarvik/document/editing/position_presets.h"

#include "tarvik/document/editing/undo_kinds.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/fixtures/fixture.h"

namespace {

const QString kUndoName = QStringLiteral("Pan Tilt");

}  // namespace

// Asking is enough to make the list grow: with two presets, number 5 appends four empty ones, so
// the count becomes 6 and the last index is 5.
CPositionPreset &CPositionPresets::GetPosPreset(int number) {
    OwnedList<CPositionPreset> &presets = show.Content().posPresets;
    while (presets.Count() <= number) {
        presets.Append(std::make_unique<CPositionPreset>());
    }
    return *presets.At(number);
}

void CPositionPresets::ApplyPosPreset(int number, Heads heads) {
    Apply(
        number,
        [heads](CFixture &fixture, const PanTilt &to, EditLayer layer) { fixture.SetPanTilt(to, heads, layer); },
        [heads](CEffectScene &scene, CFixture &fixture, const PanTilt &to) { scene.SetAllPanTilt(fixture, to, heads); },
        [heads](CStepRenderer &step, CFixture &fixture, const PanTilt &to) {
            step.SetFixturePanTilt(fixture, to, heads);
        });
}

void CPositionPresets::ApplyHeadPosPreset(int head, int number, Heads heads) {
    Apply(
        number,
        [=](CFixture &fixture, const PanTilt &to, EditLayer layer) { fixture.SetHeadPanTilt(head, to, heads, layer); },
        [=](CEffectScene &scene, CFixture &fixture, const PanTilt &to) {
            scene.SetHeadPanTilt(fixture, head, to, heads);
        },
        [=](CStepRenderer &step, CFixture &fixture, const PanTilt &to) {
            step.SetFixtureHeadPanTilt(fixture, head, to, heads);
        });
}

void CPositionPresets::Apply(int number, const ToLayer &toLayer, const ToEffectScene &toEffectScene,
                             const ToStep &toStep) {
    // Tested before GetPosPreset, so a refused call doesn't lengthen the list. The effect blocks
    // presets for every Heads value here.
    if (show.editBusy || show.effectMarks.drivesPanTilt) {
        return;
    }
    const CPositionPreset &preset = GetPosPreset(number);
    // Find is dereferenced unchecked, so this may only be called for fixtures that passed the
    // filter below.
    const auto positionOf = [&preset](const CFixture &fixture) { return preset.Find(&fixture)->position.Split(); };

    SelectionEdit edit;
    for (CFixture *fixture : show.selection.Fixtures()) {
        if (preset.Find(fixture)) {
            edit.fixtures.append(fixture);
        }
    }
    edit.toLayer = [&](CFixture &fixture, EditLayer layer) { toLayer(fixture, positionOf(fixture), layer); };
    edit.toEffectScene = [&](CEffectScene &scene, CFixture &fixture) {
        toEffectScene(scene, fixture, positionOf(fixture));
    };
    // Without a fixture no step changes, and there is nothing to undo.
    if (!edit.fixtures.isEmpty()) {
        // The step callback reads edit.fixtures by reference and not the selection, since selected
        // fixtures without an entry have no position to look up.
        edit.toStep = [&](CStepRenderer &step, CScene &) {
            for (CFixture *fixture : qAsConst(edit.fixtures)) {
                toStep(step, *fixture, positionOf(*fixture));
            }
        };
    }
    edit.undoKind = UndoKind::PanTilt;
    edit.undoName = kUndoName;
    edit.refreshesOutput = false;
    show.edit.Apply(edit);
}
