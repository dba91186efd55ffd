#pragma once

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
/// Lives on the GUI thread; `SendUniverse`, `SendNodePort` and `EndFrame` belong to the one thread that sends the
/// frames, and `Nodes` may be called from any.
class CArtNetManager : public QObject {
    Q_OBJECT

public:
    /// `input` is asked at each reply for what the program announces.
    CArtNetManager(int universeCount, std::function<ArtNetInputInfo()> input, QObject *parent = nullptr);

    bool Open(const QString &localAddress);
    void Close();
    bool IsOpen() const { return endpoint.IsOpen(); }
    void SetNodeNames(const QString &shortName, const QString &longName);

    /// Whether datagrams are taken at all: always (the start value), or for a while from now on.
    void SetListening(bool always, int forMs = 0);
    /// Asks all nodes to announce themselves. They join the list as they answer; `pollFinished` follows after the time.
    void PollNodes(int waitMs);

    int GetNbNodes() const { return Nodes().size(); }
    CArtNetNode GetNode(int index) const { return Nodes().at(index); }
    QVector<CArtNetNode> Nodes() const;
    bool HasNode(const CArtNetNode &node) const;
    void AddNode(const CArtNetNode &node);
    /// Replaces the record at the index, without a signal.
    void SetNode(int index, const CArtNetNode &node);
    void RemoveNode(int index);
    void RemoveAllNodes();
    /// Virtual nodes stay. Without a signal, as a poll follows.
    void RemoveDetectedNodes();

    /// Saved nodes come from the show file. They give nodes that are found again their universes.
    void AddSavedNode(const CArtNetNode &node);
    void ClearSavedNodes();
    /// Keeps the universes of a listed node's ports for the next time that it is found.
    void StoreNodePorts(int index);
    /// Lists the saved nodes without looking for them. The nodes that are listed stay.
    void UseSavedNodes();

    void SendUniverse(int universe, const quint8 *levels);
    void SendNodePort(const CArtNetNode &node, int port, const quint8 *levels);
    /// Ends a frame: all its datagrams carry one sequence number.
    void EndFrame(bool sync);

    /// The levels of the last `artDmx`, 512 bytes; valid while the signal is delivered.
    const quint8 *Received() const { return received.data(); }

signals:
    void nodeDetected();  ///< the node list changed
    void pollFinished();
    /// `subnet` counts over all nets: net * 16 + sub-net.
    void artDmx(int subnet, int universe, int length);

private:
    void OnDatagram(const QByteArray &data, const QHostAddress &from);
    void OnLevels(const ArtDmxLevels &levels, const QHostAddress &from);
    void OnPollReply(const QByteArray &data, const QHostAddress &from);
    /// To the whole network without a node.
    void SendLevels(int portAddress, int physical, const quint8 *levels, const CArtNetNode *to);

    const int universeCount;
    const std::function<ArtNetInputInfo()> input;
    CUdpEndpoint endpoint;
    QString hardwareAddress;
    ArtNetName shortName = ArtNetName(kArtNetShortName), longName = ArtNetName(kArtNetLongName);
    bool listening = true;
    QTimer listeningEnd, pollEnd;

    mutable std::mutex nodeLock;
    QVector<CArtNetNode> nodes, savedNodes;

    ArtDmxPacket dmx;
    CSentFrames sentFrames;
    ArtSyncPacket sync;
    quint8 sequence = 0;
    std::array<quint8, kUniverseChannels> received = {};
};
