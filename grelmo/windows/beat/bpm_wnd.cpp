/*
 * Puts a column of radio buttons, one per beat source, beside a stack of pages with the controls
 * of those sources. What the user does goes to the beat control; its modeChanged and bpmChanged
 * signals then bring the widgets up to date. Three sources share the sound page, where UpdateMode
 * swaps the level row for the spectrum row. The constructor doesn't call UpdateMode itself, so the
 * widgets show the stored state from the first modeChanged on.
 */
#include "grelmo/windows/beat/bpm_wnd.h"

#include <QBoxLayout>
#include <QButtonGroup>
#include <QCheckBox>
#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QStackedWidget>

#include "common/midi/midi_in_manager.h"
#include "common/widgets/form.h"
#include "common/widgets/sliders/step_slider.h"
#include "common/windows/devices/midi_ports_wnd.h"
#include "common/windows/options/links/audio_box.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/beat/beat_control.h"
#include "grelmo/windows/beat/bpm_button.h"
#include "grelmo/windows/beat/spectrograph.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/options/options_host.h"

namespace {

constexpr int kCaptionWidth = 100, kHertzWidth = 70, kSpacing = 10, kRefreshSize = 24;
constexpr int kMostGain = 9;

// The values are indexes into the stacked widget, so their order must match the order in which the
// constructor adds the pages.
enum Page { SoundPage, ManualPage, MidiPage, EmptyPage };

struct Source {
    BpmMode mode;
    Form::CCaption name;
    Page page;
};
// UpdateMode looks up the radio button by mode and uses it unchecked, so a mode it can arrive at
// needs an entry here. kBpmTapped has none and must therefore count as by hand, which is shown as
// kBpmManual.
const Source kSources[] = {{kBpmAuto, Text::Auto, SoundPage},
                           {kBpmThreshold, Text::Threshold, SoundPage},
                           {kBpmSpectrum, "FFT", SoundPage},
                           {kBpmManual, Text::Manual, ManualPage},
                           {kBpmMidiClock, "Midi Time Clock", MidiPage},
                           {kBpmTimeLine, Text::Timeline, EmptyPage}};

// Passing the owner to the constructor installs the box as that widget's layout, so callers
// needn't call setLayout.
QBoxLayout *NewBox(QBoxLayout::Direction direction, QWidget *owner) {
    auto *box = new QBoxLayout(direction, owner);
    box->setContentsMargins(0, 0, 0, 0);
    box->setSpacing(kSpacing);
    return box;
}

QWidget *NewRow(Text caption, QWidget *control) {
    auto *row = new QWidget;
    QLabel *label = Form::Label(caption);
    label->setMinimumWidth(kCaptionWidth);
    QBoxLayout *box = NewBox(QBoxLayout::LeftToRight, row);
    box->addWidget(label);
    // The stretch gives the control the width left over by the caption, whose minimum width lines
    // up the rows of a page.
    box->addWidget(control, 1);
    return row;
}

QLineEdit *NewHertzField() {
    QLineEdit *field = Form::Display();
    field->setAlignment(Qt::AlignCenter);
    field->setFixedWidth(kHertzWidth);
    field->setFocusPolicy(Qt::NoFocus);
    return field;
}

}  // namespace

CBPMWnd::CBPMWnd(CBeatControl &beats, CMidiInManager &midi, QWidget *parent)
    : QWidget(parent),
      beats(beats),
      sources(new QButtonGroup(this)),
      pages(new QStackedWidget),
      level(new CHSlider(1)),
      tempo(new CHSlider(1)),
      tap(new CBPMButton) {
    // The list is evaluated from left to right and gives the indexes of Page: 0 sound, 1 manual, 2
    // MIDI, 3 an empty page. NewSoundPage also sets the pointers that UpdateMode needs, so this
    // comes before modeChanged is connected.
    for (QWidget *page : {NewSoundPage(), NewManualPage(), NewMidiPage(midi), new QWidget}) {
        pages->addWidget(page);
    }
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(kSpacing, kSpacing, kSpacing, kSpacing);
    row->setSpacing(2 * kSpacing);
    row->addLayout(NewSources());
    row->addWidget(pages, 1);

    connect(&beats, &CBeatControl::modeChanged, this, &CBPMWnd::UpdateMode);
    // The tempo can change while the source stays the same; then the slider alone has to follow.
    connect(&beats, &CBeatControl::bpmChanged, this, [this] { tempo->SetValue(GetOptions()->beat.bpm); });
}

QLayout *CBPMWnd::NewSources() {
    auto *column = new QVBoxLayout;
    column->setSpacing(2);
    for (const Source &source : kSources) {
        QRadioButton *radio = Form::Radio(source.name);
        radio->setFocusPolicy(Qt::NoFocus);
        // The mode serves as the button's id, by which UpdateMode finds it again.
        sources->addButton(radio, source.mode);
        // Qt emits clicked for the user's clicks but not for setChecked, so UpdateMode can check a
        // button without setting the source again.
        connect(radio, &QRadioButton::clicked, this, [this, mode = source.mode] { beats.SetSource(mode); });
        column->addWidget(radio);
    }
    column->addStretch();
    return column;
}

