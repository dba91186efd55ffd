/*
 * Lets the user make, open, change and save one fixture profile in a modal dialog. The dialog
 * holds the profile, while the beams view and the channels panel show it and report changes back.
 * ShowProfile fills the whole dialog after New and Open; ShowKind just sets the radio buttons and
 * the lists of sizes. hasFile tells Run whether a file stands behind the result.
 */
#include "grelmo/windows/profiles/edit_profile_dlg.h"

#include <QComboBox>
#include <QFileInfo>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QRadioButton>
#include <QRegularExpressionValidator>
#include <QScrollArea>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/profiles/beams_view.h"
#include "common/windows/profiles/channels/channels_panel.h"
#include "common/windows/profiles/channels/profile_channels_wnd.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/profiles/mapper_channel_ctrl.h"

namespace {

const QString kHomeFolder = QStringLiteral("Profiles/Tavron");
constexpr int kFieldWidth = 200, kToolSize = 32;

// Outlives the dialog, so a folder that files.Open leaves here serves the next one. It has to stay
// below kHomeFolder, from which it is set.
QString openFolder = kHomeFolder;

CBeamsView::Look GetBeamsLook() {
    return {CSkinManager::Color(SkinColor::FixtureSymbol), CSkinManager::Color(SkinColor::Selected),
            CSkinManager::Color(SkinColor::Outline),       CSkinManager::Color(SkinColor::SelectionFrame),
            CSkinManager::Color(SkinColor::Outline),       CSkinManager::Picture(CommonPicture::RubberBand)};
}

/// The first row ends where a beam lies lower than the first one.
QSize GetMatrixSize(const CProfile &profile) {
    // Beams at heights 0, 0, 0, 5, 5, 5 put secondRow at index 3, so there are 3 columns and 6 / 3
    // = 2 rows. If no beam lies lower, all of them count as columns. Without beams front() isn't
    // reached, and max keeps the divisor at 1.
    const std::vector<QPointF> &beams = profile.beams;
    const auto secondRow =
        std::find_if(beams.begin(), beams.end(), [&](const QPointF &beam) { return beam.y() > beams.front().y(); });
    const int columns = std::max(1, int(secondRow - beams.begin()));
    return {columns, profile.GetBeamCount() / columns};
}

}  // namespace

// Returns the path of the profile, or an empty string if the dialog was cancelled or no file
// stands behind the profile.
QString CEditProfileDlg::Run(QWidget *parent) {
    const CModalGuard guard;
    CEditProfileDlg dialog(parent);
    return dialog.exec() == Accepted && dialog.hasFile ? dialog.files.LastPath() : QString();
}

CEditProfileDlg::CEditProfileDlg(QWidget *parent)
    : CEntryDlg(Translate(Text::Profile), parent),
      files(*this, kMapperProfiles, kHomeFolder),
      nameEdit(new QLineEdit(this)),
      countField(Form::Display()),
      standardRadio(Form::Radio(Text::StandardProfile)),
      matrixRadio(Form::Radio(Text::Matrix)),
      beamsList(Form::List(Form::Numbers(1, kMostBeams))),
      columnsList(Form::List(Form::Numbers(1, kMostBeams))),
      rowsList(Form::List(Form::Numbers(1, kMostBeams))),
      beamsView(new CBeamsView(GetBeamsLook(), this)),
      channels(new CChannelsPanel(*this, this)) {
    setWindowFlags(Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint | Qt::WindowMaximizeButtonHint |
                   Qt::WindowCloseButtonHint);
    // Makes Qt open the lists as scrolling boxes instead of long menus, as they run to kMostBeams
    // entries.
    setStyleSheet(QStringLiteral("QComboBox { combobox-popup: 0; }"));
    setMinimumWidth(900);
    beamsList->setObjectName("beams");
    columnsList->setObjectName("columns");
    rowsList->setObjectName("rows");
    // It becomes the name of a file.
    nameEdit->setValidator(new QRegularExpressionValidator(QRegularExpression(R"([^/\\:*?"<>|]*)"), this));

    auto *beamsArea = new QScrollArea(this);
    beamsArea->setAlignment(Qt::AlignCenter);
    beamsArea->setWidget(beamsView);
    beamsArea->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Ignored);
    auto *top = new QHBoxLayout;
    top->setSpacing(20);
    top->addLayout(NewForm());
    top->addWidget(beamsArea, 1);
    Content().setSpacing(10);
    Content().addLayout(top);
    Content().addWidget(channels, 1);

    // textEdited and, below, clicked answer to the user alone, not to setText or setChecked, so
    // filling the fields doesn't set off these handlers. A click on the kind that is already set
    // does start a new profile.
    connect(nameEdit, &QLineEdit::textEdited, this, [this] { files.modified = true; });
    connect(standardRadio, &QRadioButton::clicked, this, [this] { New(false); });
    connect(matrixRadio, &QRadioButton::clicked, this, [this] { New(true); });
    Form::OnChosen(beamsList, this, [this](int index) { SetBeamCount(index + 1); });
    for (QComboBox *list : {columnsList, rowsList}) {
        Form::OnChosen(list, this,
                       [this](int) { SetMatrixSize(columnsList->currentIndex() + 1, rowsList->currentIndex() + 1); });
    }
    connect(beamsView, &CBeamsView::moved, this, [this] { beamsView->SaveBeams(ForChange()); });
    ShowProfile();
    nameEdit->setFocus();
}

