/*
 * Lets the user choose where beats come from and set the tempo by typing, dragging or tapping. The
 * shared state is GetOptions()->beat: a handler first writes the mode, tempo or on/off state there
 * and then tells the beat clock, whose Apply calls are handed neither mode nor tempo, so this
 * order matters. The tap, beat and on/off buttons first ask whether the press is meant for editing
 * their trigger, and do nothing more if it is. ShowState and Refresh bring the widgets back in
 * line with the settings.
 */
#include "tarvik/windows/live/bpm_wnd.h"

#include <QBoxLayout>
#include <QCloseEvent>
#include <QPushButton>
#include <QRadioButton>
#include <QSignalBlocker>

#include "common/base/texts.h"
#include "common/widgets/numbers/beat_widgets.h"
#include "common/widgets/program/floating_keys.h"
#include "common/widgets/sliders/jump_slider.h"
#include "common/widgets/sliders/step_slider.h"
#include "common/widgets/theme.h"
#include "common/widgets/theme_icon.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"

namespace {

constexpr int kTaps = 4;              ///< three beats between them
constexpr int kLongestBeatMs = 2000;  ///< a later tap begins anew
constexpr int kFastestTempo = 999;
constexpr int kLargestGain = 9;

bool IsByHand() {
    return GetOptions()->beat.mode == CAppSettings::ManualBeats ||
           GetOptions()->beat.mode == CAppSettings::PressedBeats;
}

// True when the press went to the trigger editor. The caller must then return without doing its
// usual work.
bool IsForTriggers(CTriggerSet &triggers) {
    return GetMainWnd().Triggers().EditTriggerOnAlt(triggers);
}

// Without focus and auto-default, a button can't be set off by the space bar or by Enter in a
// dialog.
QPushButton *NewButton(int iconSize) {
    auto *button = new QPushButton;
    button->setIconSize({iconSize, iconSize});
    button->setAutoDefault(false);
    button->setFocusPolicy(Qt::NoFocus);
    return button;
}

}  // namespace

CBPMWnd::CBPMWnd(QWidget *parent)
    : CBeatWindow(parent, Qt::Tool),
      gainSlider(new CVNSlider(Qt::Horizontal)),
      tempoSlider(new CHSlider(1)),
      tapButton(NewButton(16)),
      beatButton(NewButton(32)),
      onOffButton(NewButton(48)) {
    setMinimumWidth(340);
    // The window that is active stays active when this one appears.
    setAttribute(Qt::WA_ShowWithoutActivating);
    PassKeysToParent(*this);
    controls = {new CSoundLevelCtrl(CSoundLevelCtrl::Wide), new CBeatViewerCtrl, new CBeatFrequencyCtrl};
    gainSlider->setRange(-kLargestGain, kLargestGain);
    gainSlider->setTickPosition(QSlider::TicksAbove);
    gainSlider->setTickInterval(1);
    gainSlider->setFocusPolicy(Qt::NoFocus);
    tempoSlider->SetShowRange(true);
    // Same order as the sources array and the texts in Retranslate. Pressed beats have no button
    // of their own and appear as manual.
    static constexpr int kModes[] = {CAppSettings::AutomaticBeats, CAppSettings::ThresholdBeats,
                                     CAppSettings::ManualBeats};
    for (int i = 0; i < 3; ++i) {
        sources[i] = new QRadioButton;
        sources[i]->setFocusPolicy(Qt::NoFocus);
        connect(sources[i], &QRadioButton::pressed, this, [this, mode = kModes[i]] { ChooseSource(mode); });
    }
    BuildLayout();

    BeatClock &clock = GetMainWnd().Beats();
    // The lambda refers to the clock itself and not to the local name, so it stays valid after the
    // constructor, as long as the clock lives.
    connect(controls.meter, &CSoundLevelCtrl::thresholdChanged, this,
            [&clock](qreal level) { clock.OnThresholdChanged(level); });
    connect(gainSlider, &QSlider::valueChanged, this, [&clock](int gain) { clock.OnGainChanged(gain); });
    connect(controls.tempo, qOverload<int>(&QSpinBox::valueChanged), this, [this](int bpm) {
        if (IsByHand()) {  // else it shows what the music does
            SetTempo(bpm, true);
        }
    });
    connect(tempoSlider, &CHSlider::sliderMoved, this, [this](int bpm) {
        // The slider already stands where the user dragged it, so the clock is told not to move
        // it.
        SetTempo(bpm, false);
        const auto &beat = GetOptions()->beat;
        GetMainWnd().Feedback().SendTriggerValue(GetOptions()->beatTriggers.fader, bpm, beat.minBpm, beat.maxBpm);
    });
    connect(tempoSlider, &CHSlider::editTrigger, this, [] { IsForTriggers(GetOptions()->beatTriggers.fader); });
    OfferTip(beatButton, Text::BeatOn);
    connect(tapButton, &QPushButton::pressed, this, &CBPMWnd::OnManualBeat);
    connect(beatButton, &QPushButton::pressed, this, &CBPMWnd::OnPressBeat);
    connect(onOffButton, &QPushButton::pressed, this, &CBPMWnd::OnBPMOnOff);

    Retranslate();
    Refresh();
    connect(&Theme(), &CTheme::changed, this, &CBPMWnd::Retranslate);
    // Retranslate leaves out the text of the tap button and the pictures, which ShowState sets, so
    // a change of theme needs both.
    connect(&Theme(), &CTheme::changed, this, &CBPMWnd::ShowState);
}

