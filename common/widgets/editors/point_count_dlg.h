#pragma once

#include "common/widgets/bars/entry_dlg.h"

/// Asks for the number of points of a pan/tilt shape, 2 to 19: a click on a number takes it at once.
class CNbPTPointsDlg : public CEntryDlg {
    Q_OBJECT

public:
    CNbPTPointsDlg(const QString &title, int proposed, QWidget *parent = nullptr);

    int Number() const { return number; }

private:
    int number;
};
