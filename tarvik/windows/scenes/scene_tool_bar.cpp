/*
 * Lays out the buttons of the scene editor and turns their clicks into one signal that carries a
 * command. The table kGrid describes the small buttons, while Previous, the time display, Next and
 * the DMX switch are added after them. Keep files each button under its command, and Enable and
 * SetPlaying find it there without a check. A new command therefore needs a button made through
 * Keep, or its slot stays null.
 */
#include "tarvik/windows/scenes/scene_tool_bar.h"

#include "tarvik/widgets/panels/time_widget.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/pages/editors/dmx_output_button.h"

namespace {

struct StepButton {
    // The command picks the slot in buttons, while the place in the grid comes from the order of
    // the table.
    SceneCommand command;
    Text tip;
    // Text for the tip alone; no shortcut is bound with it here.
    const char *key;
    Icon16 icon;
    Icon24 touchIcon;
};

constexpr int kGridColumns = 6;
constexpr StepButton kGrid[] = {
    {SceneCommand::Add, Text::Add, " (CTRL + 'M')", Icon16::Add, Icon24::Add},
    {SceneCommand::Copy, Text::Copy, " (CTRL + 'C')", Icon16::Copy, Icon24::Copy},
    {SceneCommand::Paste, Text::Paste, " (CTRL + 'V')", Icon16::Paste, Icon24::Paste},
    {SceneCommand::Undo, Text::Undo, "", Icon16::Undo, Icon24::Undo},
    {SceneCommand::Play, Text::Play, "", Icon16::Play, Icon24::Play},
    {SceneCommand::CopyLive, Text::CopyLiveLevels, "", Icon16::CopyLive, Icon24::CopyLive},
    {SceneCommand::Remove, Text::Remove, " ('Delete')", Icon16::Remove, Icon24::Remove},
    {SceneCommand::Cut, Text::Cut, " (CTRL + 'X')", Icon16::Cut, Icon24::Cut},
    {SceneCommand::Time, Text::Time, "", Icon16::Time, Icon24::Time},
    {SceneCommand::Redo, Text::Redo, "", Icon16::Redo, Icon24::Redo},
    {SceneCommand::Record, Text::Record, "", Icon16::Record, Icon24::Record},
    {SceneCommand::ShowSteps, Text::ShowTheSteps, "", Icon16::ShowSteps, Icon24::ShowSteps},
};

constexpr int kTouchSkin = 2;
constexpr int kSmall = 16, kMedium = 24, kLarge = 32;
constexpr int kTimeWidth = 96;  // on a small screen the window is hardly wider than its tool bar

// Asks for the skin at each call, so SetPlaying picks its icon by the skin of that moment.
SkinPicture IconOfSkin(Icon16 icon, Icon24 touchIcon) {
    return CSkinManager::Skin() == kTouchSkin ? SkinPicture(touchIcon) : SkinPicture(icon);
}

}  // namespace

CSceneToolBar::CSceneToolBar(QWidget *parent)
    : CSkinToolBar(parent), time(new CTimeWidget(0, this)), dmxOutput(new CDmxOutputButton) {
    auto *box = new QWidget(this);
    auto *grid = new QGridLayout(box);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->setSpacing(0);
    const bool isTouch = CSkinManager::Skin() == kTouchSkin;
    int place = 0;
    for (const StepButton &row : kGrid) {
        auto *button = new CSkinButton(
            IconOfSkin(row.icon, row.touchIcon), [row] { return Translate(row.tip) + QLatin1String(row.key); },
            isTouch ? kLarge : kMedium, isTouch ? kMedium : kSmall);
        // Fills the grid row by row: entry 6, Remove, gets row 6 / 6 = 1 and column 6 % 6 = 0,
        // right below Add.
        grid->addWidget(Keep(row.command, button), place / kGridColumns, place % kGridColumns);
        ++place;
    }
    addWidget(box);
    addSeparator();
    addWidget(Keep(SceneCommand::Previous, new CSkinButton(Icon32::Previous, Text::Previous, kLarge, kLarge)));
    time->setFixedSize(kTimeWidth, kLarge);
    addWidget(time);
    addWidget(Keep(SceneCommand::Next, new CSkinButton(Icon32::Next, Text::Next, kLarge, kLarge)));
    addSeparator();
    addWidget(dmxOutput);

    // The warning is the reverse of the output: it shows while the output is off.
    connect(dmxOutput, &CDmxOutputButton::refreshed, this, [this](bool isOn) { SetWarning(!isOn); });
}

// Returns the button so that the call can stand inside addWidget.
CSkinButton *CSceneToolBar::Keep(SceneCommand command, CSkinButton *button) {
    connect(button, &QToolButton::clicked, this, [this, command] { emit chosen(command); });
    return buttons[size_t(command)] = button;
}

// Changes the look and not the command: a click still emits Play while the button shows Stop, so
// the receiver must know whether to start or to stop.
void CSceneToolBar::SetPlaying(bool on) {
    CSkinButton &button = *buttons[size_t(SceneCommand::Play)];
    button.SetIcon(on ? IconOfSkin(Icon16::Stop, Icon24::Stop) : IconOfSkin(Icon16::Play, Icon24::Play));
    button.SetTip(on ? Text::Stop : Text::Play);
}
