#pragma once

#include "tarvik/model/forward.h"
#include "tarvik/windows/pages/editors/property_form.h"

class CButtonSizeBox;

/// The settings of an effect scene beside its effect. Triggers reach the scene at once; the others wait here for Store.
class CEffectProperties : public CPropertyForm {
public:
    explicit CEffectProperties(CEffectScene &scene);

    bool IsChanged() const { return Shown() != stored; }
    void Store();
    /// Only a preset effect has a slider for them to turn.
    void EnableSliderTriggers(bool on) { sliderTriggers->setEnabled(on); }

private:
    using Values = std::tuple<QString, int, int, int, bool, bool, int>;

    Values Shown() const;

    CEffectScene &scene;
    QLineEdit *name;
    CDurationEdit *fadeIn, *fadeOut;
    QComboBox *loops;
    QRadioButton *highest;
    QCheckBox *onlyInTab;
    QWidget *sliderTriggers;
    CButtonSizeBox *buttonSize;
    Values stored;  // as the controls show them
};
