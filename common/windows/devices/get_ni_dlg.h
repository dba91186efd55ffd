#pragma once

#include "common/widgets/bars/entry_dlg.h"

class CInterfaceCombo;

/// Asks through which network interface of this computer something is to be reached.
class CGetNiDlg : public CEntryDlg {
    Q_OBJECT

public:
    explicit CGetNiDlg(const QString &title, QWidget *parent = nullptr);

    QString GetAddress() const;

private:
    CInterfaceCombo *interfaces;
};
