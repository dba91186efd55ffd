// floor: grelmo_windows grelmo_support common_support resources_grelmo

#include "bench/long_time_line.h"
#include "grelmo/widgets/tabs_wnd.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "tests/grelmo/support/test_project.h"

namespace {

// Builds a long show once per benchmark and times the mapper's time line window while it loads,
// zooms, undoes, plays and changes tabs. The constructor completes the project first and only then
// opens the dock on it, so the window finds all its data in place. The inherited measuring
// functions reach the window through two overrides, one giving the parts of the first tab and one
// passing time on.
constexpr int kMatrices = 20;

/// Every other block of a line is a transition between its neighbours, and each line plays on two matrices.
class CLongShow : public CLongTimeLine, public CTestProject {
public:
    CLongShow() {
        CSkinManager::Load();
        for (int i = 0; i < kMatrices; ++i) {
            AddMatrix({13, 13}, i * 512);
        }
        for (int i = 0; i < kScenes; ++i) {
            AddScene(QString("Scene %1").arg(i), QColor::fromHsv(7 * i, 255, 255));
        }
        CTransition &fade = AddTransition(2000);
        Fill(project.content.timeLines.timeLines[0], [&](CTimeBlockRecord &block, int number) {
            // The numbers run across the lines first: the remainder is the line and the quotient
            // the place within it, so place 0 holds scenes, place 1 transitions, and so on.
            const int line = number % kLines;
            block.length = kHourMs / kBlocksOnALine;
            block.kind = number / kLines % 2 ? CTimeBlock::Transition : CTimeBlock::Scene;
            block.transition = &fade;
            block.scene = &Scene(number % kScenes);
            // Cells 0 to 12 both ways cover a whole 13 x 13 matrix. The second list needs a matrix
            // at line + kLines, so kMatrices must be at least twice kLines.
            block.selection.areaLists = {{{line, 0, 12, 0, 12}}, {{line + kLines, 0, 12, 0, 12}}};
            block.selection.UpdateGeometry(project.Layout());
        });
        dock = std::make_unique<CDockTimeLineWnd>(nullptr);
        dock->resize(1920, 600);
        dock->show();
        dock->ProjectLoaded(false);
        WaitForWave();
    }

    TimeLineParts &Parts() final { return dock->Tab(0)->Pane().parts; }

    // Members are destroyed before base classes, so the window goes while the project is still
    // there.
    std::unique_ptr<CDockTimeLineWnd> dock;

private:
    void Tick(int elapsedMs) final {
        dock->AdvanceTime(elapsedMs);
        project.Tick(elapsedMs);
    }
};

void LoadingALongTimeLineOfTheMapper(benchmark::State &state) {
    CLongShow show;
    show.Measure(state, [&show](int tick) {
        // Reloads only in the first half, at ticks 0, 20, 40 and so on; the second half runs
        // undisturbed.
        if (tick < kTicks / 2 && tick % 20 == 0) {
            show.dock->ProjectClosing();
            show.dock->ProjectLoaded(false);
        }
    });
}
BENCHMARK(LoadingALongTimeLineOfTheMapper)->Iterations(1);

void ZoomingALongTimeLineOfTheMapper(benchmark::State &state) {
    CLongShow().MeasureZooming(state);
}
BENCHMARK(ZoomingALongTimeLineOfTheMapper)->Iterations(1);

void UndoOnALongTimeLineOfTheMapper(benchmark::State &state) {
    CLongShow().MeasureUndo(state);
}
BENCHMARK(UndoOnALongTimeLineOfTheMapper)->Iterations(1);

void PlayingALongTimeLineOfTheMapper(benchmark::State &state) {
    CLongShow().MeasurePlaying(state);
}
BENCHMARK(PlayingALongTimeLineOfTheMapper)->Iterations(1);

void AddingAndClosingTabsBesideALongTimeLine(benchmark::State &state) {
    CLongShow show;
    show.Parts().transport.StartPlaying();
    CTabsWnd &tabs = show.dock->TabBar();
    show.Measure(state, [&tabs](int tick) {
        // A tab comes at ticks 0, 20, 40 and goes at 10, 30, 50. Closing index 1 leaves tab 0 with
        // the long line open.
        if (tick % 20 == 0 && tabs.AddTab("New")) {
            emit tabs.tabAdded();
        } else if (tick % 20 == 10) {
            tabs.CloseTab(1, false);
        }
    });
}
BENCHMARK(AddingAndClosingTabsBesideALongTimeLine)->Iterations(1);

}  // namespace
