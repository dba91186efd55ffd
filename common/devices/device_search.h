#pragma once

#include <thread>

#include "common/devices/device_manager.h"
#include "common/devices/transport/device_network.h"

/// Looks for interfaces on a thread of its own and opens those that are free.
class CDeviceSearch {
public:
    struct Found {
        DeviceRef record;  ///< with a link; neither for findings that are only told
        std::shared_ptr<CDeviceLink> link;
        int position = 0;
        DeviceFinding finding = DeviceFinding::Opened;
    };
    struct Ground {
        const DeviceManagerOptions &options;
        const DeviceKeys &keys;
        UsbBus &usb;
        FtdiDriver *ftdi;
        CDeviceNetwork &network;
        std::mutex &openLock;
        DeviceSights &sights;
        QList<DeviceRef> known;  ///< listed already
    };
    /// Both callbacks come from the search's thread.
    CDeviceSearch(const Ground &ground, const DeviceSearchPlan &plan, std::function<void(const Found &)> report,
                  std::function<void()> ended);
    /// Ends the search.
    ~CDeviceSearch();

private:
    void Run();
    void SearchUsb(DeviceKind kind);
    void SearchNetwork();
    /// Of those that nobody has asked yet.
    std::optional<CDeviceNetwork::Discovered> NextAnswer() const;
    void OpenDiscovered(const QHostAddress &address, bool inBootCode, int position);
    bool IsDue(const DeviceSight &seen) const;
    /// Notes in `seen` who is there. False when nobody has answered.
    bool TryOpen(DeviceSight &seen, const DeviceRef &record, std::unique_ptr<InterfaceTransport> transport, int nth,
                 int position);
    bool IsKnown(const QHostAddress &address) const;
    bool IsListed(const CDeviceRecord &found, const QString &serial) const;
    bool IsWanted(const DeviceSight &seen, const QString &serial) const;
    bool HasMoved(const QString &serialText) const;
    /// Nothing when no interface is there, or somebody has it.
    std::optional<DeviceFinding> Identify(DeviceSight &seen, CDeviceLink &link, int nth);
    std::optional<DeviceFinding> IdentifyTaken(DeviceSight &seen, CDeviceLink &link, int nth) const;

    const Ground ground;
    const DeviceSearchPlan plan;
    const std::function<void(const Found &)> report;
    const std::function<void()> ended;

    std::vector<QHostAddress> knownAddresses;  ///< in use when it starts, or asked since
    std::map<QString, DeviceRef> listed;       ///< by their full serial
    std::map<QString, DeviceSight> answeredBefore;
    int openCount;
    CWakeUp wakeUp;
    std::atomic<bool> stopping = false;
    std::mutex linkLock;
    std::weak_ptr<CDeviceLink> current;  ///< to be aborted when the search ends
    std::thread thread;                  ///< last, as it uses all others
};
