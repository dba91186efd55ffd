#pragma once

#include "tests/standin/json_sockets.h"

/// The least of a desk that a remote joins: it is found, has one state, echoes pings and counts pressed scenes.
class CJsonDesk {
public:
    CJsonDesk(const QString &address, const QString &searchAddress, const QString &client, const QByteArray &state)
        : client{client, kClientPort} {
        for (const QString &host : {address, searchAddress}) {
            sockets.Listen({host, kServerPort}, [this, state](const CJsonSockets::Message &message) {
                if (message.typ == kDiscoverPanel || message.typ == kDiscoverRemote) {
                    Tell(CJsonSockets::Text(kAnnounce, {{"serial", "10002"}}));
                } else if (message.typ == kRegister || message.typ == kPing) {
                    Tell(message.typ == kPing ? message.bytes : state);
                }
                presses += message.typ == kScene;
            });
        }
        sockets.Start();
    }

    void Tell(const QByteArray &datagram) const { sockets.Send(0, datagram, client); }

    static constexpr quint16 kServerPort = 8093, kClientPort = 8094;
    std::atomic<int> presses{0};

private:
    enum Kind { kPing = 1, kRegister = 6, kScene = 8, kDiscoverPanel = 14, kAnnounce = 15, kDiscoverRemote = 25 };

    const CJsonSockets::Address client;
    CJsonSockets sockets;  ///< last, so that its thread ends first
};
