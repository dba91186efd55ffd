/*
 * Builds a page whose controls work directly on the shared options. The choice buttons flip their
 * flags by reference, and RefreshChoices then brings all icons and enabled states into line. The
 * lists of unicast addresses and projects mirror lists in the options and have to be changed
 * together with them. While the page is shown, a timer looks for the awaited network address, and
 * ShowInterface makes do with another one until it turns up.
 */
#include "grelmo/windows/wizard/wizard_start_wnd.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QFileInfo>
#include <QGridLayout>
#include <QHostAddress>
#include <QMouseEvent>

#include "common/files/settings_values.h"
#include "common/network/network_addresses.h"
#include "common/widgets/form.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/devices/interface_combo.h"
#include "common/windows/devices/wizard_frame.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/project/project_dialogs.h"
#include "grelmo/windows/wizard/get_ip_dlg.h"

namespace {

constexpr int kListWidth = 160;
constexpr int kChoiceSize = 76, kToolSize = 24;
constexpr int kGap = 10;
// The interval at which the page looks for the awaited address while it is shown.
constexpr int kLookMs = 1000;

// Indexed by the language number, so the order must match that of GetLanguageName. Two
// neighbouring languages share the Chinese flag.
constexpr Icon32 kFlags[kLanguages] = {
    Icon32::FlagEnglish, Icon32::FlagFrench,     Icon32::FlagGerman,  Icon32::FlagDutch,  Icon32::FlagSpanish,
    Icon32::FlagItalian, Icon32::FlagPortuguese, Icon32::FlagCzech,   Icon32::FlagPolish, Icon32::FlagRussian,
    Icon32::FlagGreek,   Icon32::FlagChinese,    Icon32::FlagChinese, Icon32::FlagKorean, Icon32::FlagJapanese};

QPushButton *NewFlatButton(int size) {
    auto *button = new QPushButton;
    button->setFlat(true);
    // Keeps the Enter key in the dialog from pressing one of these buttons.
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::NoFocus);
    button->setIconSize({size, size});
    button->setFixedSize(size, size);
    return button;
}

QPushButton *NewTool(Icon32 picture, Text name) {
    QPushButton *button = NewFlatButton(kToolSize);
    button->setIcon(CSkinManager::Picture(picture));
    Form::Follow(button, [button, name] { button->setToolTip(Translate(name)); });
    return button;
}

QLabel *NewCaption(const char *name, QPushButton *choice) {
    auto *caption = new QLabel(QString::fromLatin1(name));
    caption->setFont(QFont(caption->font().family(), 20, QFont::ExtraBold));
    // mousePressEvent finds the button that belongs to a caption through this link.
    caption->setBuddy(choice);
    return caption;
}

}  // namespace

CWizardStartWnd::CWizardStartWnd(QWidget *parent)
    : QWidget(parent),
      usb(NewChoice("USB", GetOptions()->wizard.useUsb)),
      ethernet(NewChoice("Ethernet", GetOptions()->wizard.useEthernet)),
      unicast(NewChoice("Unicast", GetOptions()->unicast.on)),
      interfaces(new CInterfaceCombo),
      unicastList(new QWidget),
      addresses(Form::List(GetOptions()->unicast.addresses)),
      projects(new QComboBox) {
    setFixedHeight(kWizardPageHeight);
    auto *logo = new QLabel;
    logo->setPixmap(QPixmap(GetBranding().wizardLogo));

    auto *grid = new QGridLayout;
    grid->setSpacing(kGap);
    grid->addWidget(logo, 0, 0, 1, 5, Qt::AlignCenter);
    grid->setRowStretch(0, 1);
    grid->setColumnMinimumWidth(2, 60);
    grid->setRowMinimumHeight(3, kGap);
    AddInterfaceRows(grid);
    AddLanguageAndProject(grid);
    for (QComboBox *list : {static_cast<QComboBox *>(interfaces), addresses, projects}) {
        list->setFixedWidth(kListWidth);
    }

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(20, 10, 20, 20);
    row->addStretch();
    row->addLayout(grid);
    row->addStretch();
    // The choice buttons have no icons until this first call, which also needs unicastList to
    // exist.
    RefreshChoices();
}

