/*
 * Runs the passes that carry levels from the program to the interfaces and Art-Net, and input
 * back. SetDmxFrame stores a frame with its time and wakes the thread; Pass copies it to `frame`,
 * merges input into that copy, leaves it in the mailboxes and then sends Art-Net from it.
 * `frameLock` guards the handover, `passLock` keeps pauses apart from the serving of interfaces,
 * and `artNetLock` keeps the sender from being replaced while it runs.
 */
#include "common/dmx/dmx_engine.h"

#include <algorithm>
#include <array>
#include <utility>

#include "common/base/erase_if.h"
#include "common/base/universe.h"
#include "common/platform/thread_priority.h"

namespace {

constexpr int kStopTimeoutMs = 5000;
constexpr int kPassesPerPoll = 8;

}  // namespace

using std::chrono::milliseconds;
using std::chrono::steady_clock;

bool CDmxPacing::IsDue(int lastPassMs, int periodMs, int passPeriodMs) {
    if (std::exchange(lastPeriodMs, periodMs) != periodMs) {
        gatheredMs = 0;  // what a long period has gathered would rush a short one
    }
    // There is at most one chance in each pass, so a period this short is due every time.
    if (periodMs <= passPeriodMs) {
        return true;
    }
    // With a period of 40 and passes of 25 the sum goes 25, 50, 35, 60, 45: the second, fourth and
    // fifth pass send and leave 10, 20 and 5. Carrying the rest over keeps the average right,
    // which a reset to 0 would not.
    gatheredMs += lastPassMs;
    if (gatheredMs < periodMs) {
        return false;
    }
    gatheredMs -= periodMs;
    return true;
}

DmxEngine::DmxEngine(CDeviceManager &deviceManager, UniverseBank &inputBank, int outputUniverses, int passPeriodMs,
                     std::function<DmxPassSettings()> passSettings, DmxInputSink &inputSink, QObject *parent)
    : QThread(parent),
      periodMs(passPeriodMs),
      input(inputBank),
      sink(inputSink),
      devices(deviceManager),
      output(outputUniverses),
      frame(outputUniverses),
      settings(std::move(passSettings)) {}

DmxEngine::~DmxEngine() {
    // Too late for derived classes: their overrides of BeginPass and EndPass are gone by now,
    // while the thread may still call them.
    Stop();
}

// Control

void DmxEngine::SetDmxFrame(const quint8 *levels, int count) {
    {
        const std::lock_guard<std::mutex> guard(frameLock);
        output.SetAll(levels, count);
        // Set under the same lock as the levels, so a pass can't take new levels with an old time.
        handedOver = steady_clock::now();
    }
    wakeUp.Notify();
}

void DmxEngine::StartOutput() {
    for (const DeviceRef &record : devices.OpenList()) {
        if (!IsPaused(*record)) {
            devices.SetInputStream(record, true);
        }
    }
    devices.ReportErrors();
    // Comes last, so passes leave the interfaces alone until their input streams are set.
    started = true;
}

void DmxEngine::PauseOutput(const DeviceRef &orAll) {
    QList<DeviceRef> stopped = orAll ? QList<DeviceRef>{orAll} : devices.OpenList();
    // Must come before the counters rise, as afterwards IsPaused would hold for all of them and
    // nothing would be stopped.
    EraseIf(stopped, [this](const DeviceRef &record) { return IsPaused(*record); });
    {
        // Waits for a pass that is just serving interfaces. The next one sees the new count and
        // leaves them out.
        const std::lock_guard<std::mutex> guard(passLock);
        if (orAll) {
            orAll->pauses = orAll->pauses + 1;
        } else {
            pauses++;
        }
    }
    for (const DeviceRef &record : qAsConst(stopped)) {
        // Drops what the last pass has left there, which would otherwise still be waiting during
        // the pause.
        record->mailbox.Clear();
        if (record->IsOpen()) {
            devices.SetInputStream(record, false);
            devices.FlushDevice(record);
        }
    }
}

