/*
 * Keeps track of which profile the fixtures will get: the one being edited, or one loaded from the
 * list of files. The radio buttons hold that choice, and the queries read them each time.
 * Selecting a file loads it for viewing; it enters the working copy only when PrepareProfile is
 * first called for it, and later calls return the same copy. Every way of choosing ends in Choose,
 * which emits changed. Listing a folder is silent, so browsing leaves the choice alone.
 */
#include "tarvik/windows/patch/profile_chooser.h"

#include <QComboBox>
#include <QDir>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QRadioButton>
#include <QStandardPaths>

#include "common/base/texts.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/modal_boxes.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/patch/edited_profile.h"
#include "tarvik/windows/patch/profiles_list.h"

namespace {

const QString kTopFolder = QStringLiteral("Profiles");
const QString kUp = QStringLiteral("..");
constexpr int kFieldWidth = 120;

// Shared by all choosers and kept as long as the program runs, so it outlives the widget.
QString importFolder = kTopFolder;

/// "Spot.op1", else "Spot_2.op1" and so on.
QString FreePath(const QString &folder, const QFileInfo &file) {
    QString path = folder + '/' + file.fileName();
    for (int number = 2; QFileInfo::exists(path); ++number) {
        // Only the last suffix is split off: "Spot.v2.op1" becomes "Spot.v2_2.op1".
        path = folder + '/' + file.completeBaseName() + '_' + QString::number(number) + '.' + file.suffix();
    }
    return path;
}

/// Qt makes the trash, but not the folder around it, which a new user doesn't have yet: without it the file would land
/// in the working directory, where nobody looks for it.
bool MoveToTrash(QFile &file) {
    const QString data = QStandardPaths::writableLocation(QStandardPaths::GenericDataLocation);
    return QDir().mkpath(data) && QFileInfo(data).isWritable() && file.moveToTrash();
}

}  // namespace

CProfileChooser::CProfileChooser(CPatchCopy &workingCopy, CEditedProfile &editedProfile, QWidget *parent)
    : QWidget(parent),
      patch(workingCopy),
      edited(editedProfile),
      currentRadio(new QRadioButton(this)),
      listRadio(new QRadioButton(this)),
      nameLabel(new QLabel(this)),
      makerLabel(new QLabel(this)),
      nameEdit(new QLineEdit(this)),
      importButton(new QPushButton(QStringLiteral("..."), this)),
      makerList(new QComboBox(this)),
      list(new CProfilesList(this)) {
    currentRadio->setChecked(true);
    nameEdit->setAlignment(Qt::AlignCenter);
    nameEdit->setFixedWidth(kFieldWidth);
    importButton->setFixedWidth(30);
    importButton->setAutoDefault(false);
    makerList->setFixedWidth(kFieldWidth);
    // The first entry stands for the top folder itself; Folder relies on its index being 0. It is
    // filled before its signal is connected, so the list is read just once, by the call below.
    makerList->addItem(kUp);
    makerList->addItems(QDir(kTopFolder).entryList(QDir::Dirs | QDir::NoDotAndDotDot));
    list->setContextMenuPolicy(Qt::CustomContextMenu);

    auto *listRow = new QHBoxLayout;
    listRow->addWidget(listRadio, 1);
    listRow->addWidget(importButton);
    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->addWidget(currentRadio, 0, 0, 1, 2);
    grid->addWidget(nameLabel, 1, 0);
    grid->addWidget(nameEdit, 1, 1);
    grid->addLayout(listRow, 2, 0, 1, 2);
    grid->addWidget(makerLabel, 3, 0);
    grid->addWidget(makerList, 3, 1);
    grid->addWidget(list, 4, 0, 1, 2);
    ListFolder();

    connect(currentRadio, &QRadioButton::clicked, this, &CProfileChooser::changed);
    connect(listRadio, &QRadioButton::clicked, this, &CProfileChooser::OnRadioList);
    // textEdited is emitted for typing only, so the setText below doesn't call SetName again. The
    // comparison there leaves the cursor in place while the user types.
    connect(nameEdit, &QLineEdit::textEdited, &edited, &CEditedProfile::SetName);
    connect(&edited, &CEditedProfile::nameChanged, this, [this] {
        if (nameEdit->text() != edited.Name()) {
            nameEdit->setText(edited.Name());
        }
        emit changed();
    });
    connect(&edited, &CEditedProfile::opened, this, &CProfileChooser::ChooseEdited);
    connect(&edited, &CEditedProfile::created, this, &CProfileChooser::ChooseEdited);
    connect(importButton, &QPushButton::clicked, this, &CProfileChooser::ImportProfile);
    connect(makerList, qOverload<int>(&QComboBox::currentIndexChanged), this, &CProfileChooser::ListFolder);
    connect(list, &QListWidget::itemSelectionChanged, this, &CProfileChooser::OnSelProfileChanged);
    // Pressing the item that is already selected changes no selection, yet it must bring the
    // choice back from the edited profile to the list.
    connect(list, &QListWidget::itemPressed, this, [this] { Choose(listRadio); });
    connect(list, &QListWidget::itemDoubleClicked, this, &CProfileChooser::OnDoubleClicked);
    connect(list, &QWidget::customContextMenuRequested, this, &CProfileChooser::ShowProfileMenu);
}

