#pragma once

#include <QElapsedTimer>
#include <QTimer>
#include <functional>

#include "tarvik/model/forward.h"

class CDeskWindows;
class CDmxThread;

/// The desk's heartbeat: every 25 ms time passes for the scenes, the levels are merged and handed to the DMX thread,
/// and what that thread reported becomes triggers. Goes on while dialogs are open.
class CTicker : public QObject {
    Q_OBJECT

public:
    static constexpr int kTickMs = 25;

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
    void Stop();
    /// For whoever works longer than a tick on the GUI thread: runs one if it is due, and if it isn't a tick that
    /// calls.
    void Breathe();
    /// One tick of the given length, whatever the clock says.
    void Tick(int elapsedMs);

private:
    void OnTimer();
    void Advance(int elapsedMs);
    void HandOver();
    void ReportOutput();

    CDeskWindows &windows;
    CDmxThread *thread = nullptr;
    QTimer timer;
    bool isTicking = false;
    QElapsedTimer clock;  // runs on when the computer's time is set
    Layer reported;       // what outputChanged knows
};
