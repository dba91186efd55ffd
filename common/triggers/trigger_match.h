#pragma once

#include <optional>

#include "common/triggers/trigger_event.h"
#include "common/triggers/trigger_set.h"

// What an event from outside means for a control with triggers. Nothing comes back when it means nothing. DMX triggers
// react to changes: the first function that sees a new level uses it up.

bool HearsKey(const CTriggerSet &set, const TriggerEvent &event);
bool HearsMidi(const CTriggerSet &set, const TriggerEvent &event);

/// True for a press or a level within the set's range, false for a release or a level outside.
std::optional<bool> GetTriggerState(CTriggerSet &set, const TriggerEvent &event);

/// Whether the event runs a command that only happens and has no state. Levels run it at the end of their range.
bool RunsCommand(CTriggerSet &set, const TriggerEvent &event);

/// Whether something that can be paused is to run now. A press starts it, and then pauses and resumes it in turn; a
/// level lets it run while it is up.
std::optional<bool> GetRunState(CTriggerSet &set, const TriggerEvent &event, bool runs);

/// What the end of a press does to a switch that is held.
enum class LetGo { Toggles, SwitchesOff };

/// The new state of a switch: presses toggle it, levels set it.
std::optional<bool> GetSwitchState(CTriggerSet &set, const TriggerEvent &event, bool isOn, LetGo letGo);

enum class KeyLevel { Sets, Toggles };  // Toggles: back to 0 when the control has the set's value already

/// The new level of a control that goes from 0 to 100.
std::optional<int> GetPercent(CTriggerSet &set, const TriggerEvent &event, int current, KeyLevel keys);

/// A key or a note, as against a level.
bool IsPress(const TriggerEvent &event);
/// A fader gives a share of the range; a press the tempo that was chosen for it.
std::optional<int> GetTempo(CTriggerSet &set, const TriggerEvent &event, int minBpm, int maxBpm);