void DmxEngine::ResumeOutput(const DeviceRef &orAll) {
    const std::lock_guard<std::mutex> guard(passLock);
    if (orAll) {
        orAll->pauses = orAll->pauses - 1;
    } else {
        pauses--;
    }
    for (const DeviceRef &record : orAll ? QList<DeviceRef>{orAll} : devices.OpenList()) {
        // Another pause may still be in force. With one for all and one for this record, ending
        // either leaves the input stream off.
        if (!IsPaused(*record)) {
            devices.SetInputStream(record, true);
            record->mailbox.Clear();  // buttons that were pressed meanwhile trigger nothing
        }
    }
}

void DmxEngine::SetArtNet(ArtNetSender sender) {
    // SendArtNet holds this lock during the call, so the old sender has finished before it is
    // replaced.
    const std::lock_guard<std::mutex> guard(artNetLock);
    artNet = std::move(sender);
}

void DmxEngine::Stop() {
    // Set before the wake-up; the other way round the thread could look too early and go back to
    // sleep.
    stopping = true;
    wakeUp.Notify();
    // Returns at once when the thread has ended or never ran, so Stop can be called again.
    if (wait(kStopTimeoutMs)) {
        return;
    }
    // Ending it by force could leave a lock behind that others wait for.
    qDebug("DMX thread deadlock detected!!!");
    wait();
}

// Passes

void DmxEngine::run() {
    RunBeforeOthers();
    CPassSchedule schedule(milliseconds(periodMs), steady_clock::now());
    int lastPassMs = 0;
    while (!stopping) {
        Pass(lastPassMs);
        // Advance counts in periods: 2 of them at 25 ms make 50, by which the next pass moves its
        // countdowns and pacing.
        lastPassMs = periodMs * schedule.Advance(steady_clock::now(), takenFrame);
        WaitForPass(schedule);
    }
}

void DmxEngine::WaitForPass(const CPassSchedule &schedule) {
    while (!stopping) {
        std::unique_lock<std::mutex> guard(frameLock);
        // Without a new frame the pass may wait until Latest; once one is there, Due counts. So
        // the rest is worked out anew after each wake-up.
        const steady_clock::duration rest = (handedOver ? schedule.Due() : schedule.Latest()) - steady_clock::now();
        // Sleeping with the lock held would block SetDmxFrame, whose call is what should end the
        // sleep.
        guard.unlock();
        if (rest.count() <= 0) {
            return;
        }
        wakeUp.Wait(rest);
    }
}

void DmxEngine::Pass(int lastPassMs) {
    // Read once, so that all steps of the pass go by the same settings.
    const DmxPassSettings now = settings();
    BeginPass();
    {
        const std::lock_guard<std::mutex> guard(frameLock);
        output.CopyTo(frame, output.Count());
        // Leaves `handedOver` empty, so the next wait again looks out for a new frame.
        takenFrame = std::exchange(handedOver, std::nullopt);
    }
    // A way that is on has 2000 ms left. Once off, passes of 25 ms bring that to 1975, 1950 and so
    // on, so 79 more are served before it reaches 0. A way that was never on starts at 0 and gets
    // nothing.
    const auto isServed = [lastPassMs](bool isOn, int &restMs) {
        restMs = isOn ? kLastLookMs : std::max(restMs - lastPassMs, 0);
        return restMs > 0;
    };
    // Goes before Art-Net, because merging changes `frame`, which Art-Net sends too.
    if (isServed(now.devices, devicesMs)) {
        ServeDevices(now);
    }
    if (isServed(now.artNet, artNetMs)) {
        SendArtNet(now, lastPassMs);
    }
    EndPass(lastPassMs);
}

void DmxEngine::SendArtNet(const DmxPassSettings &now, int lastPassMs) {
    const std::lock_guard<std::mutex> guard(artNetLock);
    const int count = std::min<int>(networkUniverses, frame.Count());
    // IsDue stands last because asking it counts time: nothing gathers while there is no sender or
    // no universe.
    if (artNet && count > 0 && artNetPacing.IsDue(lastPassMs, now.artNetPeriodMs, periodMs)) {
        artNet(frame, count, now);
    }
}

