// floor: tarvik_windows tarvik_support resources_tarvik

#include <QEventLoop>
#include <QTimer>
#include <ctime>

#include "bench/limits.h"
#include "common/base/tick_clock.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/timeline/time_line_wnd.h"
#include "tests/common/support/media_files.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

constexpr int kHourMs = 3600000, kTickMs = 25, kMostGapMs = 50;
constexpr int kLines = 10, kBlocksOnALine = 200, kScenes = 50, kMarkers = 100;
constexpr int kTicks = 200;

double ThreadMs() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

QString AnHourOfMusic() {
    const QString minute = MakeMedia("minute.mp3", Clicks(60));
    return MakeMedia("hour.mp3", {"-stream_loop", "59", "-i", minute, "-c", "copy"});
}

/// A window that fills a screen, with 2,000 blocks over an hour of music, and a tick beside it.
class CLongShow {
public:
    CLongShow() {
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
        Fill(desk.show.Content().timeLineSet.timeLines = {CTimeLineData()});
        window = std::make_unique<CTimeLineWnd>();
        window->resize(1920, 600);
        window->show();
        window->ShowLoaded();
        Run([](int) {}, [this](int) { return !HasWave(); });
    }
    ~CLongShow() {
        window.reset();
        SetTheme(nullptr);
    }

    TimeLineParts &Parts() { return window->Pane().parts; }
    bool HasWave() { return Parts().library.Wave(Parts().editor.Lines()[0]->blocks[0]->AsMedia()->media); }

    /// Does the work after each tick. What it makes the window paint counts too.
    template <class Work, class GoesOn>
    void Run(Work work, GoesOn goesOn) {
        QEventLoop loop;
        QTimer timer;
        CTickClock clock;
        int tick = 0;
        double worked = ThreadMs();
        longestGap = mostWork = 0;
        timer.setTimerType(Qt::PreciseTimer);
        timer.start(kTickMs);
        QObject::connect(&timer, &QTimer::timeout, [&] {
            const int elapsedMs = clock.TakeMs();
            longestGap = std::max(longestGap, elapsedMs);
            mostWork = std::max(mostWork, ThreadMs() - worked);
            worked = ThreadMs();
            window->AdvanceTime(elapsedMs, false);
            desk.Tick(elapsedMs);
            goesOn(tick) ? work(tick++) : loop.quit();
        });
        loop.exec();
    }

    template <class Work>
    void Measure(benchmark::State &state, Work work) {
        for (auto _ : state) {
            Run(work, [this](int tick) { return tick < kTicks || !HasWave(); });
        }
        LimitFigure(state, "ms between two ticks", longestGap, kMostGapMs);
        LimitFigure(state, "ms of work between them", mostWork, kTickMs);
    }

    ShowBuilder desk;
    std::unique_ptr<CTimeLineWnd> window;

private:
    void Fill(std::vector<CTimeLineData> &timeLines) {
        CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
        for (int i = 0; i < kScenes; ++i) {
            desk.AddStep(desk.AddScene(QString("Scene %1").arg(i)), 0, 1000, {{par, {quint8(i + 1), 0, 0}}});
        }
        CTimeLineData &timeLine = timeLines[0];
        timeLine.length = kHourMs;
        timeLine.tracks.resize(1 + kLines);
        timeLine.tracks[0] = {"Music", kSoundTrack, 1, true, true, {CTimeBlockData()}};
        timeLine.tracks[0].blocks[0].start = 0;
        timeLine.tracks[0].blocks[0].media.file = AnHourOfMusic();
        for (int i = 0; i < kLines * kBlocksOnALine; ++i) {
            CTimeBlockData &block = timeLine.tracks[size_t(1 + i % kLines)].blocks.emplace_back();
            block.page = &desk.Page();
            block.scene = desk.Page().scenes.At(i % kScenes);
            block.start = i * (kHourMs / kLines / kBlocksOnALine);
            block.length = kHourMs / kBlocksOnALine * 3 / 4;
        }
        for (int i = 0; i < kMarkers; ++i) {
            timeLine.markers.emplace_back().time = i * (kHourMs / kMarkers);
        }
    }

    int longestGap = 0;
    double mostWork = 0;
};

void LoadingALongTimeLine(benchmark::State &state) {
    CLongShow show;
    show.Measure(state, [&show](int tick) {
        if (tick < kTicks / 2 && tick % 20 == 0) {
            show.window->ShowClosing();
            show.window->ShowLoaded();
        }
    });
}
BENCHMARK(LoadingALongTimeLine)->Iterations(1);

void ZoomingALongTimeLine(benchmark::State &state) {
    CLongShow show;
    show.Measure(state, [&show](int tick) { show.Parts().scale.SetZoom(std::abs(tick - kTicks / 2)); });
}
BENCHMARK(ZoomingALongTimeLine)->Iterations(1);

void UndoOnALongTimeLine(benchmark::State &state) {
    CLongShow show;
    CLineEditor &editor = show.Parts().editor;
    show.Measure(state, [&editor](int tick) {
        constexpr void (CLineEditor::*kSteps[])() = {&CLineEditor::Commit, &CLineEditor::Undo, &CLineEditor::Redo};
        (editor.*kSteps[tick % 3])();
    });
}
BENCHMARK(UndoOnALongTimeLine)->Iterations(1);

void PlayingALongTimeLine(benchmark::State &state) {
    CLongShow show;
    show.Measure(state, [&show](int tick) {
        if (tick % 20 == 0) {
            show.window->GoTo(kHourMs / kTicks * tick);
        }
    });
}
BENCHMARK(PlayingALongTimeLine)->Iterations(1);

}  // namespace
