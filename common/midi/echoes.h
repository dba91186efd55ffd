#pragma once

#include <vector>

#include "common/midi/midi_decoder.h"

/// Tells the program's own messages from those of a hand on one input: some controllers, and the system's own loop,
/// return at once all that they get. An input that didn't return the last ones isn't such a loop, and a hand may press
/// there as fast as it can.
class CEchoes {
public:
    /// `isForAll`: it goes to all outputs, so a loop would return it.
    void Expect(const MidiEvent &event, bool isForAll, qint64 ms);
    /// Whether the program has sent this itself. Each message returns once.
    bool Take(const MidiEvent &event, qint64 ms);

private:
    struct Sent {
        MidiEvent event;
        bool isForAll;
        qint64 ms;
    };

    void GiveUp(qint64 beforeMs);

    std::vector<Sent> sent;
    int habit = 0;  // above 0 it returns what it gets, below it doesn't
};
