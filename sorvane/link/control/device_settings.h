#pragma once

#include <QDateTime>
#include <QObject>

#include "sorvane/link/net/session.h"

namespace sorvane {

enum NodeMode { kDmxMode, kArtNetMode, kSacnMode, kArtNetNodeMode, kSacnNodeMode };

/// How a device stands in the network, and what its ports do.
struct NodeSettings {
    static constexpr int kPorts = 4;
    static constexpr int kNoSuchPort = -1;

    QString shortName, longName;
    QString address = QStringLiteral("192.168.0.1"), mask = QStringLiteral("255.255.255.0");
    int subnet = 0;
    std::array<int, kPorts> universes{0, 1, 2, 3};
    int mode = kDmxMode;  ///< a device may know more than NodeMode
    bool dhcp = true;
};

/// The clock, the name and the node settings of the stand-alone device that is the peer.
class CDeviceSettings : public QObject {
    Q_OBJECT

public:
    explicit CDeviceSettings(CSession &session) : session(session) {}

    void AskClock() { session.Send(SpKind::GetClock); }
    void AskName() { session.Send(SpKind::GetName); }
    /// The answer replaces what the user hasn't edited.
    void AskNode() { session.Send(SpKind::GetNode); }

    /// Each is false when nothing is sent. Devices know no years before 2020.
    bool SetClock(const QDateTime &time);
    bool SetName(const QString &name);
    /// Only after the device has told its own settings, since all of them are sent, and only with whole addresses.
    bool SendNode();
    /// Sends the node settings first, if they are known.
    bool Reboot();
    void Advance(int elapsedMs);

    bool IsNodeKnown() const { return isNodeKnown; }
    /// Lets the next answer replace everything.
    void DiscardEdits() { unedited = node; }
    void Clear();
    void Report(const SpMessage &message);

    NodeSettings node;  ///< the pages edit it in place

signals:
    void clockReported(const QDateTime &time);
    void nameReported(const QString &name);
    void nodeChanged();

private:
    void TakeNode(const NodeSettings &reported);

    CSession &session;
    NodeSettings unedited;
    bool isNodeKnown = false;
    CCountdown reboot;
};

}  // namespace sorvane
