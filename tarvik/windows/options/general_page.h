#pragma once

#include <vector>

#include "common/windows/options/option_page.h"
#include "tarvik/model/settings/app_settings.h"

class CLanguageBox;
class CUniverseCountCombo;
class CWizardBox;
class QButtonGroup;
class QCheckBox;
class QFontComboBox;
class QSpinBox;

/// Language, font, number of universes, and what the desk does when it starts.
class CGeneralPage : public COptionPage {
public:
    CGeneralPage();

    void Apply() override;
    std::vector<const QWidget *> WaitingParts() const override { return {this}; }

private:
    QWidget *NewFontGroup();
    QWidget *NewSwitchesGroup();
    QWidget *NewRefreshGroup();
    void ShowFont(const CAppSettings::Font &font);
    void ApplyUniverseCount();

    CLanguageBox *language;
    QFontComboBox *fontFamilies;
    QString fontFamily;  // as chosen; for one that isn't installed the list shows its nearest
    QSpinBox *fontSize;
    CUniverseCountCombo *universeCounts;
    std::vector<std::pair<QCheckBox *, bool *>> switches;
    QButtonGroup *refreshPeriods;
    CWizardBox *wizard;
};
