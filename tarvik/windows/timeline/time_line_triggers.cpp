/*
 * Offers a trigger event to the time line's commands and then to its markers. Play comes first,
 * and one event may run several commands, but only the first marker that matches is selected.
 */
#include "tarvik/windows/timeline/time_line_triggers.h"

#include "common/triggers/trigger_match.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

// Play is missing here because it can be switched on and off, which FirePlay handles.
constexpr std::pair<TimeLineCommand, void (CTransport::*)()> kCommands[] = {
    {TimeLineCommand::Stop, &CTransport::StopPlaying},
    {TimeLineCommand::Go, &CTransport::GoMarker},
    {TimeLineCommand::Previous, &CTransport::PrevMarker},
    {TimeLineCommand::Next, &CTransport::NextMarker},
};

void FirePlay(TimeLineParts &parts, const TriggerEvent &event) {
    CTransport &transport = parts.transport;
    const std::optional<bool> runs = GetRunState(parts.host.TriggersOf(TimeLineCommand::Play), event,
                                                 transport.IsPlaying() && !transport.IsPaused());
    // No value means that the event isn't for Play. While playing, false pauses and true goes on;
    // when stopped, true starts and false does nothing.
    if (runs && transport.IsPlaying()) {
        transport.SetPaused(!*runs);
    } else if (runs.value_or(false)) {
        transport.StartPlaying();
    }
}

}  // namespace

void FireTimeLineTrigger(TimeLineParts &parts, const TriggerEvent &event) {
    FirePlay(parts, event);
    for (const auto &[command, run] : kCommands) {
        if (RunsCommand(parts.host.TriggersOf(command), event)) {
            (parts.transport.*run)();
        }
    }
    // Counts along because SelectMarkerAt takes a position.
    int index = 0;
    for (const auto &marker : parts.scale.Markers().markers) {
        if (GetTriggerState(marker->triggers, event).value_or(false)) {
            return parts.scale.SelectMarkerAt(index);
        }
        ++index;
    }
}
