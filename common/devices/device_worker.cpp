#include "common/devices/device_worker.h"

#include "common/devices/device_config.h"
#include "common/platform/thread_priority.h"

namespace {

constexpr int kReopenSoonMs = 500;  // another thread was just trying
constexpr int kHelloTimeoutMs = 2000;
constexpr int kAskedMs = 500, kAskedPollMs = 20;  // another program may just be asking who it is
constexpr int kIdleMs = 1000;
constexpr int kRestartMs = 1000;
constexpr int kSignMs = 500;  // several get lost before it counts as silent, or as without power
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
      address(record->address),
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
        if (record->TakesLevels()) {
            Serve();
        }
        if (!record->IsOpen() && !serial.isEmpty() && nextAttempt.hasExpired()) {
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
    for (int i = 0; i < CDeviceMailbox::kPorts && mailbox.TakeOutput(output); ++i) {
        link->SendLevels(output);
    }

    int port = 0;
    if (link->CanRequestInput() && mailbox.TakeInputRequest(port)) {
        link->RequestInput(port);
    }
    const bool isOnNetwork = link->Transport().GetRules().datagrams;
    if (mailbox.TakePoll() || link->IsAwaitingMessage() || isOnNetwork) {
        link->ReceiveMessages();
    }
    if (isOnNetwork && !record->TakesLevels()) {
        link->StaySilent();  // it has said that it restarts
    }
    if (isOnNetwork && record->TakesLevels()) {
        KeepInTouch();
    }
}

/// Levels wait for none of this: who was without power takes them again at once.
void CDeviceWorker::KeepInTouch() {
    if (link->TakeReturn()) {
        isGreeting = true;
        sign = Sign::Serial;
    }
    if (const std::optional<DeviceAnswer> answer = link->TakeAnswer()) {
        const std::optional<QString> told = sign == Sign::Serial ? SerialIn(*answer, link->Keys()) : serial;
        if (told && *told != serial) {
            link->Transport().Count();  // another one has its address; a call finds out where ours is
            link->Close();
            return;
        }
        if (told) {
            record->silent = false;
        }
        if (told && isGreeting) {
            const Sign last = inputStream && HasInputStream(*record) ? Sign::InputStream : Sign::PortMode;
            isGreeting = sign < last;
            sign = isGreeting ? Sign(int(sign) + 1) : Sign::Serial;
            nextSign.setRemainingTime(kPauseMs);
        }
    }
    if (nextSign.hasExpired()) {
        nextSign.setRemainingTime(kSignMs);
        link->Ask(NextSign());
    }
}

DeviceRequest CDeviceWorker::NextSign() const {
    switch (sign) {
        case Sign::Hello:
            return HelloRequest();
        case Sign::PortMode:
            return PortModeRequest(*record, record->ports[0], record->ports[1]);
        case Sign::InputStream:
            return InputStreamRequest(inputStream);
        case Sign::Serial:
            break;
    }
    return SerialRequest();
}

void CDeviceWorker::Reopen() {
    nextAttempt.setRemainingTime(options.reopenMs);
    std::unique_lock<std::mutex> guard(openLock, std::defer_lock);
    if (!record->IsNetwork() && !guard.try_lock()) {
        nextAttempt.setRemainingTime(kReopenSoonMs);
        return;
    }
    // Where it is silent it is asked all the time. Only another place is worth a pause of its levels.
    const bool isSilent = record->silent;
    if (!OpenAgain(isSilent ? 1 : 0)) {
        if (isSilent) {
            link->StaySilent();
        }
        return;
    }
    record->lost = false;
    record->state = 0;
    isGreeting = false;
    sign = Sign::Serial;
    record->mailbox.Clear();
    SendPortMode(*link);
    if (inputStream) {
        ::SetInputStream(*link, true);
    }
    const QHostAddress newAddress = link->Transport().SettleDown();
    if (newAddress != address) {
        address = newAddress;
        events.moved(address);
    }
}

/// Others on the network may belong to somebody else's desk, which a hello would take them away from.
bool CDeviceWorker::OpenOurs(int place) {
    if (!record->IsNetwork()) {
        return link->Open(place, kHelloTimeoutMs);
    }
    link->Close();
    for (int ms = 0; !link->Transport().Claim(place); ms += kAskedPollMs) {
        if (ms >= kAskedMs || !link->Sleep(kAskedPollMs)) {
            return false;
        }
    }
    return link->Reconnect(place) && ReadSerial(*link, kHelloTimeoutMs) == serial && link->Greet(kHelloTimeoutMs);
}

// Of several interfaces that are free, only the one with the right serial number is ours.
bool CDeviceWorker::OpenAgain(int firstPlace) {
    const int count = link->Transport().Count();
    const std::set<QString> before = std::exchange(strangers, {});
    for (int i = firstPlace; i < count && !finishing; ++i) {
        const QString place = link->Transport().Place(i);
        if (before.count(place) || strangers.count(place)) {  // they may have moved up meanwhile
            strangers.insert(place);                          // a hello restarts some, and one is enough
            continue;
        }
        if (!OpenOurs(i)) {
            link->Close();
            continue;
        }
        const std::optional<DeviceFacts> facts = ReadDeviceFacts(*link, options, kOpenMode);
        if (facts && facts->serial == serial) {
            if (facts->version != version) {
                events.identityChanged(*facts);
            }
            version = facts->version;
            strangers.clear();
            return true;
        }
        if (link->Transport().IsOpen() && !place.isEmpty()) {
            strangers.insert(place);  // it has answered all, and is another one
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
        // On the network it has mostly just been told to restart, and a question there disturbs nobody.
        nextAttempt.setRemainingTime(record->IsNetwork() ? std::min(options.reopenMs, kRestartMs) : options.reopenMs);
    }
    events.stateChanged();
}

void CDeviceWorker::Wait() {
    qint64 ms = kIdleMs;
    if (!record->TakesLevels()) {
        ms = serial.isEmpty() ? kIdleMs : nextAttempt.remainingTime();
    } else if (link->IsAwaitingMessage() && link->Transport().GetRules().pollMs > 0) {
        ms = link->Transport().GetRules().pollMs;
    } else if (record->IsNetwork()) {
        ms = nextSign.remainingTime();
    }
    record->mailbox.wakeUp.Wait(std::chrono::milliseconds(ms));
}
