/*
 * Opens MIDI inputs and turns what they send into Qt signals on the owner's thread. A port's
 * callback decodes on the port's thread and queues the event; the owner's thread then drops it if
 * it is an echo of what the program sent, or else notes what is held and reports it. Closing a
 * port queues one more call, which reports the release of what was still held. The order of the
 * queue keeps that release behind the port's last message.
 */
#include "common/midi/midi_in_manager.h"

#include <QScopedValueRollback>

#include "common/midi/held_keys.h"

namespace {

/// Tells its end, after which no message comes.
class CTellingInput : public MidiInput {
public:
    CTellingInput(std::unique_ptr<MidiInput> openPort, std::function<void()> whenClosed)
        : port(std::move(openPort)), closed(std::move(whenClosed)) {}
    ~CTellingInput() override {
        // The port goes first: once it is closed nothing more can be queued by it, so what
        // closed() queues comes last.
        port.reset();
        closed();
    }

private:
    std::unique_ptr<MidiInput> port;
    std::function<void()> closed;
};

}  // namespace

CMidiInManager::CMidiInManager(MidiPortChoices &choices, QObject *parent, MidiSystem &midi)
    : QObject(parent),
      ports(
          choices, [&midi](QString *error) { return midi.Inputs(error); },
          [this, &midi](const QString &name, QString *error) { return OpenPort(midi, name, error); }) {
    clock.start();
}

CMidiInManager::~CMidiInManager() {
    // Closing queues calls on this object, so it happens while the object is still whole. Qt
    // discards those calls when the object is gone.
    CloseDevices();
}

std::unique_ptr<MidiInput> CMidiInManager::OpenPort(MidiSystem &midi, const QString &name, QString *error) {
    // The decoder is used on the port's thread alone, what is held on the owner's.
    auto held = std::make_shared<CHeldKeys>();
    // The decoder is behind a shared pointer because copies of the callback have to go on with the
    // same state.
    const auto receive = [this, held, name, decoder = std::make_shared<MidiDecoder>()](const auto &message) {
        if (const auto event = decoder->Feed(message)) {
            // The time is read on the port's thread, when the message arrives, so waiting in the
            // queue doesn't distort it for the echo check.
            QMetaObject::invokeMethod(
                this,
                [this, event, held, name, ms = clock.elapsed()] {
                    if (!echoes[name].Take(*event, ms)) {
                        held->Take(*event);
                        Report(*event);
                    }
                },
                Qt::QueuedConnection);
        }
    };
    auto port = midi.OpenInput(name, receive, error);
    if (!port) {
        return nullptr;
    }
    // Forgets echoes expected from an earlier opening, and makes the entry through which Expect
    // reaches this input.
    echoes[name] = {};
    const auto letGo = [this, held] {  // after all that is on its way
        QMetaObject::invokeMethod(
            this,
            [this, held] {
                // Slots that are called directly can ask IsPortClosed during these reports; the
                // flag falls back when the block ends.
                const QScopedValueRollback<bool> closed(isPortClosed, true);
                for (const MidiEvent &event : held->LetGo()) {
                    Report(event);
                }
            },
            Qt::QueuedConnection);
    };
    return std::make_unique<CTellingInput>(std::move(port), letGo);
}

void CMidiInManager::Expect(const std::vector<unsigned char> &message, bool isForAll, bool isAnswer) {
    // A fresh decoder leaves the ports' own counts alone. It knows no time code rate, so a quarter
    // frame gives no event and no echo is expected for it.
    if (const auto event = MidiDecoder().Feed(message)) {
        for (auto &[name, input] : echoes) {
            // CMidiOutManager keeps answers out of the loop, so none can come back from there.
            if (!isAnswer || !IsMidiLoop(name)) {
                input.Expect(*event, isForAll, clock.elapsed());
            }
        }
    }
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
            // Taken from event.b, as the wheel goes down to -8192 and wouldn't fit into a uchar.
            return emit pitchWheel(channel, event.b);
        case MidiEvent::TimeCode:
            return emit midiTimeCode(event.a, event.b, event.c, event.d);
        case MidiEvent::Beat:
            return emit timeClock();
    }
}
