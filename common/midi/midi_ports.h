#pragma once

#include <QStringList>
#include <QVector>
#include <functional>
#include <memory>
#include <vector>

#include "common/files/settings_records.h"

/// Which ports the user wants open: all known names with one flag each. Belongs to the program's settings.
struct MidiPortChoices {
    QStringList names;
    QVector<bool> open;

    /// Empty flag lists and names without a flag mean "open".
    bool IsWanted(const QString &name) const;
    bool Knows(const QString &name) const { return names.contains(name); }
    void Set(const QString &name, bool isOpen);

    // From and for the settings.
    void Take(const std::vector<NamedSwitch> &switches);
    std::vector<NamedSwitch> Switches() const;
};

/// Whether two names are the same but for the number that the system gives to a port when it is plugged in.
bool IsSameMidiPort(const QString &one, const QString &other);
/// The system's own loop, in which all programs hear each other.
bool IsMidiLoop(const QString &name);

/// An open port; closed by its destruction. No message arrives after that.
class MidiInput {
public:
    virtual ~MidiInput() = default;
};

class MidiOutput {
public:
    virtual ~MidiOutput() = default;
    /// False when the port is gone.
    virtual bool Send(const std::vector<unsigned char> &message) = 0;
};

/// The MIDI ports of the machine. Nothing throws: a machine without MIDI has no ports, and what goes wrong on one that
/// has is told in `error`.
class MidiSystem {
public:
    /// Called on a thread of the MIDI system.
    using Receiver = std::function<void(const std::vector<unsigned char> &)>;

    virtual ~MidiSystem() = default;
    virtual QStringList Inputs(QString *error = nullptr) = 0;
    virtual QStringList Outputs(QString *error = nullptr) = 0;
    /// Null when the port is gone or doesn't open.
    virtual std::unique_ptr<MidiInput> OpenInput(const QString &name, Receiver receiver, QString *error) = 0;
    virtual std::unique_ptr<MidiOutput> OpenOutput(const QString &name, QString *error) = 0;
};

/// The real one.
MidiSystem &SystemMidi();
