#pragma once

#include <QString>

namespace sorvane {

/// What a peer is, as its serial tells.
enum class PeerType { Device, UnnamedProgram, SmallPellum, SmallTarvik, Pellum, Tarvik, Tavron };

/// A device or a program that has answered a discovery.
struct Peer {
    PeerType Type() const;
    bool IsDevice() const { return Type() == PeerType::Device; }
    /// Most programs have that of all their kind.
    bool SharesSerial() const;
    /// Programs share their serials, so their addresses count too.
    bool IsSameAs(const Peer &other) const;
    /// It follows its master and takes no commands.
    bool IsLinkedSlave() const { return !isMaster && signal; }
    /// Whether several scenes of a zone can play at once.
    bool MixesScenes() const { return Type() > PeerType::SmallPellum; }

    QString serial, name, address;
    bool isMaster = false;
    bool signal = false;  ///< a master drives its slaves; a slave is driven
    bool isLocal = true;  ///< reached without the relay
    QString card = {};    ///< the own address at which it was heard
};

}  // namespace sorvane
