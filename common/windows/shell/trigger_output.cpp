/*
 * Answers a control's state on MIDI and serial outputs. Lamps, flashes and fader values all pick
 * their address by OutputOf, and what goes to a controller passes through SendControl. The map of
 * known hand positions links both directions: incoming controller values fill it, sending to that
 * controller clears its entry, and SendTriggerValue looks there before it moves a fader.
 */
#include "common/windows/shell/trigger_output.h"

#include <QTimer>
#include <algorithm>

#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"
#include "common/serial/rs232_manager.h"
#include "common/triggers/trigger_match.h"

namespace {

constexpr int kHighestValue = 127;
constexpr int kFlashMs = 150;

// With feedback the answer goes back to the address that the trigger came from.
const CMidiTrigger &OutputOf(const CTriggerSet &set) {
    return set.midiFeedBack ? set.midiIn : set.midiOut;
}

}  // namespace

CTriggerOutput::CTriggerOutput(CMidiInManager &midiIn, CMidiOutManager &midi, CRS232Manager &serial,
                               FaderRange faderRange)
    : midi(midi), serial(serial), faderRange(faderRange) {
    QObject::connect(&midiIn, &CMidiInManager::controlChange, &midi, [this](int channel, int number, int value) {
        known[{channel, number}] = value;
    });
    QObject::connect(&midi, &CMidiOutManager::sent, &midiIn, &CMidiInManager::Expect);
}

void CTriggerOutput::SendControl(const CTriggerSet &set, int value) {
    const CMidiTrigger &output = OutputOf(set);
    // From here on the controller stands where the program put it, so the hand's old value must no
    // longer hold back a later one.
    known.erase({output.channel, output.number});
    midi.SendControl(output.channel, output.number, value, set.midiFeedBack);
}

void CTriggerOutput::SendLamp(const CTriggerSet &set, bool on) {
    const CMidiTrigger &output = OutputOf(set);
    if (output.kind == CMidiTrigger::Note) {
        const int velocity = on ? std::max<int>(output.low, 1) : 0;  // 0 would end it
        midi.SendNote(output.channel, output.number, velocity, set.midiFeedBack);
    } else if (output.kind == CMidiTrigger::Controller) {
        // Off is 0 and not the low end of the range.
        SendControl(set, on ? output.high : 0);
    } else if (output.kind == CMidiTrigger::ProgramChange && on) {
        midi.SendProgram(output.channel, output.number, set.midiFeedBack);
    }
}

void CTriggerOutput::SendTriggerOutput(const CTriggerSet &set, bool on) {
    SendLamp(set, on);
    if (on && !set.rs232Out.isEmpty() && serial.IsOpen()) {
        serial.Write(set.rs232Out.toUtf8());
    }
}

void CTriggerOutput::SendTriggerFlash(const CTriggerSet &set) {
    SendTriggerOutput(set, true);
    // The set is captured by value, since it may be edited or gone when the time is up. Only the
    // lamp is ended; the serial text goes out once.
    QTimer::singleShot(kFlashMs, &midi, [this, set] { SendLamp(set, false); });
}

void CTriggerOutput::SendTriggerValue(const CTriggerSet &set, int value, int minimum, int maximum) {
    const CMidiTrigger &output = OutputOf(set);
    const int steps = maximum - minimum;
    const bool isWhole = faderRange == FaderRange::Whole && !set.midiFeedBack;
    const int low = isWhole ? 0 : output.low, high = isWhole ? kHighestValue : output.high;
    // Used when minimum and maximum are equal, where the division below would be by zero.
    const int withoutWay = isWhole ? low : high;
    // Rounded up, since what comes in is rounded down: so the value comes back the same.
    const int position = std::clamp(value, minimum, maximum) - minimum;
    // For example, position 50 of 100 steps over 0 to 127 gives (6350 + 99) / 100 = 64, and 64 *
    // 100 / 127 rounded down is 50 again.
    const int scaled = steps > 0 ? low + (position * (high - low) + steps - 1) / steps : withoutWay;
    if (output.kind == CMidiTrigger::Note) {
        midi.SendNote(output.channel, output.number, scaled, set.midiFeedBack);
    } else if (output.kind == CMidiTrigger::Controller) {
        const auto hand = known.find({output.channel, output.number});
        // Several controller values can mean one position: of 20 steps over 0 to 127, both 70 and
        // 72 are step 11. A hand resting at 72 is left there instead of being pulled to 70.
        if (hand == known.end() || PositionIn({low, high}, hand->second, steps) != position) {
            SendControl(set, scaled);
        } else {
            midi.KeepControl(output.channel, output.number, hand->second);
        }
    }
}
