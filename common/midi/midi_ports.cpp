#include "common/midi/midi_ports.h"

#include <RtMidi.h>

#include <QDebug>

bool MidiPortChoices::IsWanted(const QString &name) const {
    return open.value(names.indexOf(name), true);
}

void MidiPortChoices::Set(const QString &name, bool isOpen) {
    if (!names.contains(name)) {
        names << name;
    }
    while (open.size() < names.size()) {
        open << true;
    }
    open[names.indexOf(name)] = isOpen;
}

namespace {

constexpr char kInputClient[] = "RtMidi Input Client", kOutputClient[] = "RtMidi Output Client";

class RtInput : public MidiInput {
public:
    RtInput(unsigned port, MidiSystem::Receiver to) : receiver(std::move(to)), midi(RtMidi::UNSPECIFIED, kInputClient) {
        midi.ignoreTypes(true, false, true);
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
    explicit RtOutput(unsigned port) : midi(RtMidi::UNSPECIFIED, kOutputClient) {
        midi.openPort(port, "RtMidi Output");
    }
    bool IsOpen() const { return midi.isPortOpen(); }
    bool Send(const std::vector<unsigned char> &message) override {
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

/// Counts the ports with an object that is made at the first call.
class RtMidiSystem : public MidiSystem {
public:
    QStringList Inputs(QString *error) override {
        return Names(inputs, error, inputIndexes, kOutputClient,
                     [] { return std::make_unique<RtMidiIn>(RtMidi::UNSPECIFIED, kInputClient); });
    }
    QStringList Outputs(QString *error) override {
        return Names(outputs, error, outputIndexes, kInputClient,
                     [] { return std::make_unique<RtMidiOut>(RtMidi::UNSPECIFIED, kOutputClient); });
    }
    std::unique_ptr<MidiInput> OpenInput(int index, Receiver receiver) override {
        return Open(index, inputIndexes, [&](unsigned port) { return std::make_unique<RtInput>(port, receiver); });
    }
    std::unique_ptr<MidiOutput> OpenOutput(int index) override {
        return Open(index, outputIndexes, [](unsigned port) { return std::make_unique<RtOutput>(port); });
    }

private:
    /// The ports that this program opened itself are seen by the other direction; they are left out.
    template <typename Midi, typename Make>
    static QStringList Names(std::unique_ptr<Midi> &midi, QString *error, QVector<unsigned> &indexes, const char *own,
                             Make make) {
        indexes.clear();
        if (!midi) {
            try {
                midi = make();
            } catch (const RtMidiError &reason) {
                qInfo() << "This machine has no MIDI:" << reason.what();
                return {};
            }
        }
        QStringList names;
        try {
            for (unsigned i = 0; i < midi->getPortCount(); i++) {
                const QString name = QString::fromStdString(midi->getPortName(i));
                if (!name.startsWith(own)) {
                    names << name;
                    indexes << i;
                }
            }
        } catch (const RtMidiError &reason) {
            if (error) {
                *error = QString::fromStdString(reason.getMessage());
            }
        }
        return names;
    }

    template <typename Make>
    static auto Open(int index, const QVector<unsigned> &indexes, Make make) -> decltype(make(0u)) {
        if (index < 0 || index >= indexes.size()) {
            return nullptr;
        }
        try {
            auto port = make(indexes[index]);
            return port->IsOpen() ? std::move(port) : nullptr;
        } catch (const RtMidiError &reason) {
            qWarning() << "MIDI port" << index << "doesn't open:" << reason.what();
            return nullptr;
        }
    }

    std::unique_ptr<RtMidiIn> inputs;
    std::unique_ptr<RtMidiOut> outputs;
    QVector<unsigned> inputIndexes, outputIndexes;
};

}  // namespace

MidiSystem &SystemMidi() {
    static RtMidiSystem midi;
    return midi;
}
