/*
 * Shows the general settings and writes them on Apply; until then the changes live in the controls
 * and in `fontFamily`. Each group is built by its own method from the stored options. Apply goes
 * through the parts in turn, puts the new font to use, and announces the options last, so that
 * windows reading them again find every value in place.
 */
#include "tarvik/windows/options/general_page.h"

#include <QButtonGroup>
#include <QFontComboBox>

#include "common/widgets/modal_boxes.h"
#include "common/widgets/numbers/number_box.h"
#include "common/windows/options/general_controls.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/program_look.h"
#include "tarvik/windows/devices/universe_count_combo.h"
#include "tarvik/windows/options/desk_hooks.h"

namespace {

constexpr int kSmallestFont = 6, kLargestFont = 20;
// Gives the choices 40, 80, 120 and 160 ms.
constexpr int kRefreshSteps = 4, kRefreshStepMs = 40;

}  // namespace

CGeneralPage::CGeneralPage()
    : language(new CLanguageBox),
      fontFamilies(new QFontComboBox),
      fontSize(new CNumberBox),
      universeCounts(new CUniverseCountCombo),
      refreshPeriods(new QButtonGroup(this)),
      wizard(new CWizardBox(GetOptions()->wizard.showStartPage, GetOptions()->wizard.showDevicesPage)) {
    universeCounts->setMinimumWidth(kOptionListWidth);
    universeCounts->ShowCount(GetOptions()->nbUniverses);
    const Branding &branding = GetBranding();
    Form::Stack(this, {NewProductGroup(QPixmap(branding.optionsLogo), branding.displayName, kProgramVersion), language,
                       NewFontGroup(), Form::Group(Text::DmxUniverse, Form::Row({universeCounts, nullptr})),
                       NewSwitchesGroup(), NewRefreshGroup(), wizard});
}

QWidget *CGeneralPage::NewFontGroup() {
    fontFamilies->setEditable(false);
    fontFamilies->setFixedWidth(kOptionListWidth);
    Form::OnChosen(fontFamilies, this, [this](int) { fontFamily = fontFamilies->currentFont().family(); });
    fontSize->setRange(kSmallestFont, kLargestFont);
    ShowFont(GetOptions()->themeFont);
    QPushButton *defaults = Form::Button(Text::Default);
    // Only fills the fields; the default font is stored when Apply runs.
    connect(defaults, &QPushButton::clicked, this, [this] { ShowFont(GetOptions()->defaultFont); });
    return Form::Group(Text::Font, Form::Row({fontFamilies, fontSize, defaults, nullptr}));
}

// The family comes from the settings, not from the list. Read back from the list, a font that
// isn't installed would be replaced in the options by an Apply that never touched it.
void CGeneralPage::ShowFont(const CAppSettings::Font &font) {
    fontFamily = font.family;
    fontFamilies->setCurrentFont(QFont(font.family));
    // A size of 0 or less means the default size. The range set before limits the result, so a
    // stored 30 shows as 20.
    fontSize->setValue(font.size > 0 ? font.size : GetOptions()->defaultFont.size);
}

QWidget *CGeneralPage::NewSwitchesGroup() {
    COptionsStore &options = *GetOptions();
    auto *column = new QVBoxLayout;
    for (const auto &[name, isOn] : {std::pair(Text::OpenLastProject, &options.lastShow.openAtStart),
                                     {Text::StartSavedScenes, &options.startScenes},
                                     {Text::AutoSave, &options.autoSave}}) {
        // Keeps the address of the option beside its box, so Apply can write through it. The
        // options must therefore outlive the page.
        switches.emplace_back(Form::CheckBox(name, *isOn), isOn);
        column->addWidget(switches.back().first);
    }
    return Form::Group(Text::Options, column);
}

QWidget *CGeneralPage::NewRefreshGroup() {
    auto *row = new QHBoxLayout;
    for (int steps = 1; steps <= kRefreshSteps; ++steps) {
        QRadioButton *button = Form::Radio(QStringLiteral("%1 ms").arg(steps * kRefreshStepMs));
        // The option counts steps of 40 ms: 3 checks the 120 ms button. A value outside 1 to 4
        // checks none.
        button->setChecked(steps == GetOptions()->viewRender2D);
        refreshPeriods->addButton(button, steps);
        row->addWidget(button);
    }
    return Form::Group(Text::RefreshViewEvery, row);
}

void CGeneralPage::Apply() {
    COptionsStore &options = *GetOptions();
    language->Apply();
    options.themeFont = {fontFamily, fontSize->value()};
    ApplyProgramFont(options.themeFont);
    ApplyUniverseCount();
    for (const auto &[box, isOn] : switches) {
        *isOn = box->isChecked();
    }
    // With no button checked, checkedId() would give -1; the stored value is kept instead.
    if (refreshPeriods->checkedButton()) {
        options.viewRender2D = refreshPeriods->checkedId();
    }
    wizard->Apply();
    AnnounceOptions();
}

void CGeneralPage::ApplyUniverseCount() {
    const int count = universeCounts->UniverseCount();
    // std::exchange stores the new count and returns the old one. Going from 4 to 6 stores 6 and
    // compares 4 with 6, so the message appears; a second Apply finds 6 and stays quiet.
    if (std::exchange(GetOptions()->nbUniverses, count) != count) {
        ShowInformation(this, Translate(Text::Warning), Translate(Text::MustRestart));
    }
}