void CProfileChooser::Retranslate() {
    currentRadio->setText(Translate(Text::PatchCurrentProfile));
    listRadio->setText(Translate(Text::PatchFromList));
    nameLabel->setText(Translate(Text::Name) + " :");
    makerLabel->setText(Translate(Text::Manufacturer) + " :");
    importButton->setToolTip(Translate(Text::Import));
}

// --- What is chosen

const CProfile *CProfileChooser::Chosen() const {
    // The result belongs to the edited profile or to this widget. One from the list is gone as
    // soon as another item is selected.
    if (currentRadio->isChecked()) {
        return edited.Get();
    }
    return listProfile ? &*listProfile : nullptr;
}

int CProfileChooser::ChannelCount() const {
    return Chosen() ? Chosen()->GetChannelCount() : 0;
}

QString CProfileChooser::Name() const {
    if (currentRadio->isChecked()) {
        return edited.Name();
    }
    return listProfile ? CProfile::GetProfileName(listProfile->fixtPath) : QString();
}

// CanPatch comes first: it ensures that there is a profile and that its name isn't empty, on which
// both branches depend.
CFixtureProfileData *CProfileChooser::PrepareProfile() {
    if (!CanPatch()) {
        return nullptr;
    }
    if (listRadio->isChecked()) {
        return listCopy = listCopy ? listCopy : &patch.AddProfile(*listProfile);
    }
    // A reference, so the edited profile itself gets the new path. One that has none yet, or an
    // "Untitled" one, is named after the name in the field, with the extension of profiles added.
    QString &path = edited.Get()->fixtPath;
    if (path.isEmpty() || path.startsWith(QLatin1String("Untitled"))) {
        path = Name() + GetProfileExtension();
    }
    return edited.Get();
}

void CProfileChooser::Choose(QRadioButton *source) {
    // setChecked doesn't emit clicked, so changed is emitted once, and the other button goes off
    // by itself.
    source->setChecked(true);
    emit changed();
}

void CProfileChooser::OnRadioList() {
    if (!listProfile) {
        ShowInformation(this, Translate(Text::Warning), Translate(Text::SelectProfileFirst));
    }
    // The click has already checked the list button. With no profile loaded, the choice goes back
    // to the edited one.
    Choose(listProfile ? listRadio : currentRadio);
}