QWidget *CBPMWnd::NewSoundPage() {
    devices = NewAudioDeviceList(QAudio::AudioInput, {beats.AudioDeviceName(), [this](const QAudioDeviceInfo &device) {
                                                          beats.SetAudioDevice(device);
                                                          AnnounceOptions();  // effects listen to it too
                                                      }});
    devices->setFocusPolicy(Qt::NoFocus);  // it would take the letters that are triggers
    // With a minimum contents length, the longest device name no longer dictates the minimum width
    // of the list.
    devices->setMinimumContentsLength(1);
    level->SetRange(-kMostGain, kMostGain);
    connect(level, &CHSlider::sliderMoved, &beats, &CBeatControl::SetGain);
    levelRow = NewRow(Text::SoundLevel, level);
    spectrumRow = NewSpectrum();

    auto *page = new QWidget;
    QBoxLayout *column = NewBox(QBoxLayout::TopToBottom, page);
    column->addWidget(NewRow(Text::AudioInput, devices));
    column->addWidget(levelRow);
    column->addWidget(spectrumRow, 1);
    // While the spectrum row is visible its stretch factor claims the spare height; when it is
    // hidden, this spacer keeps the other rows at the top.
    column->addStretch();
    return page;
}

QWidget *CBPMWnd::NewSpectrum() {
    QLineEdit *low = NewHertzField(), *high = NewHertzField();
    auto *graph = new CSpectrograph(beats.spectrum);
    // The graph calls this while the user drags. The band goes to the beat control and the two
    // fields repeat the same numbers.
    graph->bandChanged = [this, low, high](int lowHz, int highHz) {
        beats.SetBand(lowHz, highHz);
        low->setText(QStringLiteral("%1 Hz").arg(lowHz));
        high->setText(QStringLiteral("%1 Hz").arg(highHz));
    };
    // Called once by hand, as no drag has happened yet: it fills the fields and hands over the
    // stored band.
    graph->bandChanged(GetOptions()->beat.lowHz, GetOptions()->beat.highHz);

    auto *fields = new QGridLayout;
    Form::AddRow(fields, "F Min", low);
    Form::AddRow(fields, "F Max", high);
    auto *row = new QWidget;
    QBoxLayout *box = NewBox(QBoxLayout::LeftToRight, row);
    box->addWidget(graph, 1);
    box->addLayout(fields);
    return row;
}

QWidget *CBPMWnd::NewManualPage() {
    // The lambdas below keep this reference into the options, so that object must stay in place as
    // long as the widgets can emit.
    auto &triggers = GetOptions()->beatTriggers;
    connect(tempo, &CHSlider::sliderMoved, &beats, &CBeatControl::SlideBpm);
    connect(tempo, &CHSlider::editTrigger, this,
            [&triggers] { GetMainWnd().Triggers().EditTriggerOnAlt(triggers.slider); });
    // A tap counts when the button goes down, not at the click, which would add the time it is
    // held to the beat. If the press was used to edit the trigger, no tap is counted.
    connect(tap, &QAbstractButton::pressed, this, [this, &triggers] {
        if (GetMainWnd().Triggers().EditTriggerOnAlt(triggers.tap)) {
            tap->setDown(false);  // the dialog has taken the release
        } else {
            beats.Tap();
        }
    });

    auto *page = new QWidget;
    QBoxLayout *column = NewBox(QBoxLayout::TopToBottom, page);
    column->addWidget(NewRow(Text::Bpm, tempo));
    column->addWidget(tap, 1);
    return page;
}

QWidget *CBPMWnd::NewMidiPage(CMidiInManager &midi) {
    auto *ports = new CMidiPortsWnd(midi);
    ports->SetEmptyNotice(Translate(Text::NoMidiInput));
    // Refresh and disabling belong together: boxes that a refresh brings in must be disabled too.
    // The lambda is copied into both connections below, which have the ports window as context and
    // so end with the pointer it holds.
    const auto showPorts = [ports] {
        ports->Refresh();
        for (QCheckBox *port : ports->findChildren<QCheckBox *>()) {
            port->setEnabled(false);  // they are opened in the options
        }
    };
    showPorts();
    connect(&beats, &CBeatControl::modeChanged, ports, [this, showPorts] {
        // The list is read again when its page comes up, and left alone for the other sources.
        if (beats.Source() == kBpmMidiClock) {
            showPorts();
        }
    });

    QPushButton *refresh = Form::PictureButton(Pic::Refresh, kRefreshSize);
    refresh->setFocusPolicy(Qt::NoFocus);
    connect(refresh, &QPushButton::clicked, ports, [&midi, showPorts] {
        // The devices are looked up first, so that showPorts lists the new result.
        midi.RefreshDevices();
        showPorts();
    });
    ports->Head().insertWidget(0, refresh);
    Form::Follow(ports, [ports, refresh] {
        ports->SetTitle(Translate(Text::SelectMidiInput));
        refresh->setToolTip(Translate(Text::Update));
    });
    return ports;
}

// Brings the widgets in line with the beat control and the stored options. For kBpmSpectrum, for
// example, the FFT button is checked, the sound page comes up, the level row hides and the
// spectrum row appears.
void CBPMWnd::UpdateMode() {
    const auto &settings = GetOptions()->beat;
    const BpmMode mode = beats.IsByHand() ? kBpmManual : beats.Source();
    sources->button(mode)->setChecked(true);
    for (const Source &source : kSources) {
        if (source.mode == mode) {
            pages->setCurrentIndex(source.page);
        }
    }
    levelRow->setVisible(mode != kBpmSpectrum);
    spectrumRow->setVisible(mode == kBpmSpectrum);
    // If the device isn't in the list, findText gives -1, which leaves the box without a
    // selection.
    devices->setCurrentIndex(devices->findText(beats.AudioDeviceName()));
    level->SetValue(settings.gain);
    // The limits are set before the value, so that the new tempo is not placed within the old
    // range.
    tempo->SetRange(settings.minBpm, settings.maxBpm);
    tempo->SetValue(settings.bpm);
    tap->SetLit(beats.Source() == kBpmTapped);
}
