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

void CTriggerOutput::SendControl(const CMidiTrigger &output, int value) {
    known.erase({output.channel, output.number});
    midi.SendControl(output.channel, output.number, value);
}

void CTriggerOutput::SendLamp(const CMidiTrigger &output, bool on) {
    if (output.kind == CMidiTrigger::Note) {
        midi.SendNote(output.channel, output.number, on ? std::max<int>(output.low, 1) : 0);  // 0 would end it
    } else if (output.kind == CMidiTrigger::Controller) {
        SendControl(output, on ? output.high : 0);
    } else if (output.kind == CMidiTrigger::ProgramChange && on) {
        midi.SendProgram(output.channel, output.number);
    }
}

void CTriggerOutput::SendTriggerOutput(const CTriggerSet &set, bool on) {
    SendLamp(OutputOf(set), on);
    if (on && !set.rs232Out.isEmpty() && serial.IsOpen()) {
        serial.Write(set.rs232Out.toUtf8());
    }
}

void CTriggerOutput::SendTriggerFlash(const CTriggerSet &set) {
    SendTriggerOutput(set, true);
    QTimer::singleShot(kFlashMs, &midi, [this, output = OutputOf(set)] { SendLamp(output, false); });
}

void CTriggerOutput::SendTriggerValue(const CTriggerSet &set, int value, int minimum, int maximum) {
    const CMidiTrigger &output = OutputOf(set);
    const int steps = maximum - minimum;
    const bool isWhole = faderRange == FaderRange::Whole && !set.midiFeedBack;
    const int low = isWhole ? 0 : output.low, high = isWhole ? kHighestValue : output.high;
    const int withoutWay = isWhole ? low : high;
    // Rounded up, since what comes in is rounded down: so the value comes back the same.
    const int position = std::clamp(value, minimum, maximum) - minimum;
    const int scaled = steps > 0 ? low + (position * (high - low) + steps - 1) / steps : withoutWay;
    if (output.kind == CMidiTrigger::Note) {
        midi.SendNote(output.channel, output.number, scaled);
    } else if (output.kind == CMidiTrigger::Controller) {
        const auto hand = known.find({output.channel, output.number});
        if (hand == known.end() || PositionIn({low, high}, hand->second, steps) != position) {
            SendControl(output, scaled);
        } else {
            midi.KeepControl(output.channel, output.number, hand->second);
        }
    }
}