void CProfileChooser::OnSelProfileChanged() {
    const QString path = CProfilesList::PathOf(list->selectedItems().value(0));
    // The copy belongs to the profile chosen before. If it were kept, PrepareProfile would hand
    // out the old profile under the new name.
    listCopy = nullptr;
    // Load fills a fresh profile; if it fails, that one is dropped again. The list stays chosen
    // even then, with nothing to patch, as for a folder.
    if (path.isEmpty() || !listProfile.emplace().Load(path, kDeskProfiles)) {
        listProfile.reset();
    }
    Choose(listRadio);
}

void CProfileChooser::OnDoubleClicked(const QListWidgetItem *item) {
    if (CProfilesList::PathOf(item).isEmpty()) {
        // Changing the index runs ListFolder, which clears the list and deletes the item, so it
        // mustn't be used afterwards.
        makerList->setCurrentIndex(0);
    } else {
        emit doubleClicked();
    }
}

// --- The files

QString CProfileChooser::Folder() const {
    return makerList->currentIndex() > 0 ? kTopFolder + '/' + makerList->currentText() : kTopFolder;
}

/// What was chosen stays chosen.
void CProfileChooser::ListFolder() {
    // Clearing and selecting would otherwise run OnSelProfileChanged, which drops the loaded
    // profile and switches to the list even if the edited one was chosen.
    const QSignalBlocker blocker(list);
    const QString selected = CProfilesList::PathOf(list->selectedItems().value(0));
    list->clear();
    if (Folder() != kTopFolder) {
        list->AddFolderItem(kUp);
    }
    // The patterns respect case: "Spot.OP1" isn't listed.
    QFileInfoList files = QDir(Folder()).entryInfoList({"*.op1", "*.txt"}, QDir::Files | QDir::CaseSensitive);
    // Compares without the suffix, so that "Spot" comes before "Spot 2"; in whole file names the
    // space would sort before the dot.
    std::stable_sort(files.begin(), files.end(), [](const QFileInfo &a, const QFileInfo &b) {
        return a.completeBaseName().compare(b.completeBaseName(), Qt::CaseInsensitive) < 0;
    });
    for (const QFileInfo &file : qAsConst(files)) {
        QListWidgetItem *item = list->AddProfileItem(file.completeBaseName(), file.filePath());
        if (file.filePath() == selected) {
            list->setCurrentItem(item);
        }
    }
}

void CProfileChooser::ShowProfileMenu() {
    if (!CProfilesList::PathOf(list->currentItem()).isEmpty()) {
        QMenu menu(this);
        menu.addAction(CSkinManager::Picture(Icon16::Remove), Translate(Text::Remove), this,
                       &CProfileChooser::RemoveProfile);
        menu.exec(QCursor::pos() + QPoint(5, 5));
    }
}

void CProfileChooser::RemoveProfile() {
    QFile file(CProfilesList::PathOf(list->currentItem()));
    if (!MoveToTrash(file)) {
        ShowWarning(this, Translate(Text::Error),
                    Translate(Text::CannotRemove).arg(file.fileName()) + '\n' + file.errorString());
        return;
    }
    ListFolder();
    // ListFolder was silent, so the loaded profile would remain. With the file gone nothing is
    // selected, and this clears it.
    OnSelProfileChanged();
}

void CProfileChooser::ImportProfile() {
    QFile file(AskOpenFile(this, Translate(Text::ImportProfile), importFolder, GetProfileFilter()));
    if (file.fileName().isEmpty()) {
        return;
    }
    // QFile::copy refuses to overwrite, so a name that isn't taken is needed.
    const QString target = FreePath(Folder(), QFileInfo(file));
    if (!QDir().mkpath(Folder()) || !file.copy(target)) {
        ShowWarning(this, Translate(Text::Error),
                    Translate(Text::CannotImport).arg(file.fileName()) + '\n' + file.errorString());
        return;
    }
    // The signals aren't blocked here: selecting the new item loads the profile and chooses it. It
    // stands at the end until the folder is listed again.
    list->setCurrentItem(list->AddProfileItem(CProfile::GetProfileName(target), target));
}
