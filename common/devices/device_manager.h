#pragma once

#include <QObject>
#include <QPointer>
#include <functional>
#include <mutex>
#include <type_traits>
#include <vector>

#include "common/base/connection.h"
#include "common/devices/device_config.h"
#include "common/devices/device_sights.h"
#include "common/devices/models/device_identity.h"
#include "common/platform/ftdi_driver.h"
#include "common/platform/usb_bus.h"

class CDeviceNetwork;
class CDeviceSearch;
class CDeviceWorker;

struct DeviceSearchPlan {
    bool usb = true;
    bool network = true;
    QStringList addresses = {};  ///< asked directly, in place of a call to all
    int openMode = 2;
    int usbLimit = 12;
    /// By its serial text, on any thread; all when empty. Others, which may play by themselves or for somebody else,
    /// aren't even greeted.
    std::function<bool(const QString &serialText)> isWanted = {};
    /// Looks only at what has come since an earlier search, and once. All others are somebody else's, but for those
    /// with one of these serial texts, as soon as they are free.
    bool onlyNew = false;
    QStringList missed = {};
};

enum class DeviceFinding {
    Opened,
    Unknown,     ///< it answers, but isn't an interface for this program
    Unwanted,    ///< it was left alone
    Taken,       ///< another program of this computer plays it; listed for when it is free
    Silent,      ///< it doesn't answer, perhaps as it runs its boot code; listed all the same, for a new firmware
    TooManyUsb,  ///< the rest was left alone
};

/// Finds the DMX interfaces and keeps the list of those in use. Each has a thread of its own, so that a slow, dead or
/// returning interface never holds up another one, and no call here waits for any of them.
///
/// Lives on the thread of the windows; OpenList may be called from anywhere. Levels travel through the mailbox of each
/// record.
class CDeviceManager : public QObject {
    Q_OBJECT

public:
    /// Bus and driver must outlive the manager; without driver there are no FTDI interfaces.
    CDeviceManager(const DeviceManagerOptions &options, const DeviceKeys &keys, UsbBus &usb, FtdiDriver *ftdi,
                   QObject *parent = nullptr);
    ~CDeviceManager() override;

    const DeviceManagerOptions &Options() const { return options; }
    const DeviceKeys &Keys() const { return keys; }

    /// The network interface of the computer through which DMX interfaces are reached.
    bool OpenNetworkSocket(const QString &localAddress, quint16 localPort = kLocalDevicePort,
                           quint16 devicePort = kDevicePort);
    void CloseNetworkSocket();
    bool IsNetworkSocketOpen() const;
    QString LocalAddress() const;  ///< of the socket

    /// Starts to look for interfaces that aren't listed yet: each serial number is listed once, and who was lost comes
    /// back into its own record. deviceFound tells each one, searchFinished the end.
    /// Interfaces that were just closed are found again.
    void StartSearch(const DeviceSearchPlan &plan);
    void CancelSearch();
    bool IsSearching() const { return search || nextSearch; }

    QList<DeviceRef> OpenList() const;
    void InsertOpenDevice(const DeviceRef &record);
    void SortDevices();
    void CloseDevice(const DeviceRef &record);
    void ClearDeviceLists();

    int GetNbUniverses() const;
    /// Ports that have none get those that only missing or late interfaces have, then those that nobody has.
    void AssignUniverses(int universeCount);

    /// Tells one or all interfaces what their ports do; first taken anew from the port code if asked to.
    void SetSaMode(const DeviceRef &record, bool readPortCode);
    void SwitchSaMode(bool readPortCode);
    /// Whether interfaces with input ports send their input by themselves. Holds until changed, also after a restart.
    void SetInputStream(const DeviceRef &record, bool on);
    /// Forgets levels and answers on their way.
    void FlushDevice(const DeviceRef &record);

    /// Sends `error` for both types when something changed, or in any case.
    void ReportErrors(bool always = true);

    /// Also true for one that isn't here but whose memory is being prepared.
    static bool IsStandAloneDevice(const DeviceRef &record) {
        return record && (record->IsOpen() || record->isVirtual) && record->standAlone;
    }

