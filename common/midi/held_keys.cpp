/*
 * Keeps the latest state of keys and controllers by channel and number, and turns it into the
 * events that release them. Take records what comes in; LetGo builds the list and empties both
 * maps, so a second call right after it returns nothing.
 */
#include "common/midi/held_keys.h"

#include <utility>

namespace {

constexpr int kPressed = 127;

}  // namespace

void CHeldKeys::Take(const MidiEvent &event) {
    const Place place(event.a, event.b);
    if (event.kind == MidiEvent::NoteOn || event.kind == MidiEvent::NoteOff) {
        notes[place] = event.kind == MidiEvent::NoteOn;
    } else if (event.kind == MidiEvent::Control) {
        Control &control = controls[place];
        // One value between the ends marks a fader until the next LetGo: 127, 64, 127 is left
        // alone, while 0, 127 is released with a 0.
        control.isFader |= event.c != 0 && event.c != kPressed;
        control.value = event.c;
    }
}

std::vector<MidiEvent> CHeldKeys::LetGo() {
    std::vector<MidiEvent> events;
    // The loop runs over the old map, which lives until its end, while notes is empty already.
    for (const auto &[place, isHeld] : std::exchange(notes, {})) {
        if (isHeld) {
            events.push_back({MidiEvent::NoteOff, place.first, place.second});
        }
    }
    for (const auto &[place, control] : std::exchange(controls, {})) {
        if (!control.isFader && control.value == kPressed) {
            events.push_back({MidiEvent::Control, place.first, place.second, 0});
        }
    }
    return events;
}
