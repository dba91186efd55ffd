/*
 * Settles who gets a key: passes those of a floating window on to its parent, and tells whether a
 * popup, a dialog or a field has them now. A CKeyPasser does the passing. As a child of its window
 * it is also the mark by which PassesKeys knows that the window doesn't keep its keys.
 */
#include "common/widgets/program/floating_keys.h"

#include <QAbstractItemView>
#include <QAction>
#include <QApplication>
#include <QDialog>
#include <QKeyEvent>

#include "common/widgets/program/editing_keys.h"
#include "common/widgets/theme.h"

namespace {

class CKeyPasser : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *floating, QEvent *event) override {
        // Releases go along, or the parent would see keys pressed that are never let go.
        const bool isKey = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease;
        if (!isKey || static_cast<QKeyEvent *>(event)->key() == Qt::Key_Escape) {
            return false;
        }
        if (floating->parent()) {
            QCoreApplication::sendEvent(floating->parent(), event);
        }
        event->accept();
        return true;
    }
};

bool PassesKeys(const QWidget &window) {
    // The class has no Q_OBJECT, so qobject_cast can't tell it.
    const auto isPasser = [](const QObject *child) { return dynamic_cast<const CKeyPasser *>(child) != nullptr; };
    return std::any_of(window.children().begin(), window.children().end(), isPasser);
}

}  // namespace

void PassKeysToParent(QWidget &floating) {
    floating.installEventFilter(new CKeyPasser(&floating));
}

void ShareShortcuts(const QWidget &mainWindow, QWidget &window) {
    // Takes the actions that exist at the call; later ones need another.
    window.addActions(mainWindow.findChildren<QAction *>(QString(), Qt::FindDirectChildrenOnly));
}

bool IsKeyboardTaken() {
    const QWidget *popup = QApplication::activePopupWidget();
    return QApplication::activeModalWidget() || (popup && !PassesKeys(*popup));
}

QWidget *TypedField() {
    QWidget *focus = QApplication::focusWidget();
    // Item views can have this attribute too, for entries that are edited in place, but are no
    // field themselves.
    const bool takesText = focus && focus->testAttribute(Qt::WA_InputMethodEnabled);
    return takesText && !qobject_cast<QAbstractItemView *>(focus) ? focus : nullptr;
}

bool IsInForm(const QWidget &field) {
    const QWidget &window = *field.window();
    const bool isLive = !qobject_cast<const QDialog *>(&window) || PassesKeys(window);
    return !isLive || IsInEditor(field);
}

void LeaveField(QWidget &field) {
    field.clearFocus();  // in a floating window the main one can't take it
    Theme().ReturnFocus();
}
