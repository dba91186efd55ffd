#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"

class CColorButton;
class CMatrixSelection;
class CSizeButton;
class QCheckBox;
class QLineEdit;

/// Edits the button of a saved selection. Name and look change with Ok, its triggers at once.
class CEditSelectionDlg : public CEntryDlg {
public:
    CEditSelectionDlg(CMatrixSelection &edited, QWidget *parent);

    void accept() override;

private:
    bool IsChanged() const;

    CMatrixSelection &edited;
    QLineEdit *name;
    CColorButton *color;
    CSizeButton *buttonSize;
    QCheckBox *showsName;
    CDialogCopy copy{*this, [this] { return IsChanged(); }};
};
