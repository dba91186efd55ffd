#include "tarvik/widgets/sliders/trigger_slider.h"

#include <QAbstractScrollArea>
#include <QMetaMethod>
#include <QScrollBar>
#include <QWheelEvent>

namespace {

constexpr double kFineFactor = 0.02;

std::function<bool(CTriggerSet &)> editing;

bool IsOnLongPage(const QWidget &widget) {
    for (const QWidget *above = widget.parentWidget(); above; above = above->parentWidget()) {
        const auto *page = qobject_cast<const QAbstractScrollArea *>(above);
        if (page && page->verticalScrollBar()->maximum() > 0) {
            return true;
        }
    }
    return false;
}

}  // namespace

void SetTriggerEditing(std::function<bool(CTriggerSet &)> edit) {
    editing = std::move(edit);
}

bool EditTriggerOnAlt(CTriggerSet &triggers) {
    return editing && editing(triggers);
}

CTriggerSlider::CTriggerSlider(Qt::Orientation orientation, QWidget *parent)
    : CPrecisionSlider(orientation, kFineFactor, parent) {}

bool CTriggerSlider::AltPressed() {
    if (!triggers) {
        return isSignalConnected(QMetaMethod::fromSignal(&CPrecisionSlider::editTrigger)) &&
               CPrecisionSlider::AltPressed();
    }
    if (!EditTriggerOnAlt(*triggers)) {
        return false;
    }
    emit triggerModified();
    return true;
}

void CTriggerSlider::Step(int by) {
    const auto step = [this, by] {
        const int next = qBound(Minimum(), Value() + by, Maximum());
        if (next != Value()) {
            SetValue(next, true);
        }
    };
    stepEach ? stepEach(step) : step();
}

void CTriggerSlider::wheelEvent(QWheelEvent *event) {
    if (!IsVertical() || IsOnLongPage(*this)) {
        event->ignore();
        return;
    }
    spareTurn += event->angleDelta().y();
    const int notches = spareTurn / QWheelEvent::DefaultDeltasPerStep;
    spareTurn %= QWheelEvent::DefaultDeltasPerStep;
    if (notches != 0) {
        Step(notches);
    }
}
