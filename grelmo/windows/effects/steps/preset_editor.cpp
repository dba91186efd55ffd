/*
 * Holds what the curve and movement editors share: the runtime with the effect, the change of
 * fixtures and the edit for the cycle length.
 */
#include "grelmo/windows/effects/steps/preset_editor.h"

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/widgets/entries/number_entries.h"

CPresetEditor::CPresetEditor(std::unique_ptr<CPresetEffect> effect, QWidget *parent) : QWidget(parent) {
    runtime.SetEffect(std::move(effect), GetProject()->Layout());
}

void CPresetEditor::SetFixtures(const PresetFixtures &fixtures) {
    const CProject &project = *GetProject();
    runtime.Effect()->fixtures = fixtures;
    runtime.Effect()->selection.CopyAreas(project.choices.Selection());
    runtime.UpdateFixtures(project.Layout());
    // Comes last, since the samples are made for the fixtures just updated from the layout.
    runtime.Generate();
}

QWidget *CPresetEditor::NewLengthEdit() {
    auto *edit = new CCustomTimeEdit(true, this);
    edit->SetMSecs(runtime.Effect()->length);
    // A length below kStepGridMs is raised to it in the effect, which keeps the cycle from
    // becoming zero.
    connect(edit, &CClockEdit::timeChanged, this,
            [this, edit] { runtime.Effect()->length = std::max(edit->GetMSecs(), kStepGridMs); });
    return edit;
}
