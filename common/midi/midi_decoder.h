#pragma once

#include <array>
#include <optional>
#include <vector>

struct MidiEvent {
    enum Kind { NoteOn, NoteOff, PolyKey, Control, Program, ChannelKey, Wheel, TimeCode, Beat };

    Kind kind = NoteOn;
    /// Channel events: channel from 0, then the values. Time code: hours, minutes, seconds, milliseconds.
    int a = 0, b = 0, c = 0, d = 0;
};

/// Turns the messages of one MIDI port into events. It counts the time code on between the quarter frames that carry
/// it, and the clock bytes that make a beat.
class MidiDecoder {
public:
    std::optional<MidiEvent> Feed(const std::vector<unsigned char> &message);

private:
    std::optional<MidiEvent> QuarterFrame(int data);
    void TakeTime();

    std::array<int, 8> pieces = {};
    int piecesInRow = 0;
    int rate = 0;   ///< frames per second, 0 until a whole time code arrived
    int frame = 0;  ///< since midnight
    int clocks = 0;
};
