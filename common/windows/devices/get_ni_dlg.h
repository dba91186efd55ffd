#pragma once

#include "common/widgets/bars/entry_dlg.h"

class CCountdown;
class CInterfaceCombo;

/// Asks through which network interface of this computer something is to be reached.
class CGetNiDlg : public CEntryDlg {
    Q_OBJECT

public:
    enum { Arrived = Accepted + 1, NobodyThere };  // results beside the user's answers

    explicit CGetNiDlg(const QString &title, QWidget *parent = nullptr);

    QString GetAddress() const;
    bool HasChoice() const;

protected:
    void showEvent(QShowEvent *event) override;

private:
    CInterfaceCombo *interfaces;
    CCountdown *countdown;
};
