/*
 * Switches a step effect between its list of steps and an inner editor for a curve or movement.
 * ShowSubEditor hides the list and loads the preset, ApplySubEditor turns the result into steps,
 * and CloseSubEditor brings the list back along with the earlier selection. The inner editor works
 * on the current selection, so the choice from before is kept in chosenBefore and workBefore,
 * while editedAreas tells whether the user has chosen something else since. Whether subEditor is
 * null decides which of the two Ok, Cancel, Complete and Tick act on.
 */
#include "grelmo/windows/effects/steps/step_effect_wnd.h"

#include "grelmo/effects/steps/preset_steps.h"
#include "grelmo/project/access.h"
#include "grelmo/project/file/stored_text.h"
#include "grelmo/project/project.h"
#include "grelmo/windows/effects/parts/editor_controls.h"
#include "grelmo/windows/effects/steps/curve_effect_wnd.h"
#include "grelmo/windows/effects/steps/pan_tilt_effect_wnd.h"
#include "grelmo/windows/effects/steps/steps_table.h"
#include "grelmo/windows/effects/steps/steps_wnd.h"
#include "grelmo/windows/selections/selection_commands.h"

namespace {

/// What was set by hand over the levels of the effect that made the step.
QVector<StepLevel> LevelsOverEffect(const CEffectStep &step) {
    // Generates from a clone in a runtime of its own, so the group of the step stays as it is.
    CEffectRuntime runtime;
    runtime.SetEffect(step.group->Clone(), GetProject()->Layout());
    runtime.Generate();
    const std::vector<CEffectStep> made = MakePresetSteps(runtime);
    const QVector<StepLevel> byHand = step.LevelsByHand();
    const QVector<StepLevel> driven = made.empty() ? QVector<StepLevel>() : made.front().Levels();
    QVector<StepLevel> over;
    // Where both ranges match, std::set_intersection copies from the first, so the result carries
    // the values set by hand. Both ranges must be sorted by IsBefore. If the effect makes no
    // steps, the result is empty.
    std::set_intersection(byHand.begin(), byHand.end(), driven.begin(), driven.end(), std::back_inserter(over),
                          IsBefore);
    return over;
}

}  // namespace

CStepEffectWnd::CStepEffectWnd(const CEffect *source, QWidget *parent)
    : CEffectWnd(EffectType::Steps, source, parent),
      steps(new CStepsWnd(effect, this)),
      content(Editor::Column({steps})) {
    connect(steps, &CStepsWnd::curveEffect, this, [this] { ShowSubEditor(std::make_unique<CCurveEffect>(), -1); });
    connect(steps, &CStepsWnd::panTiltEffect, this, [this] { ShowSubEditor(std::make_unique<CPanTiltEffect>(), -1); });
    // The inner editor gets a clone, so cancelling leaves the group in the list unchanged.
    connect(&steps->Table(), &CStepsTable::editEffect, this,
            [this](int row) { ShowSubEditor(effect.GetRowStep(row)->group->Clone(), row); });
    SetContent(content);
    Restart();
    steps->SelectStepRow(0);
}

void CStepEffectWnd::ShowSubEditor(std::unique_ptr<CPresetEffect> preset, int row) {
    if (subEditor) {
        return;
    }
    steps->Settle();
    steps->hide();
    editedRow = row;
    if (row >= 0) {
        // Must precede Load below: it rebuilds the channels of the steps window, from which Load
        // takes its fixtures and matrices.
        ChooseAreasOf(*preset);
    }
    if (preset->kind == PresetKind::Curve) {
        subEditor = new CCurveEffectWnd(std::move(preset), this);
    } else {
        // A movement that already exists starts playing at once, a new one does not.
        subEditor = new CPanTiltEffectWnd(std::move(preset), row >= 0, this);
    }
    content->addWidget(subEditor);
    subEditor->Load(steps->Fixtures(), steps->Matrices());
    // Taken after Load, which itself writes fixtures and areas into the effect. Taken earlier,
    // those would count as changes by the user.
    presetBefore = PresetText();
}

/// What is edited moves the fixtures of the current selection.
void CStepEffectWnd::ChooseAreasOf(const CPresetEffect &preset) {
    CCurrentChoices &choices = GetProject()->choices;
    chosenBefore = &choices.Selection();
    // Copied as areas, because the work selection can be overwritten while the preset is edited
    // and a pointer would not bring them back.
    workBefore.CopyAreas(choices.WorkSelection());
    // A preset that covered everything gets the whole selection. One with neither all parts nor an
    // area leaves the current choice alone.
    if (preset.selection.HasSameParts(choices.WholeSelection())) {
        ChooseWholeSelection();
    } else if (preset.selection.HasArea()) {
        ChooseAreas(preset.selection);
    }
    steps->RebuildChannels();
    editedAreas.CopyAreas(choices.Selection());
}

/// Unless the user has chosen another meanwhile.
void CStepEffectWnd::ChooseSelectionFromBefore() {
    CProject &project = *GetProject();
    CMatrixSelection &work = project.choices.WorkSelection();
    // Clearing the pointer makes a second call do nothing.
    CMatrixSelection *const before = std::exchange(chosenBefore, nullptr);
    if (!before || !project.choices.Selection().IsSame(editedAreas)) {
        return;
    }
    work.CopyAreas(workBefore);
    // The saved pointer is followed only once it proves to be the work selection or still in the
    // project's list. If that selection has been deleted, the whole one is chosen.
    if (before == &work || project.content.selections.IndexOf(before) >= 0) {
        ChooseSelection(*before);
    } else {
        ChooseWholeSelection();
    }
}

