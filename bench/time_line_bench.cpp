// floor: tarvik_windows tarvik_support resources_tarvik

#include "bench/long_time_line.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/timeline/time_line_wnd.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

class CLongShow : public CLongTimeLine {
public:
    // The window is built last, when scenes and blocks are there to be shown. Waiting for the wave
    // at the end keeps its loading out of what is measured afterwards.
    CLongShow() {
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
        CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
        for (int i = 0; i < kScenes; ++i) {
            desk.AddStep(desk.AddScene(QString("Scene %1").arg(i)), 0, 1000, {{par, {quint8(i + 1), 0, 0}}});
        }
        // The assignment returns the show's own list, so the reference fills the show and not a
        // copy.
        std::vector<CTimeLineData> &timeLines = desk.show.Content().timeLineSet.timeLines = {CTimeLineData()};
        Fill(timeLines[0], [this](CTimeBlockData &block, int number) {
            block.page = &desk.Page();
            // Blocks go through the scenes in turn and begin again after the last, so all scenes
            // have to exist before the filling.
            block.scene = desk.Page().scenes.At(number % kScenes);
        });
        window = std::make_unique<CTimeLineWnd>();
        window->resize(1920, 600);
        window->show();
        window->ShowLoaded();
        WaitForWave();
    }
    // The window goes first, while the theme is set and the show that it displays still exists.
    ~CLongShow() override {
        window.reset();
        SetTheme(nullptr);
    }

    TimeLineParts &Parts() final { return window->Pane().parts; }

    ShowBuilder desk;
    std::unique_ptr<CTimeLineWnd> window;

private:
    void Tick(int elapsedMs) final {
        window->AdvanceTime(elapsedMs, false);
        desk.Tick(elapsedMs);
    }
};

void LoadingALongTimeLine(benchmark::State &state) {
    CLongShow show;
    // Closes and loads the time line again at ticks 0, 20, 40 and so on through the first half.
    // The second half runs undisturbed.
    show.Measure(state, [&show](int tick) {
        if (tick < kTicks / 2 && tick % 20 == 0) {
            show.window->ShowClosing();
            show.window->ShowLoaded();
        }
    });
}
BENCHMARK(LoadingALongTimeLine)->Iterations(1);

void ZoomingALongTimeLine(benchmark::State &state) {
    // The temporary show lives until the end of the statement, so it is there for the whole
    // measurement and is taken down after it.
    CLongShow().MeasureZooming(state);
}
BENCHMARK(ZoomingALongTimeLine)->Iterations(1);

void UndoOnALongTimeLine(benchmark::State &state) {
    CLongShow().MeasureUndo(state);
}
BENCHMARK(UndoOnALongTimeLine)->Iterations(1);

void PlayingALongTimeLine(benchmark::State &state) {
    CLongShow().MeasurePlaying(state);
}
BENCHMARK(PlayingALongTimeLine)->Iterations(1);

}  // namespace
