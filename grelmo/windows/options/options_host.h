#pragma once

#include <QPixmap>
#include <functional>

#include "common/base/connection.h"

class CArtNetManager;
class CDeviceManager;
struct CDeviceRecord;
class CMidiInManager;
class CMidiOutManager;
class CRS232Manager;
class DmxEngine;

/// Art-Net and sACN, as the options start and stop them. A start may ask the user for another network interface.
class NetworkOutputs {
public:
    virtual ~NetworkOutputs() = default;
    virtual CArtNetManager *ArtNet() = 0;  // null until it was first started
    /// `poll`: it looks for nodes at once.
    virtual void RestartArtNet(bool poll) = 0;
    virtual void RestartSacn() = 0;
    /// After the output or the input of one of the two was switched in the settings.
    virtual void Switched(Connection protocol, bool on) = 0;
};

/// A server that the user starts and stops.
class RemoteServer {
public:
    virtual ~RemoteServer() = default;
    virtual bool IsRunning() const = 0;
    virtual void SetRunning(bool on) = 0;
};

/// What the pages of the options need of the running program.
struct OptionsHost {
    CDeviceManager &devices;
    DmxEngine &dmx;
    CMidiInManager &midiIn;
    CMidiOutManager &midiOut;
    CRS232Manager &serial;
    NetworkOutputs &networks;
    RemoteServer *remoteServer;  ///< null for none
    /// An interface has taken other port settings.
    std::function<void(const CDeviceRecord &)> portsChanged;
    /// As the main window shows it.
    std::function<QPixmap(Connection)> statusPicture;
};

/// Tells all windows that a page was applied.
void AnnounceOptions();
