#pragma once

#include <QTimer>
#include <functional>

class CMidiInManager;
class CMidiOutManager;

/// Follows the plugs of all MIDI ports while the program runs.
class CMidiWatch {
public:
    CMidiWatch(CMidiInManager &in, CMidiOutManager &out) : in(in), out(out) {}

    /// Tells each time whether a wanted port has failed.
    void Start(std::function<void(bool hasFailed)> tell);
    void Stop() { timer.stop(); }

private:
    CMidiInManager &in;
    CMidiOutManager &out;
    QTimer timer;
};
