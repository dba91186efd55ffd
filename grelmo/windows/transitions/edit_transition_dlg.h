#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"
#include "grelmo/project/scenes/transition.h"

class CTransitionPreviewWnd;
class QButtonGroup;
class QLabel;
class QLayout;
class QLineEdit;
class QSpinBox;

/// Edits the name and the kind of a transition beside a preview. They change with Ok, its triggers at once.
class CEditTransitionDlg : public CEntryDlg {
public:
    CEditTransitionDlg(CTransition &edited, QWidget *parent);

    void accept() override;

private:
    bool IsChanged() const;
    QLayout *NewFields();
    QWidget *NewKindPage(TransitionFamily family);
    void SelectKind(TransitionFamily family, int kind);

    CTransition &edited;
    CTransitionPreviewWnd *preview;  // its copy takes all that the controls say
    QLineEdit *name;
    QLabel *numberLabel;
    QSpinBox *number;
    QButtonGroup *kinds;  // by their icon numbers
    CDialogCopy copy{*this, [this] { return IsChanged(); }};
};
