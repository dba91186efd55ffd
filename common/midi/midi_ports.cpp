/*
 * Reaches the machine's ALSA ports through RtMidi and keeps which of them the user wants open.
 * RtMidiSystem lists ports by name and looks the name up again to open one; RtInput and RtOutput
 * own an open port until they are destroyed. RtMidi's exceptions end here as an error text or a
 * false, since MidiPortList doesn't catch them. A direction must be listed before one of its ports
 * can open, because the listing makes the object that Open searches.
 */
#include "common/midi/midi_ports.h"

#include <RtMidi.h>

#include <QDebug>
#include <QFile>
#include <QRegularExpression>

bool MidiPortChoices::IsWanted(const QString &name) const {
    // An unknown name has index -1, for which value() gives the default, as it does past the end
    // of the list. Both count as wanted.
    return open.value(names.indexOf(name), true);
}

void MidiPortChoices::Set(const QString &name, bool isOpen) {
    if (!names.contains(name)) {
        names << name;
    }
    // Names without a flag mean open, so the gap is filled with true before the one flag is
    // written. With names A and B and no flags, switching B off gives true, false.
    while (open.size() < names.size()) {
        open << true;
    }
    open[names.indexOf(name)] = isOpen;
}

void MidiPortChoices::Take(const std::vector<NamedSwitch> &switches) {
    for (const NamedSwitch &port : switches) {
        // Adds to what is known: names that aren't among the switches keep their flags.
        Set(port.name, port.on);
    }
}

std::vector<NamedSwitch> MidiPortChoices::Switches() const {
    std::vector<NamedSwitch> switches;
    for (const QString &name : names) {
        // Asked through IsWanted, as the list of flags may be shorter than the names.
        switches.push_back({name, IsWanted(name)});
    }
    return switches;
}

bool IsSameMidiPort(const QString &one, const QString &other) {
    // Cuts off a pair of numbers at the end, so "Keys 24:0" and "Keys 28:0" are the same port.
    static const QRegularExpression number(QStringLiteral(" \\d+:\\d+$"));
    return QString(one).remove(number) == QString(other).remove(number);
}

bool IsMidiLoop(const QString &name) {
    return name.startsWith(QLatin1String("Midi Through"));
}

namespace {

// All controllers show up here. Left to itself the library looks for a sound server too, and fills the terminal.
constexpr RtMidi::Api kApi = RtMidi::LINUX_ALSA;
constexpr char kSequencer[] = "/dev/snd/seq";

// Names also recognises the program's own ports by these, so the clients must be opened under the
// same texts.
constexpr char kInputClient[] = "RtMidi Input Client", kOutputClient[] = "RtMidi Output Client";

void Tell(QString *error, const RtMidiError &reason) {
    if (error) {
        *error = QString::fromStdString(reason.getMessage());
    }
}

class RtInput : public MidiInput {
public:
    RtInput(unsigned port, MidiSystem::Receiver to) : receiver(std::move(to)), midi(kApi, kInputClient) {
        // Drops system exclusive and active sensing but lets timing through, which RtMidi ignores
        // by default. Without it neither clock bytes nor quarter frames would reach the decoder.
        midi.ignoreTypes(true, false, true);
        // Set before the port opens, so the first message already finds its receiver. The callback
        // gets this as a plain pointer, so the object must stay where it was made.
        midi.setCallback([](double, std::vector<unsigned char> *message,
                            void *self) { static_cast<RtInput *>(self)->receiver(*message); },
                         this);
        midi.openPort(port, "RtMidi Input");
    }
    bool IsOpen() const { return midi.isPortOpen(); }

private:
    MidiSystem::Receiver receiver;
    RtMidiIn midi;  // last, so that it is closed first
};

class RtOutput : public MidiOutput {
public:
    explicit RtOutput(unsigned port) : midi(kApi, kOutputClient) { midi.openPort(port, "RtMidi Output"); }
    bool IsOpen() const { return midi.isPortOpen(); }
    bool Send(const std::vector<unsigned char> &message) override {
        // An exception would end the caller's loop over the open ports, and those after this one
        // would miss the message.
        try {
            midi.sendMessage(&message);
            return true;
        } catch (const RtMidiError &error) {
            qWarning() << "MIDI output:" << error.what();
            return false;
        }
    }

private:
    RtMidiOut midi;
};

/// Lists the ports with objects that are made at the first call.
class RtMidiSystem : public MidiSystem {
public:
    QStringList Inputs(QString *error) override { return Names(inputs, kInputClient, kOutputClient, error); }
    QStringList Outputs(QString *error) override { return Names(outputs, kOutputClient, kInputClient, error); }

    std::unique_ptr<MidiInput> OpenInput(const QString &name, Receiver receiver, QString *error) override {
        return Open(inputs, name, error, [&](unsigned port) { return std::make_unique<RtInput>(port, receiver); });
    }
    std::unique_ptr<MidiOutput> OpenOutput(const QString &name, QString *error) override {
        return Open(outputs, name, error, [](unsigned port) { return std::make_unique<RtOutput>(port); });
    }

private:
    /// The ports that this program opened itself are seen from the other direction; they are left out.
    template <typename Midi>
    static QStringList Names(std::unique_ptr<Midi> &midi, const char *client, const char *own, QString *error) {
        QStringList names;
        // Without the sequencer device the list is empty and error stays untouched, so the caller
        // sees a machine without ports and not a failure.
        if (!QFile::exists(kSequencer)) {
            return names;
        }
        try {
            // Kept for later calls, and needed by Open. When making it throws, it stays null and
            // the next listing tries again.
            if (!midi) {
                midi = std::make_unique<Midi>(kApi, client);
            }
            for (unsigned i = 0; i < midi->getPortCount(); ++i) {
                const QString name = QString::fromStdString(midi->getPortName(i));
                // An output that this program has open is listed among the inputs, and the
                // reverse; offering it would let the program connect to itself.
                if (!name.isEmpty() && !name.startsWith(own)) {
                    names << name;
                }
            }
        } catch (const RtMidiError &reason) {
            Tell(error, reason);
        }
        return names;
    }

    template <typename Midi, typename Make>
    static auto Open(std::unique_ptr<Midi> &midi, const QString &name, QString *error, Make make)
        -> decltype(make(0u)) {
        try {
            // Port numbers can shift when plugs come and go, so the name is looked up anew. With
            // no match, or before the first listing, the result is null and error is left as it
            // was.
            for (unsigned i = 0; midi && i < midi->getPortCount(); ++i) {
                if (QString::fromStdString(midi->getPortName(i)) == name) {
                    auto port = make(i);
                    // A port that isn't open after its constructor counts as failed, here without
                    // an error text.
                    return port->IsOpen() ? std::move(port) : nullptr;
                }
            }
        } catch (const RtMidiError &reason) {
            Tell(error, reason);
        }
        return nullptr;
    }

    std::unique_ptr<RtMidiIn> inputs;
    std::unique_ptr<RtMidiOut> outputs;
};

}  // namespace

MidiSystem &SystemMidi() {
    // Made at the first call and kept until the program ends, so the managers can hold a reference
    // to it.
    static RtMidiSystem midi;
    return midi;
}
