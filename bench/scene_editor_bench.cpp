// floor: tarvik_windows tarvik_support resources_tarvik

#include <QApplication>

#include "bench/limits.h"
#include "tarvik/document/steps/scene_history.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/pages/editors/editor_stack.h"
#include "tarvik/windows/scenes/edit_scene_wnd.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

constexpr int kSteps = 1000, kFixtures = 200;
constexpr double kLongestMs = 200;

/// A long scene and a place for its editor. Each action includes the painting that follows it.
class CLongScene {
public:
    // Skin and theme are set before the editor stack is built, since its widgets need them to
    // paint. The scene is filled first too, so no step is added under an open editor.
    CLongScene() {
        for (int i = 0; i < kSteps; ++i) {
            CStepRenderer &step = *scene.steps.Append(std::make_unique<CStepRenderer>(scene));
            for (CFixture *fixture : fixtures) {
                // The cast wraps at 256, so step 300 gets level 44. Neighbouring steps still
                // differ.
                step.AddWriter(*fixture).SetLevel(0, quint8(i));
            }
        }
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
        editors.emplace().resize(1200, 600);
        editors->show();
    }
    // The widgets go while the theme is still set. The desk with its scene is destroyed after this
    // body, so the editors never outlive what they show.
    ~CLongScene() {
        editors.reset();
        SetTheme(nullptr);
    }

    // Running the event loop here brings the painting into the measured time.
    void Open() {
        editors->Open(std::make_unique<CEditSceneWnd>(desk.Page(), scene));
        QApplication::processEvents();
    }
    void Press(int key, bool ctrl = true) {
        editors->Front()->KeyPressed(key, ctrl);
        QApplication::processEvents();
    }

    // The fixtures and the scene belong to the desk and are fetched from it by the initialisers
    // below, so the desk has to stay declared before them.
    ShowBuilder desk{16};
    std::vector<CFixture *> fixtures = desk.AddFixtures(GenericProfile::MovingHead, kFixtures);
    CScene &scene = desk.AddScene();
    std::optional<CEditorStack> editors;
};

/// Measures `act`; `undo` gets back to where it began.
void Measure(benchmark::State &state, const std::function<void()> &act, const std::function<void()> &undo) {
    for (auto _ : state) {
        act();
        state.PauseTiming();
        undo();
        state.ResumeTiming();
    }
    LimitTime(state, kLongestMs);
}

// Escape, sent without Ctrl, ends each pass, so the next one opens the editor anew.
void OpeningALongScene(benchmark::State &state) {
    CLongScene editor;
    Measure(
        state, [&] { editor.Open(); }, [&] { editor.Press(Qt::Key_Escape, false); });
}
BENCHMARK(OpeningALongScene)->Iterations(5);

// Ctrl+M before the loop gives the first pass the same start that the later ones get from their
// undo.
void SelectingAllSteps(benchmark::State &state) {
    CLongScene editor;
    editor.Open();
    editor.Press(Qt::Key_M);
    Measure(
        state, [&] { editor.Press(Qt::Key_A); }, [&] { editor.Press(Qt::Key_M); });
}
BENCHMARK(SelectingAllSteps)->Iterations(5);

// The steps are copied once. Each pass pastes them again, and Ctrl+Z takes them out, so the scene
// doesn't grow from pass to pass.
void PastingAllSteps(benchmark::State &state) {
    CLongScene editor;
    editor.Open();
    editor.Press(Qt::Key_A);
    editor.Press(Qt::Key_C);
    Measure(
        state, [&] { editor.Press(Qt::Key_V); }, [&] { editor.Press(Qt::Key_Z); });
}
BENCHMARK(PastingAllSteps)->Iterations(5);

// The history is filled to its limit first. Redoing with Ctrl+Y puts back the entry that each pass
// undoes.
void UndoingInALongScene(benchmark::State &state) {
    CLongScene editor;
    editor.Open();
    for (int i = 0; i < CSceneHistory::kMostEntries; ++i) {
        editor.Press(Qt::Key_M);
    }
    Measure(
        state, [&] { editor.Press(Qt::Key_Z); }, [&] { editor.Press(Qt::Key_Y); });
    // The bound allows each of the 1,000 steps once and one more for each entry. A history that
    // kept the whole scene with every entry would far exceed it.
    LimitFigure(state, "steps kept", editor.desk.show.Content().editHistory->StoredSteps(),
                kSteps + CSceneHistory::kMostEntries);
}
BENCHMARK(UndoingInALongScene)->Iterations(5);

}  // namespace
