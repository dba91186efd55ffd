/*
 * Puts the profile editor page together and connects its controls to the edited profile.
 * Everything is read through Profile(), which falls back to a blank one, and changed through
 * ForChange(), which makes a profile if none is open and marks it as modified. When the edited
 * profile reports that it was opened, ShowProfile() loads the panels again and clears that mark.
 * New and Open first ask about unsaved changes through MaybeSave(), whereas Import adds to the
 * profile that is there.
 */
#include "tarvik/windows/profiles/profile_tab.h"

#include <QComboBox>
#include <QGridLayout>
#include <QLineEdit>
#include <QPushButton>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/form.h"
#include "common/windows/profiles/channels/channels_panel.h"
#include "common/windows/profiles/channels/profile_channels_wnd.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/widgets/panels/tool_bar_spacer.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/import_dlg.h"
#include "tarvik/windows/patch/edited_profile.h"
#include "tarvik/windows/profiles/assign_beam_dlg.h"
#include "tarvik/windows/profiles/desk_channel_ctrl.h"
#include "tarvik/windows/profiles/look/2d_tab.h"
#include "tarvik/windows/profiles/look/3d_models.h"
#include "tarvik/windows/profiles/look/3d_tab.h"
#include "tarvik/windows/profiles/look/symbol_tabs.h"

namespace {

const QString kHomeFolder = QStringLiteral("Profiles");
constexpr int kNumberWidth = 60, kAssignHeight = 50, kViewsHeight = 216, kViewsLines = 14;

// They stand outside the tab and so outlast it. Opening and importing have a folder each.
QString openFolder = kHomeFolder, importFolder = kHomeFolder;

// The blank profile is a constant member, so it has to be complete when it is initialised.
CProfile MakeBlank() {
    CProfile profile;
    ApplyModel(profile, {});
    return profile;
}

}  // namespace

// The panels get this object as their host while it is still being built. Profile() needs the
// edited profile and the blank one, so both are declared before the panels.
CProfileTab::CProfileTab(CEditedProfile &editedProfile, QWidget *parent)
    : QWidget(parent),
      edited(editedProfile),
      blank(MakeBlank()),
      files(*this, kDeskProfiles, kHomeFolder),
      nameEdit(new QLineEdit(this)),
      countField(Form::Display()),
      beamsList(Form::List(Form::Numbers(1, kMostBeams))),
      assignButton(Form::Button(Text::Assign)),
      symbols(new CSymbolTabs(this)),
      tab2D(new C2DTab(*this, this)),
      tab3D(new C3DTab(*this, this)),
      channels(new CChannelsPanel(*this, this)) {
    auto *views = new QTabWidget(this);
    views->addTab(tab2D, QStringLiteral("2D"));
    views->addTab(tab3D, QStringLiteral("3D"));
    // The same whichever controls the model has.
    views->setFixedHeight(std::max(kViewsHeight, kViewsLines * fontMetrics().height()));
    auto *left = new QVBoxLayout;
    left->setSpacing(4);
    left->addWidget(NewToolBar());
    left->addLayout(NewForm());
    left->addStretch();
    left->addWidget(symbols);
    auto *top = new QHBoxLayout;
    top->addLayout(left);
    top->addWidget(views, 1);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(4, 4, 4, 4);
    column->setSpacing(6);
    column->addLayout(top);
    column->addWidget(channels, 1);

    connect(&edited, &CEditedProfile::opened, this, &CProfileTab::ShowProfile);
    connect(nameEdit, &QLineEdit::textEdited, &edited, &CEditedProfile::SetName);
    connect(&edited, &CEditedProfile::nameChanged, this, [this] {
        // A name typed here comes back through this signal. Setting it again would move the cursor
        // to the end.
        if (nameEdit->text() != edited.Name()) {
            nameEdit->setText(edited.Name());
        }
    });
    Form::OnChosen(beamsList, this, [this](int index) { SetBeamCount(index + 1); });
    connect(assignButton, &QPushButton::clicked, this, &CProfileTab::AssignBeams);
    connect(symbols, &CSymbolTabs::chosen, this, [this](int type, int symbol) {
        ApplySymbol(ForChange(), type, symbol);
        tab3D->Load();
    });
    // A profile may have been opened before the signal was connected, so the first display is
    // started by hand.
    ShowProfile();
}

