/*
 * Switches the project between DMX output and a closed picture, and visits the selections that are
 * kept in several places.
 */
#include "grelmo/project/project_content.h"

#include "grelmo/project/access.h"
#include "grelmo/project/mapper.h"

void ProjectContent::SetProjectMode(bool on) {
    dmxOutput = view.separateCells = on;
    CellGeometry cells;
    if (!on) {
        cells.SetFlatSpacing(0);
        // Without DMX output the depth is carried over from the old cells, while the rest of the
        // geometry starts afresh.
        cells.size.setZ(layout.cells.size.z());
        cells.spacing.setZ(layout.cells.spacing.z());
    }
    layout.cells = cells;
}

void ProjectContent::ForEachSelection(const std::function<void(CMatrixSelection &)> &act) {
    for (const auto &selection : selections) {
        act(*selection);
    }
    for (const auto &button : triggerButtons) {
        for (CTriggerEntry &entry : button->entries) {
            act(entry.selection);
        }
    }
    timeLines.ForEachBlock([&act](CTimeBlockRecord &block) { act(block.selection); });
    GetMapper().ForEachSelection(act);
}
