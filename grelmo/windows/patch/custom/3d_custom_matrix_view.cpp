/*
 * Hands the columns that a custom patch has on each stage to the volume view, one list of cells
 * per stage.
 */
#include "grelmo/windows/patch/custom/3d_custom_matrix_view.h"

void C3DCustomMatrixView::SetCells(const CCustomPatch &patch) {
    VolumeOutline outline = MakeOutline(patch.Grid().size(), patch.Size().stages);
    for (int stage = 0; stage < patch.Size().stages; ++stage) {
        // A stage without columns gets a list too, an empty one.
        std::vector<QPointF> &cells = outline.stages[size_t(stage)].emplace();
        for (const int column : patch.OnStage(stage)) {
            cells.push_back(patch.Columns()[size_t(column)].cell);
        }
    }
    SetOutline(std::move(outline));
}
