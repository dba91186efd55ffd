#pragma once

#include <map>
#include <vector>

#include "common/midi/midi_decoder.h"

/// What fingers hold down on one MIDI port: keys, and buttons that send a controller's ends and nothing between. A
/// fader stays where it is without a hand.
class CHeldKeys {
public:
    void Take(const MidiEvent &event);
    /// The events that end all of it.
    std::vector<MidiEvent> LetGo();

private:
    struct Control {
        bool isFader = false;
        int value = 0;
    };
    using Place = std::pair<int, int>;  // channel and number

    std::map<Place, bool> notes;
    std::map<Place, Control> controls;
};