void CStepEffectWnd::ApplySubEditor() {
    const int count = effect.Steps().Count();
    const int rowBefore = editedRow >= 0 ? editedRow : effect.GetStepIndex(effect.CurrentStep());
    // New steps go right behind the edited row, or behind the current one for a new preset, and to
    // the end if there is neither.
    const int place = rowBefore >= 0 ? effect.IndexAfterRow(rowBefore) : count;
    const CEffectStep *edited = effect.GetRowStep(editedRow);
    // Read from the old group now, because its steps are removed further down.
    const QVector<StepLevel> over = edited ? LevelsOverEffect(*edited) : QVector<StepLevel>();
    effect.InsertPresetSteps(subEditor->Runtime(), place, edited ? *edited : CEffectStep());
    // The growth of the list tells how many steps were made: from 10 to 14 means 4, and the loop
    // visits place + 3 down to place.
    for (int added = effect.Steps().Count() - count; added > 0; --added) {
        effect.Steps().At(place + added - 1)->SetLevels(over);
    }
    // Without fixtures there are no new steps; then the old ones stay.
    if (effect.Steps().Count() > count) {
        // The new steps were inserted behind the old row, so editedRow still names the old one
        // here. Once that is removed, the new group moves up into the same row and can be applied
        // again.
        if (editedRow >= 0) {
            effect.ClearSelection();
            effect.SelectRow(editedRow);
            effect.RemoveSelectedSteps();
        } else {
            editedRow = effect.GetStepIndex(effect.Steps().At(place));  // it may go on being edited
        }
    }
    steps->SelectStepRow(0);
}

void CStepEffectWnd::CloseSubEditor() {
    subEditor->hide();
    // With subEditor null, the calls that follow already treat the list as the active editor.
    std::exchange(subEditor, nullptr)->deleteLater();
    steps->show();
    ChooseSelectionFromBefore();  // not earlier: what is edited moves the fixtures of the current one
    steps->Settle();
}

// An inner editor still open is closed without being applied, whatever keep says, so that the
// earlier selection comes back.
void CStepEffectWnd::OnLeave(bool keep) {
    if (subEditor) {
        CloseSubEditor();
    }
    CEffectWnd::OnLeave(keep);
}

void CStepEffectWnd::Ok() {
    if (!subEditor) {
        CEffectWnd::Ok();
        return;
    }
    // Comes first because ApplySubEditor takes the inner effect as it stands.
    FinishTyping();
    ApplySubEditor();
    CloseSubEditor();
}

void CStepEffectWnd::Cancel() {
    if (subEditor) {
        CloseSubEditor();
    } else {
        CEffectWnd::Cancel();
    }
}

QByteArray CStepEffectWnd::PresetText() const {
    return StoredText([this](CProjectXml &file) { subEditor->Runtime().Effect()->Save(file); });
}

// Compares the preset as it would be saved, so a change that was taken back does not count.
bool CStepEffectWnd::IsChanged() const {
    return (subEditor && PresetText() != presetBefore) || CEffectWnd::IsChanged();
}

void CStepEffectWnd::Complete() {
    if (subEditor) {
        ApplySubEditor();
        // The inner editor stays open after applying; the new text marks this state as unchanged.
        presetBefore = PresetText();
    } else {
        steps->Settle();
    }
}

void CStepEffectWnd::Restart() {
    // The channels come first, since Load asks the steps window for fixtures and matrices.
    steps->RebuildChannels();
    if (subEditor) {
        subEditor->Load(steps->Fixtures(), steps->Matrices());
    }
}

void CStepEffectWnd::FollowLayout(const LayoutChange &change) {
    CEffectWnd::FollowLayout(change);
    steps->FollowLayout(change);
    if (!subEditor) {
        return;
    }
    // All matrices are chosen now, but what is edited stays on its fixtures.
    CCurrentChoices &choices = GetProject()->choices;
    // Saved anew, because the selection from before belongs to the old layout.
    chosenBefore = &choices.Selection();
    workBefore.CopyAreas(choices.WorkSelection());
    // A preset that covered the whole old layout now follows the whole new one. For others, the
    // areas are copied into the work selection, fitted to the new layout and made current.
    if (!subEditor->Runtime().Effect()->selection.HasSameParts(change.before)) {
        CMatrixSelection &areas = choices.WorkSelection();
        areas.CopyAreas(subEditor->Runtime().Effect()->selection);
        areas.UpdateGeometry(change.layout);
        choices.SetCurrentSelection(areas);
    }
    editedAreas.CopyAreas(choices.Selection());
}

void CStepEffectWnd::Tick(int elapsedMs) {
    if (subEditor) {
        subEditor->Tick(elapsedMs);
    } else {
        steps->Tick(elapsedMs);
        RenderPreview();
    }
}

void CStepEffectWnd::RenderPreview() {
    CProject &project = *GetProject();
    ComposePreview(effect, project.choices.WholeSelection(), project.Layout().is3D, project.frames.frameImages);
}
