#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"

class QSpinBox;

/// Asks for the size of a matrix that only serves a video output.
class CDviPatchDlg : public CEntryDlg {
public:
    /// For an empty size it proposes one.
    CDviPatchDlg(QSize size, QWidget *parent);

    QSize MatrixSize() const;

private:
    QSpinBox *columns, *rows;
    QSize sizeBefore;
    CDialogCopy copy{*this, [this] { return MatrixSize() != sizeBefore; }};
};
