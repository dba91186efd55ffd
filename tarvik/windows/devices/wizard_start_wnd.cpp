/*
 * Builds the wizard's first page and writes each choice through at once, so there is no later step
 * that applies or discards them. The switches change the stored wizard options, and the language
 * combo changes the language of the whole program. Clicks on a choice's picture or caption are led
 * to its switch through the labels' buddies.
 */
#include "tarvik/windows/devices/wizard_start_wnd.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QLabel>
#include <QMouseEvent>

#include "common/base/texts.h"
#include "common/widgets/numbers/switch_ctrl.h"
#include "common/widgets/theme.h"
#include "common/windows/devices/wizard_frame.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr QSize kSwitchSize(32, 32);
constexpr int kLogoWidth = 240;  ///< the most that fits beside the choices

}  // namespace

CWizardStartWnd::CWizardStartWnd(QWidget *parent) : QWidget(parent), flag(new QLabel) {
    setFixedHeight(kWizardPageHeight);
    auto *choices = new QGridLayout;
    choices->setSpacing(20);
    auto &wizard = GetOptions()->wizard;
    AddChoice(choices, Icon96::Usb, QStringLiteral("USB"), wizard.useUsb);
    // Without Ethernet in the branding the choice is missing and its option keeps the stored
    // value. The page of interfaces then leaves the network out of the search by itself.
    if (GetBranding().ethernet) {
        AddChoice(choices, Icon96::Wireless, QStringLiteral("LAN / WLAN"), wizard.useEthernet);
    }

    auto *logo = new QLabel;
    const QPixmap picture(GetBranding().wizardLogo);
    // A wider logo shrinks in proportion, so 480 by 200 becomes 240 by 100. A narrower one keeps
    // its size, as enlarging would blur it.
    logo->setPixmap(picture.width() > kLogoWidth ? picture.scaledToWidth(kLogoWidth, Qt::SmoothTransformation)
                                                 : picture);
    logo->setAlignment(Qt::AlignCenter);
    auto *row = new QHBoxLayout;
    row->addSpacing(60);
    row->addLayout(choices);
    row->addStretch();
    row->addWidget(logo);
    row->addStretch();

    auto *languages = new QComboBox;
    languages->setFixedWidth(200);
    for (int i = 0; i < kLanguages; ++i) {
        languages->addItem(GetLanguageName(i));
    }
    // Selected before the signal is connected, so that opening the page doesn't set the language
    // again. That is why the flag needs its own call.
    languages->setCurrentIndex(GetLanguage());
    UpdateFlag(GetLanguage());
    connect(languages, qOverload<int>(&QComboBox::currentIndexChanged), this, &CWizardStartWnd::OnLanguageChanged);
    auto *languageRow = new QHBoxLayout;
    languageRow->setSpacing(10);
    languageRow->addStretch();
    languageRow->addWidget(flag);
    languageRow->addWidget(languages);
    languageRow->addStretch();

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 20, 0, 0);
    column->addSpacing(20);
    column->addLayout(row);
    column->addStretch();
    column->addLayout(languageRow);
    column->addStretch();
}

// Adds one row with switch, picture and caption. The choice is kept by reference in the handler
// and written on each change, so it must outlive the page; a local variable won't do.
void CWizardStartWnd::AddChoice(QGridLayout *grid, Icon96 picture, const QString &name, bool &choice) {
    auto *box = new CSwitchCtrl(CSkinManager::Picture(Icon32::Checked), CSkinManager::Picture(Icon32::Unchecked),
                                kSwitchSize, {});
    box->setObjectName(name);
    box->SetState(choice);
    connect(box, &CSwitchCtrl::stateChanged, this, [&choice](bool on) { choice = on; });
    auto *pictureLabel = new QLabel;
    pictureLabel->setPixmap(CSkinManager::Picture(picture));
    auto *caption = new QLabel(name);
    caption->setFont(QFont(QStringLiteral("Arial"), 20, QFont::ExtraBold));
    caption->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::Caption));
    // mousePressEvent finds the switch through the buddy. A label without one doesn't react to
    // clicks.
    pictureLabel->setBuddy(box);
    caption->setBuddy(box);

    // An empty grid already counts one row, so the first choice goes to row 1 and the second to
    // row 2.
    const int row = grid->rowCount();
    int column = 0;
    for (QWidget *widget :
         {static_cast<QWidget *>(box), static_cast<QWidget *>(pictureLabel), static_cast<QWidget *>(caption)}) {
        grid->addWidget(widget, row, column++, Qt::AlignLeft | Qt::AlignVCenter);
    }
}

// The picture and the words switch their choice too.
void CWizardStartWnd::mousePressEvent(QMouseEvent *event) {
    const auto *label = qobject_cast<QLabel *>(childAt(event->pos()));
    // A press beside the children, on the logo or on the flag gives no switch and ends in the
    // other branch.
    if (auto *box = label ? qobject_cast<CSwitchCtrl *>(label->buddy()) : nullptr) {
        box->SetState(!box->State());
        // The signal is what carries the new state to the option, through the handler from
        // AddChoice.
        emit box->stateChanged(box->State());
    } else {
        event->ignore();  // the window can be dragged there
    }
}

void CWizardStartWnd::OnLanguageChanged(int language) {
    // The language must be set before the change is announced, or those who listen would fetch
    // their texts in the old one.
    SetLanguage(language);
    UpdateFlag(language);
    Theme().AnnounceChange();
}

void CWizardStartWnd::UpdateFlag(int language) {
    // Indexed by the language's number, so the order must match that of GetLanguageName. Numbers
    // 11 and 12 share a flag. Too few entries would still compile and leave the last ones at value
    // zero.
    static constexpr Icon32 kFlags[kLanguages] = {
        Icon32::FlagEnglish, Icon32::FlagFrench,     Icon32::FlagGerman,  Icon32::FlagDutch,  Icon32::FlagSpanish,
        Icon32::FlagItalian, Icon32::FlagPortuguese, Icon32::FlagCzech,   Icon32::FlagPolish, Icon32::FlagRussian,
        Icon32::FlagGreek,   Icon32::FlagChinese,    Icon32::FlagChinese, Icon32::FlagKorean, Icon32::FlagJapanese};
    if (language >= 0 && language < kLanguages) {
        flag->setPixmap(CSkinManager::Picture(kFlags[language]));
    }
}
