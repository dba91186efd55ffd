/*
 * Shows the MIDI input and output ports with the time code options below them. The managers catch
 * up with plugged devices before the port windows are made from them. The refresh buttons open
 * ports and redraw both windows, while Apply stores the time code choices and then applies the
 * chosen ports.
 */
#include "common/windows/options/links/midi_box.h"

#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/windows/devices/midi_opening.h"
#include "common/windows/devices/midi_ports_wnd.h"

namespace {

constexpr int kButtonSize = 24;
constexpr int kPortsHeight = 130;  // with their head

// Returns the manager, so that the update can run in the constructor's initializer list. The
// members are initialized in the order of their declaration, so midiIn and midiOut must stay
// declared ahead of inputs and outputs.
template <class Manager>
Manager &UpToDate(Manager &manager) {
    manager.FollowPlugs();
    return manager;
}

}  // namespace

CMidiBox::CMidiBox(CMidiInManager &in, CMidiOutManager &out, const TimeCodeChoices &timeCodeChoices,
                   const std::function<void()> &help)
    : midiIn(UpToDate(in)),
      midiOut(UpToDate(out)),
      timeCode(timeCodeChoices),
      inputs(new CMidiPortsWnd(midiIn)),
      outputs(new CMidiPortsWnd(midiOut)),
      timeCodeIn(Form::CheckBox("Midi Time Code In", timeCode.in)),
      timeCodeOut(Form::CheckBox("Midi Time Code Out :", timeCode.out)),
      rates(Form::List({"24 fps", "25 fps", "30 fps"}, timeCode.rate)) {
    inputs->SetEmptyNotice(Translate(Text::NoMidiInput));
    outputs->SetEmptyNotice(Translate(Text::NoMidiOutput));
    Form::Follow(this, [this] {
        inputs->SetTitle(Translate(Text::SelectMidiInput));
        outputs->SetTitle(Translate(Text::SelectMidiOutput));
    });
    auto *column = new QVBoxLayout;
    for (const auto &[ports, below] :
         {std::pair(inputs, Form::Row({timeCodeIn})), std::pair(outputs, Form::Row({timeCodeOut, rates, nullptr}))}) {
        AddHeadButtons(ports, help);
        ports->setMaximumHeight(kPortsHeight);
        column->addWidget(ports);
        column->addLayout(below);
    }
    Form::MakeGroup(this, Text::Midi, column);
}

void CMidiBox::AddHeadButtons(CMidiPortsWnd *ports, const std::function<void()> &help) {
    QPushButton *refresh = Form::PictureButton(Pic::Refresh, kButtonSize);
    Form::Follow(refresh, [refresh] { refresh->setToolTip(Translate(Text::Update)); });
    // Each window has its own button, but either one refreshes inputs and outputs together.
    connect(refresh, &QPushButton::clicked, this, &CMidiBox::RefreshMidi);
    ports->Head().insertWidget(0, refresh);
    if (help) {
        QPushButton *button = Form::PictureButton(Pic::Help, kButtonSize);
        connect(button, &QPushButton::clicked, this, help);
        ports->Head().addWidget(button);
    }
}

void CMidiBox::RefreshMidi() {
    // Comes first, so that the windows show the ports as they are after the opening.
    OpenMidiPorts(midiIn, midiOut, this);
    inputs->Refresh();
    outputs->Refresh();
}

void CMidiBox::Apply() {
    // `timeCode` is a const copy, but its members are references, so these assignments reach the
    // program's settings.
    timeCode.in = timeCodeIn->isChecked();
    timeCode.out = timeCodeOut->isChecked();
    // With no rate selected the index is -1; the stored rate then stays and the output manager
    // isn't told. Otherwise the index is the rate's number, such as 1 for 25 fps.
    if (rates->currentIndex() >= 0) {
        timeCode.rate = rates->currentIndex();
        midiOut.SetTimeCodeRate(timeCode.rate);
    }
    ApplyMidiPorts(*inputs, *outputs);
}
