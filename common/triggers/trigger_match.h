#pragma once

#include <climits>
#include <optional>

#include "common/triggers/trigger_event.h"
#include "common/triggers/trigger_set.h"

TriggerEvent KeyEvent(TriggerEvent::Kind kind, int key, const QString &text);
/// The first message of a controller; CFaderMemory knows the next ones.
TriggerEvent MidiEvent(int kind, int channel, int number, int value);
TriggerEvent TextEvent(const QString &text);
/// For those that may start nothing at the moment, as under an editor: it still ends what was held.
TriggerEvent EndOf(const TriggerEvent &event);

// What an event from outside means for a control with triggers: here alone it is said what a press, a hold, a release
// and a level do. Nothing comes back when the event means nothing. For commands, a fader is pressed when it enters the
// range of the set and let go when it leaves it. What plays and what is switched follows each of its messages: on
// inside the range, off outside, whoever has switched it before. A button that sends levels is such a fader.

/// True for a press, false for a release.
std::optional<bool> GetTriggerState(const CTriggerSet &set, const TriggerEvent &event);

/// For what only happens and has no state: whether it is pressed.
bool RunsCommand(const CTriggerSet &set, const TriggerEvent &event);

// The set remembers who holds what it drives: it ends when the last one lets go.
bool HasHolder(const CTriggerSet &set);
/// A click has started it: levels that held it before don't any more.
void TakeFromLevels(CTriggerSet &set);

/// For what starts, plays and stops.
struct PlayChange {
    bool isPress = false;  ///< as a click on its button would; else it is held, by a finger or a level
    bool mayStart = false, mayStop = false;
};
PlayChange GetPlayChange(CTriggerSet &set, const TriggerEvent &event, bool plays);

/// Whether something that can be paused is to run now. A press starts it, and then pauses and resumes it in turn; a
/// level lets it run while it is up.
std::optional<bool> GetRunState(CTriggerSet &set, const TriggerEvent &event, bool runs);

/// What holding does to a switch.
enum class Hold {
    SwitchesOn,  ///< until it is let go, whatever the state was
    Always,      ///< the same, also when the set doesn't ask for it
    Inverts,
};
/// The new state of a switch: presses toggle it, levels set it.
std::optional<bool> GetSwitchState(CTriggerSet &set, const TriggerEvent &event, bool isOn, Hold hold);

enum class KeyLevel { Sets, Toggles };  // Toggles: back to 0 when the control has the set's value already

/// Where a control stands of which nobody knows it, or that is on its way by itself.
constexpr int kUnknownLevel = -1, kMovingLevel = INT_MAX;

/// The new level of a control that goes from 0 to `highest`. A note always toggles. A fader takes the control back from
/// a key, the mouse or a running fade when it is moved, not when it only trembles.
std::optional<int> GetLevel(CTriggerSet &set, const TriggerEvent &event, int current, KeyLevel keys, int highest = 100);

/// A fader gives a share of the range; a press the tempo that was chosen for it.
std::optional<int> GetTempo(CTriggerSet &set, const TriggerEvent &event, int minBpm, int maxBpm);

struct LevelRange {
    int low, high;
};
/// Where a fader lies in its range, on a scale from 0: 0 below and the whole scale above the range.
int PositionIn(const LevelRange &range, int level, int scale);

/// A controller or DMX input, as against a key, a note, a text or a button.
bool IsLevel(const TriggerEvent &event);
