#include <sys/syscall.h>
#include <unistd.h>
#include <QTemporaryDir>
#include <atomic>
#include <ctime>

#include "sorvane/pages/sorvane.h"
#include "tests/sorvane/support/remote_rig.h"

namespace {

std::atomic<int> sleptSeconds;

}  // namespace

/// Stands before that of the system. Only this clock runs on while a computer sleeps.
extern "C" int clock_gettime(clockid_t clock, timespec *time) noexcept {
    const int result = int(syscall(SYS_clock_gettime, clock, time));
    time->tv_sec += clock == CLOCK_BOOTTIME ? sleptSeconds.load() : 0;
    return result;
}

TEST(Sleep, ADimmerThatIsMovedAfterItLiftsNoBlackOutOfSomebodyElse) {
    constexpr int kDay = 24 * 3600;
    for (const int seconds : {60, 30 * kDay}) {
        const QTemporaryDir folder;
        sorvane::Sorvane window(folder.filePath("Sorvane.ini"), 1080);
        CRemoteRig rig(window.remote);
        window.Start();
        ASSERT_TRUE(rig.Until([&] { return !window.remote.session.IsOffline(); }));
        rig.device.With([](JsonDeviceState &state) {
            state.commands[0] = {{"bo", true}, {"dim", 50}, {"speed", 50}, {"a", 0}};
        });
        sleptSeconds += seconds;
        window.remote.zones.SetDimmer(0, 70);
        EXPECT_TRUE(rig.Until([&] { return window.remote.zones.Command(0).blackOut; })) << seconds;
        EXPECT_TRUE(rig.device.State().commands[0]["bo"].toBool()) << seconds;
    }
}
