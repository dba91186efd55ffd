#pragma once

#include <functional>

#include "common/widgets/bars/entry_dlg.h"
#include "common/widgets/dialog_copy.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/windows/patch/edited_profile.h"

class CPatchTab;
class CProfileTab;
class QTabWidget;

/// Where fixtures are patched and profiles are edited, on a working copy of the show's patch.
class CAddFixturesDlg : public CEntryDlg {
    Q_OBJECT

public:
    /// `apply` gets the working copy when the user confirms it. When it returns false, the dialog stays open.
    using Apply = std::function<bool(CPatchCopy &)>;
    CAddFixturesDlg(Apply apply, QWidget *parent);
    ~CAddFixturesDlg() override;

    void Retranslate();

    void accept() override;
    void reject() override;

    CPatchCopy patch;
    CEditedProfile editedProfile{patch};
    CPatchTab *patchTab;

private:
    enum Tab { kPatchTab, kProfileTab };

    void AddTab(QWidget *page);
    void OnTabChanged(int tab);

    Apply apply;
    QTabWidget *tabs;
    CProfileTab *editor;
    CDialogCopy copy{*this, [this] { return patch.IsChanged(); }};
};
