/*
 * Builds the framed tool boxes of the live panel: a colour picker, a row of command buttons and
 * the percent sliders. The controls pass the user's input to setters of CLiveState, and signals
 * from that state make them read it again, so the state and not the widget decides what is shown.
 * Two tables pair members of SpCommand with the matching setters, which lets one loop and one
 * constructor serve several commands. The state is held by reference in the connections and must
 * outlive their use.
 */
#include "quorbel/windows/live_tool_wnd.h"

#include "common/base/texts.h"
#include "common/widgets/bars/title_strip.h"
#include "common/widgets/frame.h"
#include "quorbel/link/live_state.h"
#include "quorbel/widgets/color_preset_ctrl.h"
#include "quorbel/widgets/skin_manager.h"
#include "quorbel/widgets/wide_slider.h"

namespace {

constexpr int kMargin = 10, kSpacing = 20;
constexpr int kDefaultPercent = 50;

struct Switch {
    Text text;
    Icon48 offIcon, onIcon;
    bool SpCommand::*isOn;
    void (CLiveState::*set)(bool);
};
// The order here is the order of the buttons in the bar, and the place of the next button depends
// on it too.
constexpr Switch kSwitches[] = {
    {Text::Blackout, Icon48::BlackOutOff, Icon48::BlackOutOn, &SpCommand::blackOut, &CLiveState::SetBlackOut},
    {Text::FullWhite, Icon48::FullWhiteOff, Icon48::FullWhiteOn, &SpCommand::white, &CLiveState::SetFullWhite},
    {Text::Pause, Icon48::PauseOff, Icon48::PauseOn, &SpCommand::hold, &CLiveState::SetPause},
};

struct Level {
    Text title;
    int SpCommand::*percent;
    void (CLiveState::*set)(int);
};
// Indexed by CLevelWnd::Kind, so the order must stay that of the enum: Dimmer is 0 and Speed is 1.
constexpr Level kLevels[] = {{Text::Dimmer, &SpCommand::dim, &CLiveState::SetDimmer},
                             {Text::Speed, &SpCommand::speed, &CLiveState::SetSpeed}};

void Space(QBoxLayout &row) {
    row.setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    row.setSpacing(kSpacing);
}

}  // namespace

QPushButton *CLiveToolWnd::NewButton(int side, int iconSide) {
    auto *button = new QPushButton(this);
    button->setFlat(true);
    button->setFocusPolicy(Qt::NoFocus);
    button->setFixedSize(side, side);
    button->setIconSize({iconSide, iconSide});
    return button;
}

void CLiveToolWnd::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawBox(painter, rect(), CSkinManager::kWindowColor, Theme().Color(Col::Frame));
}

CColorWnd::CColorWnd(CLiveState &state, bool isSmall, QWidget *parent) : CLiveToolWnd(parent) {
    auto *control = new CColorPresetCtrl(isSmall, this);
    connect(control, &CColorPresetCtrl::colorChanged, &state, &CLiveState::SetColor);
    // The control is the context object, so the connection ends with it and the lambda can't reach
    // a deleted widget.
    connect(&state, &CLiveState::colorReceived, control, [control, &state] { control->SetState(state.Color()); });
    connect(&state, &CLiveState::colorReleased, control, [control] { control->SetColorOn(false); });
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->addWidget(control);
}

CLiveToolBarWnd::CLiveToolBarWnd(CLiveState &state, QWidget *parent) : CLiveToolWnd(parent) {
    auto *layout = new QHBoxLayout(this);
    Space(*layout);
    layout->addStretch();
    for (const Switch &row : kSwitches) {
        QPushButton *button = NewButton(60, 48);
        button->setToolTip(Translate(row.text));
        // Captures row by reference, which still holds after the constructor has returned, because
        // kSwitches is static data and not a local.
        const auto show = [button, &state, &row] {
            button->setIcon(CSkinManager::Picture(state.Commands().*row.isOn ? row.onIcon : row.offIcon));
        };
        show();
        connect(&state, &CLiveState::commandsChanged, button, show);
        // The new value is the opposite of what the state says at the moment of the press. While
        // hold is true, for example, a press on pause calls SetPause(false).
        connect(button, &QPushButton::pressed, this,
                [&state, &row] { (state.*row.set)(!(state.Commands().*row.isOn)); });
        layout->addWidget(button);
    }
    QPushButton *next = NewButton(60, 48);
    next->setToolTip(Translate(Text::Next));
    next->setIcon(CSkinManager::Picture(Icon48::Next));
    connect(next, &QPushButton::pressed, &state, &CLiveState::Next);
    // At this point the layout holds the stretch and three buttons, so count() is 4 and index 3 is
    // that of the pause button, which moves on to 4.
    layout->insertWidget(layout->count() - 1, next);  // before the pause
    layout->addStretch();
}

CLevelWnd::CLevelWnd(Kind kind, CLiveState &state, QWidget *parent) : CLiveToolWnd(parent) {
    setObjectName(kind == Speed ? "speed" : "dimmer");
    const Level &level = kLevels[kind];
    auto *slider = new CWideSlider(0, 100, this);
    const auto show = [slider, &state, &level] { slider->SetValue(state.Commands().*level.percent); };
    // Sets the slider once by hand, since commandsChanged reports later changes only.
    show();
    connect(&state, &CLiveState::commandsChanged, slider, show);
    connect(slider, &CWideSlider::sliderMoved, &state, level.set);
    QPushButton *reset = NewButton(40, 32);
    reset->setIcon(CSkinManager::Picture(Icon32::Default));
    reset->setToolTip(Translate(Text::DefaultValue));
    connect(reset, &QPushButton::pressed, slider, [slider] { slider->Enter(kDefaultPercent); });

    auto *beside = new QVBoxLayout;
    beside->addSpacing(32);  // level with the middle of the groove
    beside->addWidget(reset);
    auto *row = new QHBoxLayout;
    Space(*row);
    row->addStretch();
    row->addLayout(beside);
    row->addWidget(slider);
    row->addStretch();
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(0, 0, 0, 0);
    layout->setSpacing(0);
    layout->addWidget(new CTitleWnd(Translate(level.title), this));
    // The stretch of 1 gives the row of controls the height that the title doesn't need.
    layout->addLayout(row, 1);
}