void CBPMWnd::BuildLayout() {
    auto *top = new QHBoxLayout;
    top->setContentsMargins(10, 6, 10, 0);
    top->addWidget(controls.meter);
    top->addWidget(controls.light);
    top->addWidget(controls.tempo);

    tapButton->setFixedHeight(48);
    beatButton->setFixedHeight(48);
    onOffButton->setFixedWidth(60);
    onOffButton->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Expanding);
    auto *grid = new QGridLayout;
    grid->setContentsMargins(10, 10, 10, 0);
    for (int row = 0; row < 3; ++row) {
        grid->addWidget(sources[row], row, 0);
    }
    grid->addWidget(gainSlider, 0, 1, 1, 2);
    grid->addWidget(tapButton, 1, 1, 2, 1);
    grid->addWidget(beatButton, 1, 2, 2, 1);
    grid->addWidget(onOffButton, 0, 3, 3, 1);

    auto *bottom = new QHBoxLayout;
    bottom->setContentsMargins(10, 0, 10, 10);
    bottom->addWidget(tempoSlider);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->addLayout(top);
    column->addLayout(grid);
    column->addLayout(bottom);
}

void CBPMWnd::Retranslate() {
    setWindowTitle(Translate(Text::Bpm));
    static constexpr Text kTexts[] = {Text::Auto, Text::Threshold, Text::Manual};
    for (int i = 0; i < 3; ++i) {
        sources[i]->setText(Translate(kTexts[i]));
    }
}

void CBPMWnd::Refresh() {
    const auto &beat = GetOptions()->beat;
    // Anything above 2 lights the third button: a mode of 3 checks sources[2], manual. setChecked
    // doesn't emit pressed, so ChooseSource isn't run by this.
    sources[std::min(beat.mode, 2)]->setChecked(true);
    // The limits come before EnableManualControls, which places the slider within them.
    tempoSlider->SetRange(beat.minBpm, beat.maxBpm);
    EnableManualControls();
    // Without the blockers the values set below would come back as if the user had entered them:
    // SetTempo would turn pressed beats into manual ones, and the clock would be told of a new
    // gain.
    const QSignalBlocker noTyping(controls.tempo), noGain(gainSlider);
    controls.tempo->SetFrequency(beat.bpm);
    gainSlider->setValue(beat.gain);
}

void CBPMWnd::EnableManualControls() {
    const bool byHand = IsByHand();
    for (QWidget *control : {static_cast<QWidget *>(controls.tempo), static_cast<QWidget *>(tapButton),
                             static_cast<QWidget *>(beatButton), static_cast<QWidget *>(tempoSlider)}) {
        control->setEnabled(byHand);
    }
    // When the music sets the tempo, the stored one doesn't apply, so the slider is given 0.
    MoveTempoSlider(byHand ? GetOptions()->beat.bpm : 0);
    ShowState();
}

