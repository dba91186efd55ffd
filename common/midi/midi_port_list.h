#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "common/midi/midi_ports.h"

/// The inputs or the outputs of the machine, each open or closed as the user chose. `Port` is `MidiInput` or
/// `MidiOutput`.
template <typename Port>
class MidiPortList {
public:
    using Names = std::function<QStringList(QString *error)>;
    using Open = std::function<std::unique_ptr<Port>(const QString &name, QString *error)>;

    MidiPortList(MidiPortChoices &choices, Names names, Open open)
        : choices(choices), names(std::move(names)), open(std::move(open)) {}

    /// Lists the ports anew and opens the wanted ones. New ports are wanted and join the choices. One that fails to
    /// open is told, and keeps no other one closed.
    bool OpenAll(QString *error) {
        CloseAll();
        QString reason;
        for (const QString &name : names(&reason)) {
            ports.push_back({name, nullptr});
        }
        enabled = reason.isEmpty() && !ports.empty();
        for (Entry &entry : ports) {
            if (choices.IsWanted(entry.name)) {
                entry.port = open(entry.name, &reason);
            }
            if (!choices.Knows(entry.name)) {
                choices.Set(entry.name, entry.port != nullptr);
            }
        }
        if (error) {
            *error = reason;
        }
        return reason.isEmpty();
    }

    void CloseAll() {
        ports.clear();
        enabled = false;
    }

    int Count() const { return int(ports.size()); }
    int CountNow() const { return names(nullptr).size(); }
    QString NameOf(int index) const { return Has(index) ? ports[size_t(index)].name : QString(); }
    bool IsOpen(int index) const { return Has(index) && ports[size_t(index)].port; }

    void SetOpen(int index, bool isWanted) {
        if (!enabled || !Has(index)) {
            return;
        }
        Entry &entry = ports[size_t(index)];
        if (!isWanted) {
            entry.port.reset();
        } else if (!entry.port) {
            entry.port = open(entry.name, nullptr);
        }
        choices.Set(entry.name, isWanted);
    }

    template <typename Visitor>
    void ForEachOpen(Visitor visit) {
        for (Entry &entry : ports) {
            if (entry.port) {
                visit(*entry.port);
            }
        }
    }

private:
    struct Entry {
        QString name;
        std::unique_ptr<Port> port;
    };

    bool Has(int index) const { return index >= 0 && index < Count(); }

    MidiPortChoices &choices;
    const Names names;
    const Open open;
    bool enabled = false;
    std::vector<Entry> ports;
};
