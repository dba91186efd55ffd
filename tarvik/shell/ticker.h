#pragma once

#include <QElapsedTimer>
#include <QTimer>
#include <functional>
#include <vector>

#include "tarvik/model/forward.h"

class CDeskWindows;
class CDmxThread;

/// The desk's heartbeat: every 25 ms time passes for the scenes, the levels are merged and handed to the DMX thread,
/// and what that thread reported becomes triggers.
class CTicker : public QObject {
    Q_OBJECT

public:
    static constexpr int kTickMs = 25;

    /// What else wants to be done in each tick. All of it returns at once when there is nothing to do.
    struct Steps {
        std::function<void(int elapsedMs)> beats;
        std::function<void(int universe, const Levels &levels)> universeChanged;  // empty while nobody listens
        std::function<void()> inputs;                                             // takes what the DMX thread queued
        std::function<void()> releaseActions;                                     // levels or scenes changed
        std::function<void(int elapsedMs)> links;                                 // blinking icons, remote clients ...
    };

    explicit CTicker(CDeskWindows &windows);

    Steps steps;

    void Start(CDmxThread &thread);
    void Stop();
    /// One tick, for whoever works longer than a tick on the GUI thread; does nothing before one is due.
    void Breathe();
    /// One tick of the given length, whatever the clock says.
    void Tick(int elapsedMs);

private:
    void OnTimer();
    void Advance(int elapsedMs);
    void HandOver();
    void ReportChanges();

    CDeskWindows &windows;
    CDmxThread *thread = nullptr;
    QTimer timer;
    QElapsedTimer clock;  // runs on when the computer's time is set
    Layer previous;       // output of the tick before, while somebody listens to changes
};
