// floor: tarvik_windows tarvik_support resources_tarvik

#include <QApplication>
#include <QTemporaryDir>
#include <ctime>

#include "bench/full_show.h"
#include "bench/limits.h"
#include "common/windows/standalone/sa_session.h"
#include "common/windows/standalone/writing/sa_writer.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/standalone/desk_sa_host.h"
#include "tarvik/windows/standalone/stand_alone_wnd.h"
#include "tests/common/support/no_usb_bus.h"

namespace {

constexpr int kUniverses = 8, kTickMs = 25;

// Processor time of the calling thread in milliseconds. Time in which the thread sleeps doesn't
// count. 1 s and 500,000,000 ns give 1,500.
double ThreadMs() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// The window on eight full universes, with as many scenes as are asked for in its memory.
class CFullMemory {
public:
    CFullMemory(int sceneCount, int fixtureCount, int stepCount) {
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
        for (int i = 0; i < sceneCount; ++i) {
            CScene &scene = show.AddScene(fixtureCount);
            // Step 1 is the pattern for all appended steps, so its times are set before the loop
            // copies it. At 200 + 200 ms, 1,000 steps take 400 s, and two such scenes about 13
            // minutes.
            scene.steps.At(1)->fade = scene.steps.At(1)->wait = 200;
            while (scene.steps.Count() < stepCount) {
                scene.steps.Append(std::make_unique<CStepRenderer>(scene, *scene.steps.At(1), nullptr));
            }
            scene.ComputeDuration();
            scene.memory = true;
            CSaTimeTrigger &trigger = scene.timeTrigger;
            trigger.hasStart = trigger.repeat = true;
            trigger.months.fill(true);
            trigger.startDate = {2020, 1, 1};
            // The starts lie two minutes apart, so no two scenes share one: scene 510 starts at
            // 61,200 s, which is 17:00. Up to 720 scenes fit in before the time wraps at midnight.
            trigger.startTime = QTime(0, 0).addSecs(i * 120);
        }
        window = std::make_unique<CStandAloneWnd>(session);
        session.Start();
        window->show();
        QApplication::processEvents();
    }
    // The window goes while the theme is still set and the session that it was built on still
    // exists.
    ~CFullMemory() {
        window.reset();
        SetTheme(nullptr);
    }

    CFullShow show{kUniverses};
    struct : DmxInputSink {
        void UniverseChanged(int) override {}
        void Buttons(const quint8 *, bool) override {}
        void Text(const QString &) override {}
    } silence;
    // From here on each member is built from ones above it: the devices on the bus, the thread on
    // the devices, the host on both, the session on the host and the window on the session. The
    // order of declaration has to follow that.
    NoBus bus;
    CDeviceManager devices{DeviceManagerOptions::ForDesk(), TestDeviceKeys(), bus, nullptr};
    CDmxThread thread{devices, kUniverses, silence};
    CDeskSaHost host{devices, thread, false};
    CSaSession session{host};
    std::unique_ptr<CStandAloneWnd> window;
};

/// Each starts every day, and the calendar shows the whole year.
void EditingAmong511StandAloneScenes(benchmark::State &state) {
    CFullMemory memory(511, 10, 2);
    int remote = 0;
    for (auto _ : state) {
        // The number runs from 1 to 9, then 0, and differs from the last one in every pass, so
        // each repaint follows a real change. Unlike update(), repaint() paints at once, without
        // the event loop.
        memory.session.scenes.SetRemote(++remote % 10);
        memory.window->repaint();
    }
    LimitTime(state, kTickMs);
}
BENCHMARK(EditingAmong511StandAloneScenes);

/// 13 minutes of 1,000 steps each: 20,000 frames of eight universes.
void WritingAnArtNetCard(benchmark::State &state) {
    // The fixtures of all eight universes are used, so every universe has levels to write.
    CFullMemory memory(2, kUniverses * kFixturesPerUniverse, 1000);
    // Universes count from 0, so the last of eight is 7.
    memory.session.devices.Config().artNetLast = kUniverses - 1;
    const QTemporaryDir card;
    CSaWriter writer(memory.session, memory.window.get());
    QObject::connect(&writer, &CSaWriter::finished, [&state](bool isSuccess) {
        if (!isSuccess) {
            state.SkipWithError("The card wasn't written.");
        }
    });
    double longestTurnMs = 0;
    for (auto _ : state) {
        writer.WriteFiles({{nullptr, card.path()}}, SaTarget::ArtNet, {});
        while (writer.IsBusy()) {
            // A turn includes waiting for the next event, which takes no processor time. The
            // difference is therefore how long the turn kept this thread busy, and it has to stay
            // below one tick.
            const double before = ThreadMs();
            QApplication::processEvents(QEventLoop::WaitForMoreEvents);
            longestTurnMs = std::max(longestTurnMs, ThreadMs() - before);
        }
    }
    LimitTime(state, 10000);
    LimitFigure(state, "longest turn ms", longestTurnMs, kTickMs);
}
// The pass partly waits for events, which processor time would leave out, so the wall clock
// counts.
BENCHMARK(WritingAnArtNetCard)->Iterations(1)->UseRealTime();

}  // namespace
