/*
 * Puts a single address field into an entry dialog; accept passes on to the base only when the
 * field's Check succeeds, so GetIp then returns a text that has passed it.
 */
#include "grelmo/windows/wizard/get_ip_dlg.h"

#include "common/base/texts.h"
#include "common/widgets/entries/address_edit.h"

namespace {

constexpr int kFieldWidth = 220;

}  // namespace

CGetIpDlg::CGetIpDlg(QWidget *parent) : CEntryDlg(Translate(Text::IpAddress), parent), address(new CAddressEdit) {
    address->setMinimumWidth(kFieldWidth);
    Content().addWidget(address);
    Content().addStretch();
    address->setFocus();
}

QString CGetIpDlg::GetIp() const {
    return address->text();
}

void CGetIpDlg::accept() {
    if (address->Check()) {
        CEntryDlg::accept();
    }
}
