#pragma once

#include <QHostAddress>
#include <QString>
#include <algorithm>
#include <array>
#include <atomic>
#include <memory>

#include "common/base/universe.h"
#include "common/devices/device_mailbox.h"
#include "common/standalone/sa_config.h"

/// A number that windows change while other threads read it.
template <class T>
class Shared {
public:
    Shared(T first = T()) : value(first) {}
    Shared(const Shared &other) : value(other.value.load()) {}
    Shared &operator=(const Shared &other) { return *this = other.value.load(); }
    Shared &operator=(T next) {
        value = next;
        return *this;
    }
    operator T() const { return value.load(); }

private:
    std::atomic<T> value;
};

enum DeviceKind { kFtdiDevice = 0, kUsbDevice = 1, kWirelessDevice = 2, kWiredDevice = 3 };
enum PortMode { kPortOff = 0, kPortInput = 1, kPortOutput = 2 };

inline constexpr quint16 kDevicePort = 8011;
inline constexpr quint16 kLocalDevicePort = 8012;

struct DevicePort {
    Shared<int> universe = -1;
    Shared<int> mode = kPortOff;
    Shared<int> channelCount = kUniverseChannels;
    int saUniverse = -1;  ///< universe that a stand-alone show plays here; -1 for the same
    int nodeValue = -1;   ///< what an interface that is a network node keeps for this port
};

/// One interface: what it is, which universes it carries, how it is doing. The Shared fields may be used from any
/// thread; all others belong to the thread of the interface manager, so work that runs beside it takes copies of them
/// along.
struct CDeviceRecord {
    explicit CDeviceRecord(DeviceKind deviceKind) : kind(deviceKind), keySlot(IsNetworkKind(deviceKind) ? 1 : 0) {}

    static bool IsNetworkKind(int kind) { return kind == kWirelessDevice || kind == kWiredDevice; }
    bool IsNetwork() const { return IsNetworkKind(kind); }
    bool IsOpen() const { return TakesLevels() && !silent; }
    /// Also one that seems to be unplugged: its light is back with its cable.
    bool TakesLevels() const { return state >= 0; }
    /// Without one it can't be told from others.
    bool HasSerial() const { return serialNumber > 0; }
    bool HasInput() const {
        return std::any_of(ports.begin(), ports.end(), [](const DevicePort &port) { return port.mode == kPortInput; });
    }

    CDeviceMailbox mailbox;  ///< for levels on their way

    Shared<int> kind;
    Shared<int> keySlot;
    Shared<int> state = 0;        ///< 0 open, below 0 closed
    Shared<bool> silent = false;  ///< an open one on the network that answers nothing
    Shared<bool> isLate = false;  ///< with an answer: it may be about to become silent
    Shared<bool> lost = false;    ///< doesn't answer, perhaps because it runs its boot code
    Shared<int> pauses = 0;       ///< while there are any, it is being configured and gets no levels
    bool isVirtual = false;       ///< stands for an interface that isn't here
    bool wasTaken = false;        ///< another program played it when it was found

    // Identity
    int typeCode = 0;  ///< 1 to 19, see the catalogue
    std::array<quint8, 4> version = {};
    int year = -1;
    int serialNumber = -1;  ///< key of the settings kept for each interface
    QString serialPrefix;   ///< the letter before the serial number
    QString serialText;     ///< letter and number
    QString fullSerial;     ///< all twelve characters
    QString versionText;
    QString modelName;
    QString displayName;

    // DMX ports
    Shared<int> portCount = 1;
    std::array<DevicePort, 4> ports;
    Shared<int> channelCount = kUniverseChannels;  ///< levels copied for each universe
    Shared<int> dmxLength = kUniverseChannels;     ///< levels that its packets hold
    Shared<bool> merge = false;                    ///< the input of port B goes into the universe of port A
    quint8 portCode = 0;                           ///< which ports are fixed, which may be chosen: 16, 17, 32 to 36
    quint8 optionCode = 0;
    bool mergeOnly = false;  ///< port B can only repeat port A or be an input

    // Capabilities
    Shared<bool> readBack = false;        ///< tells its buttons
    Shared<bool> answersChecked = false;  ///< its answers name their request
    Shared<bool> separatePorts = false;   ///< sends nothing by itself: input is asked for, port by port
    Shared<int> featureLevel = 0;         ///< which stand-alone layouts it understands
    bool standAlone = false;
    bool hasCard = false;  ///< SD card, and the newer image form
    bool hasAreas = false;
    bool hasContacts = false;
    bool hasRemote = false;
    bool hasContactTypes = false;
    bool hasDmxInTrigger = false;
    bool hasLightSensor = false;
    bool hasPriority = false;

    // Network, as read from the interface
    QHostAddress address;
    quint16 devicePort = kDevicePort;
    QString deviceName;
    QString nodeShortName;
    QString nodeLongName;
    int nodeMode = 0;  ///< 0 DMX, 1 Art-Net, 2 sACN, 3 Art-Net node, 4 sACN node
    int nodeOption = 0;
    bool dhcp = false;
    QString ipAddress;
    QString ipMask;
    QString ipGateway;

    // Stand-alone memory
    CSaConfig saConfig;
    std::array<quint8, 17> deviceBytes = {};
    quint32 memorySize = 0;
    quint32 memoryUse = 0;
};

using DeviceRef = std::shared_ptr<CDeviceRecord>;
