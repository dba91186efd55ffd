/*
 * Edits the parameters of the controller and tries its animations. Two pages are stacked: the
 * parameters, and the automation of one white output, which the edit buttons open and its OK
 * button leaves. The boxes and the delay write into the options through references taken while the
 * tab is built, so those options have to stay in place as long as the tab lives. A tried animation
 * holds its interface and a pause of the output until it is stopped or another interface becomes
 * current.
 */
#include "grelmo/windows/standalone/panels/ombra_params_tab.h"

#include <QHeaderView>
#include <QTableWidget>

#include "common/devices/standalone/sa_commands.h"
#include "common/profiles/channel_types.h"
#include "common/profiles/profile_policy.h"
#include "common/widgets/form.h"
#include "common/widgets/tables/table_cells.h"
#include "common/widgets/times/duration_edit.h"
#include "common/windows/standalone/sa_session.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/windows/standalone/panels/w_chan_auto_wnd.h"

namespace {

constexpr int kPictureSize = 24, kEditSize = 16, kRowHeight = 20, kTickWidth = 24, kPlayWidth = 50, kSpacing = 6;
// The delay is stored in whole seconds, from 0 to 255, but the edit field works in milliseconds.
constexpr int kSecondMs = 1000, kLongestDelayMs = 255 * kSecondMs;
// The outputs take the functions from here on in the order of kOutputs: White 5, WarmWhite 6 and
// UV 7. The switches on the wheel use 0 to 3.
constexpr size_t kFirstOutputFunction = 5;

enum Column { kTick, kName, kPlay, kColumns };

const std::pair<int, Form::CCaption> kOutputs[] = {
    {ChannelType::White, Text::White}, {ChannelType::HotWhite, Text::WarmWhite}, {ChannelType::Uv, "UV"}};

/// Checked while stopped, and then it offers to play.
class CStartStopCheckBox : public CMarkCheckBox {
public:
    using CMarkCheckBox::CMarkCheckBox;

protected:
    QPixmap Mark(bool on) const override { return CSkinManager::Picture(on ? Icon16::Play : Icon16::Stop); }
};

}  // namespace

COMBRAParamsTab::COMBRAParamsTab(CSaSession &edited) : session(edited), automation(new CWChanAutoWnd) {
    auto *parameters = new QWidget;
    auto *column = new QVBoxLayout(parameters);
    column->setContentsMargins(kSpacing, kSpacing, kSpacing, kSpacing);
    column->setSpacing(kSpacing);
    column->addLayout(BuildOutputs());
    column->addLayout(BuildDelay());
    column->addWidget(BuildAnimations(), 1);
    addWidget(parameters);
    addWidget(automation);

    // The values reach the options only here; until then they are just in the editor. editedOutput
    // tells which output they belong to.
    connect(automation->okButton, &QPushButton::clicked, this, [this, parameters] {
        GetOptions()->whiteAutomation[editedOutput] = automation->Values();
        setCurrentWidget(parameters);
    });
    session.Follow(this, [this] {
        // The animation is stopped on the interface that plays it, not on the one that has become
        // current.
        if (player && player != session.devices.Current()) {
            PlayAnim(-1);
        }
    });
}

QLayout *COMBRAParamsTab::BuildOutputs() {
    auto *grid = new QGridLayout;
    for (size_t output = 0; output < std::size(kOutputs); ++output) {
        const auto &[type, name] = kOutputs[output];
        auto *picture = new QLabel;
        picture->setPixmap(QPixmap(GetChannelTypeIcon(type, CSkinManager::ChannelsFolder(), kMapperProfiles)));
        picture->setScaledContents(true);
        picture->setFixedSize(kPictureSize, kPictureSize);

        // Refers to the entry in the options, not to the variable of this loop, so the handler may
        // keep it.
        int &isOn = GetOptions()->standAlone.functions[kFirstOutputFunction + output];
        QCheckBox *box = Form::CheckBox(name, isOn);
        connect(box, &QCheckBox::clicked, this, [&isOn](bool on) { isOn = on; });

        auto *edit = new QPushButton(CSkinManager::Picture(Icon16::Edit), {});
        edit->setObjectName(QStringLiteral("edit %1").arg(name()));
        edit->setFlat(true);
        edit->setFixedSize(kEditSize, kEditSize);
        Form::Follow(edit, [edit] { edit->setToolTip(Translate(Text::Edit)); });
        connect(edit, &QPushButton::clicked, this, [this, output] { EditAutomation(output); });

        grid->addWidget(picture, int(output), 0);
        grid->addWidget(box, int(output), 1);
        grid->addWidget(edit, int(output), 2);
    }
    return grid;
}

