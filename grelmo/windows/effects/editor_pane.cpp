/*
 * Handles the three ways out of an editor. Ok and OkClose do nothing unless mayKeep agrees, while
 * Cancel doesn't ask. All three pass through Leave before they emit their signal, so OnLeave has
 * run by the time a listener hears it.
 */
#include "grelmo/windows/effects/editor_pane.h"

#include <QPushButton>

#include "common/widgets/bars/dialog_buttons.h"
#include "grelmo/windows/effects/parts/editor_controls.h"

void CEditorPane::Ok() {
    if (mayKeep()) {
        Leave(true);
        emit ok();
    }
}

void CEditorPane::OkClose() {
    if (mayKeep()) {
        Leave(true);
        emit okClose();
    }
}

void CEditorPane::Cancel() {
    Leave(false);
    emit cancel();
}

void CEditorPane::Leave(bool keep) {
    // Comes before Complete, so that a field which commits its text on losing focus has done so by
    // then.
    FinishTyping();
    if (keep) {
        Complete();
    }
    OnLeave(keep);
}

void CEditorPane::FinishTyping() {
    if (QWidget *field = focusWidget()) {
        field->clearFocus();
    }
}

QWidget *CEditorPane::CreateButtonBar() {
    auto *bar = new CCustomButtonBox(kOkCloseButton | kOkButton | kCancelButton, Editor::kAllAround, this);
    bar->layout()->setSpacing(Editor::kGap);
    connect(bar->okButton, &QPushButton::pressed, this, &CEditorPane::Ok);
    connect(bar->okCloseButton, &QPushButton::pressed, this, &CEditorPane::OkClose);
    connect(bar->cancelButton, &QPushButton::pressed, this, &CEditorPane::Cancel);
    buttonBar = bar;
    return bar;
}

void CEditorPane::SetContent(QLayout *content) {
    setLayout(Editor::Column({{content, 1}, CreateButtonBar()}, 0));
}
