/*
 * Fills and empties the project, keeps its output tables in step with its matrices, and turns a
 * tick into levels. A tick clears the frames, lets the playback draw in them and sends them
 * through the patch. Frames and patch are made from the layout, so a change of the matrices has to
 * be followed by UpdatePatch or UpdateMatrices before the next tick.
 */
#include "grelmo/project/project.h"

#include "common/profiles/profile.h"
#include "grelmo/project/layout/wiring.h"

namespace {

constexpr QSize kDefaultMatrixSize(50, 50);

}  // namespace

// These four get the project while it is still being built. The header declares `patch` after
// them, so their constructors can't use it yet.
CProject::CProject() : choices(*this), playback(*this), editing(*this), files(*this) {
    content.timeLines.Reset();
}

void CProject::Clear() {
    masterDimmer = kFullIntensity;
    playback.Clear();
    choices.Clear();
    content.timeLines.Reset();
    content.triggerButtons.Clear();
    content.scenes.Clear();
    content.selections.Clear();
    content.transitions.Clear();
    content.devices.clear();
    editing.ClearMatrices();
}

void CProject::Reset(bool clearFirst, bool withDefaultTransitions) {
    if (clearFirst) {
        Clear();
    }
    // Clear has done this too, but without clearFirst it hasn't run.
    content.timeLines.Reset();
    if (std::none_of(content.scenes.begin(), content.scenes.end(), [](const auto &scene) { return scene->blackOut; })) {
        AddBlackOut();
    }
    if (withDefaultTransitions) {
        for (const CTransition &transition : DefaultTransitions()) {
            content.transitions.Append(std::make_unique<CTransition>(transition));
        }
    }
    // Without clearFirst there may be matrices already, and those are kept.
    if (CMatrix *first = Layout().matrices.At(0)) {
        first->CenterInView(Layout().cells);
    } else {
        CreateDefaultMatrix();
    }
    UpdateMatrices();
}

/// Scenes that were kept for the new project may have the first cell.
void CProject::AddBlackOut() {
    std::unique_ptr<CMatrixScene> blackOut = CMatrixScene::MakeBlackOut();
    for (const auto &scene : content.scenes) {
        if (!ButtonCellsFree(scene->look, blackOut->look)) {
            blackOut->look.column = blackOut->look.row = -1;
        }
    }
    content.scenes.Append(std::move(blackOut));
}

void CProject::CreateDefaultMatrix() {
    SetModes(false, 0, kZForward);
    auto matrix = std::make_unique<CMatrix>("Matrix", PatchKind::Grid, kDefaultMatrixSize, CreateRgbProfile());
    matrix->wiringWay = kByColumns;
    PatchMatrix(*matrix, 0);
    Layout().matrices.Append(std::move(matrix));
}

void CProject::SetModes(bool is3D, int xyWay, int zWay) {
    Layout().is3D = is3D;
    Layout().xyWay = xyWay;
    Layout().zWay = zWay;
}

void CProject::SetViewMatrixType(bool separateCells, float spacing) {
    content.view.separateCells = separateCells;
    Layout().cells.SetFlatSpacing(separateCells ? spacing : 0);
}

void CProject::UpdateMatrices(const CellChange &change) {
    UpdatePatch();
    choices.UpdateSelections(change);
}

void CProject::UpdatePatch() {
    frames.Fit(Layout());
    patch.Build(Layout());
    for (int universe = 0; universe < kUniverses; ++universe) {
        // This is still the list of the old patch: a universe that the new one no longer uses is
        // sent for a while longer. So the loop has to come before `used` is replaced.
        if (universes.used[size_t(universe)]) {
            universes.SendForAWhile(universe);
        }
    }
    universes.used = patch.Used();
    playSlots.ForEachItem([](CSceneRenderer &item) { item.ForgetLevels(); });
}

void CProject::Tick(int elapsedMs) {
    universes.AdvanceTime(elapsedMs);
    frames.Clear();
    playback.UpdatePlayback(elapsedMs);
    RenderDmxFrame();
}

void CProject::RenderDmxFrame() {
    if (content.dmxOutput) {
        patch.Render(frames.Output(), masterDimmer, universes.output);
    }
}

QImage CProject::GetMatrixImage(int matrix) const {
    // A negative index turns into a huge one and is caught by the same test.
    if (size_t(matrix) >= frames.Output().size()) {
        return {};
    }
    const QImage &image = frames.Output()[size_t(matrix)];
    if (masterDimmer >= kFullIntensity) {
        return image;
    }
    QImage dimmed;
    // Dimmed into an image of its own, because the frames have to stay undimmed: the patch gets
    // the master dimmer separately.
    DimImage(image, masterDimmer, dimmed);
    return dimmed;
}
