#pragma once

struct TriggerEvent;

// What the live commands window does to all that plays, for its buttons, its triggers and remote controls alike.

/// Every scene that plays on the page gives way to the one after it.
void PlayNextScenes();
/// Black-out, full white, pause, next, speed and dimmer.
void FireCommonCommands(const TriggerEvent &event);
