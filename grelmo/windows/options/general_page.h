/*
 * Edits wait in the controls until Apply, so the page names itself as the waiting part.
 */
#pragma once

#include "common/windows/options/option_page.h"

class CLanguageBox;
class CWizardBox;
class QCheckBox;

/// Version, language, and how the program starts and saves.
class CGeneralPage : public COptionPage {
public:
    CGeneralPage();

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override { return {this}; }

private:
    QWidget *NewSwitchesGroup();

    CLanguageBox *language;
    CWizardBox *wizard;
    // A box and the option it is written to.
    std::vector<std::pair<QCheckBox *, bool *>> switches;
};
