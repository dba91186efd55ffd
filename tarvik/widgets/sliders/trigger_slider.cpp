/*
 * Decides whether a press with Alt is meant for triggers, through one editing function shared by
 * all sliders or, for a slider without a trigger set, through a signal.
 */
#include "tarvik/widgets/sliders/trigger_slider.h"

#include <QMetaMethod>

namespace {

constexpr double kFineFactor = 0.02;

std::function<bool(CTriggerSet &)> editing;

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
        // With nobody listening to editTrigger the base isn't asked, and the press stays an
        // ordinary one.
        return isSignalConnected(QMetaMethod::fromSignal(&CPrecisionSlider::editTrigger)) &&
               CPrecisionSlider::AltPressed();
    }
    if (!EditTriggerOnAlt(*triggers)) {
        return false;
    }
    emit triggerModified();
    return true;
}
