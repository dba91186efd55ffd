/*
 * Leads four ways of picking a profile into Choose(), which loads the file and emits the result.
 * The choice isn't stored here: the receiver calls ShowProfile(), which marks the fitting button
 * and list entry. An empty path, as after a cancelled file dialog, ends in Choose() without a
 * signal.
 */
#include "grelmo/windows/patch/parts/profile_chooser.h"

#include <QComboBox>
#include <QGridLayout>

#include "common/base/nth.h"
#include "common/profiles/channel_types.h"
#include "common/profiles/profile.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "grelmo/widgets/buttons/buttons_wnd.h"
#include "grelmo/widgets/buttons/icon_buttons.h"
#include "grelmo/windows/profiles/edit_profile_dlg.h"

CProfileChooser::CProfileChooser(QWidget *parent)
    : QWidget(parent), generics(new OLButtonsWnd({{80, 80}, 10, 10, 5}, this)), list(new QComboBox(this)) {
    // One index stands for the picture, the name and, in the handler below, the path, so all three
    // must keep the same order.
    for (int i = 0; i < kGenericProfiles.size(); ++i) {
        generics->AddButton(CSkinManager::Picture(Nth(CommonPicture::RgbMatrix, i)), kGenericProfiles[i]);
    }
    generics->setObjectName("generic profiles");
    generics->SetGrid(1, generics->Count());
    list->setEditable(true);
    // Typed text must not become an entry, as it would have no path in its data.
    list->setInsertPolicy(QComboBox::NoInsert);
    list->setFixedWidth(180);
    FillList();
    auto *browse = new CIconButton(Icon48::Open, this), *edit = new CIconButton(Icon48::Edit, this);
    browse->setToolTip(Translate(Text::Open));
    edit->setToolTip(Translate(Text::Edit));

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins({});
    grid->setSpacing(10);
    grid->addWidget(generics, 0, 0, 2, 1);
    grid->addWidget(list, 0, 1, 1, 2);
    grid->addWidget(browse, 1, 1);
    grid->addWidget(edit, 1, 2);

    connect(generics, &OLButtonsWnd::selChanged, this, [this](int which) { Choose(GenericProfilePath(which)); });
    Form::OnChosen(list, this, [this](int index) { Choose(list->itemData(index).toString()); });
    connect(browse, &QPushButton::clicked, this, [this] {
        static QString folder = kPixelProfilesFolder;
        Choose(AskOpenFile(this, Translate(Text::SelectProfile), folder, GetProfileFilter()));
    });
    connect(edit, &QPushButton::clicked, this, [this] {
        const QString path = CEditProfileDlg::Run(this);
        // Filled before choosing, so that a profile just made in the editor is in the list when
        // ShowProfile() looks for its name.
        FillList();
        Choose(path);
    });
}

void CProfileChooser::FillList() {
    const QString shown = list->currentText();
    list->clear();
    for (const QString &path : ListPixelProfiles()) {
        list->addItem(CProfile::GetProfileName(path), path);
    }
    // clear() wipes the text, and the first item added becomes the current one, so the old text is
    // put back.
    list->setEditText(shown);
}

void CProfileChooser::Choose(const QString &path) {
    if (!path.isEmpty()) {
        emit chosen(LoadPixelProfile(path));
    }
}

void CProfileChooser::ShowProfile(const CProfile &profile) {
    const QString name = CProfile::GetProfileName(profile.fixtPath);
    generics->SetSelected(kGenericProfiles.indexOf(name));
    list->setCurrentIndex(list->findText(name));
    // Comes after setCurrentIndex(), which clears the text when it gets -1: the name of a profile
    // that isn't in the list shows all the same.
    list->setEditText(name);
}
