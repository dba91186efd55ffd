#include "common/windows/devices/get_ni_dlg.h"

#include <QBoxLayout>
#include <QLabel>
#include <QPushButton>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/windows/devices/interface_combo.h"

CGetNiDlg::CGetNiDlg(const QString &title, QWidget *parent)
    : QDialog(parent, Qt::Tool), interfaces(new CInterfaceCombo) {
    setWindowTitle(title);
    interfaces->Fill({});
    interfaces->setCurrentIndex(0);
    auto *buttons = new CCustomButtonBox;
    connect(buttons->okButton, &QPushButton::pressed, this, &QDialog::accept);
    connect(buttons->cancelButton, &QPushButton::pressed, this, &QDialog::reject);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(10, 10, 10, 10);
    column->addWidget(new QLabel(Theme().Text(434) + " :"));
    column->addWidget(interfaces);
    column->addStretch();
    column->addWidget(buttons);
}

QString CGetNiDlg::GetAddress() const {
    return interfaces->Address();
}
