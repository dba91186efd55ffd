#pragma once

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"
#include "grelmo/project/scenes/trigger_button_data.h"

class CColorButton;
class CEditTriggerTab;
class CPictureButton;
class CSizeButton;
class CTabsWnd;
class CTriggerButton;
class QLineEdit;

/// Edits a trigger button while the show goes on. Entries and triggers change in place and are put back by Cancel;
/// name and look change with Ok.
class CEditTriggerDlg : public CEntryDlg {
public:
    CEditTriggerDlg(CTriggerButtonData &button, QWidget *parent);

    void SetTriggerButton(CTriggerButtonData &button);
    /// Cancel goes back to here.
    void Store();
    CTriggerButtonData &Edited() const { return *edited; }
    CEditTriggerTab &EntryTab() const { return *entryTab; }
    /// What Cancel puts back. Its entries must let go of what leaves the project.
    CTriggerButtonData &Backup() { return backup; }
    /// After the project's lists have changed.
    void ShowEntry();

    void accept() override;
    void reject() override;

private:
    bool IsChanged() const;
    QLayout *NewTabRow();
    void ShowTabs(int current);
    void Import();

    CTriggerButtonData *edited;
    CTriggerButtonData backup;
    QByteArray textBefore;
    QLineEdit *name;
    CColorButton *color;
    CSizeButton *buttonSize;
    CPictureButton *picture;
    CTriggerButton *triggers;
    CEditTriggerTab *entryTab;
    CTabsWnd *tabs;
    CDialogCopy copy{*this, [this] { return IsChanged(); }};
};