QLayout *COMBRAParamsTab::BuildDelay() {
    auto *delay = new CDurationEdit({{TimeUnit::Seconds, kLongestDelayMs / kSecondMs + 1}}, TimeEditSize::Small);
    int &seconds = GetOptions()->standAlone.animationDelay;
    delay->SetRange(0, kLongestDelayMs);
    // Shown before the handler is connected, so a stored 300 appears as 255 but is not overwritten
    // until the user changes it.
    delay->SetTime(std::min(seconds, kLongestDelayMs / kSecondMs) * kSecondMs);
    // Parts of a second are dropped: 12700 ms are stored as 12.
    connect(delay, &CDurationEdit::timeChanged, this, [&seconds](int ms) { seconds = ms / kSecondMs; });
    return Form::Row({Form::Label(Text::Delay), delay});
}

QWidget *COMBRAParamsTab::BuildAnimations() {
    // The handlers below keep references to the entries, so the container must not be resized or
    // replaced by another while the table is there.
    auto &animations = GetOptions()->standAlone.animations;
    auto *table = new QTableWidget(int(animations.size()), kColumns);
    table->setAlternatingRowColors(true);
    table->setSelectionMode(QAbstractItemView::NoSelection);
    table->setFocusPolicy(Qt::NoFocus);
    table->verticalHeader()->hide();
    table->verticalHeader()->setMinimumSectionSize(kRowHeight);
    table->verticalHeader()->setDefaultSectionSize(kRowHeight);
    table->horizontalHeader()->setMinimumSectionSize(kTickWidth);
    table->horizontalHeader()->setSectionResizeMode(kName, QHeaderView::Stretch);
    table->setColumnWidth(kTick, kTickWidth);
    table->setColumnWidth(kPlay, kPlayWidth);
    Form::Follow(table, [table] {
        table->setHorizontalHeaderLabels({{}, Translate(Text::Anim), Translate(Text::Play)});
    });

    for (int row = 0; row < table->rowCount(); ++row) {
        bool &isOn = animations[size_t(row)];
        QCheckBox *box = Form::CheckBox("", isOn);
        connect(box, &QCheckBox::clicked, this, [&isOn](bool on) { isOn = on; });
        table->setCellWidget(row, kTick, new CTableCheckBox(box));

        table->setItem(row, kName, new QTableWidgetItem(QStringLiteral("#%1").arg(row + 1)));
        // Enabled alone means that the name can be neither edited nor selected.
        table->item(row, kName)->setFlags(Qt::ItemIsEnabled);

        // The boxes are collected in the order of the rows, as PlayAnim finds them by the number
        // of the animation. They start checked, which means stopped.
        table->setCellWidget(row, kPlay, startBoxes.emplace_back(new CStartStopCheckBox(true)));
        connect(startBoxes.back(), &CMarkCheckBox::checked, this,
                [this, row](bool stops) { PlayAnim(stops ? -1 : row); });
    }
    return table;
}

void COMBRAParamsTab::EditAutomation(size_t output) {
    // Has to be set before the editor shows, as its OK button stores under this index.
    editedOutput = output;
    automation->SetValues(GetOptions()->whiteAutomation[output]);
    setCurrentWidget(automation);
}

// One that follows another takes its place without a stop. The pause lasts until the interface has been told.
void COMBRAParamsTab::PlayAnim(int animation) {
    const bool plays = animation >= 0;
    // The interface and its pause are taken for the first animation only. When 2 follows 0, player
    // is still set, so the same interface is just told to play 2.
    if (plays && !player && CDeviceManager::IsStandAloneDevice(session.devices.Current())) {
        player = session.devices.Current();
        pause.emplace(session.host.output, player);
    }
    if (player) {
        // A stop needs the number of the animation that runs, so it is taken from playing before
        // that changes below. The values are copied, as tell is handed on to be called with a
        // link.
        const auto tell = [plays, number = plays ? animation : playing](CDeviceLink &link) {
            return PlaySaAnim(link, number, plays);
        };
        session.devices.Ask(player, tell, this, [](bool) {});
    }
    if (!plays) {
        player = nullptr;
        pause.reset();
    }
    // Without a suitable interface player is still null, so playing stays -1 and the loop checks
    // the box again that the user has just unchecked.
    playing = player ? animation : -1;
    for (size_t row = 0; row < startBoxes.size(); ++row) {
        startBoxes[row]->SetChecked(int(row) != playing);
    }
}
