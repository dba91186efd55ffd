#include "common/devices/device_worker.h"

#include "common/devices/device_config.h"
#include "common/platform/thread_priority.h"

namespace {

constexpr int kReopenSoonMs = 500;  // another thread was just trying
constexpr int kHelloTimeoutMs = 2000;
constexpr int kIdleMs = 1000;
constexpr int kOpenMode = 2;

}  // namespace

CDeviceWorker::CDeviceWorker(DeviceRef deviceRecord, std::shared_ptr<CDeviceLink> deviceLink,
                             const DeviceManagerOptions &managerOptions, std::mutex &sharedOpenLock,
                             Events workerEvents)
    : record(std::move(deviceRecord)),
      link(std::move(deviceLink)),
      options(managerOptions),
      openLock(sharedOpenLock),
      events(std::move(workerEvents)),
      serial(record->fullSerial),
      version(record->version),
      wasOpen(record->IsOpen()),
      nextAttempt(options.reopenMs),
      thread([this] { Run(); }) {}

CDeviceWorker::~CDeviceWorker() {
    Finish();
    thread.join();
    RunPosted(nullptr);  // whoever asked after its end is told too
}

void CDeviceWorker::Post(Work work) {
    {
        const std::lock_guard<std::mutex> guard(postLock);
        posted.push_back(std::move(work));
    }
    record->mailbox.wakeUp.Notify();
}

void CDeviceWorker::SetInputStream(bool on) {
    inputStream = on;
    Post([on](CDeviceLink *to) {
        if (to) {
            ::SetInputStream(*to, on);
        }
    });
}

void CDeviceWorker::Finish() {
    if (finishing) {
        return;
    }
    link->Abort();  // first, as a worker that is finishing lifts it for its goodbye
    finishing = true;
    record->mailbox.wakeUp.Notify();
}

void CDeviceWorker::Run() {
    RunBeforeOthers();  // levels are due when the DMX thread hands them over
    while (!finishing) {
        RunPosted(link.get());
        if (link->IsLeaving()) {
            break;
        }
        NoteState();  // work can close the link, and that has to be told before it is opened again
        if (record->IsOpen()) {
            Serve();
        } else if (!serial.isEmpty() && nextAttempt.hasExpired()) {
            Reopen();
        }
        NoteState();
        Wait();
    }
    if (link->IsLeaving()) {
        events.leaving();
    }
    while (!finishing) {
        link->Sleep(kIdleMs);
    }
    RunPosted(nullptr);
    link->SayGoodbye();
    link->Close();
    events.ended(this);
}

void CDeviceWorker::RunPosted(CDeviceLink *to) {
    std::vector<Work> works;
    {
        const std::lock_guard<std::mutex> guard(postLock);
        works.swap(posted);
    }
    for (const Work &work : works) {
        work(finishing ? nullptr : to);
    }
}

void CDeviceWorker::Serve() {
    CDeviceMailbox &mailbox = record->mailbox;
    CDeviceMailbox::Output output;
    for (int i = 0; i < CDeviceMailbox::kPorts && mailbox.TakeOutput(output); i++) {
        link->SendLevels(output);
    }

    int port = 0;
    if (link->CanRequestInput() && mailbox.TakeInputRequest(port)) {
        link->RequestInput(port);
    }
    if (mailbox.TakePoll() || link->IsAwaitingMessage() || link->Transport().GetRules().datagrams) {
        link->ReceiveMessages();
    }
}

void CDeviceWorker::Reopen() {
    nextAttempt.setRemainingTime(options.reopenMs);
    std::unique_lock<std::mutex> guard(openLock, std::defer_lock);
    if (!record->IsNetwork() && !guard.try_lock()) {
        nextAttempt.setRemainingTime(kReopenSoonMs);
        return;
    }
    if (!OpenAgain()) {
        return;
    }
    record->lost = false;
    record->state = 0;
    record->mailbox.Clear();
    SendPortMode(*link);
    if (inputStream) {
        ::SetInputStream(*link, true);
    }
}

// Of several interfaces that are free, only the one with the right serial number is ours.
bool CDeviceWorker::OpenAgain() {
    const int count = link->Transport().Count();
    for (int i = 0; i < count && !finishing; i++) {
        if (!link->Open(i, kHelloTimeoutMs)) {
            continue;
        }
        const std::optional<DeviceFacts> facts = ReadDeviceFacts(*link, options, kOpenMode);
        if (facts && facts->serial == serial) {
            if (facts->version != version) {
                events.identityChanged(*facts);
            }
            version = facts->version;
            return true;
        }
        link->Close();
    }
    return false;
}

void CDeviceWorker::NoteState() {
    const bool isOpen = record->IsOpen();
    if (isOpen == wasOpen) {
        return;
    }
    wasOpen = isOpen;
    if (!isOpen) {
        nextAttempt.setRemainingTime(options.reopenMs);
    }
    events.stateChanged();
}

void CDeviceWorker::Wait() {
    qint64 ms = kIdleMs;
    if (!record->IsOpen()) {
        ms = serial.isEmpty() ? kIdleMs : nextAttempt.remainingTime();
    } else if (link->IsAwaitingMessage() && link->Transport().GetRules().pollMs > 0) {
        ms = link->Transport().GetRules().pollMs;
    }
    record->mailbox.wakeUp.Wait(std::chrono::milliseconds(ms));
}
