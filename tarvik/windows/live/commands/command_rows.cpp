/*
 * Fills the rows of the live commands window with their widgets and ties these to all that plays:
 * the live colour, speed or dimmer, and the two columns of buttons. What the user does goes out
 * through LiveControls, Releases or PlayNextScenes. What the rows display comes back the other
 * way: Refresh reads the show's live settings and sets the widgets to match, so a change made
 * elsewhere appears as well. The triggers stay in the options, and the rows work on them there.
 */
#include "tarvik/windows/live/commands/command_rows.h"

#include "common/widgets/form.h"
#include "common/widgets/popup_menu.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/colors/color_picker.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tarvik/widgets/values/tile_buttons.h"
#include "tarvik/windows/live/commands/common_commands.h"
#include "tarvik/windows/main_wnd.h"

namespace {

// The percent at which a level counts as changing nothing. CLevelWnd lights its mark for any other
// value, and switching the mark off brings the slider back here.
constexpr int kNeutralPercent = 50;
constexpr int kMargin = 10;

// Asks for the show at each call, so no row keeps a reference to the live settings of one show.
const CLiveCommands &Now() {
    return GetShow()->live;
}

LiveControls &Live() {
    return GetMainWnd().Live();
}

// White is a setting apart from the other three, so a colour takes up to two calls. White is
// compared after the first call, and a change of red, green or blue alone sends no second one.
void SetLiveColor(Rgbw color) {
    Live().SetLiveColor(color.red, color.green, color.blue);
    if (Now().liveColor.white != color.white) {
        Live().SetLiveWhite(color.white);
    }
}

// The order here is the order on the screen. A switch reads its state at the moment of the press
// and asks for the opposite. Next has no isOn, since it acts once and leaves nothing on. The
// lambdas must capture nothing, because Button holds plain function pointers.
const std::vector<CButtonsWnd::Button> kLiveButtons = {
    {Text::Blackout, COptionsStore::CommonBlackOut, Icon48::BlackOutOff, Icon48::BlackOutOn,
     [] { Live().SetBlackOut(!Now().blackOut, true); }, [] { return Now().blackOut; }},
    {Text::FullWhite, COptionsStore::CommonBeamOn, Icon48::FullWhiteOff, Icon48::FullWhiteOn,
     [] { Live().SetBeamOn(!Now().beamOn, true); }, [] { return Now().beamOn; }},
    {Text::Next, COptionsStore::CommonNext, Icon48::Next, {}, PlayNextScenes},
    {Text::Pause, COptionsStore::CommonPause, Icon48::PauseOff, Icon48::PauseOn,
     [] { Live().SetPause(!Now().paused, true); }, [] { return Now().paused; }},
};

// Makes a plain function out of a method of Releases, as Button::press needs. The method is a
// template argument, so each one gets a function of its own and nothing has to be captured.
template <void (Releases::*release)()>
void Run() {
    (GetMainWnd().Release().*release)();
}

// No entry has isOn, so Refresh gives these buttons the same icon at all times.
const std::vector<CButtonsWnd::Button> kReleaseButtons = {
    {Text::ReleaseAllScenes, COptionsStore::ReleaseScenes, Icon48::ReleaseScenes, {}, Run<&Releases::ReleaseScenes>},
    {Text::ReleaseAllEffects,
     COptionsStore::ReleaseEffects,
     Icon48::ReleaseEffects,
     {},
     Run<&Releases::ReleaseEffects>},
    {Text::ReleaseLiveActions, COptionsStore::ReleaseLive, Icon48::ReleaseLive, {}, Run<&Releases::ReleaseLive>},
    {Text::ReleaseLiveCommands,
     COptionsStore::ReleaseCommands,
     Icon48::ReleaseCommands,
     {},
     Run<&Releases::ReleaseCommands>},
    {Text::ReleaseAll, COptionsStore::ReleaseAll, Icon48::ReleaseAll, {}, Run<&Releases::ReleaseAll>},
};

}  // namespace

// --- Colour

CColorWnd::CColorWnd(QWidget *parent)
    : CLiveCmdWnd(ColorRow, parent), picker(new CColorPicker(false, true, this)), onOff(new COnOffCtrl(this)) {
    picker->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    connect(picker, &CColorPicker::colorChanged, this, SetLiveColor);
    // Switching on sends the colour that the picker still shows, which brings back the last one
    // chosen.
    connect(onOff, &COnOffCtrl::stateChanged, this,
            [this](bool on) { on ? SetLiveColor(picker->Color()) : Live().SetLiveColorOn(false); });
    QVBoxLayout &column = CreateColumn();
    column.addWidget(picker, 1);
    column.addWidget(onOff);
    Form::Follow(this, [this] { SetTitle(Translate(Text::Color), CSkinManager::Picture(Icon16::Color)); });
}

// While the live colour is off the picker is left alone, because its colour is what the switch
// will send next. The comparison spares the picker a colour that it already shows, as after the
// user's own choice.
void CColorWnd::Refresh() {
    onOff->SetState(Now().liveColorOn);
    if (Now().liveColorOn && Now().liveColor != picker->Color()) {
        picker->SetColor(Now().liveColor, true);
    }
}

// --- Speed and dimmer

