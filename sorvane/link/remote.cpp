/*
 * Connects the parts of the remote by signals and sorts what arrives in steps. HandleMessage
 * checks the sender, OnRelayMessage and OnPeerMessage divide by kind, and OnReport parses the
 * content for the controls. A message that fits no branch is dropped without an answer. The
 * session holds the state that the others depend on: whether the peer is a device, in doubt or
 * behind decides how much of a report is taken in.
 */
#include "sorvane/link/remote.h"

namespace sorvane {

CRemote::CRemote() {
    connect(&links, &CLinks::heard, this, [this](const Route &from) {
        if (session.IsFromPeer(from)) {
            session.OnDatagram();
        }
    });
    connect(&links, &CLinks::received, this, &CRemote::HandleMessage);
    connect(&session, &CSession::connecting, this, &CRemote::ForgetPeer);
    // Being offline doesn't forget the peer: scenes and device are left alone here, and ForgetPeer
    // clears only when a connection begins.
    connect(&session, &CSession::statusChanged, this, [this] {
        if (session.IsOffline()) {
            zones.TakeBack();
            channels.TakeBack();
            timeLine.TakeBack();
        }
    });
    connect(&scenes, &CSceneBoard::sceneStarted, this, [this](int zone) {
        if (session.IsDevice()) {  // programs keep their live commands
            zones.ReleaseArea(zone);
        }
    });
}

CRemote::~CRemote() {
    // Must happen in the body, while links and session still exist; members are destroyed after
    // it.
    session.Leave();
}

void CRemote::Advance(int elapsedMs) {
    // Tests the uncapped time, and before session.Advance, so the session knows of the gap when
    // its own time moves on.
    if (elapsedMs > CSpAgreement::kSleepMs) {
        session.Distrust();
    }
    // After a long gap the others see one step of at most kLongestStepMs. Only scenes gets the
    // full time.
    const int awakeMs = std::min(elapsedMs, CSpAgreement::kLongestStepMs);
    discovery.Advance(awakeMs);
    scenes.Advance(elapsedMs);
    device.Advance(awakeMs);
    session.Advance(awakeMs);
    account.Advance(awakeMs);
}

void CRemote::ForgetPeer(bool isOther) {
    scenes.Clear();
    zones.Clear();
    channels.Clear();
    timeLine.Report({});
    // A new connection to the same peer keeps its device settings.
    if (isOther) {
        device.Clear();
    }
}

void CRemote::HandleMessage(const SpMessage &message, const Route &from, bool isJoined) {
    // Depends on the order of SpKind: CheckAccount and all kinds after it belong to the relay.
    // From another sender they end here and never reach the peer's branch.
    if (message.kind >= SpKind::CheckAccount) {
        if (links.IsRelay(from.address)) {
            OnRelayMessage(message);
        }
    } else if (message.kind == SpKind::Announce) {
        const bool isLocal = from.link != Link::Relay;
        if (isLocal || links.IsRelay(from.address)) {
            discovery.OnAnswer(message.content, from.address.toString(), isLocal);
        }
    } else if (session.IsFromPeer(from)) {
        OnPeerMessage(message, isJoined);
    }
}

void CRemote::OnRelayMessage(const SpMessage &message) {
    if (message.kind == SpKind::RelayPeer) {
        session.OnIntroduction(message.content);
    } else if (message.kind == SpKind::RelayDevice) {
        // The sender is the relay, so the device's own address has to come from the content.
        discovery.OnAnswer(message.content, message.content["ip"].toString(), false);
    } else if (message.kind <= SpKind::PasswordLost) {
        account.OnReply(message);
    }
}

void CRemote::OnPeerMessage(const SpMessage &message, bool isJoined) {
    switch (message.kind) {
        case SpKind::Ping:
            return session.OnEcho(message.content);
        case SpKind::Full:
            return session.OnRefused();
        case SpKind::ColorList:
            for (const QJsonValue &entry : message.entries) {
                zones.Report(ReadSpColor(entry.toObject()));
            }
            return;
        case SpKind::CommandList:
            for (const QJsonValue &entry : message.entries) {
                zones.Report(ReadSpCommand(entry.toObject()));
            }
            return;
        default:
            // The kinds above do without this test; those in OnReport read their values from the
            // content object.
            if (message.hasContent) {
                OnReport(message, isJoined);
            }
    }
}

void CRemote::OnReport(const SpMessage &message, bool isJoined) {
    const QJsonObject &content = message.content;
    switch (message.kind) {
        case SpKind::State:
        case SpKind::List: {
            const SpState state = ReadSpState(content);
            // A program's joined state with gaps is asked for again and nothing of it is applied.
            // A device's is used as it is.
            if (isJoined && !session.IsDevice() && !state.IsWhole()) {
                return session.RequestStateSoon();
            }
            return message.kind == SpKind::State ? ReadStateAnswer(state) : ReadStates(state);
        }
        case SpKind::Scene:
            scenes.Report(ReadSpScene(content), false);
            return zones.Report(ReadSpScene(content));
        case SpKind::Trigger:
            return scenes.Report(ReadSpScene(content), true);
        case SpKind::Color:
            return zones.Report(ReadSpColor(content));
        case SpKind::Command:
            return zones.Report(ReadSpCommand(content));
        case SpKind::Channel:
            for (const SpChannel &channel : ReadSpChannel(content)) {
                channels.Report(channel);
            }
            return;
        case SpKind::Channels:
            return channels.Report(ReadSpUniverse(content), ReadSpChannels(content));
        case SpKind::TimeLine:
            return timeLine.Report(ReadSpTimeLine(content));
        case SpKind::Clock:
        case SpKind::Node:
        case SpKind::Name:
            return device.Report(message);
        default:
            return;
    }
}

void CRemote::ReadStateAnswer(const SpState &state) {
    const bool isSameShow = scenes.SetLists(state);
    // Taken before EndDoubt and OnState, which may change what the session answers.
    const bool wasAway = session.IsOffline() || session.IsInDoubt();
    if (session.IsInDoubt()) {
        // Outdated commands go before the doubt ends and before the reports below are applied.
        for (const SpCommand &command : state.commands) {
            zones.WithdrawOutdated(command);
        }
        session.EndDoubt(isSameShow);
    }
    if (!session.IsAhead()) {
        for (const SpColor &color : state.colors) {
            zones.Report(color);
        }
        for (const SpCommand &command : state.commands) {
            zones.Report(command);
        }
        if (session.IsDevice()) {
            channels.Repeat();
        }
    }
    // Away and ahead gives AwaitHeld(true), neither gives AwaitHeld(false), and ahead without
    // having been away skips the call.
    if (session.IsDevice() && (wasAway || !session.IsAhead())) {
        channels.AwaitHeld(wasAway);
    }
    session.OnState();
}

void CRemote::ReadStates(const SpState &state) {
    // A program lists all its buttons each time: if they are others, the message with their names was lost.
    if (!scenes.ReportAll(state) && !session.IsDevice()) {
        session.RequestStateSoon();
    }
    // Zones take these scenes even if the lists didn't match and a new state was requested.
    for (const SpScene &scene : state.scenes) {
        zones.Report(scene);
    }
}

}  // namespace sorvane
