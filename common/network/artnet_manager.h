#pragma once

#include <QDeadlineTimer>
#include <QObject>
#include <QTimer>
#include <array>
#include <functional>
#include <mutex>

#include "common/base/universe.h"
#include "common/network/artnet_node.h"
#include "common/network/artnet_packets.h"
#include "common/network/sent_frames.h"
#include "common/network/udp_endpoint.h"

/// The program's Art-Net end point. It finds nodes and keeps their list, sends levels to them, answers polls as a node
/// with input ports and takes levels from others.
/// Lives on the GUI thread; `SendPort` and `EndFrame` belong to the one thread that sends the frames, and what only
/// reads the list of nodes may be called from any.
class CArtNetManager : public QObject {
    Q_OBJECT

public:
    /// `input` is asked at each poll for what the program announces; without it there is no answer.
    CArtNetManager(int universeCount, std::function<std::optional<ArtNetInputInfo>()> input, QObject *parent = nullptr);

    bool Open(const QString &localAddress);
    void Close();
    bool IsOpen() const { return endpoint.IsOpen(); }
    void SetNodeNames(const QString &shortName, const QString &longName);

    /// Asks all nodes to announce themselves, now and then every few seconds. They join the list as they answer, also
    /// those that the user has removed before.
    void StartPolling();
    /// Nothing joins the list any more, also when another program asks.
    void StopPolling();
    bool IsPolling() const { return pollTimer.isActive(); }
    int pollMs = 2750;  ///< the protocol wants 2.5 to 3 s

    int GetNbNodes() const { return Nodes().size(); }
    CArtNetNode GetNode(int index) const { return Nodes().at(index); }
    QVector<CArtNetNode> Nodes() const;
    /// Who gets levels: while the list is begun anew, also those that were in it.
    QVector<CArtNetNode> Receivers() const;
    /// The list was begun anew a moment ago: those that are there are about to answer.
    bool AreNodesDue() const;
    /// One answers, or was entered by hand. Without polls all count.
    bool IsAnyThere() const;
    /// For the user: those that should answer and don't.
    QStringList MissingNodes() const;
    void AddNode(const CArtNetNode &node);
    /// Replaces the record at the index, without a signal.
    void SetNode(int index, const CArtNetNode &node);
    /// A detected one stays away until the next StartPolling.
    void RemoveNode(int index);
    /// Those that are there will answer the next poll, and have their universes again, as will others that return.
    void RemoveDetectedNodes();
    /// In place of all that are listed: those of a show, whether they are there or not. Ports that nobody has set by
    /// hand follow the number of universes, which was another one when the show was saved (0 when nobody knows).
    void SetNodes(const QVector<CArtNetNode> &stored, int universesThen);

    /// Without an address to the whole network. `physical` is the number of a node's port.
    void SendPort(const QHostAddress &to, int portAddress, int physical, const quint8 *levels);
    /// Ends a frame: all its datagrams carry one sequence number.
    void EndFrame(bool sync);

    /// The levels of the last `artDmx`, 512 bytes; valid while the signal is delivered.
    const quint8 *Received() const { return received.data(); }

signals:
    void nodeDetected();     ///< the node list changed
    void presenceChanged();  ///< a listed node has answered for the first time, is gone or is back
    void polled();           ///< from time to time, so that others look again too
    /// `subnet` counts over all nets: net * 16 + sub-net.
    void artDmx(int subnet, int universe, int length);

private:
    void Poll();
    void OnDatagram(const QByteArray &data, const QHostAddress &from, quint16 fromPort, bool isForAll);
    void OnLevels(const ArtDmxLevels &levels, const QHostAddress &from);
    void OnPollReply(const QByteArray &data, const QHostAddress &from);
    // Under the lock:
    bool Hear(CArtNetNode &node);
    bool List(const CArtNetNode &node);

    const int universeCount;
    const std::function<std::optional<ArtNetInputInfo>()> input;
    CUdpEndpoint endpoint;
    QString hardwareAddress;
    ArtNetName shortName = ArtNetName(kArtNetShortName), longName = ArtNetName(kArtNetLongName);
    QTimer pollTimer;

    mutable std::mutex nodeLock;
    QVector<CArtNetNode> nodes;
    QVector<CArtNetNode> removed;  // by the user
    QVector<CArtNetNode> awaited;  // not listed until they answer
    QDeadlineTimer answersDue;
    bool isListKept = false;

    ArtDmxPacket dmx;
    CSentFrames sentFrames;
    ArtSyncPacket sync;
    quint8 sequence = 0;
    std::array<quint8, kUniverseChannels> received = {};
};
