/*
 * Lets the user pick the network interface of a link. A choice is written to the stored address
 * before addressChosen is emitted, so receivers already find the new one there.
 */
#include "common/windows/options/links/interface_row.h"

#include "common/widgets/form.h"
#include "common/windows/devices/interface_combo.h"

namespace {

constexpr int kListWidth = 200;

}  // namespace

CInterfaceRow::CInterfaceRow(QString &storedAddress, QWidget *beside)
    : address(storedAddress), interfaces(new CInterfaceCombo) {
    interfaces->setMinimumWidth(kListWidth);
    setLayout(Form::Row({Form::Label(Text::NetworkInterface), interfaces, beside}));
    setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Fixed);
    connect(interfaces, &CInterfaceCombo::addressChosen, this, [this](const QString &chosen) {
        address = chosen;
        emit addressChosen();
    });
}

// The constructor doesn't call this, so the owner has to.
void CInterfaceRow::Refresh() {
    interfaces->Fill(address);
}