void DmxEngine::ServeDevices(const DmxPassSettings &now) {
    const std::lock_guard<std::mutex> guard(passLock);
    if (!IsOutputRunning()) {
        return;
    }
    oddPass = !oddPass;
    // The counter stands still while buttons aren't wanted. At 25 ms a pass, 8 passes make one
    // poll in 200 ms.
    const bool poll = now.pollButtons && ++pollCounter >= kPassesPerPoll;
    if (poll) {
        pollCounter = 0;
    }

    QList<DeviceRef> records = devices.OpenList();
    // Wireless interfaces get every other frame.
    const auto isServed = [this](const DeviceRef &record) {
        return record->TakesLevels() && !IsPaused(*record) && (oddPass || record->kind != kWirelessDevice);
    };
    // All input first: what is merged belongs to this frame, also on the ports of other interfaces.
    for (const DeviceRef &record : qAsConst(records)) {
        // With devices switched off no input is read any more, but the loop below goes on writing
        // dark levels.
        if (now.devices && isServed(record)) {
            ReadInputs(*record, now);
        }
    }
    for (const DeviceRef &record : qAsConst(records)) {
        if (isServed(record)) {
            WriteOutputs(*record, poll, !now.devices);
        }
    }
}

void DmxEngine::ReadInputs(CDeviceRecord &record, const DmxPassSettings &now) {
    if (record.HasInput() && !record.separatePorts) {
        record.mailbox.PollMessages();
    }

    std::array<quint8, kUniverseChannels> levels;
    for (int i = 0; i < 2; ++i) {  // further ports have no input
        DevicePort &port = record.ports[size_t(i)];
        const int universe = port.universe;
        if (port.mode != kPortInput || universe < 0 || universe >= input.Count()) {
            continue;
        }
        if (record.separatePorts) {
            record.mailbox.RequestDmxInput(i);
        }
        const int received = record.mailbox.ReadDmxInput(i, levels.data());
        if (received > 0) {
            // The smallest of the three counts: 512 received on a port with 128 channels sets 128.
            input.Set(universe, levels.data(), std::min({received, int(port.channelCount), int(record.channelCount)}));
        }
        const bool merged = i == 1 && record.merge;
        if (merged && now.mergeInput) {
            Merge(record);
        }
        if (received > 0 && !merged) {
            sink.UniverseChanged(universe);
        }
    }

    quint8 buttons[3];
    // Emptied even when buttons aren't wanted, so that old presses don't trigger anything once
    // they are.
    while (record.mailbox.ReadButtons(buttons)) {
        if (now.pollButtons) {
            sink.Buttons(buttons, record.separatePorts);
        }
    }
    QString text;
    while (record.mailbox.ReadText(text)) {
        if (now.pollButtons) {
            sink.Text(text);
        }
    }
}

// The last input counts until the next one comes, as each frame starts from the program's own levels.
void DmxEngine::Merge(const CDeviceRecord &record) {
    const int to = record.ports[0].universe;
    if (to < 0 || to >= frame.Count()) {
        return;
    }
    std::array<quint8, kUniverseChannels> levels;
    // ReadInputs has checked this universe against `input` before it calls Merge; only the target
    // needs a check here.
    input.Get(record.ports[1].universe, levels.data());
    frame.MaxInto(to, levels.data(), std::min<int>(record.channelCount, record.ports[1].channelCount));
    emit mergeInOut(to);
}

void DmxEngine::WriteOutputs(CDeviceRecord &record, bool poll, bool isDark) {
    // Input that is read anyway brings buttons and texts along.
    const bool askButtons = poll && record.readBack && !record.HasInput();
    if (askButtons && !record.separatePorts) {
        record.mailbox.PollMessages();
    }

    // Stays all zero when isDark, as nothing is copied into it then.
    std::array<quint8, kUniverseChannels> levels = {};
    // portCount comes from the record and may be larger than the array.
    for (int i = 0; i < std::min<int>(record.portCount, int(record.ports.size())); ++i) {
        const DevicePort &port = record.ports[size_t(i)];
        const int universe = port.universe;
        if (port.mode != kPortOutput || universe < 0 || universe >= frame.Count()) {
            continue;
        }
        if (!isDark) {
            frame.Get(universe, levels.data());
        }
        record.mailbox.WriteDmxUniverse(i, levels.data(), askButtons && record.separatePorts && i == 0);
    }
}
