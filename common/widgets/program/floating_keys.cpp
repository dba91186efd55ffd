#include "common/widgets/program/floating_keys.h"

#include <QCoreApplication>
#include <QKeyEvent>
#include <QWidget>

namespace {

class CKeyPasser : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *floating, QEvent *event) override {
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

}  // namespace

void PassKeysToParent(QWidget &floating) {
    floating.installEventFilter(new CKeyPasser(&floating));
}
