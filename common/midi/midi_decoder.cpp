/*
 * Decodes one MIDI message per call. Channel messages are answered from their bytes alone; state
 * is kept only for time. QuarterFrame collects the eight pieces of a time code and lets TakeTime
 * turn them into a frame count, which it then moves on by itself and reports twice per eight
 * pieces. Clock bytes are counted into beats. As that state follows one stream, two ports can't
 * share a decoder.
 */
#include "common/midi/midi_decoder.h"

namespace {

constexpr int kClocksPerBeat = 24;

}  // namespace

std::optional<MidiEvent> MidiDecoder::Feed(const std::vector<unsigned char> &message) {
    if (message.empty()) {
        return {};
    }
    const int status = message[0];
    const int channel = status & 0x0F;
    const int type = status & 0xF0;
    // Two bytes for a quarter frame, program or channel pressure, one for the other system
    // messages, three for the rest. Anything shorter is dropped, so no index below runs past the
    // end.
    const size_t needed = status == 0xF1 || type == 0xC0 || type == 0xD0 ? 2 : type == 0xF0 ? 1 : 3;
    if (message.size() < needed) {
        return {};
    }
    const int first = needed > 1 ? message[1] & 0x7F : 0;
    const int second = needed > 2 ? message[2] & 0x7F : 0;
    switch (type) {
        case 0x80:
            return MidiEvent{MidiEvent::NoteOff, channel, first, second};
        case 0x90:
            // Velocity 0 ends a note, as MIDI lays down.
            return MidiEvent{second > 0 ? MidiEvent::NoteOn : MidiEvent::NoteOff, channel, first, second};
        case 0xA0:
            return MidiEvent{MidiEvent::PolyKey, channel, first, second};
        case 0xB0:
            return MidiEvent{MidiEvent::Control, channel, first, second};
        case 0xC0:
            return MidiEvent{MidiEvent::Program, channel, first};
        case 0xD0:
            return MidiEvent{MidiEvent::ChannelKey, channel, first};
        case 0xE0:
            // Two 7-bit halves, the low one first, moved to be centred on 0: the bytes 0 and 64
            // give 64 * 128 + 0 - 8192 = 0. The range is -8192 to 8191.
            return MidiEvent{MidiEvent::Wheel, channel, second * 128 + first - 8192};
        default:
            break;
    }
    switch (status) {
        case 0xF1:
            return QuarterFrame(first);
        case 0xF8:  // the first clock after a start is a beat
            clocks = (clocks + 1) % kClocksPerBeat;
            return clocks == 1 ? std::optional(MidiEvent{MidiEvent::Beat}) : std::nullopt;
        case 0xFA:
        case 0xFB:
        case 0xFC:
            clocks = 0;
            return {};
        default:
            return {};
    }
}

std::optional<MidiEvent> MidiDecoder::QuarterFrame(int data) {
    const int piece = data >> 4;
    std::optional<MidiEvent> event;
    // Four quarter frames last one frame, so pieces 0 and 4 each move the count on by one.
    if (piece % 4 == 0 && rate > 0) {
        frame++;
        const int seconds = frame / rate;
        event =
            MidiEvent{MidiEvent::TimeCode, seconds / 3600, seconds / 60 % 60, seconds % 60, frame % rate * 1000 / rate};
    }
    // A run starts at piece 0 and grows only while the next number follows. A gap or repeat stops
    // it until piece 0 comes again, so pieces of two times aren't mixed.
    piecesInRow = piece == 0 ? 1 : piece == piecesInRow ? piecesInRow + 1 : 0;
    pieces[size_t(piece)] = data & 0x0F;
    if (piecesInRow == 8) {
        TakeTime();
    }
    return event;
}

void MidiDecoder::TakeTime() {
    static constexpr int kRates[] = {24, 25, 30, 30, 0, 0, 0, 0};
    rate = kRates[pieces[7] >> 1];
    const int frames = pieces[0] + pieces[1] * 16;
    const int seconds = pieces[2] + pieces[3] * 16;
    const int minutes = pieces[4] + pieces[5] * 16;
    const int hours = pieces[6] + (pieces[7] & 1) * 16;
    // Rate numbers 4 to 7 give rate 0, which every frame number reaches, so they are refused here
    // too. Rate 0 keeps QuarterFrame silent until a valid time arrives.
    if (frames >= rate || seconds > 59 || minutes > 59) {
        rate = 0;
        return;
    }
    // The pieces take two frames, and they tell the time of the first one.
    frame = ((hours * 60 + minutes) * 60 + seconds) * rate + frames + 1;
}
