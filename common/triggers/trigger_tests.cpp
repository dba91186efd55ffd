/*
 * Works out what a DMX level or a MIDI value does to a trigger: an on or off state, or a position
 * on a scale of 255 or 100. Each DMX function asks TakeNewLevel first, which stores the level in
 * the trigger, so a change is reported once, to whichever function asks first. The MIDI functions
 * keep no state. The result parameter counts only when true comes back.
 */
#include "common/triggers/trigger_tests.h"

namespace {

/// The one place that reads a level. True when the trigger's channel has changed since the last time.
bool TakeNewLevel(CDmxTrigger &trigger, const DmxInput &input, int &level) {
    if (trigger.kind <= 0 || trigger.universe != input.universe || !input.levels) {
        return false;
    }
    // The channel indexes the levels next, so one beyond the input's count has to stop here.
    if (trigger.channel < 0 || trigger.channel >= input.channelCount) {
        return false;
    }
    const quint8 now = input.levels[trigger.channel];
    if (now == trigger.lastLevel) {
        return false;
    }
    trigger.lastLevel = now;
    level = now;
    return true;
}

/// The position of a value between two others, on a scale from 0; 0 below and the whole scale above them.
int Position(int value, int low, int high, int scale) {
    if (value <= low) {
        return 0;
    }
    // The division is reached only with low < value < high, so it never divides by 0. From 50 to
    // 100 on a scale of 255, 75 gives 25 * 255 / 50 = 127.
    return value >= high ? scale : (value - low) * scale / (high - low);
}

bool GetDmxPosition(CDmxTrigger &trigger, const DmxInput &input, int scale, int &position) {
    int level = 0;
    if (!TakeNewLevel(trigger, input, level)) {
        return false;
    }
    if (trigger.kind == CDmxTrigger::Level) {
        // The threshold itself still gives 0: from 127 on a scale of 100, 191 gives 64 * 100 / 128
        // = 50.
        position = Position(level, trigger.level, 255, scale);
    } else if (trigger.kind == CDmxTrigger::Scale) {
        position = Position(level, trigger.low, trigger.high, scale);
    }
    return true;
}

bool GetMidiPosition(const CMidiTrigger &trigger, int value, int current, int onValue, int scale, int &position) {
    switch (trigger.kind) {
        case CMidiTrigger::Note:
            if (value != 1) {
                return false;
            }
            // A toggle: with an onValue of 80, a current 80 gives 0 and a current 30 gives 80.
            // onValue isn't scaled, so it has to be on the caller's scale already.
            position = current == onValue ? 0 : onValue;
            return true;
        case CMidiTrigger::Controller:
            position = Position(value, trigger.low, trigger.high, scale);
            return true;
        default:
            return trigger.kind > CMidiTrigger::ProgramChange;
    }
}

}  // namespace

bool TestDmxTrigger(CDmxTrigger &trigger, const DmxInput &input, bool &on) {
    int level = 0;
    if (!TakeNewLevel(trigger, input, level)) {
        return false;
    }
    if (trigger.kind == CDmxTrigger::Level) {
        on = level >= trigger.level;
    } else if (trigger.kind == CDmxTrigger::Scale) {
        on = trigger.low <= level && level <= trigger.high;
    }
    return true;
}

bool TestDmxCommandTrigger(CDmxTrigger &trigger, const DmxInput &input, bool &on) {
    int level = 0;
    if (!TakeNewLevel(trigger, input, level)) {
        return false;
    }
    if (trigger.kind == CDmxTrigger::Level) {
        // Only the exact level counts, so with 200 set, 199 and 201 both give off.
        on = level == trigger.level;
    } else if (trigger.kind == CDmxTrigger::Scale) {
        on = level == trigger.high;
    }
    return true;
}

bool GetDmxTriggerLevel(CDmxTrigger &trigger, const DmxInput &input, int &level) {
    return GetDmxPosition(trigger, input, 255, level);
}

bool GetDmxTriggerPercent(CDmxTrigger &trigger, const DmxInput &input, int &percent) {
    return GetDmxPosition(trigger, input, 100, percent);
}

bool TestMidiTrigger(const CMidiTrigger &trigger, int value, bool &on) {
    if (trigger.kind <= 0 || trigger.kind == CMidiTrigger::ProgramChange) {
        return false;
    }
    if (trigger.kind == CMidiTrigger::Note) {
        on = value > 0;
    } else if (trigger.kind == CMidiTrigger::Controller) {
        on = trigger.low <= value && value <= trigger.high;
    }
    return true;
}

bool TestMidiCommandTrigger(const CMidiTrigger &trigger, int value, bool &on) {
    if (trigger.kind <= 0 || trigger.kind == CMidiTrigger::ProgramChange) {
        return false;
    }
    if (trigger.kind == CMidiTrigger::Note) {
        on = value > 0;
    } else if (trigger.kind == CMidiTrigger::Controller) {
        // Only the two ends count: from 64 to 127, a value of 100 gives off.
        on = value == trigger.low || value == trigger.high;
    }
    return true;
}

bool GetMidiTriggerLevel(const CMidiTrigger &trigger, int value, int current, int onValue, int &level) {
    return GetMidiPosition(trigger, value, current, onValue, 255, level);
}

bool GetMidiTriggerPercent(const CMidiTrigger &trigger, int value, int current, int onValue, int &percent) {
    return GetMidiPosition(trigger, value, current, onValue, 100, percent);
}
