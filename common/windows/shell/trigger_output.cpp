#include "common/windows/shell/trigger_output.h"

#include <algorithm>

#include "common/midi/midi_out_manager.h"
#include "common/serial/rs232_manager.h"
#include "common/triggers/trigger_set.h"

namespace {

constexpr int kHighestValue = 127;

const CMidiTrigger &OutputOf(const CTriggerSet &set) {
    return set.midiFeedBack ? set.midiIn : set.midiOut;
}

}  // namespace

void CTriggerOutput::SendTriggerOutput(const CTriggerSet &set, bool on) {
    const CMidiTrigger &output = OutputOf(set);
    if (output.kind == CMidiTrigger::Note) {
        midi.SendNote(output.channel, output.number, on ? std::max<int>(output.low, 1) : 0);  // 0 would end it
    } else if (output.kind == CMidiTrigger::Controller) {
        midi.SendControl(output.channel, output.number, on ? output.high : 0);
    } else if (output.kind == CMidiTrigger::ProgramChange && on) {
        midi.SendProgram(output.channel, output.number);
    }
    if (on && !set.rs232Out.isEmpty() && serial.IsOpen()) {
        serial.Write(set.rs232Out.toUtf8());
    }
}

void CTriggerOutput::SendTriggerValue(const CTriggerSet &set, int value, int minimum, int maximum) {
    const CMidiTrigger &output = OutputOf(set);
    const int steps = maximum - minimum;
    const bool isWhole = faderRange == FaderRange::Whole;
    const int low = isWhole ? 0 : output.low, high = isWhole ? kHighestValue : output.high;
    const int withoutWay = isWhole ? low : high;
    const int scaled =
        steps > 0 ? low + (std::clamp(value, minimum, maximum) - minimum) * (high - low) / steps : withoutWay;
    if (output.kind == CMidiTrigger::Note) {
        midi.SendNote(output.channel, output.number, scaled);
    } else if (output.kind == CMidiTrigger::Controller) {
        midi.SendControl(output.channel, output.number, scaled);
    }
}
