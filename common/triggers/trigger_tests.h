#pragma once

#include "common/triggers/trigger_set.h"

// What an incoming DMX level or MIDI message does to a trigger. All functions return true when they have a result, and
// leave it alone otherwise. They never allocate, and a trigger that names a channel or universe without input is
// ignored.

/// The levels that came in on one universe. Without levels, nothing fires.
struct DmxInput {
    /// Counted from 0.
    int universe = 0;
    const quint8 *levels = nullptr;
    int channelCount = 512;
};

// DMX triggers react to changes: each new level is reported once, by the function that sees it first.

/// Whether the trigger turns its control on or off.
bool TestDmxTrigger(CDmxTrigger &trigger, const DmxInput &input, bool &on);
/// Whether the level is exactly the one that fires a command.
bool TestDmxCommandTrigger(CDmxTrigger &trigger, const DmxInput &input, bool &on);
/// The position within the trigger's range, from 0 to 255.
bool GetDmxTriggerLevel(CDmxTrigger &trigger, const DmxInput &input, int &level);
/// The position within the trigger's range, from 0 to 100.
bool GetDmxTriggerPercent(CDmxTrigger &trigger, const DmxInput &input, int &percent);

// The caller compares the channel and number of a MIDI message. The value is 1 for a note that starts, 0 for one that
// ends, the value of a controller, and -1 for a program change.

bool TestMidiTrigger(const CMidiTrigger &trigger, int value, bool &on);
bool TestMidiCommandTrigger(const CMidiTrigger &trigger, int value, bool &on);
/// A controller gives 0 to 255; a note that starts gives onValue, or 0 when the current level is already there.
bool GetMidiTriggerLevel(const CMidiTrigger &trigger, int value, int current, int onValue, int &level);
/// The same from 0 to 100.
bool GetMidiTriggerPercent(const CMidiTrigger &trigger, int value, int current, int onValue, int &percent);
