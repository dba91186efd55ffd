/*
 * Sends notes, controls, programs and time code to the open outputs. Notes and controls pass
 * through Show, which keeps the last value of each, and OpenPort plays these values to a port that
 * opens. The signal sent() is emitted before a port gets the message, so a directly connected
 * listener knows of it before an echo can return. Time code goes out in halves, with the state
 * between two calls kept in isSecondHalf and pieces.
 */
#include "common/midi/midi_out_manager.h"

#include <algorithm>

CMidiOutManager::CMidiOutManager(MidiPortChoices &choices, QObject *parent, MidiSystem &midi)
    : QObject(parent),
      ports(
          choices, [&midi](QString *error) { return midi.Outputs(error); },
          [this, &midi](const QString &name, QString *error) { return OpenPort(midi, name, error); }) {}

std::unique_ptr<MidiOutput> CMidiOutManager::OpenPort(MidiSystem &midi, const QString &name, QString *error) {
    auto port = midi.OpenOutput(name, error);
    if (port && !IsMidiLoop(name)) {
        // The map is sorted by status and number, so notes (0x90 to 0x9F) come before controls
        // (0xB0 to 0xBF), whatever the order in which they were sent.
        for (const auto &[place, value] : shown) {
            const Message message = {place.first, place.second, value};
            emit sent(message, false, true);
            port->Send(message);
        }
    }
    return port;
}

void CMidiOutManager::Send(const Message &message, bool isAnswer) {
    emit sent(message, true, isAnswer);
    ports.ForEachOpen([&message, isAnswer](const QString &name, MidiOutput &port) {
        if (!isAnswer || !IsMidiLoop(name)) {
            port.Send(message);
        }
    });
}

void CMidiOutManager::Show(const Message &message, bool isAnswer) {
    // Velocity 0 is kept as well, so a port that opens later hears that the note is off. The
    // message must have three bytes.
    shown[{message[0], message[1]}] = message[2];
    Send(message, isAnswer);
}

namespace {

unsigned char Status(int type, int channel) {
    // The limit keeps the channel out of the type's bits: 0x90 with channel 20 gives 0x9F.
    return (unsigned char)(type | std::clamp(channel, 0, 15));
}

unsigned char Value(int value) {
    return (unsigned char)std::clamp(value, 0, 127);
}

}  // namespace

void CMidiOutManager::SendNote(int channel, int note, int velocity, bool isAnswer) {
    Show({Status(0x90, channel), Value(note), Value(velocity)}, isAnswer);
}

void CMidiOutManager::SendControl(int channel, int control, int value, bool isAnswer) {
    Show({Status(0xB0, channel), Value(control), Value(value)}, isAnswer);
}

void CMidiOutManager::KeepControl(int channel, int control, int value) {
    // The same key as in SendControl, so the next value sent replaces this one.
    shown[{Status(0xB0, channel), Value(control)}] = Value(value);
}

void CMidiOutManager::SendProgram(int channel, int program, bool isAnswer) {
    // Goes past Show, which needs a third byte; a port that opens later isn't told the program.
    Send({Status(0xC0, channel), Value(program)}, isAnswer);
}

void CMidiOutManager::SendTimeCode(int positionMs) {
    // The time is taken for the first half only. The second half ignores positionMs and sends the
    // rest of the same time, as all eight pieces must tell one time.
    if (!isSecondHalf) {
        const int rate = TimeCodeRate(rateCode);
        // The rate as the message carries it: 30 frames go out as 3, which MidiDecoder reads back
        // as 30.
        const int wireRate = rateCode == 0 ? 0 : rateCode == 1 ? 1 : 3;
        const int position = std::max(positionMs, 0);
        const int frames = position % 1000 * rate / 1000;
        const int seconds = position / 1000 % 60, minutes = position / 60000 % 60, hours = position / 3600000 % 24;
        // At 25 frames, 3661500 ms is 1:01:01 and frame 500 * 25 / 1000 = 12, so the pieces are
        // 12, 0, 1, 0, 1, 0, 1, 2. The last one holds the rate above the top bit of the hours.
        pieces = {frames & 15,  frames >> 4,  seconds & 15, seconds >> 4,
                  minutes & 15, minutes >> 4, hours & 15,   hours >> 4 | wireRate << 1};
    }
    for (int piece = isSecondHalf ? 4 : 0, end = piece + 4; piece < end; ++piece) {
        Send({0xF1, (unsigned char)(piece << 4 | pieces[size_t(piece)])});
    }
    isSecondHalf = !isSecondHalf;
}
