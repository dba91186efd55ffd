/*
 * Builds the page from the stored values and holds edits in its controls until Apply writes them
 * back. NewSwitchesGroup pairs each check box with the address of the option it stands for, so
 * that Apply can store the boxes in one loop.
 */
#include "grelmo/windows/options/general_page.h"

#include <QCheckBox>

#include "common/windows/options/general_controls.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/options/options_host.h"

CGeneralPage::CGeneralPage()
    : language(new CLanguageBox),
      wizard(new CWizardBox(GetOptions()->wizard.showStartPage, GetOptions()->wizard.showDevicesPage)) {
    const Branding &branding = GetBranding();
    Form::Stack(this, {NewProductGroup(QPixmap(branding.optionsLogo), branding.displayName, branding.version), language,
                       NewSwitchesGroup(), wizard});
}

QWidget *CGeneralPage::NewSwitchesGroup() {
    COptionsStore &options = *GetOptions();
    auto *column = new QVBoxLayout;
    const auto add = [this, column](const Form::CCaption &name, bool &isOn) {
        // The pointer leads into the options store, which therefore has to outlive the page.
        switches.emplace_back(Form::CheckBox(name, isOn), &isOn);
        column->addWidget(switches.back().first);
    };
    add(Text::OpenLastProject, options.lastShow.openAtStart);
    add(Text::AutoSave, options.autoSave);
    add(Text::FadesOnStaticLevels, options.staticFades);
    add(Text::LowRateDmxOutput, options.lowRate);
    return Form::Group(Text::Options, column);
}

void CGeneralPage::Apply() {
    language->Apply();
    for (const auto &[box, isOn] : switches) {
        *isOn = box->isChecked();
    }
    wizard->Apply();
    // Comes last, so that windows which hear of it read the new values.
    AnnounceOptions();
}
