/*
 * Lays out the patch tab: the form with chooser, address, offset and count on the left, the tool
 * bar, patch view and universe tabs on the right. User actions go to the commands object, which
 * shares the patch and the selection with the view. Afterwards Refresh reads the patch again,
 * rebuilds the free addresses and from them the ranges and enabled actions. The universe tabs hold
 * the current universe, and the combo box follows them.
 */
#include "tarvik/windows/patch/patch_tab.h"

#include <QComboBox>
#include <QGridLayout>
#include <QLabel>
#include <QMenu>
#include <QPushButton>
#include <QTabBar>
#include <QToolBar>

#include "common/widgets/bars/tool_button_style.h"
#include "common/widgets/numbers/number_box.h"
#include "tarvik/document/patching/patch_copy.h"
#include "tarvik/widgets/panels/tool_bar_spacer.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/values/dip_switch_ctrl.h"
#include "tarvik/windows/patch/patch_wnd.h"
#include "tarvik/windows/patch/profile_chooser.h"

namespace {

constexpr int kFieldWidth = 120, kButtonHeight = 30;

/// In the order of the actions.
constexpr std::pair<Text, Icon32> kActionLooks[] = {
    {Text::Copy, Icon32::Copy},     {Text::Paste, Icon32::Paste},         {Text::Rename, Icon32::Rename},
    {Text::Remove, Icon32::Remove}, {Text::Import, Icon32::Import},       {Text::Update, Icon32::Update},
    {Text::Edit, Icon32::Matrix},   {Text::InvertPan, Icon32::InvertPan}, {Text::InvertTilt, Icon32::InvertTilt},
};

}  // namespace

// The commands and the view are built from the chooser, and the view from the universe tabs, so
// these must be declared before them in the class.
CPatchTab::CPatchTab(CPatchCopy &workingCopy, CEditedProfile &editedProfile, QWidget *parent)
    : QWidget(parent),
      patch(workingCopy),
      chooser(new CProfileChooser(patch, editedProfile, this)),
      commands(patch, selection, *chooser, *this),
      universeList(new QComboBox(this)),
      channelList(new QComboBox(this)),
      offsetBox(new CNumberBox(this)),
      countBox(new CNumberBox(this)),
      matrixButton(new QPushButton(CSkinManager::Picture(Icon32::Matrix), {}, this)),
      patchButton(new QPushButton(CSkinManager::Picture(Icon32::Patch), {}, this)),
      dipSwitch(new CDipSwitchCtrl(this)),
      universeTabs(new QTabBar(this)),
      view(new CPatchWnd(patch, selection, *chooser, *universeTabs, this)) {
    universeTabs->setShape(QTabBar::RoundedSouth);
    universeTabs->setExpanding(false);
    // Together with the next line, this lets a drag that hovers over a tab switch to that
    // universe.
    universeTabs->setAcceptDrops(true);
    universeTabs->setChangeCurrentOnDrag(true);
    const QIcon icon = CSkinManager::Picture(Icon16::Universe);
    // Tabs and list are filled in step, so one index, counted from 0, means the same universe in
    // both; the labels count from 1.
    for (int number = 1; number <= patch.UniverseCount(); ++number) {
        universeTabs->addTab(icon, QStringLiteral("#%1").arg(number));
        universeList->addItem(Translate(Text::DmxUniverse) + ' ' + QString::number(number));
    }

    auto *right = new QVBoxLayout;
    right->setSpacing(0);
    right->addWidget(NewToolBar());
    right->addWidget(view, 1);
    right->addWidget(universeTabs);
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(10, 4, 4, 4);
    row->setSpacing(10);
    row->addLayout(NewForm());
    row->addLayout(right, 1);

    // Connected after the filling, so that the first added tab and item don't set off a refresh of
    // a half-built page.
    ConnectControls();
    Retranslate();
    Refresh();
}

QLayout *CPatchTab::NewForm() {
    const std::pair<Text, QWidget *> fields[] = {{Text::DmxUniverse, universeList},
                                                 {Text::FirstDmxChannel, channelList},
                                                 {Text::Offset, offsetBox},
                                                 {Text::NumberOfFixtures, countBox}};
    auto *grid = new QGridLayout;
    grid->setContentsMargins(0, 6, 0, 6);
    grid->addWidget(chooser, 0, 0, 1, 2);
    int row = 1;
    for (const auto &[text, field] : fields) {
        // Kept with its text, so that Retranslate can fill it in and change it later.
        labels.emplace_back(new QLabel(this), text);
        field->setMinimumWidth(kFieldWidth);
        grid->addWidget(labels.back().first, row, 0);
        grid->addWidget(field, row++, 1);
    }
    for (QPushButton *button : {matrixButton, patchButton}) {
        button->setMinimumSize(kFieldWidth, kButtonHeight);
        // Otherwise Enter in a field of the dialog could press one of these buttons.
        button->setAutoDefault(false);
        // The comparison serves as the column: matrix button in 0, patch button in 1, both in the
        // row behind the last field.
        grid->addWidget(button, row, button == patchButton);
    }
    return grid;
}

