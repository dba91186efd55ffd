/*
 * Sends time code from a timer: each tick asks the source for rate and position and has
 * CMidiOutManager send half a message, or break off when there is no position.
 */
#include "common/midi/time_code_sender.h"

#include "common/midi/midi_out_manager.h"

namespace {

int FrameMs(int rateCode) {
    // Rounded down to whole milliseconds: 41, 40 or 33.
    return 1000 / TimeCodeRate(rateCode);
}

}  // namespace

CTimeCodeSender::CTimeCodeSender(CMidiOutManager &midi) : midi(midi) {
    timer.setTimerType(Qt::PreciseTimer);
    QObject::connect(&timer, &QTimer::timeout, &timer, [this] { SendFrame(); });
}

void CTimeCodeSender::Start(std::function<Source()> newSource) {
    source = std::move(newSource);
    timer.start(FrameMs(source().rateCode));
}

void CTimeCodeSender::SendFrame() {
    const Source now = source();
    // Only on a change, as setting the interval of a running timer starts it anew.
    if (timer.interval() != FrameMs(now.rateCode)) {
        timer.setInterval(FrameMs(now.rateCode));
    }
    midi.SetTimeCodeRate(now.rateCode);
    if (now.ms) {
        midi.SendTimeCode(*now.ms);
    } else {
        midi.BreakOffTimeCode();
    }
}
