#include "common/dmx/pass_schedule.h"

#include <algorithm>

namespace {

using namespace std::chrono_literals;

// Together they are how late a tick may be. The first delays every frame; the second only those of late ticks, which
// receivers see as an uneven interval.
constexpr auto kBehind = 2ms;
constexpr auto kPatience = 3500us;

// A single late tick hardly moves the passes, while a new step is found within a second.
constexpr auto kMostEarlier = 1ms;
constexpr auto kMostLater = 200us;
constexpr int kDamping = 4;

}  // namespace

int CPassSchedule::Advance(Clock::time_point now, std::optional<Clock::time_point> handedOver) {
    const int periods = int(std::max<Clock::rep>((now - due) / period, 0)) + 1;
    if (handedOver) {
        due += std::clamp<Clock::duration>((*handedOver + kBehind - due) / kDamping, -kMostEarlier, kMostLater);
    }
    due += periods * period;
    latest = handedOver ? due + kPatience : due;
    return periods;
}
