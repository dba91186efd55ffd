#pragma once

#include <QTimer>
#include <functional>
#include <optional>

class CMidiOutManager;

/// Sends the position of a time line as MIDI time code, one frame after the other. A program has one.
class CTimeCodeSender {
public:
    struct Source {
        int rateCode = 1;       // 0: 24, 1: 25, others: 30 frames a second
        std::optional<int> ms;  // none while nothing is to be sent
    };

    explicit CTimeCodeSender(CMidiOutManager &midi);

    /// The source is asked for each frame, so a change of the settings needs no call.
    void Start(std::function<Source()> newSource);
    void Stop() { timer.stop(); }

    int PeriodMs() const { return timer.interval(); }
    void SendFrame();

private:
    CMidiOutManager &midi;
    std::function<Source()> source;
    QTimer timer;
};
