// floor: tarvik_shell tarvik_support resources_tarvik

#include <QApplication>
#include <QElapsedTimer>
#include <QMouseEvent>
#include <QTimer>

#include "bench/full_show.h"
#include "bench/limits.h"
#include "common/widgets/colors/color_wheel.h"
#include "tarvik/shell/ticker.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/levels/cursors_wnd.h"
#include "tarvik/windows/levels/dmx_levels_dlg.h"
#include "tarvik/windows/presets/presets_wnd.h"

namespace {

// Checks that the windows of the desk stay fluent on a show with 2000 fixtures: dragging in the
// colour wheel, selecting a moving head, and watching levels during a fade. CTickingDesk holds the
// show and the open windows; its Run drives ticks from a timer while the benchmark's action
// alternates with the event loop. Ticks and painting share one thread, so slow painting shows up
// as a longer gap between ticks.
constexpr int kFixtures = 2000;
// The division rounds down, and the one added gives the remaining fixtures a universe.
constexpr int kUniverses = kFixtures / kFixturesPerUniverse + 1;
constexpr int kRunMs = 2000;
constexpr double kLongestGapMs = 50;

/// A desk that ticks by the clock, with the windows that a benchmark opens.
class CTickingDesk : public CDesk {
public:
    CTickingDesk() {
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
    }
    ~CTickingDesk() override { SetTheme(nullptr); }

    void ViewsOutdated(Views views) override { windows.ForEach(&CDeskWindow::ViewsOutdated, views); }

    // The same object comes in twice, as a widget and as a desk window. The caller keeps it and
    // must declare it after the desk, so that it goes first.
    void Open(QWidget &widget, CDeskWindow &window, const QSize &size) {
        windows.Add(window);
        widget.resize(size);
        widget.show();
    }

    /// The user acts as often as the event loop lets him.
    void Run(benchmark::State &state, const std::function<void()> &act) {
        // The first painting of the windows is done before the clock runs.
        QApplication::processEvents();
        QElapsedTimer gap, whole;
        qint64 longestNs = 0;
        QTimer timer;
        // Qt's default timers may be off by some percent, which would count as a gap.
        timer.setTimerType(Qt::PreciseTimer);
        QObject::connect(&timer, &QTimer::timeout, [&] {
            longestNs = std::max(longestNs, gap.nsecsElapsed());
            // Restarted before the tick, so the time that the tick itself takes belongs to the
            // next gap.
            gap.start();
            ticker.Tick(CTicker::kTickMs);
        });
        for (auto _ : state) {
            timer.start(CTicker::kTickMs);
            gap.start();
            for (whole.start(); whole.elapsed() < kRunMs;) {
                act();
                // Sleeps until something happens. The timer wakes it even if the action posts no
                // event, so it has to run before this loop starts.
                QApplication::processEvents(QEventLoop::WaitForMoreEvents);
            }
        }
        LimitFigure(state, "longest gap, ms", double(longestNs) / 1e6, kLongestGapMs);
    }

    // Stands before the private members because published is made from it, and members are made in
    // the order of their declaration.
    CFullShow show{kUniverses};

private:
    CPublished published{show.desk.show, show.desk.options, *this};
    CDeskWindows windows;
    CTicker ticker{windows};
};

void DraggingTheWheelOver2000Fixtures(benchmark::State &state) {
    CTickingDesk desk;
    CPresetsWnd presets;
    desk.Open(presets, presets, {900, 380});
    desk.show.desk.Select({desk.show.fixtures.begin(), desk.show.fixtures.begin() + kFixtures});
    desk.show.desk.show.selection.OnSelectionChanged();

    auto *wheel = presets.findChild<CColorWheelCtrl *>();
    QApplication::processEvents();
    int moves = 0;
    desk.Run(state, [&] {
        // The first event presses the button and all later ones move with it held down, a single
        // drag. The x offset runs from 0 to 49 and starts over, so the position differs from one
        // event to the next.
        QMouseEvent event(moves == 0 ? QEvent::MouseButtonPress : QEvent::MouseMove,
                          wheel->rect().center() + QPoint(moves % 50, 10), Qt::LeftButton, Qt::LeftButton, {});
        QApplication::sendEvent(wheel, &event);
        moves++;
    });
    // A limit of 10 ms asks for at least 200 moves in the 2000 ms. The sum holds for one iteration
    // only.
    LimitFigure(state, "ms for a move", double(kRunMs) / moves, 10);
}
BENCHMARK(DraggingTheWheelOver2000Fixtures)->Iterations(1)->Unit(benchmark::kMillisecond);

/// Its controls are made and painted.
void FirstSelectionOfAMovingHead(benchmark::State &state) {
    CTickingDesk desk;
    CPresetsWnd presets;
    desk.Open(presets, presets, {1900, 380});
    desk.show.desk.Select({&desk.show.desk.AddFixture(GenericProfile::MovingHead, kUniverses - 1, 0)});
    for (auto _ : state) {
        // Repeated in each round, so that the work of a first selection is timed and not just a
        // repaint.
        presets.PatchChanged();
        QApplication::processEvents();
    }
    LimitTime(state, CTicker::kTickMs);
}
BENCHMARK(FirstSelectionOfAMovingHead)->Unit(benchmark::kMillisecond);

/// Every level changes in every tick.
void MonitorAndFadersDuringAFade(benchmark::State &state) {
    CTickingDesk desk;
    CScene &scene = desk.show.AddScene(kFixtures);
    // The fade takes 2500 ms and so outlasts the run of 2000 ms; levels that had arrived would
    // leave nothing to paint.
    scene.steps.At(1)->fade = kRunMs + 500;
    desk.show.Start(scene);
    CDMXLevelsDlg monitor(nullptr);
    CCursorsWnd cursors;
    desk.Open(monitor, monitor, {1200, 700});
    desk.Open(cursors, cursors, {1900, 380});
    // There is no action: the ticks alone cause the work.
    desk.Run(state, [] {});
}
BENCHMARK(MonitorAndFadersDuringAFade)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