QLayout *CEditProfileDlg::NewForm() {
    for (QLineEdit *field : {nameEdit, countField}) {
        field->setFixedWidth(kFieldWidth);
        field->setAlignment(Qt::AlignCenter);
    }
    auto *size = new QHBoxLayout;
    size->setSpacing(10);
    size->addWidget(columnsList, 1);
    size->addWidget(new QLabel(QStringLiteral("x"), this));
    size->addWidget(rowsList, 1);

    auto *grid = new QGridLayout;
    grid->setSpacing(16);
    grid->addWidget(NewToolBar(), 0, 0, 1, 2);
    Form::AddRow(grid, Text::Name, nameEdit);
    Form::AddRow(grid, Text::ChannelCount, countField);
    grid->addWidget(standardRadio, 3, 0);
    grid->addWidget(beamsList, 3, 1);
    grid->addWidget(matrixRadio, 4, 0);
    grid->addLayout(size, 4, 1);
    return grid;
}

QWidget *CEditProfileDlg::NewToolBar() {
    auto *bar = new QToolBar(this);
    bar->setIconSize({kToolSize, kToolSize});
    bar->setStyleSheet(CSkinManager::StyleSheet(SkinSheet::ToolBar));
    const auto add = [&](Icon32 icon, Text text, QKeySequence::StandardKey key, const std::function<void()> &run) {
        bar->addAction(CSkinManager::Picture(icon), Translate(text), this, run)->setShortcut(key);
    };
    add(Icon32::New, Text::New, QKeySequence::New, [this] { New(profile.matrixProfile); });
    add(Icon32::Open, Text::Open, QKeySequence::Open, [this] { Open(); });
    add(Icon32::Save, Text::Save, QKeySequence::Save, [this] { Save(); });
    UseToolButtonStyle(bar);
    return bar;
}

// --- For the channels

ChannelsLook CEditProfileDlg::GetChannelsLook() const {
    ChannelsLook look;
    look.policy = &kMapperProfiles;
    look.dragFormat = QStringLiteral("ol-channel");
    look.iconFolder = CSkinManager::ChannelsFolder();
    look.lackingTypes = {ChannelType::Frost};
    look.plainTypes = {ChannelType::Undefined, ChannelType::Macro, ChannelType::Control};
    look.commandIcons = {CSkinManager::Picture(Icon32::Add), CSkinManager::Picture(Icon32::Remove),
                         CSkinManager::Picture(Icon32::Update), CSkinManager::Picture(Icon32::Copy),
                         CSkinManager::Picture(Icon32::Paste)};
    look.toolSize = kToolSize;
    look.toolBarSheet = CSkinManager::StyleSheet(SkinSheet::ToolBar);
    look.card = CSkinManager::Color(SkinColor::Hover);
    look.selectedCard = CSkinManager::Color(SkinColor::Frame);
    look.cardFrame = look.fieldFrame = CSkinManager::Color(SkinColor::Outline);
    look.dropMark = CSkinManager::Color(SkinColor::Panel);
    look.fineMark = CSkinManager::Picture(CommonPicture::FineMark);
    return look;
}

CProfileChannelCtrl *CEditProfileDlg::NewChannelCtrl(CProfileChannelsWnd &strip) {
    return new CMapperChannelCtrl(strip);
}

// Call it to write, not to read: it marks the profile as modified at once.
CProfile &CEditProfileDlg::ForChange() {
    files.modified = true;
    return profile;
}

void CEditProfileDlg::ChannelsChanged(int beams) {
    countField->setText(QString::number(profile.GetChannelCount()));
    // Adds beams but takes none away: a call with 4 turns 2 beams into 4, a call with 1 leaves
    // them. In a matrix the grid sets the number instead.
    if (!profile.matrixProfile && beams > profile.GetBeamCount()) {
        SetBeamCount(beams);
    }
}

