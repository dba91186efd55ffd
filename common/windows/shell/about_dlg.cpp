#include "common/windows/shell/about_dlg.h"

#include <QBoxLayout>
#include <QDesktopServices>
#include <QLabel>
#include <QPushButton>
#include <QUrl>

#include "common/base/branding.h"
#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/widgets/bars/custom_separator.h"

namespace {

constexpr int kStackedKind = 4;

QString ListDevices(const QList<DeviceRef> &records) {
    if (records.isEmpty()) {
        return Translate(Text::NoConnectedDevice);
    }
    QStringList lines;
    for (int i = 0; i < records.size(); ++i) {
        const CDeviceRecord &record = *records[i];
        if (!record.IsOpen() && !record.lost) {
            continue;
        }
        lines += QStringLiteral("- Device #%1 : %2")
                     .arg(i + 1)
                     .arg(record.IsOpen() ? record.modelName : Translate(Text::NotResponding));
    }
    return lines.join('\n');
}

QWidget *NewLine() {
    return new CCustomSeparator(true, 2, 0);
}

QPushButton *NewLink(const QString &address) {
    auto *button = new QPushButton(address);
    button->setFlat(true);
    button->setAutoDefault(false);
    QObject::connect(button, &QPushButton::pressed, button,
                     [address] { QDesktopServices::openUrl(QUrl("http://" + address)); });
    return button;
}

}  // namespace

CAboutDlg::CAboutDlg(const Branding &branding, const CDeviceManager &devices, QWidget *parent)
    : QDialog(parent, Qt::Tool) {
    setWindowTitle(Translate(Text::About) + ' ' + branding.displayName);
    auto *picture = new QLabel;
    picture->setPixmap(QPixmap(branding.aboutPicture));
    auto *text = new QLabel(QStringLiteral("<b>%1</b><br>Version %2").arg(branding.displayName, branding.version));
    text->setAlignment(Qt::AlignCenter);
    auto *interfaces = new QLabel("\n\n" + ListDevices(devices.OpenList()) + "\n\n");
    interfaces->setAlignment(Qt::AlignCenter);
    auto *okButton = new QPushButton(Translate(Text::Close));
    connect(okButton, &QPushButton::pressed, this, &QDialog::accept);

    auto *top = new QBoxLayout(branding.kind == kStackedKind ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight);
    top->setSpacing(10);
    top->addWidget(picture, 0, Qt::AlignHCenter);
    top->addWidget(text, 1);
    auto *bottom = new QHBoxLayout;
    if (branding.showsCopyright) {
        auto *copyright = new QLabel("\u00A9 " + branding.brandName);
        copyright->setFont(QFont(QStringLiteral("Arial"), 8));
        bottom->addWidget(copyright);
        bottom->addSpacing(20);
    }
    bottom->addStretch();
    bottom->addWidget(okButton);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(10, 10, 10, 10);
    column->addLayout(top);
    for (const QString &address : {branding.firstLink, branding.secondLink}) {
        if (!address.isEmpty()) {
            column->addWidget(NewLink(address));
        }
    }
    column->addWidget(NewLine());
    column->addWidget(interfaces);
    column->addWidget(NewLine());
    column->addLayout(bottom);
}
