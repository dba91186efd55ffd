#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"

class CMatrixView;
class CSpinButtonCtrl;
class QCheckBox;
class QGridLayout;
class QLineEdit;

/// How the matrix view draws cells and what lies behind them. Every change goes into the project at once; the view's
/// dock puts the old values back when it is rejected.
class CViewOptionsDlg : public CEntryDlg {
public:
    CViewOptionsDlg(CMatrixView &view, QWidget *parent);

    void done(int result) override;

private:
    struct AxisControls {
        CSpinButtonCtrl *size;
        QWidget *spaceLabel;
        CSpinButtonCtrl *space;
    };

    QLayout *MakeCellControls();
    void AddTypeRow(QGridLayout &grid);
    void AddAxis(QGridLayout &grid, int axis);
    void SetMatrixType(bool separateCells);
    void ShowCells();
    void ApplyCells();
    QLayout *MakeBackgroundControls();
    void SwitchPicture(bool on);
    void BrowsePicture();
    void ShowPicture();

    QByteArray Written() const;
    bool IsChanged() const;

    CMatrixView &view;
    QByteArray textBefore;
    std::vector<AxisControls> axes;
    QCheckBox *showsPicture;
    QLineEdit *picturePath;
    CDialogCopy copy{*this, [this] { return IsChanged(); }};
};
