#pragma once

#include <functional>

#include "common/widgets/sliders/precision_slider.h"

class CTriggerSet;

/// Opens the trigger dialog for a press with Alt held. True when the press was for that, also if the user cancelled.
/// The main window sets it; without it, no press is.
void SetTriggerEditing(std::function<bool(CTriggerSet &triggers)> edit);
bool EditTriggerOnAlt(CTriggerSet &triggers);

/// Base of the desk's faders. A press with Alt held edits the fader's triggers.
class CTriggerSlider : public CPrecisionSlider {
    Q_OBJECT

public:
    explicit CTriggerSlider(Qt::Orientation orientation, QWidget *parent = nullptr);

    /// Belongs to the caller and has to outlive the slider. Without one, `editTrigger` asks its owner, if he
    /// listens.
    void SetTriggers(CTriggerSet *set) { triggers = set; }

signals:
    void triggerModified();

protected:
    bool AltPressed() override;

private:
    CTriggerSet *triggers = nullptr;
};
