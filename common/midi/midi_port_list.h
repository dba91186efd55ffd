#pragma once

#include <algorithm>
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
        return Follow(error);
    }

    /// The same for what has changed since: closes what was unplugged, and opens what has come or returned. A port that
    /// is gone keeps its place.
    bool Follow(QString *error) {
        QString reason;
        const QStringList present = names(&reason);
        hasError = !reason.isEmpty();
        if (!hasError) {
            for (Entry &entry : ports) {
                entry.isHere = present.contains(entry.name);
                if (!entry.isHere) {
                    entry.port.reset();
                }
            }
            for (const QString &name : present) {
                Use(PlaceOf(name), &reason);
            }
        }
        if (error) {
            *error = reason;
        }
        return reason.isEmpty();
    }

    void CloseAll() { ports.clear(); }

    int Count() const { return int(ports.size()); }
    QString NameOf(int index) const { return Has(index) ? ports[size_t(index)].name : QString(); }
    bool IsHere(int index) const { return Has(index) && ports[size_t(index)].isHere; }
    bool IsOpen(int index) const { return Has(index) && ports[size_t(index)].port; }
    bool IsWanted(int index) const { return Has(index) && choices.IsWanted(ports[size_t(index)].name); }
    /// A wanted port is gone or doesn't open, or the MIDI system itself fails.
    bool HasFailed() const {
        return hasError || std::any_of(ports.begin(), ports.end(), [this](const Entry &entry) {
                   return !entry.port && choices.IsWanted(entry.name);
               });
    }

    void SetOpen(int index, bool isWanted) {
        if (!Has(index)) {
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
                visit(entry.name, *entry.port);
            }
        }
    }

private:
    struct Entry {
        QString name;
        bool isHere;
        std::unique_ptr<Port> port;
    };

    bool Has(int index) const { return index >= 0 && index < Count(); }

    Entry &PlaceOf(const QString &name) {
        const auto find = [this](auto matches) { return std::find_if(ports.begin(), ports.end(), matches); };
        auto place = find([&name](const Entry &entry) { return entry.name == name; });
        if (place == ports.end()) {  // the system may have given a new number to what returns
            place = find([&name](const Entry &entry) { return !entry.isHere && IsSameMidiPort(entry.name, name); });
            if (place == ports.end()) {
                return ports.emplace_back(Entry{name, true, nullptr});
            }
            choices.Set(name, choices.IsWanted(place->name));
            place->name = name;
        }
        place->isHere = true;
        return *place;
    }

    void Use(Entry &entry, QString *error) {
        if (!entry.port && choices.IsWanted(entry.name)) {
            entry.port = open(entry.name, error);
        }
        if (!choices.Knows(entry.name)) {
            choices.Set(entry.name, entry.port != nullptr);
        }
    }

    MidiPortChoices &choices;
    const Names names;
    const Open open;
    bool hasError = false;
    std::vector<Entry> ports;
};