QWidget *CProfileTab::NewToolBar() {
    auto *bar = new QToolBar(this);
    bar->setIconSize({16, 16});
    const auto add = [&](Icon16 icon, Text text, const QKeySequence &key, const std::function<void()> &run) {
        QAction *action = bar->addAction({}, this, run);
        action->setShortcut(key);
        // The function copies the action, the text and the icon, so it can still be run after add
        // has returned.
        Form::Follow(action, [=] {
            action->setText(Translate(text));
            action->setIcon(CSkinManager::Picture(icon));
        });
    };
    add(Icon16::New, Text::New, QKeySequence::New, [this] { New(); });
    add(Icon16::Open, Text::Open, QKeySequence::Open, [this] { Open(); });
    add(Icon16::Import, Text::Import, {}, [this] { Import(); });
    add(Icon16::Save, Text::Save, QKeySequence::Save, [this] { Save(); });
    if (const QString brand = GetBranding().toolBarPicture; !brand.isEmpty()) {
        auto *picture = new QLabel(bar);
        picture->setPixmap(QPixmap(brand));
        picture->setContentsMargins(0, 0, 10, 0);
        bar->addWidget(new CToolBarSpacer({}, bar));
        bar->addWidget(picture);
    }
    UseToolButtonStyle(bar);
    return bar;
}

QLayout *CProfileTab::NewForm() {
    nameEdit->setAlignment(Qt::AlignCenter);
    countField->setAlignment(Qt::AlignCenter);
    countField->setFixedWidth(kNumberWidth);
    beamsList->setFixedWidth(kNumberWidth);
    assignButton->setFixedHeight(kAssignHeight);
    auto *grid = new QGridLayout;
    grid->addWidget(Form::Label(Text::Name), 0, 0);
    grid->addWidget(nameEdit, 0, 1, 1, 2);
    Form::AddRow(grid, Text::BeamNumber, beamsList);
    Form::AddRow(grid, Text::ChannelCount, countField);
    // Stands beside the rows for beams and channels, which AddRow() has put into rows 1 and 2
    // below the name.
    grid->addWidget(assignButton, 1, 2, 2, 1);
    return grid;
}

// --- The profile

const CProfile &CProfileTab::Profile() const {
    // Reading doesn't create a profile, so just looking at the page leaves nothing to save.
    return edited.Get() ? *edited.Get() : blank;
}

// Each change has to fetch the profile here, because this is what marks it as modified. The first
// one turns the blank profile into an edited one with a new name from the patch.
CProfile &CProfileTab::ForChange() {
    if (!edited.Get()) {
        edited.Create(blank);
        edited.Get()->fixtPath = GetShow()->patch.NewProfileName();
    }
    // Set after Create(), as an opened signal would run ShowProfile(), which clears the mark.
    files.modified = true;
    return edited.ForChange();
}

// The profile is refreshed before the channel cards, so that they show the result. Without an open
// profile there is nothing to commit.
void CProfileTab::CommitEdits() {
    if (edited.Get()) {
        edited.Get()->Refresh();
        channels->Strip().Refresh();
    }
}

void CProfileTab::ShowProfile() {
    files.modified = false;
    beamsList->setCurrentIndex(Profile().GetBeamCount() - 1);
    symbols->ShowSymbol(Profile().fixtType, Profile().pictureIndex);
    tab2D->Load();
    tab3D->Load();
    channels->Strip().ShowProfile();
    // One beam is the least that can be asked for, so a profile that has one or more keeps its
    // number and no beams are created.
    ChannelsChanged(1);
}

// --- Channels and beams

