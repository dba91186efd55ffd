#pragma once

#include <QThread>
#include <atomic>
#include <functional>

#include "common/devices/device_manager.h"
#include "common/dmx/pass_schedule.h"
#include "common/dmx/universe_bank.h"

/// Read anew for each pass, on the DMX thread.
struct DmxPassSettings {
    bool devices = true;
    bool artNet = true;
    bool pollButtons = false;  ///< buttons and texts of the interfaces are used as triggers
    bool mergeInput = true;
    bool artNetByUniverse = false;
    bool artNetSync = false;
    int artNetPeriodMs = 25;
};

/// How long a way out that was in use is served with darkness before it falls silent, as receivers hold the last look
/// that they got.
constexpr int kLastLookMs = 2000;

/// Takes what comes in. Called on the DMX thread.
class DmxInputSink {
public:
    virtual ~DmxInputSink() = default;
    virtual void UniverseChanged(int universe) = 0;
    /// onRequest: the interface was asked, it sends nothing by itself.
    virtual void Buttons(const quint8 state[3], bool onRequest) = 0;
    virtual void Text(const QString &text) = 0;
};

/// Decides when a slower path sends: on average once in its period, counted in passes.
class CDmxPacing {
public:
    bool IsDue(int lastPassMs, int periodMs, int passPeriodMs);

private:
    int gatheredMs = 0;
    int lastPeriodMs = 0;
};

/// The thread that moves levels between the program and the outside. Once in each period it takes one whole
/// frame, leaves it in the mailboxes of the interfaces, collects their input, and sends Art-Net. It never waits for an
/// interface. Classes that derive from it call Stop in their destructor.
class DmxEngine : public QThread {
    Q_OBJECT

public:
    /// Sends the frame's universes 0 to count-1 over Art-Net. Called on the DMX thread, and for kLastLookMs after the
    /// settings have switched Art-Net off.
    using ArtNetSender = std::function<void(const UniverseBank &frame, int count, const DmxPassSettings &settings)>;

    /// Input universes are written to `input` before the sink hears of them. All references must outlive the thread.
    DmxEngine(CDeviceManager &devices, UniverseBank &input, int outputUniverses, int periodMs,
              std::function<DmxPassSettings()> settings, DmxInputSink &sink, QObject *parent = nullptr);
    ~DmxEngine() override;

    /// Once in each tick: the first `count` universes, one behind the other. The passes fall into step with these
    /// calls.
    void SetDmxFrame(const quint8 *levels, int count);
    /// What the next pass sends.
    UniverseBank &Output() { return output; }
    /// What really left in the last pass, with merged input.
    const UniverseBank &Frame() const { return frame; }

    void StartOutput();
    bool IsOutputRunning() const { return started && pauses == 0; }
    void Stop();
    /// One pass, for whoever lets time pass by hand instead of starting the thread.
    void Pass(int lastPassMs);

    /// An empty sender switches Art-Net off; on return the old one is no longer in use.
    void SetArtNet(ArtNetSender sender);
    /// How many universes go out over the network.
    void SetUniverseCount(int count) { networkUniverses = count; }

signals:
    void mergeInOut(int universe);

protected:
    /// On the DMX thread, around all else that a pass does. lastPassMs is the length of the pass before.
    virtual void BeginPass() {}
    virtual void EndPass(int /*lastPassMs*/) {}
    void run() override;

    const int periodMs;
    UniverseBank &input;
    DmxInputSink &sink;

private:
    friend class COutputPause;
    /// From the return on nothing new goes to the interface, or to any of them. Each pause needs its own resume.
    void PauseOutput(const DeviceRef &orAll);
    void ResumeOutput(const DeviceRef &orAll);
    bool IsPaused(const CDeviceRecord &record) const { return pauses > 0 || record.pauses > 0; }

    void WaitForPass(const CPassSchedule &schedule);
    void ServeDevices(const DmxPassSettings &settings);
    void ReadInputs(CDeviceRecord &record, const DmxPassSettings &settings);
    void Merge(const CDeviceRecord &record);
    void WriteOutputs(CDeviceRecord &record, bool poll, bool isDark);
    void SendArtNet(const DmxPassSettings &settings, int lastPassMs);

    CDeviceManager &devices;
    UniverseBank output, frame;
    const std::function<DmxPassSettings()> settings;

    std::mutex frameLock;
    std::optional<CPassSchedule::Clock::time_point> handedOver;  ///< when the frame came that hasn't left yet

    std::mutex passLock;  ///< held while interfaces are served
    std::mutex artNetLock;
    ArtNetSender artNet;
    CDmxPacing artNetPacing;
    std::atomic<int> networkUniverses = 0;

    CWakeUp wakeUp;
    std::atomic<bool> stopping = false;
    std::atomic<bool> started = false;
    std::atomic<int> pauses = 0;                                 ///< of all interfaces
    std::optional<CPassSchedule::Clock::time_point> takenFrame;  ///< `handedOver` of the last pass
    int devicesMs = 0, artNetMs = 0;                             ///< until they fall silent
    bool oddPass = false;
    int pollCounter = 0;
};