// The button keeps the reference to isOn, so the flag must outlive it; the callers pass members of
// the options. It flips on pressed, that is when the mouse button goes down.
QPushButton *CWizardStartWnd::NewChoice(const char *name, bool &isOn) {
    QPushButton *button = NewFlatButton(kChoiceSize);
    button->setToolTip(QString::fromLatin1(name));
    connect(button, &QPushButton::pressed, this, [this, &isOn] {
        isOn = !isOn;
        RefreshChoices();
    });
    return button;
}

// The words switch their choice too.
void CWizardStartWnd::mousePressEvent(QMouseEvent *event) {
    const auto *label = qobject_cast<QLabel *>(childAt(event->pos()));
    if (auto *choice = label ? qobject_cast<QPushButton *>(label->buddy()) : nullptr) {
        // click() emits pressed as well, to which NewChoice is connected, so a caption flips the
        // flag once, like its button. The logo and the flag are labels without a buddy and take
        // the other branch.
        choice->click();
    } else {
        event->ignore();  // the window can be dragged there
    }
}

void CWizardStartWnd::AddInterfaceRows(QGridLayout *grid) {
    grid->addWidget(usb, 1, 0, Qt::AlignRight);
    grid->addWidget(NewCaption("USB", usb), 1, 1);

    auto *network = new QVBoxLayout;
    network->setSpacing(4);
    network->addWidget(NewCaption("ETHERNET", ethernet));
    network->addWidget(interfaces);
    grid->addWidget(ethernet, 2, 0, Qt::AlignRight);
    grid->addLayout(network, 2, 1, Qt::AlignBottom);
    connect(interfaces, &CInterfaceCombo::addressChosen, this,
            [this](const QString &address) { GetOptions()->localAddresses.devices = awaited = address; });
    // Tries again while nothing is shown or something other than the awaited address is. An open
    // list is left alone, as refilling it would change the entries under the user's mouse.
    connect(&arrival, &QTimer::timeout, this, [this] {
        const QString shown = interfaces->Address();
        if ((shown.isEmpty() || shown != awaited) && !interfaces->view()->isVisible()) {
            ShowInterface();
        }
    });

    QPushButton *add = NewTool(Icon32::Add, Text::Add), *remove = NewTool(Icon32::Remove, Text::Remove);
    connect(add, &QPushButton::clicked, this, &CWizardStartWnd::AddUnicastIp);
    connect(remove, &QPushButton::clicked, this, &CWizardStartWnd::RemoveUnicastIp);
    auto *column = new QVBoxLayout(unicastList);
    column->setContentsMargins(0, 0, 0, 0);
    column->addLayout(Form::Row({add, remove, nullptr}));
    column->addWidget(addresses);
    grid->addWidget(unicast, 2, 3, Qt::AlignRight);
    grid->addWidget(unicastList, 2, 4, Qt::AlignBottom);
}

void CWizardStartWnd::AddLanguageAndProject(QGridLayout *grid) {
    auto *flag = new QLabel;
    // The language number is clamped to the table, so -1 would show the first flag instead of
    // reading outside it.
    Form::Follow(
        flag, [flag] { flag->setPixmap(CSkinManager::Picture(kFlags[std::clamp(GetLanguage(), 0, kLanguages - 1)])); });
    auto *languages = new QComboBox;
    for (int i = 0; i < kLanguages; ++i) {
        languages->addItem(GetLanguageName(i));
    }
    languages->setCurrentIndex(GetLanguage());
    languages->setFixedWidth(kListWidth);
    Form::OnChosen(languages, this, [](int language) {
        // Choosing the current language again would otherwise make the whole interface refresh for
        // nothing.
        if (language != GetLanguage()) {
            SetLanguage(language);
            Theme().AnnounceChange();
        }
    });
    grid->addWidget(flag, 4, 0, Qt::AlignRight);
    grid->addWidget(languages, 4, 1);

    QPushButton *browse = NewTool(Icon32::Open, Text::Open);
    connect(browse, &QPushButton::clicked, this, &CWizardStartWnd::BrowseFile);
    FillProjects();
    Form::OnChosen(projects, this, [this](int index) {
        GetOptions()->lastShow.path = projects->itemData(index, Qt::ToolTipRole).toString();
        GetOptions()->lastShow.openAtStart = true;
    });
    grid->addWidget(browse, 4, 3, Qt::AlignRight);
    grid->addWidget(projects, 4, 4);
}

