#pragma once

#include <functional>

#include "common/base/tick_timer.h"
#include "tarvik/model/forward.h"

class CDeskWindows;
class CDmxThread;

/// The desk's heartbeat: every 25 ms time passes for the scenes, the levels are merged and handed to the DMX thread,
/// and what that thread reported becomes triggers. Goes on while dialogs are open.
class CTicker : public QObject {
    Q_OBJECT

public:
    static constexpr int kTickMs = CTickTimer::kTickMs;

    /// What else is due in each tick. All of it returns at once when there is nothing to do.
    struct Steps {
        std::function<void(int elapsedMs)> beats;
        std::function<void()> inputs;          // what the DMX thread reported
        std::function<void()> releaseActions;  // only when levels or scenes changed
        std::function<void(int elapsedMs)> links;
        /// Universes whose output changed; empty while nobody wants to know.
        std::function<void(int universe, const Levels &levels)> outputChanged;
    };

    explicit CTicker(CDeskWindows &windows);

    Steps steps;

    void Start(CDmxThread &thread);
    void Stop() { timer.Stop(); }
    void Breathe() { timer.Breathe(); }
    /// One tick of the given length, whatever the clock says.
    void Tick(int elapsedMs);

private:
    void OnTimer(int elapsedMs);
    void Advance(int elapsedMs);
    void HandOver();
    void ReportOutput();

    CDeskWindows &windows;
    CDmxThread *thread = nullptr;
    CTickTimer timer{[this](int elapsedMs) { OnTimer(elapsedMs); }};
    Layer reported;  // what outputChanged knows
};
