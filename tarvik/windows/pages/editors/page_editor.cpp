/*
 * Gives the page editors their common behaviour: empty reactions to override, and the link between
 * an editor's mode and tabs and the stack that displays them. Keys arrive in keyPressEvent and go
 * on to KeyPressed.
 */
#include "tarvik/windows/pages/editors/page_editor.h"

#include <QKeyEvent>

#include "common/widgets/program/editing_keys.h"
#include "common/widgets/program/floating_keys.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/editors/editor_stack.h"

CPageEditor::CPageEditor(PagesMode mode) : mode(mode) {
    OfferEditingKeys(*this, {}, EditingPane::Editor);  // what lies behind it has none
}

void CPageEditor::Uncovered(bool) {}
void CPageEditor::Closed() {}
void CPageEditor::Tick(int) {}
void CPageEditor::TabChosen(int) {}

bool CPageEditor::KeyPressed(int, bool) {
    return false;
}

// The scene is stored first, so it is in place when the edit mode switches on.
void CPageEditor::BeginEditing(CScene &scene) {
    setWindowTitle(scene.name);
    GetShow()->Content().editScene = &scene;
    GetMainWnd().Editing().SetEditMode(true, true);
}

// Before Open there is no stack, so a constructor may set mode and tabs too; they are picked up
// when the editor is shown.
void CPageEditor::SetMode(PagesMode newMode) {
    mode = newMode;
    if (stack) {
        stack->FollowFront();
    }
}

void CPageEditor::SetTabs(const QVector<Tab> &newTabs, int current) {
    tabs = newTabs;
    currentTab = current;
    if (stack) {
        stack->FollowFront();
    }
}

void CPageEditor::keyPressEvent(QKeyEvent *event) {
    if (event->key() == Qt::Key_Return && TypedField()) {
        return setFocus();  // it ends what is being typed, and nothing else
    }
    // An event that is not accepted travels on to the parent widget.
    event->setAccepted(KeyPressed(event->key(), event->modifiers().testFlag(Qt::ControlModifier)));
}
