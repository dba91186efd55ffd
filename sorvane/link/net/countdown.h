#pragma once

namespace sorvane {

/// While the program is held up, or the computer sleeps, nobody reads answers: a step counts no more than this for who
/// waits for one.
constexpr int kLongestStepMs = 100;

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