void CBPMWnd::ShowState() {
    const auto &beat = GetOptions()->beat;
    // Counts down the taps still needed: 4 before the first, 1 after the third. It works by
    // replacing the digit, so each translation must contain a 4.
    tapButton->setText(Translate(Text::BeatTimesFour).replace('4', QString::number(kTaps - tapCount)));
    beatButton->setIcon(
        CSkinManager::Picture(beat.mode == CAppSettings::PressedBeats ? Icon32::BeatOn : Icon32::BeatOff));
    onOffButton->setIcon(CSkinManager::Picture(beat.enabled ? Icon48::On : Icon48::Off));
    onOffButton->setToolTip(beat.enabled ? QStringLiteral("ON") : QStringLiteral("OFF"));
}

void CBPMWnd::ChooseSource(int mode) {
    GetOptions()->beat.mode = mode;
    EnableManualControls();
    GetMainWnd().Beats().ApplyBpmMode();
}

void CBPMWnd::OnBPMOnOff() {
    auto &triggers = GetOptions()->beatTriggers.onOff;
    if (IsForTriggers(triggers)) {
        return;
    }
    // A reference into the settings, so the flip is stored at once. The clock, the button and the
    // controllers are told afterwards and get the new state.
    bool &enabled = GetOptions()->beat.enabled;
    enabled = !enabled;
    GetMainWnd().Beats().ApplyBpmMode();
    ShowState();
    GetMainWnd().Feedback().SendTriggerOutput(triggers, enabled);
}

void CBPMWnd::MoveTempoSlider(int bpm) {
    tempoSlider->SetValue(bpm);
}

/// A tempo that the user sets makes the clock beat by itself again.
void CBPMWnd::SetTempo(int bpm, bool moveSlider) {
    auto &beat = GetOptions()->beat;
    if (beat.mode == CAppSettings::PressedBeats) {
        beat.mode = CAppSettings::ManualBeats;
        ShowState();
    }
    beat.bpm = bpm;
    GetMainWnd().Beats().ApplyBpm(moveSlider);
}

void CBPMWnd::OnPressBeat() {
    auto &triggers = GetOptions()->beatTriggers.press;
    if (IsForTriggers(triggers)) {
        return;
    }
    int &mode = GetOptions()->beat.mode;
    // Only manual beats turn into pressed ones. In the other modes the beat still goes to the
    // clock and the mode stays.
    if (mode == CAppSettings::ManualBeats) {
        mode = CAppSettings::PressedBeats;
        ShowState();
    }
    GetMainWnd().Beats().OnNewBeat();
    GetMainWnd().Feedback().SendTriggerFlash(triggers);
}

// Measures the tempo over four taps: tapTimer runs from the first of them, sinceTap from the
// latest.
void CBPMWnd::OnManualBeat() {
    auto &triggers = GetOptions()->beatTriggers.manual;
    if (IsForTriggers(triggers)) {
        return;
    }
    // The count is tested first because sinceTap hasn't been started before the first tap. A pause
    // of exactly 2000 ms still counts, a longer one makes this tap the first of a new series.
    if (tapCount > 0 && sinceTap.elapsed() > kLongestBeatMs) {
        tapCount = 0;
    }
    sinceTap.start();
    if (tapCount == 0) {
        tapTimer.start();
    }
    if (++tapCount == kTaps) {
        tapCount = 0;
        // Taps at 0, 500, 1000 and 1500 ms give 3 * 60000 / 1500 = 120. A total of 90 ms would
        // give 2000 and is cut to 999. The slowest series, with pauses of 2000 ms, gives 30. A
        // total of 0 leaves the tempo alone, which also avoids a division by zero; the count
        // starts anew in either case.
        if (const qint64 tapTotalMs = tapTimer.elapsed()) {
            GetOptions()->beat.bpm = int(std::min<qint64>((kTaps - 1) * 60000 / tapTotalMs, kFastestTempo));
            GetMainWnd().Beats().ApplyBpm(true);
        }
    }
    ShowState();
    GetMainWnd().Feedback().SendTriggerFlash(triggers);
}

void CBPMWnd::closeEvent(QCloseEvent *event) {
    event->accept();
    // Tells listeners that the window was closed. Escape gets here too, since reject calls close.
    emit closed();
}
