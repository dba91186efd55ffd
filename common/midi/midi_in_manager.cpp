#include "common/midi/midi_in_manager.h"

CMidiInManager::CMidiInManager(MidiPortChoices &choices, QObject *parent, MidiSystem &midi)
    : QObject(parent),
      ports(
          choices, [&midi](QString *error) { return midi.Inputs(error); },
          [this, &midi](const QString &name, QString *error) { return midi.OpenInput(name, Receiver(), error); }) {}

CMidiInManager::~CMidiInManager() {
    CloseDevices();
}

MidiSystem::Receiver CMidiInManager::Receiver() {
    // Each port has its own decoder, which is used on that port's thread alone.
    return [this, decoder = std::make_shared<MidiDecoder>()](const std::vector<unsigned char> &message) {
        if (const auto event = decoder->Feed(message)) {
            QMetaObject::invokeMethod(
                this, [this, event] { Report(*event); }, Qt::QueuedConnection);
        }
    };
}

void CMidiInManager::Report(const MidiEvent &event) {
    const uchar channel = uchar(event.a), first = uchar(event.b), second = uchar(event.c);
    switch (event.kind) {
        case MidiEvent::NoteOn:
            return emit noteOn(channel, first, second);
        case MidiEvent::NoteOff:
            return emit noteOff(channel, first, second);
        case MidiEvent::PolyKey:
            return emit polyKeyPress(channel, first, second);
        case MidiEvent::Control:
            return emit controlChange(channel, first, second);
        case MidiEvent::Program:
            return emit programChange(channel, first);
        case MidiEvent::ChannelKey:
            return emit channelKeyPress(channel, first);
        case MidiEvent::Wheel:
            return emit pitchWheel(channel, event.b);
        case MidiEvent::TimeCode:
            return emit midiTimeCode(event.a, event.b, event.c, event.d);
        case MidiEvent::Beat:
            return emit timeClock();
    }
}
