/*
 * Sets up sound devices, MIDI and the beat clock. Sound devices, gain, beat source and the on/off
 * button act on the main window's objects at once, while the MIDI box and the tempo range are held
 * back until Apply. Trigger buttons edit the sets in the options through the desk's trigger
 * editor. Refresh takes over only the on/off state.
 */
#include "tarvik/windows/options/midi_page.h"

#include "common/widgets/modal_boxes.h"
#include "common/widgets/numbers/on_off_button.h"
#include "common/widgets/sliders/jump_slider.h"
#include "common/windows/options/commands_page.h"
#include "common/windows/options/links/audio_box.h"
#include "common/windows/options/links/bpm_range.h"
#include "common/windows/options/links/midi_box.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/live/input_help_dlgs.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/options/desk_hooks.h"

namespace {

constexpr int kLargestGain = 9;
constexpr int kSourceWidth = 160;

// Gives a function that builds a new dialog at each call. The guard is declared first, so it is
// released only after the dialog is gone. The page is kept as a plain pointer and must still exist
// when help is asked for.
template <class Dialog>
std::function<void()> HelpAbove(QWidget *page) {
    return [page] {
        const CModalGuard guard;
        Dialog dialog(page);
        dialog.exec();
    };
}

TimeCodeChoices DeskTimeCode() {
    auto &timeCode = GetOptions()->midiTimeCode;
    return {timeCode.in, timeCode.out, timeCode.rate};
}

QWidget *NewDeskAudioGroup(QWidget *page) {
    AudioDevices &audio = GetMainWnd().Audio();
    return NewAudioGroup({audio.InputName(), [&audio](const auto &device) { audio.SetAudioInputDevice(device); }},
                         {audio.OutputName(), [&audio](const auto &device) { audio.SetAudioOutputDevice(device); }},
                         HelpAbove<CSoundHelpDlg>(page));
}

QWidget *NewGainSlider() {
    auto *slider = new CVNSlider(Qt::Horizontal);
    slider->setRange(-kLargestGain, kLargestGain);
    slider->setTickPosition(QSlider::TicksAbove);
    slider->setTickInterval(1);
    // Set before the connection, so that showing the stored gain doesn't count as a change.
    slider->setValue(GetOptions()->beat.gain);
    QObject::connect(slider, &QSlider::valueChanged, slider,
                     [](int gain) { GetMainWnd().Beats().OnGainChanged(gain); });
    return slider;
}

// The new state goes into the options first, because ApplyBpmMode isn't given it. The on/off
// trigger is then sent the same state as feedback.
void SwitchBeats(bool on) {
    GetOptions()->beat.enabled = on;
    GetMainWnd().Beats().ApplyBpmMode();
    GetMainWnd().Feedback().SendTriggerOutput(GetOptions()->beatTriggers.onOff, on);
}

}  // namespace

// `this` is handed to HelpAbove before the page is complete; that is fine since it is only kept
// for a later call.
CMidiPage::CMidiPage(const DeskEngine &engine)
    : midi(new CMidiBox(engine.midiIn, engine.midiOut, DeskTimeCode(), HelpAbove<CMidiHelpDlg>(this))),
      beatOnOff(new COnOffButton(GetOptions()->beat.enabled)),
      tempoRange(new CBpmRange(GetOptions()->beat.minBpm, GetOptions()->beat.maxBpm, GetOptions()->beat.bpm)) {
    Form::Stack(this, {NewDeskAudioGroup(this), midi, NewBeatGroup()});
    // `clicked` passes the button's new checked state as the argument of SwitchBeats.
    connect(beatOnOff, &QPushButton::clicked, this, SwitchBeats);
}

QWidget *CMidiPage::NewBeatGroup() {
    auto *grid = new QGridLayout;
    AddBeatSources(grid);
    // Column 0 holds the three sources in rows 0 to 2 and this button across rows 3 to 6. Beside
    // it the four triggers take rows 2 to 5 and the tempo range row 6, so another trigger would
    // need a longer span here.
    grid->addWidget(beatOnOff, 3, 0, 4, 1, Qt::AlignCenter);
    grid->addWidget(NewGainSlider(), 0, 1, 1, 2);
    auto &triggers = GetOptions()->beatTriggers;
    int row = 2;
    for (const auto &[name, set] : {std::pair(Text::TurnOnOff, &triggers.onOff),
                                    {Text::BeatTimesFour, &triggers.manual},
                                    {Text::BeatOn, &triggers.press},
                                    {Text::BeatFader, &triggers.fader}}) {
        grid->addWidget(Form::Label(name), row, 1);
        grid->addWidget(NewTriggerButton(*set, EditCommandTrigger), row++, 2);
    }
    grid->addWidget(tempoRange, row, 1, 1, 2);
    grid->setColumnMinimumWidth(0, kSourceWidth);
    grid->setColumnStretch(2, 1);
    return Form::Group(Text::Bpm, grid);
}

void CMidiPage::AddBeatSources(QGridLayout *grid) {
    const int stored = GetOptions()->beat.mode;
    // Pressed beats have no button of their own and show as manual. The stored mode stays as it
    // was until a source is clicked.
    const int shown = stored == CAppSettings::PressedBeats ? CAppSettings::ManualBeats : stored;
    int row = 0;
    for (const auto &[name, source] : {std::pair(Text::Auto, CAppSettings::AutomaticBeats),
                                       {Text::Threshold, CAppSettings::ThresholdBeats},
                                       {Text::Manual, CAppSettings::ManualBeats}}) {
        QRadioButton *button = Form::Radio(name);
        button->setChecked(source == shown);
        // `mode = source` makes a plain copy, as a structured binding can't be captured by name
        // before C++20.
        connect(button, &QRadioButton::clicked, this, [mode = source] {
            GetOptions()->beat.mode = mode;
            GetMainWnd().Beats().ApplyBpmMode();
        });
        grid->addWidget(button, row++, 0);
    }
}

void CMidiPage::Refresh() {
    // setChecked sends no `clicked`, so following the setting doesn't switch the beats again.
    beatOnOff->setChecked(GetOptions()->beat.enabled);
}

void CMidiPage::Apply() {
    midi->Apply();
    // The beat clock is told only when the range reports true; the announcement below goes out
    // either way.
    if (tempoRange->Apply()) {
        GetMainWnd().Beats().ApplyBpm(true);
    }
    AnnounceOptions();
}

std::vector<const QWidget *> CMidiPage::WaitingParts() const {
    return {midi, tempoRange};
}
