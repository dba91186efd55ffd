/*
 * Turns the network interfaces into choices and asks for one of them. The choice with the address
 * passed in is selected beforehand, and the end of the countdown accepts the dialog just as Ok
 * does, so the caller reads Chosen() in both cases.
 */
#include "quorbel/windows/get_ni_dlg.h"

#include <QComboBox>
#include <QDialogButtonBox>
#include <QHostAddress>

#include "common/base/texts.h"
#include "common/widgets/countdown.h"
#include "common/widgets/program/program_palette.h"

namespace {

const QString kLocalhost = QStringLiteral("127.0.0.1");
constexpr int kSeconds = 10;

}  // namespace

QVector<NetworkChoice> ListNetworkChoices(const QVector<NetworkInterface> &interfaces) {
    QVector<NetworkChoice> choices;
    for (const NetworkInterface &entry : interfaces) {
        const std::optional<quint32> address = ParseIpv4(entry.address), mask = ParseIpv4(entry.netmask);
        // An entry whose address or mask cannot be parsed is left out, as is one outside the usual
        // networks.
        if (address && mask && IsInUsualNetwork(*address)) {
            // The inverted mask sets all host bits: where the last 8 bits are the host's, host 10
            // becomes 255.
            choices.append({entry.display, entry.address, QHostAddress(*address | ~*mask).toString()});
        }
    }
    // Added before "Auto", so that first() below has an entry even when no interface was fit.
    choices.append({QStringLiteral("Localhost : ") + kLocalhost, kLocalhost, kLocalhost});
    // Binds to no particular address, but borrows the broadcast address of the first network, or
    // of this computer if there is none.
    choices.prepend({Translate(Text::Auto), {}, choices.first().broadcast});
    return choices;
}

CGetNiDlg::CGetNiDlg(const QVector<NetworkInterface> &interfaces, const QString &address, QWidget *parent)
    : QDialog(parent, Qt::Tool), choices(ListNetworkChoices(interfaces)), list(new QComboBox(this)) {
    setWindowTitle(Translate(Text::NetworkInterface));
    setPalette(MakeProgramPalette({60, 60, 60}, Qt::white, {40, 40, 40}, {60, 130, 200}));  // it comes up in the dark
    list->setMinimumWidth(260);                                                             // room for the title too
    for (const NetworkChoice &choice : qAsConst(choices)) {
        list->addItem(choice.label);
        // An empty address matches "Auto". If none matches, the first entry stays selected; if
        // several do, the last one wins.
        if (choice.address == address) {
            list->setCurrentIndex(list->count() - 1);
        }
    }
    auto *countdown = new CCountdown(kSeconds);
    connect(countdown, &CCountdown::over, this, &QDialog::accept);
    auto *buttons = new QDialogButtonBox(QDialogButtonBox::Ok | QDialogButtonBox::Cancel, this);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(10, 10, 10, 10);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(new QLabel(Translate(Text::SelectNetworkInterface) + " :", this));
    layout->addWidget(list);
    layout->addWidget(countdown);
    layout->addSpacing(6);
    layout->addWidget(buttons);
    countdown->Start();
}

const NetworkChoice &CGetNiDlg::Chosen() const {
    // The entries were added in the order of the choices, so the index fits both. The reference is
    // valid as long as the dialog lives.
    return choices[list->currentIndex()];
}
