/*
 * Keeps the open editors as a stack and shows the last one in a scroll area below the tab strip.
 * Open covers the editor in front, Close removes it and uncovers the one behind, and each change
 * of front passes through ShowFront, which brings tabs and desk mode in line. Every editor is
 * registered with the desk windows from Open until DropFront or the destructor takes it out. When
 * the last one goes, Leave returns the desk to its buttons.
 */
#include "tarvik/windows/pages/editors/editor_stack.h"

#include <QApplication>
#include <QScrollArea>
#include <QVBoxLayout>

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/tabs/vn_tabs_wnd.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/editors/page_editor.h"

namespace {

/// From the inside outwards. Qt lays out one level after the other, and may show a picture in between: with controls on
/// top of each other.
void LayOutNow(QWidget &widget) {
    const QObjectList children = widget.children();
    for (QObject *child : children) {
        if (auto *inner = qobject_cast<QWidget *>(child)) {
            LayOutNow(*inner);
        }
    }
    // Sent and not posted, so the layout is done before the call returns.
    QEvent request(QEvent::LayoutRequest);
    QApplication::sendEvent(&widget, &request);
}

}  // namespace

CEditorStack::CEditorStack(QWidget *parent)
    : QWidget(parent),
      windows(GetMainWnd().Windows()),
      strip(new CVNTabsWnd({}, true, 0, this)),
      area(new QScrollArea(this)) {
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    strip->tabs->SetAddShown(false);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(strip);
    column->addWidget(area, 1);

    connect(strip->tabs, &CTabStrip::tabChanged, this, [this](int tab) {
        if (CPageEditor *front = Front()) {
            front->currentTab = tab;
            front->TabChosen(tab);
        }
    });
}

// The editors themselves are child widgets and go with the stack; they only have to be
// unregistered first. Closed is not called here.
CEditorStack::~CEditorStack() {
    for (CPageEditor *editor : qAsConst(editors)) {
        windows.Remove(*editor);
    }
}

bool CEditorStack::MayEdit() {
    // The live panel is tested first, so that there the lock is not even checked.
    return !GetOptions()->windowParams.livePanel && GetMainWnd().Lock().CheckLock(kLockEditButtons);
}

// The order matters: the editor knows its stack and is registered and shown before Opened runs, so
// Opened may already set tabs or open another editor. The layout comes last, to include what
// Opened has added.
void CEditorStack::Open(std::unique_ptr<CPageEditor> editor) {
    if (editors.isEmpty()) {
        emit entered();
    } else {
        HideFront();
    }
    editor->stack = this;
    windows.Add(*editor);
    editors.append(editor.release());  // the scroll area is its parent from here on
    ShowFront();
    Front()->Opened();
    LayOutNow(*this);
}

void CEditorStack::Close(bool accepted) {
    if (editors.isEmpty()) {
        return;
    }
    DropFront();
    if (editors.isEmpty()) {
        Leave();
        return;
    }
    ShowFront();
    Front()->Uncovered(accepted);
}

// Editors that were covered are dropped without being shown or told that they are uncovered, but
// each still hears Closed.
void CEditorStack::CloseAll() {
    if (editors.isEmpty()) {
        return;
    }
    while (!editors.isEmpty()) {
        DropFront();
    }
    Leave();
}

void CEditorStack::FollowFront() {
    const CPageEditor *front = Front();
    if (!front) {
        return;
    }
    GetDesk().state.pagesMode = front->mode;
    QStringList names;
    QVector<QPixmap> icons;
    for (const CPageEditor::Tab &tab : front->tabs) {
        names += Translate(tab.text);
        icons += CSkinManager::Picture(tab.icon);
    }
    strip->tabs->SetTabs(names, icons);
    strip->tabs->SetFirstClosable(names.size());
    strip->tabs->SetCurrent(front->currentTab);
    strip->setVisible(!names.isEmpty());
}

// QScrollArea deletes its widget when it is given another, so the covered editor is taken out
// first and the stack becomes its parent. In CloseAll the area is already empty from the second
// editor on, and this does nothing.
void CEditorStack::HideFront() {
    if (QWidget *shown = area->takeWidget()) {
        shown->setParent(this);
    }
}

void CEditorStack::ShowFront() {
    area->setWidget(Front());
    FollowFront();
    Front()->setFocus();
}

// The call may come from the editor itself, so it is only deleted once control is back in the
// event loop. It is unregistered before Closed, while it is still a whole object.
void CEditorStack::DropFront() {
    HideFront();
    CPageEditor *editor = editors.takeLast();
    windows.Remove(*editor);
    editor->Closed();
    editor->deleteLater();
    GetShow()->effectMarks.ClearFilters();
}

// `left` is sent last, when the desk is already out of edit mode.
void CEditorStack::Leave() {
    GetDesk().state.pagesMode = PagesMode::Buttons;
    GetMainWnd().Editing().SetEditMode(false, true);
    emit left();
}
