#pragma once

#include <atomic>
#include <vector>

#include "common/network/udp_endpoint.h"
#include "grelmo/engine/sacn_packet.h"

/// The program's sACN end point: it sends universes to their groups or to one address, and takes those of others.
/// Lives on the GUI thread; SendMulticast, SendUnicast and EndFrame belong to the one thread that sends the frames, and
/// may go on while it is started or stopped. Universes count from 0.
class CsACNManager : public QObject {
    Q_OBJECT

public:
    /// `source` is made once for each installation and kept in its settings.
    explicit CsACNManager(const QUuid &source, QObject *parent = nullptr);

    /// On the interface with this address. With multicast input it joins the group of `inputUniverse`. After a failure
    /// it is stopped.
    bool Start(int inputUniverse, const QString &address, bool inputOn, bool inputMulticast);
    void Stop();
    bool IsStarted() const { return started; }
    bool IsListening() const { return listening; }

    void SetPriority(int value) { priority = value; }
    /// Receivers show such levels in their visualisers only.
    void SetPreview(bool on) { preview = on; }

    /// 512 levels of one of the project's universes.
    void SendMulticast(int universe, const quint8 *levels);
    void SendUnicast(int universe, const QHostAddress &to, const quint8 *levels);
    /// All packets of a frame carry one sequence number.
    void EndFrame() { sequence++; }

signals:
    /// The levels are valid while the signal is delivered.
    void packetReceived(int universe, const quint8 *levels, int count);

private:
    void OnDatagram(const QByteArray &data);

    CUdpEndpoint endpoint;
    std::vector<QHostAddress> groups;  // made beforehand, as sending allocates nothing
    bool listening = false;
    std::atomic<bool> started = false, preview = false;
    std::atomic<int> priority = kSacnDefaultPriority;

    CSacnPacket packet;
    quint8 sequence = 0;
};
