#include "common/midi/midi_watch.h"

#include "common/midi/midi_in_manager.h"
#include "common/midi/midi_out_manager.h"

namespace {

constexpr int kLookMs = 250;  // no hand pulls a plug and puts it in again between two looks

}  // namespace

void CMidiWatch::Start(std::function<void(bool hasFailed)> tell) {
    QObject::connect(&timer, &QTimer::timeout, &timer, [this, tell = std::move(tell)] {
        in.FollowPlugs();
        out.FollowPlugs();
        tell(in.HasFailed() || out.HasFailed());
    });
    timer.start(kLookMs);
}
