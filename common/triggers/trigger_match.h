#pragma once

#include <optional>

#include "common/triggers/trigger_event.h"
#include "common/triggers/trigger_set.h"

TriggerEvent KeyEvent(TriggerEvent::Kind kind, int key, const QString &text);
TriggerEvent MidiEvent(int kind, int channel, int number, int value);
TriggerEvent TextEvent(const QString &text);
TriggerEvent DmxEvent(int universe, const quint8 *levels, int batch = 0);

// What an event from outside means for a control with triggers: here alone it is said what a press, a hold, a release
// and a level do. Nothing comes back when the event means nothing. DMX triggers react to changes: the first function
// that sees a new level uses it up.

/// True for a press or a level within the set's range, false for a release or a level outside.
std::optional<bool> GetTriggerState(CTriggerSet &set, const TriggerEvent &event);

/// For what starts, plays and stops.
struct PlayChange {
    bool isPress = false;  ///< as a click on its button would; else it is held, by a finger or a level
    bool mayStart = false, mayStop = false;
};
PlayChange GetPlayChange(CTriggerSet &set, const TriggerEvent &event);

/// Whether the event runs a command that only happens and has no state. Levels run it at the end of their range.
bool RunsCommand(CTriggerSet &set, const TriggerEvent &event);

/// Whether something that can be paused is to run now. A press starts it, and then pauses and resumes it in turn; a
/// level lets it run while it is up.
std::optional<bool> GetRunState(CTriggerSet &set, const TriggerEvent &event, bool runs);

/// What holding does to a switch.
enum class Hold {
    SwitchesOn,  ///< until it is let go, whatever the state was
    Inverts,
};
/// The new state of a switch: presses toggle it, levels set it.
std::optional<bool> GetSwitchState(CTriggerSet &set, const TriggerEvent &event, bool isOn, Hold hold);

enum class KeyLevel { Sets, Toggles };  // Toggles: back to 0 when the control has the set's value already

/// The new level of a control that goes from 0 to `highest`. A note always toggles.
std::optional<int> GetLevel(CTriggerSet &set, const TriggerEvent &event, int current, KeyLevel keys, int highest = 100);

/// A fader gives a share of the range; a press the tempo that was chosen for it.
std::optional<int> GetTempo(CTriggerSet &set, const TriggerEvent &event, int minBpm, int maxBpm);

/// The end of a press: it only lets go of what was held.
bool IsRelease(const TriggerEvent &event);
/// A controller or DMX input, as against a key, a note, a text or a button.
bool IsLevel(const TriggerEvent &event);
