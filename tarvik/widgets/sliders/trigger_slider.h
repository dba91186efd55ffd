#pragma once

#include <functional>

#include "common/widgets/sliders/precision_slider.h"

class CTriggerSet;

/// Opens the trigger dialog for a press with Alt held. True when the press was for that, also if the user cancelled.
/// The main window sets it; without it, no press is.
void SetTriggerEditing(std::function<bool(CTriggerSet &triggers)> edit);
bool EditTriggerOnAlt(CTriggerSet &triggers);

/// Base of the desk's faders. A press with Alt held edits the fader's triggers. The wheel moves an upright one by
/// single values, unless it lies on a page that the wheel scrolls.
class CTriggerSlider : public CPrecisionSlider {
    Q_OBJECT

public:
    explicit CTriggerSlider(Qt::Orientation orientation, QWidget *parent = nullptr);

    /// Belongs to the caller and has to outlive the slider. Without one, `editTrigger` asks its owner, if he
    /// listens.
    void SetTriggers(CTriggerSet *set) { triggers = set; }

    /// By an arrow or the wheel, from the value that is there.
    void Step(int by);
    /// Of a slider that stands for several things: lets each of them take the step from its own value.
    std::function<void(const std::function<void()> &step)> stepEach;

signals:
    void triggerModified();

protected:
    bool AltPressed() override;
    void wheelEvent(QWheelEvent *event) override;

private:
    CTriggerSet *triggers = nullptr;
    int spareTurn = 0;  // of the wheel, less than a notch
};
