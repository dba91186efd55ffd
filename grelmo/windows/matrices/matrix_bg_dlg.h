#pragma once

#include <functional>

#include "common/widgets/bars/entry_dlg.h"

class CMatrix;

/// The picture behind one matrix. Every change goes into the matrix at once, and stays.
class CMatrixBgDlg : public CEntryDlg {
public:
    /// `changed` is told whether the view has to read the picture anew.
    CMatrixBgDlg(CMatrix &matrix, const std::function<void(bool picture)> &changed, QWidget *parent);
};