ChannelsLook CProfileTab::GetChannelsLook() const {
    ChannelsLook look;
    look.policy = &kDeskProfiles;
    look.dragFormat = QStringLiteral("vn-channel");
    look.iconFolder = CSkinManager::ChannelsFolder();
    look.plainTypes = {ChannelType::Undefined, ChannelType::Macro, ChannelType::Control, ChannelType::Reset};
    look.commandIcons = {CSkinManager::Picture(Icon32::Add), CSkinManager::Picture(Icon32::Remove),
                         CSkinManager::Picture(Icon32::Update), CSkinManager::Picture(Icon32::Copy),
                         CSkinManager::Picture(Icon32::Paste)};
    look.toolSize = 24;
    look.card = CSkinManager::Color(SkinColor::ButtonTop);
    look.selectedCard = CSkinManager::Color(SkinColor::ButtonBottom);
    look.cardFrame = CSkinManager::Color(SkinColor::Frame);
    look.fieldFrame = CSkinManager::Color(SkinColor::ThinFrame);
    look.dropMark = CSkinManager::Color(SkinColor::PanelLight);
    look.fineMark = CSkinManager::Picture(CommonPicture::FineMark);
    return look;
}

CProfileChannelCtrl *CProfileTab::NewChannelCtrl(CProfileChannelsWnd &strip) {
    return new CDeskChannelCtrl(strip);
}

void CProfileTab::ChannelsChanged(int beams) {
    countField->setText(QString::number(Profile().GetChannelCount()));
    assignButton->setEnabled(Profile().GetChannelCount() > 0);
    // Channels can raise the number of beams here but not lower it: in a profile with 5 beams, a
    // call with 3 leaves 5 and one with 8 makes 8.
    SetBeamCount(std::max(beams, Profile().GetBeamCount()));
}

// Compares with the profile and not with the list, since the list shows the new number already
// when the user has chosen it there. Its index is one less than the number.
void CProfileTab::SetBeamCount(int count) {
    if (count != Profile().GetBeamCount()) {
        beamsList->setCurrentIndex(count - 1);
        tab2D->CreateBeams(count);
    }
}

void CProfileTab::AssignBeams() {
    CAssignBeamDlg dialog(Profile(), this);
    if (dialog.exec() == QDialog::Accepted) {
        // ForChange() waits until the dialog is accepted, so a cancelled one neither marks the
        // profile nor creates it.
        dialog.Apply(ForChange());
        channels->Strip().Refresh();
    }
}

// --- Files

bool CProfileTab::MaybeSave() {
    return files.MayLeave(Profile(), ProductName(), [this] { return Save(); });
}

void CProfileTab::New() {
    if (MaybeSave()) {
        // Nothing new is made yet: Profile() gives the blank one until the first change.
        edited.Close();
    }
}

void CProfileTab::Open() {
    // Asked before the file is chosen, so unsaved work is settled before another profile can
    // replace it.
    if (!MaybeSave()) {
        return;
    }
    if (const std::optional<CProfile> opened = files.Open(Translate(Text::OpenProfile), openFolder)) {
        edited.Open(*opened);
    }
}

void CProfileTab::Import() {
    std::optional<CProfile> source = files.Open(Translate(Text::ImportProfile), importFolder);
    if (!source) {
        return;
    }
    QStringList names;
    // The names are listed in the order of the channels, and the same mode goes to the strip
    // together with the choice.
    for (const auto &channel : *source->Mode()) {
        names.append(channel->name);
    }
    CImportDlg dialog(Translate(Text::Channels), names, false, this);
    if (dialog.exec() == QDialog::Accepted) {
        channels->Strip().Import(*source->Mode(), dialog.Chosen());
    }
}

bool CProfileTab::Save() {
    // Commits first, so that the file gets the refreshed profile. With none open, or when nothing
    // was written, the result is false and MaybeSave() learns that the changes aren't saved.
    CommitEdits();
    if (!edited.Get() || !files.SaveAs(*edited.Get(), edited.Name())) {
        return false;
    }
    // Once it is saved, the profile is called after its path.
    edited.SetName(CProfile::GetProfileName(Profile().fixtPath));
    emit saved();
    return true;
}
