/*
 * Joins the beat control, which this dock owns, to the displays in the title bar and to the
 * options below. The switch, the threshold and the typed tempo go to beats; its signals come back
 * to ShowMode and ShowTempo, which redraw from the control and the stored options. The constructor
 * makes the connections before it applies the mode.
 */
#include "grelmo/windows/beat/dock_bpm_wnd.h"

#include <QHBoxLayout>
#include <QToolBar>

#include "common/midi/midi_in_manager.h"
#include "common/widgets/numbers/beat_widgets.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/beat/bpm_wnd.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr int kSpacing = 10;

QString OnOffText() {
    return GetOptions()->beat.enabled ? QStringLiteral("ON") : QStringLiteral("OFF");
}

}  // namespace

// beats is declared ahead of the pointers, so it is already constructed when CBPMWnd takes a
// reference to it.
CDockBPMWnd::CDockBPMWnd(CMidiInManager &midi, QWidget *parent)
    : OLDockWidget("BPM", "BPM", parent),
      options(new CBPMWnd(beats, midi)),
      level(new CSoundLevelCtrl(CSoundLevelCtrl::Tall)),
      tempo(new CBeatFrequencyCtrl) {
    onOffAction = AddTitleAction({}, &OnOffText, [this] {
        // A click that was used to edit the trigger must not switch the beat as well.
        if (!GetMainWnd().Triggers().EditTriggerOnAlt(GetOptions()->beatTriggers.onOff)) {
            beats.SwitchOnOff();
        }
    });
    optionsAction = AddTitleAction({}, Text::ShowOptions, [this] { ShowOptions(!GetOptions()->beat.showsOptions); });
    AddTitleSpacer();
    titleBar->addWidget(NewDisplays());
    AddTitleSpacer();
    AddTitleButtons();
    // A dock whose whole content is hidden would have no width.
    setWidget(new QWidget);
    auto *content = new QHBoxLayout(widget());
    content->setContentsMargins(0, 0, 0, 0);
    content->addWidget(options);

    connect(&midi, &CMidiInManager::timeClock, this, [this] { ExternalBeat(kBpmMidiClock); });
    connect(&beats, &CBeatControl::modeChanged, this, &CDockBPMWnd::ShowMode);
    widget()->setMinimumWidth(titleBar->sizeHint().width());  // or the tempo would hide in a menu
    ShowOptions(GetOptions()->beat.showsOptions);
    // This comes last, so that a modeChanged from it finds both ShowMode and the options window
    // connected.
    beats.ApplyBpmMode();
}

QWidget *CDockBPMWnd::NewDisplays() {
    auto *light = new CBeatViewerCtrl;
    connect(&beats, &CBeatControl::beat, light, &CBeatViewerCtrl::Flash);
    connect(&beats.detector, &CBeatDetector::refresh, level, &CSoundLevelCtrl::SetLevel);
    connect(level, &CSoundLevelCtrl::thresholdChanged, &beats, &CBeatControl::SetThreshold);
    connect(tempo, QOverload<int>::of(&QSpinBox::valueChanged), &beats, &CBeatControl::SetBpm);
    connect(&beats, &CBeatControl::bpmChanged, this, [this] { ShowTempo(GetOptions()->beat.bpm); });
    // A measured tempo comes with the signal, whereas bpmChanged has the stored one read from the
    // options.
    connect(&beats, &CBeatControl::tempoMeasured, this, &CDockBPMWnd::ShowTempo);

    auto *displays = new QWidget;
    auto *row = new QHBoxLayout(displays);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(kSpacing);
    row->addWidget(level);
    row->addWidget(light);
    row->addWidget(tempo);
    return displays;
}

void CDockBPMWnd::ShowOptions(bool on) {
    GetOptions()->beat.showsOptions = on;
    optionsAction->setIcon(CSkinManager::Picture(on ? Icon32::Minus : Icon32::Plus));
    options->setVisible(on);
    // The height is taken from the content widget, which itself stays visible: with the options
    // hidden, the dock shrinks to its title bar but keeps its width.
    widget()->setMaximumHeight(on ? QWIDGETSIZE_MAX : 0);
}

void CDockBPMWnd::ShowMode() {
    const bool hasThreshold = beats.Source() == kBpmThreshold;
    level->SetThreshold(beats.detector.GetThreshold(), hasThreshold);
    // Clears the last level, which would otherwise stand until the detector's next refresh.
    level->SetLevel(0);
    // The number can be edited while the tempo is set by hand; with other sources it is just a
    // display.
    tempo->setEnabled(beats.IsByHand());
    ShowTempo(GetOptions()->beat.bpm);
    onOffAction->setText(OnOffText());
    onOffAction->setIcon(CSkinManager::Picture(GetOptions()->beat.enabled ? Icon32::BeatsOn : Icon32::BeatsOff));
}

void CDockBPMWnd::ShowTempo(int bpm) {
    if (tempo->value() != bpm) {  // else a number that is being typed would be tidied
        // Unblocked, valueChanged would pass a measured tempo to SetBpm as if the user had entered
        // it.
        const QSignalBlocker nobodyTypes(tempo);
        tempo->SetFrequency(bpm);
    }
}
