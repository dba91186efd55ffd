#pragma once

#include <QDeadlineTimer>
#include <functional>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

#include "common/devices/models/device_identity.h"

/// Serves one interface on a thread of its own: sends the newest levels, collects what comes in, does the work that
/// others give it, and opens the interface again after it was lost.
class CDeviceWorker {
public:
    /// All called on the worker's thread.
    struct Events {
        std::function<void()> stateChanged;
        std::function<void(const DeviceFacts &)> identityChanged;  ///< it came back with another firmware
        std::function<void(const QHostAddress &)> moved;           ///< it came back at this address
        std::function<void()> leaving;                             ///< it went for good
        std::function<void(CDeviceWorker *)> ended;
    };
    /// Gets no link when the worker ends before it comes to it.
    using Work = std::function<void(CDeviceLink *)>;

    CDeviceWorker(DeviceRef record, std::shared_ptr<CDeviceLink> link, const DeviceManagerOptions &options,
                  std::mutex &openLock, Events events);
    ~CDeviceWorker();

    const DeviceRef &Record() const { return record; }
    void Post(Work work);
    void SetInputStream(bool on);
    /// Says goodbye to the interface and ends, without waiting for either.
    void Finish();

private:
    void Run();
    void RunPosted(CDeviceLink *to);
    void Serve();
    void KeepInTouch();
    DeviceRequest NextSign() const;
    void Reopen();
    bool OpenAgain(int firstPlace);
    bool OpenOurs(int place);
    void NoteState();
    void Wait();

    const DeviceRef record;
    const std::shared_ptr<CDeviceLink> link;
    const DeviceManagerOptions options;
    std::mutex &openLock;
    const Events events;
    const QString serial;  ///< empty for an interface that never said who it is
    std::array<quint8, 4> version;

    std::mutex postLock;
    std::vector<Work> posted;
    std::atomic<bool> finishing = false;
    std::atomic<bool> inputStream = false;

    /// What an interface on the network is asked all the time, so that its silence is noticed. After one it is told
    /// what it may have forgotten, in this order, and each until it has answered.
    enum class Sign { Serial, Hello, PortMode, InputStream };
    Sign sign = Sign::Serial;
    bool isGreeting = false;

    bool wasOpen;
    QDeadlineTimer nextAttempt, nextSign;
    QHostAddress address;         ///< of one on the network
    std::set<QString> strangers;  ///< places on the bus where others answered, while ours is missing
    std::thread thread;           ///< last, as it uses all others
};