// --- Beams

void CEditProfileDlg::SetBeamCount(int count) {
    // The same count is left alone, since creating the beams anew would lose where the user has
    // moved them.
    if (count != profile.GetBeamCount()) {
        beamsView->CreateBeams(count, profile.shapeType);
        beamsView->SaveBeams(ForChange());
        ShowKind();
    }
}

void CEditProfileDlg::SetMatrixSize(int columns, int rows) {
    // New asks for 1 x 1 on a profile that may already count as that size, so one without channels
    // is built too.
    const bool isOther = QSize(columns, rows) != GetMatrixSize(profile) || profile.GetChannelCount() == 0;
    // SetRgbCells comes last, so it runs just for a new and valid size; 4 x 3 asks for 12 cells.
    // If it refuses, the beams stay and ShowKind puts the lists back. A list without a choice has
    // index -1, which arrives as 0 and is caught here.
    if (isOther && columns > 0 && rows > 0 && channels->Strip().SetRgbCells(columns * rows)) {
        beamsView->CreateBeamGrid(columns, rows, profile.shapeType);
        beamsView->SaveBeams(ForChange());
        channels->Strip().Refresh();
    }
    ShowKind();
}

void CEditProfileDlg::ShowKind() {
    const bool isMatrix = profile.matrixProfile;
    (isMatrix ? matrixRadio : standardRadio)->setChecked(true);
    // A list that doesn't apply is disabled and blank; otherwise the number n is entry n - 1.
    const auto show = [](QComboBox *list, bool applies, int number) {
        list->setEnabled(applies);
        list->setCurrentIndex(applies ? number - 1 : -1);
    };
    show(beamsList, !isMatrix, profile.GetBeamCount());
    show(columnsList, isMatrix, GetMatrixSize(profile).width());
    show(rowsList, isMatrix, GetMatrixSize(profile).height());
}

// --- Files

void CEditProfileDlg::ShowProfile() {
    nameEdit->setText(CProfile::GetProfileName(profile.fixtPath));
    // The view has to hold the beams before ChannelsChanged, which may create more in it. That is
    // called with 1, so a standard profile without beams gets one.
    beamsView->LoadBeams(&profile);
    channels->Strip().ShowProfile(profile.matrixProfile);
    ChannelsChanged(1);
    ShowKind();
}

void CEditProfileDlg::New(bool matrix) {
    if (!MaybeSave()) {
        // The click has already moved the radio button, so it is set back to the kind of the
        // profile that stays.
        ShowKind();
        return;
    }
    profile.Reset();
    profile.matrixProfile = matrix;
    hasFile = files.modified = false;
    ShowProfile();
    if (matrix) {
        // After ShowProfile, since SetMatrixSize works on the channel strip that was just given
        // the new profile.
        SetMatrixSize(1, 1);
    }
}

void CEditProfileDlg::Open() {
    if (!MaybeSave()) {
        return;
    }
    if (std::optional<CProfile> opened = files.Open(Translate(Text::OpenProfile), openFolder)) {
        ForChange() = std::move(*opened);
        hasFile = true;
        ShowProfile();
    }
}

bool CEditProfileDlg::Save() {
    if (!files.SaveAs(profile, nameEdit->text())) {
        return false;
    }
    hasFile = true;
    // The name is read back from the path, which may differ from what was typed.
    nameEdit->setText(CProfile::GetProfileName(profile.fixtPath));
    return true;
}

bool CEditProfileDlg::MaybeSave() {
    return files.MayLeave(profile, ProductName(), [this] { return Save(); });
}

bool CEditProfileDlg::Keep() {
    if (!Save()) {
        return false;
    }
    // The base is called directly, as accept() of this class would go through its own saving
    // again.
    CEntryDlg::accept();
    return true;
}

void CEditProfileDlg::accept() {
    const QString path = files.PathFor(nameEdit->text());
    // A profile without channels closes with no file, so Run returns an empty path. If the file
    // exists, MaybeSave decides; hasFile turns true if that saves and otherwise stays as it was. A
    // new file is written without a question, and the dialog stays open if writing fails.
    if (profile.GetChannelCount() == 0) {
        hasFile = false;
    } else if (QFileInfo::exists(path)) {
        if (!MaybeSave()) {
            return;
        }
    } else if (files.Write(profile, path)) {
        hasFile = true;
    } else {
        return;
    }
    CEntryDlg::accept();
}