// The page of warnings may have chosen another network interface meanwhile.
void CWizardStartWnd::showEvent(QShowEvent *) {
    awaited = GetOptions()->localAddresses.devices;
    ShowInterface();
    arrival.start(kLookMs);
}

// A tick on the hidden page could write the old awaited address over one chosen on another page.
void CWizardStartWnd::hideEvent(QHideEvent *) {
    arrival.stop();
}

/// The network may come up after the program. Until the card of last time is there, another one takes its place, but
/// not the computer itself.
void CWizardStartWnd::ShowInterface() {
    QString &address = GetOptions()->localAddresses.devices;
    // address refers to the option itself, so this assignment already changes the setting.
    if (HasLocalAddress(awaited)) {
        address = awaited;
    }
    interfaces->Fill(address);
    const QString first = interfaces->itemData(0).toString();
    // No selection means that the address isn't in the list. Suppose card B is awaited but only A
    // is there: A is shown and stored, while awaited remains B. Once B appears, the timer finds
    // that the two differ, calls this again, and B is taken.
    if (interfaces->currentIndex() < 0 && !QHostAddress(first).isLoopback()) {
        interfaces->Fill(address = first);
    }
}

void CWizardStartWnd::RefreshChoices() {
    const auto &wizard = GetOptions()->wizard;
    const bool isUnicast = GetOptions()->unicast.on;
    usb->setIcon(CSkinManager::Picture(wizard.useUsb ? Icon76::UsbOn : Icon76::UsbOff));
    ethernet->setIcon(CSkinManager::Picture(wizard.useEthernet ? Icon76::EthernetOn : Icon76::EthernetOff));
    QIcon picture(CSkinManager::Picture(isUnicast ? Icon76::UnicastOn : Icon76::UnicastOff));
    picture.addPixmap(CSkinManager::Picture(Icon76::UnicastDisabled), QIcon::Disabled);
    unicast->setIcon(picture);
    // Unicast depends on Ethernet. Switching Ethernet off only greys out the button and the list;
    // the stored unicast flag stays and counts again when Ethernet returns.
    unicast->setEnabled(wizard.useEthernet);
    unicastList->setEnabled(wizard.useEthernet && isUnicast);
}

void CWizardStartWnd::AddUnicastIp() {
    QStringList &known = GetOptions()->unicast.addresses;
    CGetIpDlg dialog(this);
    // Duplicates are turned away here, as are cancelled dialogs, before either list is touched.
    if (dialog.exec() != QDialog::Accepted || known.contains(dialog.GetIp())) {
        return;
    }
    // The option and the combo box grow at the end together, so that an index means the same
    // address in both; RemoveUnicastIp depends on it.
    known += dialog.GetIp();
    addresses->addItem(dialog.GetIp());
    addresses->setCurrentIndex(addresses->count() - 1);
}

void CWizardStartWnd::RemoveUnicastIp() {
    const int index = addresses->currentIndex();
    if (index >= 0) {
        GetOptions()->unicast.addresses.removeAt(index);
        addresses->removeItem(index);
        // On a list that has become empty this leaves the index at -1, and a further removal does
        // nothing.
        addresses->setCurrentIndex(0);
    }
}

/// The list shows the project that will be opened, and none when it will be a new one.
void CWizardStartWnd::FillProjects() {
    const auto &last = GetOptions()->lastShow;
    projects->clear();
    for (const QString &path : last.recent) {
        projects->addItem(QFileInfo(path).fileName());
        // The entry shows just the file name. The full path in the tooltip tells files of the same
        // name apart, and it is read back from there when a project is chosen.
        projects->setItemData(projects->count() - 1, path, Qt::ToolTipRole);
    }
    // indexOf gives -1 for a path that isn't among the recent ones, which also leaves the list
    // without a selection.
    projects->setCurrentIndex(last.openAtStart ? last.recent.indexOf(last.path) : -1);
}

void CWizardStartWnd::BrowseFile() {
    const QString path = AskProjectToOpen(this);
    if (path.isEmpty()) {
        return;
    }
    auto &last = GetOptions()->lastShow;
    last.path = path;
    last.openAtStart = true;
    // Has to come before FillProjects, which can select the path only if it is among the recent
    // files.
    AddRecentFile(last.recent, path);
    FillProjects();
}
