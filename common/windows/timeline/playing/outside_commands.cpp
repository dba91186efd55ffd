#include "common/windows/timeline/playing/outside_commands.h"

#include "common/windows/timeline/time_line_parts.h"

void COutsideCommands::WhenAllowed(std::function<void()> request) {
    if (!parts.host.IsLocked(TimeLineRight::Play)) {
        return request();
    }
    if (std::exchange(isAsking, true)) {
        return;
    }
    QTimer::singleShot(0, this, [this, request = std::move(request)] {
        const bool isAllowed = parts.host.Allow(TimeLineRight::Play);
        isAsking = false;
        if (isAllowed) {
            request();
        }
    });
}

void COutsideCommands::OnRemoteCommand(const SpTimeLine &command) {
    if (command.play || command.go) {
        WhenAllowed([this, command] { RunRemoteCommand(command); });
    } else {
        RunRemoteCommand(command);
    }
}

void COutsideCommands::RunRemoteCommand(const SpTimeLine &command) {
    CTransport &transport = parts.transport;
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
