#pragma once

#include "common/widgets/bars/entry_dlg.h"

class CAddressEdit;

/// Asks for an IPv4 address. Ok only takes a whole one.
class CGetIpDlg : public CEntryDlg {
public:
    explicit CGetIpDlg(QWidget *parent);

    QString GetIp() const;
    void accept() override;

private:
    CAddressEdit *address;
};
