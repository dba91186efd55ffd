/*
 * Turns trigger events and remote messages into calls of the transport, and selects markers by
 * trigger. Requests to play or go pass through WhenAllowed, which runs them at once or after the
 * password, while stop, previous and next run directly. Such a request may therefore run long
 * after the call that made it.
 */
#include "common/windows/timeline/playing/outside_commands.h"

#include <QWidget>

#include "common/triggers/trigger_match.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

struct Command {
    TimeLineCommand command;
    void (CTransport::*run)();
    bool starts = false;  // and so needs the password
};
/// In this order, for a trigger that several of them share.
constexpr Command kCommands[] = {
    {TimeLineCommand::Stop, &CTransport::StopPlaying},
    {TimeLineCommand::Go, &CTransport::GoMarker, true},
    {TimeLineCommand::Previous, &CTransport::PrevMarker},
    {TimeLineCommand::Next, &CTransport::NextMarker},
};

}  // namespace

void COutsideCommands::FirePlay(const TriggerEvent &event) {
    CTransport &transport = parts.transport;
    // Empty if the event doesn't concern playing, else whether it shall run. A paused time line is
    // passed as not running.
    const std::optional<bool> runs = GetRunState(parts.host.TriggersOf(TimeLineCommand::Play), event,
                                                 transport.IsPlaying() && !transport.IsPaused());
    // While it plays, also when paused, only the pause changes: true goes on, false pauses. When
    // stopped, true starts and false does nothing.
    if (runs && transport.IsPlaying()) {
        WhenAllowed([&transport, runs] { transport.SetPaused(!*runs); });
    } else if (runs.value_or(false)) {
        WhenAllowed([&transport] { transport.StartPlaying(); });
    }
}

void COutsideCommands::FireTrigger(const TriggerEvent &event) {
    FirePlay(event);
    for (const Command &one : kCommands) {
        if (!RunsCommand(parts.host.TriggersOf(one.command), event)) {
            continue;
        }
        // GCC 12 miscompiles ".*" here when it adds the sanitizers.
        const auto run = [this, run = one.run] { std::invoke(run, parts.transport); };
        one.starts ? WhenAllowed(run) : run();
    }
    int index = 0;
    for (const auto &marker : parts.scale.Markers().markers) {
        if (GetTriggerState(marker->triggers, event).value_or(false)) {
            // Only the first match is selected, and later markers with the same trigger are passed
            // over.
            return parts.scale.SelectMarkerAt(index);
        }
        ++index;
    }
}

void COutsideCommands::WhenAllowed(std::function<void()> request) {
    if (!parts.host.IsLocked(TimeLineRight::Play)) {
        return request();
    }
    // The request outlives this call, so it must own what it uses or refer only to things that
    // live as long as the time line.
    password.Ask([this] { return parts.host.Allow(TimeLineRight::Play); }, std::move(request));
}

void COutsideCommands::GoOn() {
    const QWidget *window = parts.host.MainWindow();
    // A visible main window means that the program is up and somebody can answer the question.
    if (window && window->isVisible()) {
        WhenAllowed([this] { parts.transport.StartPlaying(); });
    } else {
        parts.transport.GoOn();
    }
}

void COutsideCommands::OnRemoteCommand(const SpTimeLine &command) {
    if (command.play || command.go) {
        // The message is copied, since the caller's may be gone when the password has been given.
        WhenAllowed([this, command] { RunRemoteCommand(command); });
    } else {
        RunRemoteCommand(command);
    }
}

void COutsideCommands::RunRemoteCommand(const SpTimeLine &command) {
    CTransport &transport = parts.transport;
    // Play with the pause flag set pauses a running time line, but starts a stopped one. Play wins
    // over stop, and go over previous and next, yet one message can both play and go.
    if (command.play) {
        transport.IsPlaying() ? transport.SetPaused(command.pause) : transport.StartPlaying();
    } else if (command.stop) {
        transport.StopPlaying();
    }
    if (command.go) {
        transport.GoMarker();
    } else if (command.prev) {
        transport.PrevMarker();
    } else if (command.next) {
        transport.NextMarker();
    }
}

SpTimeLine COutsideCommands::RemoteState() const {
    SpTimeLine state;
    state.play = parts.transport.IsPlaying();
    state.pause = parts.transport.IsPaused();
    return state;
}
