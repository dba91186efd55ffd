#include "common/windows/devices/interface_combo.h"

#include <QSignalBlocker>

#include "common/network/network_addresses.h"

CInterfaceCombo::CInterfaceCombo(QWidget *parent) : QComboBox(parent) {
    connect(this, qOverload<int>(&QComboBox::currentIndexChanged), this, [this] { emit addressChosen(Address()); });
}

void CInterfaceCombo::Fill(const QString &address) {
    const QSignalBlocker nobodyChose(this);
    clear();
    for (const NetworkInterface &interface : ListNetworkInterfaces()) {
        addItem(interface.display, interface.address);
    }
    setCurrentIndex(findData(address));
}
