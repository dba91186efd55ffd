/*
 * One event filter for the whole application decides who gets the wheel. It stops combo boxes,
 * spin boxes and sliders from taking the focus by wheel, passes the wheel of unfocused ones on to
 * their parents, and lets a focused combo box have one event for each full step.
 */
#include "common/widgets/program/page_wheel.h"

#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QEvent>
#include <QScrollBar>
#include <QWheelEvent>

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
        if (!control.hasFocus()) {
            // Filtered and ignored at once: the control never sees it, and Qt offers it to the
            // parent next.
            event->ignore();
            return true;
        }
        if (qobject_cast<const QComboBox *>(object) && !HasTurned(control, static_cast<const QWheelEvent &>(*event))) {
            // Accepted, or the page would scroll while a step is still being summed up.
            event->accept();
            return true;
        }
        return false;
    }

private:
    /// A list goes on by an entry with each event, however small: a touchpad sends many for one turn of a wheel.
    bool HasTurned(const QWidget &list, const QWheelEvent &wheel) {
        const int way = wheel.angleDelta().y();
        // Another list or a change of direction starts from zero. Four events of 30 give 30, 60,
        // 90 and 120: only the last makes a whole step of 120, and 0 is carried on.
        if (std::exchange(turnedList, &list) != &list || way * turned < 0) {
            turned = 0;
        }
        turned += way;
        const bool isWhole = std::abs(turned) >= QWheelEvent::DefaultDeltasPerStep;
        turned %= QWheelEvent::DefaultDeltasPerStep;
        return isWhole;
    }

    static bool TurnsWithWheel(const QObject &object) {
        return qobject_cast<const QComboBox *>(&object) || qobject_cast<const QAbstractSpinBox *>(&object) ||
               (qobject_cast<const QAbstractSlider *>(&object) && !qobject_cast<const QScrollBar *>(&object));
    }

    const QWidget *turnedList = nullptr;
    int turned = 0;  // since its last entry
};

}  // namespace

void LeaveWheelToPages() {
    qApp->installEventFilter(new CWheelFilter(qApp));
}
