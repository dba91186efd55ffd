#pragma once

#include "common/widgets/bars/entry_dlg.h"

class QSpinBox;

/// Asks for the size of a matrix that only serves a video output.
class CDviPatchDlg : public CEntryDlg {
public:
    /// For an empty size it proposes one.
    CDviPatchDlg(QSize size, QWidget *parent);

    QSize MatrixSize() const;

protected:
    bool IsChanged() const override { return MatrixSize() != sizeBefore; }

private:
    QSpinBox *columns, *rows;
    QSize sizeBefore;
};
