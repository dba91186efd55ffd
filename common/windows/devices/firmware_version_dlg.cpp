#include "common/windows/devices/firmware_version_dlg.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

#include "common/base/texts.h"
#include "common/widgets/bars/dialog_buttons.h"

CFirmwareVersionDlg::CFirmwareVersionDlg(const std::vector<FirmwareModel> &offered, QWidget *parent)
    : QDialog(parent, Qt::Tool),
      models(offered),
      modelList(new QComboBox),
      serialLabel(new QLabel(Translate(Text::Serial) + " :")),
      serialEdit(new QLineEdit) {
    setWindowTitle(Translate(Text::UpdateFirmware));
    for (const FirmwareModel &model : models) {
        modelList->addItem(QStringLiteral("%1 - %2").arg(QLatin1Char(model.letter)).arg(model.names.join(" / ")));
    }
    connect(modelList, qOverload<int>(&QComboBox::currentIndexChanged), this, &CFirmwareVersionDlg::Update);
    serialEdit->setInputMask(QStringLiteral("9999"));
    serialEdit->setText(QStringLiteral("0000"));
    serialEdit->setAlignment(Qt::AlignCenter);
    serialEdit->setFixedWidth(60);
    auto *buttons = new CCustomButtonBox;
    connect(buttons->okButton, &QPushButton::pressed, this, &QDialog::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &QDialog::reject);

    auto *row = new QHBoxLayout;
    row->addStretch();
    row->addWidget(new QLabel(QStringLiteral("Ref :")));
    row->addWidget(modelList);
    row->addWidget(serialLabel);
    row->addWidget(serialEdit);
    row->addStretch();
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(10, 10, 10, 6);
    column->addWidget(new QLabel(Translate(Text::DeviceNotCompatible) + '\n' + Translate(Text::SelectInterfaceType)));
    column->addStretch();
    column->addLayout(row);
    column->addStretch();
    column->addWidget(buttons);
    Update();
}

void CFirmwareVersionDlg::Update() {
    const int row = modelList->currentIndex();
    const bool asksSerial = row >= 0 && models[size_t(row)].types.size() > 1;
    serialLabel->setVisible(asksSerial);
    serialEdit->setVisible(asksSerial);
}

int CFirmwareVersionDlg::GetDeviceType() const {
    const int row = modelList->currentIndex();
    const int serialNumber = serialEdit->text().toInt();
    int typeCode = 0;
    if (row >= 0) {
        for (const FirmwareModel::Since &since : models[size_t(row)].types) {
            typeCode = serialNumber >= since.serialNumber ? since.typeCode : typeCode;
        }
    }
    return typeCode;
}