CLevelWnd::CLevelWnd(Command row, QWidget *parent)
    : CLiveCmdWnd(row, parent),
      slider(new CVWideSlider(this)),
      onOff(new COnOffCtrl(this)),
      triggerButton(new CSliderTriggerCtrl(this)) {
    setObjectName(row == SpeedRow ? "speed" : "dimmer");
    setFixedWidth(kNarrowWidth);
    slider->SetRange(0, 100);
    // The slider gets a pointer to the set in the options and not a copy, so it works on the same
    // triggers that the button below edits.
    slider->SetTriggers(&Triggers());
    connect(slider, &CVWideSlider::sliderMoved, this,
            [this](int percent) { IsSpeed() ? Live().SetSpeed(percent, true) : Live().SetDimmer(percent, true); });
    connect(slider, &CVWideSlider::triggerModified, this, &CLevelWnd::Refresh);
    // Switching on has no level to go to, so Refresh only sets the mark back to what the percent
    // says: at 50 it goes off again. Switching off moves the slider to 50, and the true lets that
    // move reach the show.
    connect(onOff, &COnOffCtrl::stateChanged, this,
            [this](bool on) { on ? Refresh() : slider->SetValue(kNeutralPercent, true); });
    connect(triggerButton, &CSliderTriggerCtrl::pressed, this, [this] {
        GetMainWnd().Triggers().EditTrigger(Triggers(), this);
        Refresh();
    });

    auto *middle = new QHBoxLayout;
    middle->setContentsMargins(kMargin, kMargin, kMargin, kMargin);
    middle->addWidget(slider);
    QVBoxLayout &column = CreateColumn();
    column.addLayout(middle, 1);
    column.addWidget(onOff);
    column.addWidget(triggerButton);
    Form::Follow(this, [this] {
        SetTitle(Translate(IsSpeed() ? Text::Speed : Text::Dimmer),
                 CSkinManager::Picture(IsSpeed() ? Icon16::Speed : Icon16::Dimmer));
    });
}

CTriggerSet &CLevelWnd::Triggers() const {
    return GetOptions()->commandTriggers[IsSpeed() ? COptionsStore::CommonSpeed : COptionsStore::CommonDimmer];
}

// The slider is set only where it differs, and with false, so that showing a value doesn't send it
// out again. With a dimmer of 80 in the show, the slider goes to 80 and the mark is on; at 50 the
// mark is off.
void CLevelWnd::Refresh() {
    const int percent = IsSpeed() ? Now().speed : Now().dimmer;
    if (slider->Value() != percent) {
        slider->SetValue(percent, false);
    }
    onOff->SetState(percent != kNeutralPercent);
    triggerButton->ShowTriggers(Triggers());
}

// --- Buttons

CButtonsWnd::CButtonsWnd(Command row, QWidget *parent)
    : CLiveCmdWnd(row, parent), table(row == LiveButtonsRow ? kLiveButtons : kReleaseButtons) {
    setFixedWidth(kNarrowWidth);
    QVBoxLayout &column = CreateColumn();
    column.addStretch();
    // The lambdas below keep references to the entries. That holds because table refers to one of
    // the two constant vectors above, which outlive the window. Buttons are added in table order,
    // and Refresh relies on the equal index.
    for (const Button &entry : table) {
        auto *button = buttons.emplace_back(new QPushButton(this));
        button->setFlat(true);
        button->setFixedWidth(60);
        button->setMinimumHeight(50);  // so that two lines of rows fit beside the pages
        button->setMaximumHeight(60);
        button->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
        button->setIconSize({48, 48});
        button->setFocusPolicy(Qt::NoFocus);
        // The command runs as the button goes down, not when it is let go. If the press was taken
        // for editing the trigger, the command doesn't run.
        connect(button, &QPushButton::pressed, this, [&entry] {
            if (!GetMainWnd().Triggers().EditTriggerOnAlt(GetOptions()->commandTriggers[entry.trigger])) {
                entry.press();
            }
        });
        Form::Follow(button, [button, &entry] { button->setToolTip(Translate(entry.text)); });
        column.addWidget(button, 0, Qt::AlignHCenter);
        column.addStretch();
    }
    auto *triggerButton = new CSliderTriggerCtrl(this);
    connect(triggerButton, &CSliderTriggerCtrl::pressed, this, &CButtonsWnd::OfferTriggers);
    column.addWidget(triggerButton);
    Form::Follow(this, [this, isLive = row == LiveButtonsRow] {
        SetTitle(Translate(isLive ? Text::Live : Text::ReleaseShort),
                 CSkinManager::Picture(isLive ? Icon16::LiveButtons : Icon16::ReleaseButtons));
        Refresh();
    });
}

void CButtonsWnd::Refresh() {
    for (size_t i = 0; i < table.size(); ++i) {
        const Button &entry = table[i];
        // The pointer is tested before the call, since entries that are no switches leave isOn
        // null.
        buttons[i]->setIcon(CSkinManager::Picture(entry.isOn && entry.isOn() ? entry.onIcon : entry.icon));
    }
}

// Lists the same entries as the buttons, as another way to their triggers than a press with Alt.
// Choosing an entry edits its trigger and doesn't run the command.
void CButtonsWnd::OfferTriggers() {
    QMenu *menu = NewPopupMenu(this);
    for (const Button &entry : table) {
        menu->addAction(CSkinManager::Picture(entry.icon), Translate(entry.text), this, [this, &entry] {
            GetMainWnd().Triggers().EditTrigger(GetOptions()->commandTriggers[entry.trigger], this);
        });
    }
    PopUpBeside(*menu, QCursor::pos());
}
