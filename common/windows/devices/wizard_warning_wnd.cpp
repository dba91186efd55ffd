/*
 * Lays out a picture beside hints and a choice of network interface, and passes that choice on.
 * SetVisibleTexts picks the hints that apply, and FillNetworkCombo has to be called separately,
 * since the constructor leaves the list unfilled. A choice goes straight into the caller's string,
 * which therefore has to outlive the page.
 */
#include "common/windows/devices/wizard_warning_wnd.h"

#include <QBoxLayout>
#include <QLabel>

#include "common/base/texts.h"
#include "common/widgets/theme.h"
#include "common/windows/devices/interface_combo.h"
#include "common/windows/devices/wizard_frame.h"

namespace {

QLabel *NewHelpText() {
    auto *label = new QLabel;
    label->setFont(QFont(QStringLiteral("Arial"), 10, QFont::Bold));
    // Wrapping needs a known width; the height then follows from the text.
    label->setFixedWidth(300);
    label->setWordWrap(true);
    return label;
}

}  // namespace

CWizardWarningWnd::CWizardWarningWnd(const QPixmap &picture, QString &addressSetting, QWidget *parent)
    : QWidget(parent),
      address(addressSetting),
      usbText(NewHelpText()),
      ethernetText(NewHelpText()),
      searchText(NewHelpText()),
      interfaceLabel(new QLabel),
      interfaces(new CInterfaceCombo) {
    setFixedHeight(kWizardPageHeight);
    auto *pictureLabel = new QLabel;
    pictureLabel->setPixmap(picture);
    interfaces->setFixedWidth(160);

    auto *choice = new QHBoxLayout;
    choice->setSpacing(10);
    choice->addWidget(interfaceLabel);
    choice->addWidget(interfaces);
    choice->addStretch();
    auto *texts = new QVBoxLayout;
    texts->setSpacing(20);
    texts->addStretch();
    texts->addWidget(usbText);
    texts->addWidget(ethernetText);
    texts->addWidget(searchText);
    texts->addLayout(choice);
    texts->addStretch();
    // The widgets made without a parent become the page's children through this layout, and are
    // deleted with it.
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 20, 0, 0);
    row->addStretch();
    row->addWidget(pictureLabel);
    row->addStretch();
    row->addLayout(texts);
    row->addStretch();

    // The signal comes only with a later change, so the first texts are set here.
    Retranslate();
    connect(&Theme(), &CTheme::changed, this, &CWizardWarningWnd::Retranslate);
    connect(interfaces, &CInterfaceCombo::addressChosen, this, [this](const QString &chosen) {
        // Written before the signal, so that a directly connected slot already finds the new
        // address.
        address = chosen;
        emit openAgain();
    });
}

void CWizardWarningWnd::Retranslate() {
    usbText->setText(TranslateHelp(Help::NoUsbDevice));
    ethernetText->setText(TranslateHelp(Help::NoNetworkDevice));
    searchText->setText(Translate(Text::SearchGoesOn));
    interfaceLabel->setText(Translate(Text::NetworkInterface) + " :");
}

// With (true, false) the USB hint and the search text remain, while the network hint and the
// choice disappear.
void CWizardWarningWnd::SetVisibleTexts(bool usbMissing, bool ethernetMissing) {
    usbText->setVisible(usbMissing);
    ethernetText->setVisible(ethernetMissing);
    interfaceLabel->setVisible(ethernetMissing);
    interfaces->setVisible(ethernetMissing);
}

void CWizardWarningWnd::FillNetworkCombo() {
    interfaces->Fill(address);
}
