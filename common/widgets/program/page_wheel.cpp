#include "common/widgets/program/page_wheel.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QEvent>
#include <QScrollBar>

namespace {

class CWheelFilter : public QObject {
public:
    using QObject::QObject;

protected:
    bool eventFilter(QObject *object, QEvent *event) override {
        if ((event->type() != QEvent::Wheel && event->type() != QEvent::Polish) || !TurnsWithWheel(*object)) {
            return false;
        }
        auto &control = static_cast<QWidget &>(*object);
        if (event->type() == QEvent::Polish) {
            if (control.focusPolicy() == Qt::WheelFocus) {
                control.setFocusPolicy(Qt::StrongFocus);  // or the wheel itself would give it the focus
            }
            return false;
        }
        if (control.hasFocus()) {
            return false;
        }
        event->ignore();
        return true;
    }

private:
    static bool TurnsWithWheel(const QObject &object) {
        return qobject_cast<const QComboBox *>(&object) || qobject_cast<const QAbstractSpinBox *>(&object) ||
               (qobject_cast<const QAbstractSlider *>(&object) && !qobject_cast<const QScrollBar *>(&object));
    }
};

}  // namespace

void LeaveWheelToPages() {
    qApp->installEventFilter(new CWheelFilter(qApp));
}
