/*
 * Puts the editor of one trigger button together from three parts, properties, targets and go, and
 * brings their edits to the button. Accept runs KeepEdits, which stores the parts in turn and
 * reports a change of the show, and then closes with true. Cancel asks the working copy first, and
 * Drop closes with false. resizeEvent turns the box layouts that NewContent has filled, so the
 * layout follows the width.
 */
#include "tarvik/windows/triggers/edit_trigger_wnd.h"

#include <QApplication>
#include <QScrollArea>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/form.h"
#include "tarvik/model/access.h"
#include "tarvik/windows/pages/editors/editor_stack.h"
#include "tarvik/windows/triggers/button_properties.h"
#include "tarvik/windows/triggers/button_targets.h"
#include "tarvik/windows/triggers/calendar_summary.h"
#include "tarvik/windows/triggers/go_box.h"

namespace {

constexpr int kMargin = 6, kScrollBarRoom = 30;
constexpr int kLeastWidthBesideTabs = 530;  // in a narrower pane the summaries stand below the tabs

}  // namespace

CEditTriggerWnd::CEditTriggerWnd(CPage &page, CTriggerButtonData &button)
    : CPageEditor(PagesMode::ButtonEditor),
      properties(new CButtonProperties(page, button)),
      targets(new CButtonTargets(button)),
      go(new CGoBox(button)),
      lists(new QBoxLayout(QBoxLayout::TopToBottom)),
      summaries(new QBoxLayout(QBoxLayout::TopToBottom)) {
    setWindowTitle(button.name);
    // On a small screen the settings scroll, and Ok and Cancel stay in sight.
    auto *area = new QScrollArea;
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(NewContent(button));
    auto *buttons = new CCustomButtonBox;
    connect(buttons->okButton, &QPushButton::clicked, this, &CEditTriggerWnd::Accept);
    connect(buttons->cancelButton, &QPushButton::clicked, this, &CEditTriggerWnd::Cancel);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, kMargin);
    column->addWidget(area, 1);
    column->addWidget(buttons);
}

// Needs the three parts and both box layouts, so it can't run before the initializer list has made
// them. The scroll area takes over the widget that it returns.
QWidget *CEditTriggerWnd::NewContent(const CTriggerButtonData &button) {
    auto *calendar = new CCalendarSummary(button.timeTrigger);
    // The summary shows the times that the callback brings, not those in the button, which change
    // only with Store. The bare pointer holds because the summary and the properties end up in the
    // same content widget.
    properties->calendarEdited = [calendar](const CalendarTimes &times) { calendar->ShowTimes(times); };
    auto *ticked = new QVBoxLayout;
    ticked->addWidget(targets->SceneSummary());
    ticked->addWidget(targets->ButtonSummary());
    summaries->addWidget(calendar);
    summaries->addLayout(ticked, 1);

    lists->addWidget(targets);
    lists->addLayout(summaries, 1);

    auto *lower = new QVBoxLayout;
    lower->setContentsMargins(kMargin, 0, kMargin, 0);
    lower->setSpacing(kMargin);
    lower->addLayout(lists, 1);
    lower->addWidget(go);

    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(properties);
    column->addLayout(lower, 1);
    return content;
}

void CEditTriggerWnd::resizeEvent(QResizeEvent *) {
    // width() is that of the whole editor, while the content loses the width of a scroll bar. If
    // WideWidth() is 700, the wide layout begins at 730; an editor of 600 then has its summaries
    // beside the tabs but one below the other.
    const bool isWide = width() >= properties->WideWidth() + kScrollBarRoom;
    properties->SetWide(isWide);
    go->SetWide(isWide);
    lists->setDirection(width() >= kLeastWidthBesideTabs ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
    summaries->setDirection(isWide ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
}

bool CEditTriggerWnd::KeyPressed(int key, bool ctrl) {
    // With a modal box open, Return and Escape are left alone, so they can't close the editor
    // behind it.
    if (ctrl || (key != Qt::Key_Return && key != Qt::Key_Escape) || QApplication::activeModalWidget()) {
        return false;
    }
    key == Qt::Key_Return ? Accept() : Cancel();
    return true;
}

void CEditTriggerWnd::SceneGone(CScene &scene) {
    targets->SceneGone(scene);
}

void CEditTriggerWnd::Accept() {
    setFocus();  // a time that is being typed counts
    KeepEdits();
    Editors().Close(true);
}

void CEditTriggerWnd::KeepEdits() {
    properties->Store();
    targets->Store();
    go->Store();
    GetDesk().state.showChanges.Add();
}

bool CEditTriggerWnd::Keep() {
    Accept();
    return true;
}

// After Closed the answer is false whatever the parts still hold, so the working copy finds
// nothing to ask about.
bool CEditTriggerWnd::IsChanged() const {
    return !isClosed && (properties->IsChanged() || targets->IsChanged() || go->IsChanged());
}

void CEditTriggerWnd::Cancel() {
    // If the working copy refuses, the editor stays open with its edits.
    if (copy.MayClose()) {
        Drop();
    }
}

void CEditTriggerWnd::Drop() {
    Editors().Close(false);
}
