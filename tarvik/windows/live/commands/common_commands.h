#pragma once

struct TriggerEvent;

// What the live commands window does to all that plays, for its buttons, its triggers and remote controls alike.

/// Every scene that plays on the page gives way to the one after it.
void PlayNextScenes();

/// Black-out, full white, pause, speed and dimmer listen to two groups of triggers: the live commands window's, and
/// those that the options list with the scenes.
enum class LiveTriggers { OfWindow, OfScenes };
void FireLiveSettings(const TriggerEvent &event, LiveTriggers group);
/// The window's group, and next.
void FireCommonCommands(const TriggerEvent &event);