QWidget *CPatchTab::NewToolBar() {
    // The order must match the action constants and kActionLooks, since all three are used with
    // the same index.
    const std::function<void()> slotOf[] = {
        [this] { commands.Copy(); },
        [this] { commands.Paste(universeTabs->currentIndex()); },
        [this] { commands.Rename(); },
        [this] {
            commands.Remove();
            // Removing frees channels, so the first free address is chosen. The Refresh that
            // follows each action finds that address in the list and keeps it.
            Refresh(true);
        },
        [this] {
            if (const CFixtureProfileData *profile = commands.CommonProfile()) {
                emit editorWanted(*profile);
            }
        },
        [this] { commands.UpdateSelectedProfiles(); },
        [this] { commands.EditMatrix(); },
        [this] { commands.Invert(&CPatchEntry::invertPan); },
        [this] { commands.Invert(&CPatchEntry::invertTilt); },
    };
    auto *bar = new QToolBar(this);
    bar->setIconSize({24, 24});
    for (size_t action = 0; action < actions.size(); ++action) {
        if (action == kImport || action == kEditMatrix) {
            bar->addSeparator();
        }
        // The slot is copied into the lambda, because the array ends with this method.
        actions[action] = bar->addAction({}, this, [this, slot = slotOf[action]] {
            slot();
            Refresh();
        });
    }
    bar->addWidget(new CToolBarSpacer({}, bar));
    bar->addWidget(dipSwitch);
    UseToolButtonStyle(bar);
    return bar;
}

void CPatchTab::ConnectControls() {
    // Picks the overload that passes the index.
    const auto indexChanged = qOverload<int>(&QComboBox::currentIndexChanged);
    connect(chooser, &CProfileChooser::changed, this, [this] {
        // An offset of 16 from a longer profile would still be in range for one with 8 channels
        // and would stay; from 0 it is raised to 8.
        offsetBox->setRange(0, 0);  // it begins at the new profile's length
        Refresh();
    });
    connect(chooser, &CProfileChooser::doubleClicked, this, &CPatchTab::OnPatch);
    // List and tabs set each other, by way of OnUniverseChanged. The circle ends because setting
    // an index that is already current emits nothing.
    connect(universeList, indexChanged, universeTabs, &QTabBar::setCurrentIndex);
    connect(universeTabs, &QTabBar::currentChanged, this, &CPatchTab::OnUniverseChanged);
    connect(channelList, indexChanged, this, &CPatchTab::UpdateRanges);
    connect(patchButton, &QPushButton::clicked, this, &CPatchTab::OnPatch);
    connect(matrixButton, &QPushButton::clicked, this, [this] {
        commands.NewMatrix(ChosenPosition());
        Refresh();
    });
    connect(view, &CPatchWnd::changed, this, [this] { Refresh(); });
    connect(view, &CPatchWnd::menuWanted, this, &CPatchTab::ShowMenu);
    connect(view, &CPatchWnd::droppedOn, this, [this](CPatchEntry *entry) { commands.OfferProfileUpdate(*entry); });
}

void CPatchTab::Retranslate() {
    chooser->Retranslate();
    for (const auto &[label, text] : labels) {
        label->setText(Translate(text) + " :");
    }
    matrixButton->setText(Translate(Text::Matrix));
    patchButton->setText(Translate(Text::Patch));
    // The icons are fetched again along with the texts.
    for (size_t action = 0; action < actions.size(); ++action) {
        actions[action]->setText(Translate(kActionLooks[action].first));
        actions[action]->setIcon(CSkinManager::Picture(kActionLooks[action].second));
    }
}

void CPatchTab::ShowMenu(const QPoint &onScreen) {
    QMenu menu(this);
    // The menu shares the tool bar's actions, so UpdateActions governs both.
    menu.addActions({actions[kCopy], actions[kRename], actions[kRemove], actions[kImport], actions[kUpdate]});
    menu.addSeparator();
    menu.addAction(actions[kEditMatrix]);
    menu.addSeparator();
    menu.addActions({actions[kInvertPan], actions[kInvertTilt]});
    menu.exec(onScreen + QPoint(5, 5));
}

