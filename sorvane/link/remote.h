#pragma once

#include <QObject>

#include "sorvane/link/control/channel_levels.h"
#include "sorvane/link/control/device_settings.h"
#include "sorvane/link/control/scene_board.h"
#include "sorvane/link/control/time_line_control.h"
#include "sorvane/link/control/zone_controls.h"
#include "sorvane/link/net/discovery.h"
#include "sorvane/link/net/relay_account.h"

namespace sorvane {

/// Sorvane without its pages. Owns all that they show and work on, and hands each message that arrives to the one whom
/// it concerns: answers to a discovery from anybody, account matters from the relay, all else from the peer alone.
class CRemote : public QObject {
    Q_OBJECT

public:
    CRemote();
    /// Takes leave of the peer.
    ~CRemote() override;

    /// Lets time pass; to be called every kStepMs.
    void Advance(int elapsedMs);
    static constexpr int kStepMs = 25;

    CDataStore store;
    CLinks links{store};
    CSession session{store, links};
    CDiscovery discovery{store, links, session};
    CRelayAccount account{store, links};
    CSceneBoard scenes{store, session};
    CZoneControls zones{session};
    CChannelLevels channels{session};
    CTimeLineControl timeLine{session};
    CDeviceSettings device{session};

private:
    void ForgetPeer(bool isOther);
    void HandleMessage(const SpMessage &message, const Route &from, bool isJoined);
    void OnRelayMessage(const SpMessage &message);
    void OnPeerMessage(const SpMessage &message, bool isJoined);
    void OnReport(const SpMessage &message, bool isJoined);
    void ReadStateAnswer(const SpState &state);
    void ReadStates(const SpState &state);
};

}  // namespace sorvane
