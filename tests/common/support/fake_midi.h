#pragma once

#include <map>

#include "common/midi/midi_ports.h"

using Bytes = std::vector<unsigned char>;

/// Two ports in each direction; the second input is broken.
class FakeMidi : public MidiSystem {
public:
    QStringList Inputs(QString *error) override { return Names(error); }
    QStringList Outputs(QString *error) override { return Names(error); }
    std::unique_ptr<MidiInput> OpenInput(const QString &name, Receiver receiver, QString *reason) override {
        if (name == "Broken") {
            if (reason && !complaint.isEmpty()) {
                *reason = complaint;
            }
            return nullptr;
        }
        receivers[name] = receiver;
        return std::make_unique<MidiInput>();
    }
    std::unique_ptr<MidiOutput> OpenOutput(const QString &name, QString *) override {
        return std::make_unique<Output>(sent[name]);
    }

    QStringList names = {"Keys", "Broken", "Pads"};
    QString error, complaint;  ///< of the lists, and of the broken input
    std::map<QString, Receiver> receivers;
    std::map<QString, std::vector<Bytes>> sent;

private:
    struct Output : MidiOutput {
        explicit Output(std::vector<Bytes> &to) : to(to) {}
        bool Send(const Bytes &message) override {
            to.push_back(message);
            return true;
        }
        std::vector<Bytes> &to;
    };

    QStringList Names(QString *reason) {
        if (reason) {
            *reason = error;
        }
        return names;
    }
};
