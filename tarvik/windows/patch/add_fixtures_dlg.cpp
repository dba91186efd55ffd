/*
 * Joins the patch tab and the profile editor in one dialog, both working on the dialog's own patch
 * copy and edited profile. The patch tab can send a profile to the editor, and a saved profile
 * goes back as an offer to update fixtures. Nothing reaches the show until accept() hands the copy
 * to the callback.
 */
#include "tarvik/windows/patch/add_fixtures_dlg.h"

#include <QScrollArea>
#include <QTabWidget>
#include <QVBoxLayout>

#include "common/base/texts.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/windows/patch/patch_tab.h"
#include "tarvik/windows/profiles/profile_tab.h"

CAddFixturesDlg::CAddFixturesDlg(Apply applyPatch, QWidget *parent)
    : CEntryDlg({}, parent),
      patch(GetShow()->Content()),
      patchTab(new CPatchTab(patch, editedProfile, this)),
      apply(std::move(applyPatch)),
      tabs(new QTabWidget(this)),
      editor(new CProfileTab(editedProfile, this)) {
    setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowMaximizeButtonHint |
                   Qt::WindowCloseButtonHint);
    setStyleSheet(QStringLiteral("QComboBox { combobox-popup: 0; }"));
    setMinimumSize(960, 610);
    Content().addWidget(tabs);
    AddTab(patchTab);
    AddTab(editor);
    // Connected after both pages are in, since adding the first one already emits currentChanged.
    connect(tabs, &QTabWidget::currentChanged, this, &CAddFixturesDlg::OnTabChanged);
    connect(patchTab, &CPatchTab::editorWanted, this, [this](const CFixtureProfileData &profile) {
        // Opening replaces the edited profile, so the editor may first ask about unsaved changes.
        // A refusal leaves both the profile and the tab as they are.
        if (editor->MaybeSave()) {
            editedProfile.Open(profile);
            tabs->setCurrentIndex(kProfileTab);
        }
    });
    connect(editor, &CProfileTab::saved, patchTab, &CPatchTab::AskUpdateProfiles);
    Retranslate();
}

CAddFixturesDlg::~CAddFixturesDlg() {
    // Deleting the tabs can still emit currentChanged, and OnTabChanged would then use pages that
    // are going away.
    tabs->disconnect(this);
    delete tabs;  // they work on the members
}

void CAddFixturesDlg::AddTab(QWidget *page) {
    auto *area = new QScrollArea(tabs);
    area->setWidgetResizable(true);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidget(page);
    tabs->addTab(area, {});
}

void CAddFixturesDlg::Retranslate() {
    setWindowTitle(Translate(Text::AddProfiles));
    tabs->setTabText(kPatchTab, Translate(Text::Patch));
    tabs->setTabText(kProfileTab, Translate(Text::Profile));
    patchTab->Retranslate();
}

void CAddFixturesDlg::OnTabChanged(int tab) {
    if (tab == kPatchTab) {
        // Pending edits must be in the profile before the patch tab reads it again.
        editor->CommitEdits();
        patchTab->Resume();
    }
}

void CAddFixturesDlg::accept() {
    patchTab->DropGesture();
    // The order matters: the patch is applied only once the editor has agreed, and the dialog
    // closes only when applying succeeds.
    if (editor->MaybeSave() && apply(patch)) {
        CEntryDlg::accept();
    }
}

void CAddFixturesDlg::reject() {
    if (editor->MaybeSave()) {
        CEntryDlg::reject();
    }
}
