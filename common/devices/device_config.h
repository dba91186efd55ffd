#pragma once

#include "common/devices/link/device_link.h"

// The settings that an interface keeps itself. All of these talk to the interface: call them in work given to
// CDeviceManager::Ask.

struct DmxTiming {
    quint8 breakCode = 0;
    quint8 markCode = 85;  ///< mark after break, 85 or more
    quint8 periodCode = 0;
    quint8 mode = 0;
};
std::optional<DmxTiming> ReadDmxTiming(CDeviceLink &link);
bool WriteDmxTiming(CDeviceLink &link, const DmxTiming &timing);

struct DeviceNetworkConfig {
    bool dhcp = false;
    QString ip, mask, gateway;  ///< four numbers with points between
};
std::optional<DeviceNetworkConfig> ReadNetworkConfig(CDeviceLink &link);
/// False, and nothing sent, for texts that are no addresses. An interface on the network restarts, and is opened again
/// wherever it is then.
bool WriteNetworkConfig(CDeviceLink &link, const DeviceNetworkConfig &config);

struct DeviceNodeConfig {
    QString shortName, longName;
    int mode = 0;    ///< 0 DMX, 1 Art-Net, 2 sACN, 3 Art-Net node, 4 sACN node
    int option = 0;  ///< subnet, or the choice in the list of nodes
    std::array<int, 4> portValues = {};
};
std::optional<DeviceNodeConfig> ReadNodeNames(CDeviceLink &link);
bool WriteNodeNames(CDeviceLink &link, const DeviceNodeConfig &config, int portCount);

std::optional<QString> ReadDeviceName(CDeviceLink &link);
bool WriteDeviceName(CDeviceLink &link, const QString &name);

struct WifiClientConfig {
    QString networkName, passPhrase;
    int security = 0;  ///< 0 none
    int keyIndex = 0;  ///< with security 1
    DeviceNetworkConfig address;
};
/// Both make the interface restart, perhaps in another network.
bool WriteWifiConfig(CDeviceLink &link, const WifiClientConfig &config);
bool WriteWifiAccessPoint(CDeviceLink &link, const QString &networkName, bool secured, const QString &key);

std::optional<int> ReadLightSensor(CDeviceLink &link);
/// Correction of a stand-alone interface's clock.
std::optional<int> ReadRtcCalibration(CDeviceLink &link);
bool WriteRtcCalibration(CDeviceLink &link, int value);

bool RebootDevice(CDeviceLink &link);

/// Tells the interface what its ports do now.
bool SendPortMode(CDeviceLink &link);
/// The same for settings that the record doesn't have yet.
bool SendPortMode(CDeviceLink &link, const DevicePort &a, const DevicePort &b);
/// Switches the input that an interface sends by itself.
bool SetInputStream(CDeviceLink &link, bool on);
/// What these two send.
DeviceRequest PortModeRequest(const CDeviceRecord &record, const DevicePort &a, const DevicePort &b);
DeviceRequest InputStreamRequest(bool on);
/// Whether it sends its input by itself.
bool HasInputStream(const CDeviceRecord &record);

// What a record remembers of the settings above. These talk to nobody, and belong to the thread of the manager.

DeviceNetworkConfig NetworkConfigOf(const CDeviceRecord &record);
void KeepNetworkConfig(CDeviceRecord &record, const DeviceNetworkConfig &config);
DeviceNodeConfig NodeConfigOf(const CDeviceRecord &record);
void KeepNodeConfig(CDeviceRecord &record, const DeviceNodeConfig &config);