void CPatchTab::Resume() {
    selection.Clear();
    chooser->ListFolder();
    // Acts as if a profile had been chosen anew: the edited one may have another length now, so
    // offset, addresses and ranges start over.
    emit chooser->changed();
}

void CPatchTab::AskUpdateProfiles() {
    // Must come first, since the commands look for fixtures of the chosen profile.
    chooser->ChooseEdited();
    commands.AskUpdateProfiles();
    Refresh();
}

void CPatchTab::DropGesture() {
    view->DropGesture();
}

// --- The form

int CPatchTab::ChosenPosition() const {
    // The list shows addresses from 1 while positions count from 0: "17" on the second tab becomes
    // universe 1, channel 16. With no free address the result is -1.
    return channelList->count() ? ChannelPosition(universeTabs->currentIndex(), channelList->currentText().toInt() - 1)
                                : -1;
}

void CPatchTab::OnPatch() {
    // A double click in the chooser also ends here and doesn't pass through the button, so its
    // state is checked again.
    if (!patchButton->isEnabled()) {
        return;
    }
    const int before = patch.entries.Count();
    commands.Patch(ChosenPosition(), countBox->value(), offsetBox->value());
    // The tab follows the last fixture added, in case the row ended in another universe. When
    // nothing was added, the view stays where it is.
    if (patch.entries.Count() > before) {
        universeTabs->setCurrentIndex(patch.entries.At(patch.entries.Count() - 1)->Universe());
    }
    // Back to the lowest count, so that another click doesn't repeat a whole row.
    countBox->setValue(countBox->minimum());
    Refresh();
}

void CPatchTab::OnUniverseChanged(int universe) {
    universeList->setCurrentIndex(universe);
    // An address chosen in the old universe means nothing in the new one, so the first free one is
    // taken.
    Refresh(true);
}

void CPatchTab::Refresh(bool selectFirst) {
    QStringList channels;
    for (const int address : patch.FreeAddresses(universeTabs->currentIndex(), chooser->ChannelCount())) {
        channels.append(QString::number(address + 1));
    }
    {
        // Clearing and filling would call UpdateRanges with a half-filled list; it is called once
        // below instead.
        const QSignalBlocker blocker(channelList);
        // Read before the list is cleared. With "17" chosen and the addresses 1, 9 and 17 free,
        // index 2 is kept; once 17 is taken, the search gives -1 and the first address is chosen.
        const int kept = selectFirst ? 0 : channels.indexOf(channelList->currentText());
        channelList->clear();
        channelList->addItems(channels);
        channelList->setCurrentIndex(std::max(kept, 0));
    }
    for (QPushButton *button : {matrixButton, patchButton}) {
        button->setEnabled(chooser->CanPatch() && !channels.isEmpty());
    }
    UpdateRanges();
    UpdateActions();
    view->update();
}

void CPatchTab::UpdateRanges() {
    const int channels = chooser->ChannelCount();
    const CPatchCopy::Room room =
        ChosenPosition() < 0 ? CPatchCopy::Room() : patch.CountFreeFixtures(ChosenPosition(), channels);
    // An offset below the profile's length would make fixtures overlap. With 16 channels and a
    // limit of 100 the range is 16 to 84; with a limit of 20 it shrinks to just 16.
    offsetBox->setRange(channels, std::max(room.limit - channels, channels));
    // Room for 5 allows 1 to 5, no room allows just 0. The offset isn't part of this count, so a
    // wide one can still run out of room, which the patch command then reports.
    countBox->setRange(std::min(room.fixtures, 1), room.fixtures);
}

void CPatchTab::UpdateActions() {
    // First the rule for all actions, then the exceptions: pasting depends on the clipboard alone,
    // updating also needs a chosen profile. This keeps commands that read the first or last
    // selected entry from running without one.
    for (QAction *action : actions) {
        action->setEnabled(!selection.IsEmpty());
    }
    actions[kPaste]->setEnabled(commands.CanPaste());
    actions[kUpdate]->setEnabled(!selection.IsEmpty() && chooser->Chosen());
    // Shows the address of the last selected fixture, counted from 1, or 0 when none is selected.
    dipSwitch->SetAddress(selection.IsEmpty() ? 0 : selection.Entries().last()->First() + 1);
}
