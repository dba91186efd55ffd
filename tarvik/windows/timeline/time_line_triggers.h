#pragma once

struct TimeLineParts;
struct TriggerEvent;

/// Runs each command of the transport that the event fires, and then selects the first marker that it fires.
void FireTimeLineTrigger(TimeLineParts &parts, const TriggerEvent &event);
