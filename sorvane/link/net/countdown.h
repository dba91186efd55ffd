#pragma once

namespace sorvane {

/// A wait whose time is passed in.
class CCountdown {
public:
    void Start(int ms) { leftMs = ms; }
    void Stop() { leftMs = 0; }
    bool IsRunning() const { return leftMs > 0; }
    /// True once, when the time is over.
    bool Advance(int elapsedMs) {
        if (!IsRunning()) {
            return false;
        }
        leftMs -= elapsedMs;
        return leftMs <= 0;
    }

private:
    int leftMs = 0;
};

}  // namespace sorvane