    /// A record for preparing the memory of a stand-alone interface that isn't here. It is in no list; null for models
    /// that have no such memory.
    DeviceRef AddVirtualDevice(int firstUniverse, int universeCount, const QString &modelName) const;

    /// Runs work on the interface's thread, in the order of the calls, and hands its result to `then` on this thread,
    /// unless the context is gone by then. The work may wait and exchange as much as it likes:
    ///     devices.Ask(record, [](CDeviceLink &link) { return ReadDeviceName(link); }, this,
    ///                 [this](const std::optional<QString> &name) { ... });
    /// For an interface that isn't there the result is an empty one: false, nullopt.
    /// The work takes copies of what it needs from the record's fields, except for those that are Shared.
    template <class Work, class Then>
    void Ask(const DeviceRef &record, Work work, const QObject *context, Then then) {
        using Result = std::invoke_result_t<Work, CDeviceLink &>;
        Post(record, context, [work, then](CDeviceLink *link) -> std::function<void()> {
            Result result = link ? work(*link) : Result();
            return [then, result] { then(result); };
        });
    }
    template <class Work>
    void Tell(const DeviceRef &record, Work work) {
        Ask(record, work, this, [](const auto &) {});
    }

    /// For work that tells how far it is: what it tells reaches `report` on this thread, unless the context is gone.
    ///     devices.Ask(record, [progress = devices.Relay<int>(this, showPercent)](CDeviceLink &link) { ... }, ...)
    template <class... Told, class Report>
    std::function<void(Told...)> Relay(const QObject *context, Report report) {
        return [this, guard = QPointer<const QObject>(context), report](Told... told) {
            const auto action = [guard, report, told...] {
                if (guard) {
                    report(told...);
                }
            };
            QMetaObject::invokeMethod(this, action, Qt::QueuedConnection);
        };
    }

    /// To be held by work that closes and opens USB interfaces itself, so that nobody else tries them meanwhile.
    std::mutex &OpenLock() { return openLock; }
    /// While somebody holds it, no search calls the interfaces on the network.
    std::shared_ptr<void> HoldCalls() const;

signals:
    void deviceFound(const DeviceRef &record, int position,
                     DeviceFinding finding);  ///< a record for Opened, Taken and Silent
    void searchFinished(bool found);
    /// An interface has joined or left the list, has failed, or is back.
    void listChanged();
    /// Type 0 USB, 1 network: whether one of its interfaces is missing.
    void error(Connection connection, bool failed);

private:
    /// Returns what is to be done on the manager's thread afterwards; no link for an interface that isn't there.
    using DeviceWork = std::function<std::function<void()>(CDeviceLink *)>;
    void Post(const DeviceRef &record, const QObject *context, DeviceWork work);
    void Adopt(const DeviceRef &record, const std::shared_ptr<CDeviceLink> &link);
    void OnFound(const DeviceRef &record, const std::shared_ptr<CDeviceLink> &link, int position,
                 DeviceFinding finding);
    void TakeOver(const DeviceRef &record, const CDeviceLink &link);
    CDeviceWorker *WorkerOf(const DeviceRef &record) const;
    void TellListChanged();
    void OnEnded(CDeviceWorker *worker);
    void OnIdentityChanged(const DeviceRef &record, const DeviceFacts &facts);
    void BeginSearch();
    void OnSearchEnded();

    const DeviceManagerOptions options;
    const DeviceKeys keys;
    UsbBus &usb;
    FtdiDriver *const ftdi;
    const std::unique_ptr<CDeviceNetwork> network;
    std::mutex openLock;  ///< held by who tries USB interfaces, as a strange one may be another thread's missing one

    mutable std::mutex listLock;
    QList<DeviceRef> openList;

    std::vector<std::unique_ptr<CDeviceWorker>> workers;  ///< also of interfaces that are just being closed
    DeviceSights sights;                                  ///< the search's, while there is one
    std::unique_ptr<CDeviceSearch> search;
    std::optional<DeviceSearchPlan> nextSearch;  ///< waits until closed interfaces are free
    bool searchFound = false;
    bool wasFailed[2] = {};
};

Q_DECLARE_METATYPE(DeviceRef)
Q_DECLARE_METATYPE(DeviceFinding)

Q_DECLARE_METATYPE(Connection)
