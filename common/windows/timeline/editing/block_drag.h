#pragma once

#include <optional>

#include "common/windows/timeline/editing/line_editor.h"

/// The mouse moves the selected blocks, or an edge of the current one. One block alone snaps to markers and to its
/// neighbours; several stop at an edge together. No block comes to lie where it hides another. Lives from the press to
/// the release; places are pixels of the ruler's view.
class CBlockDrag {
public:
    enum class Part { Whole, Start, End };

    /// There has to be a selection.
    CBlockDrag(CLineEditor &editor, const CTimeScaleCtrl &scale, Part part, int pressX);

    /// `line` is the one under the mouse, or null.
    void MoveTo(int x, CTimeLine *line);

private:
    void MoveOne(CTimeBlock &block, const CTimeLine &line, int x);
    void Place(CTimeBlock &block, const CTimeLine &line, int x, int wanted, int latest);
    void MoveStart(CTimeBlock &block, const CTimeLine &line, int x);
    void MoveEnd(CTimeBlock &block, const CTimeLine &line, int x);
    void MoveAll(int x);

    bool IsNear(int ms, int x) const;
    CTimeMarker *MarkerNear(int x) const;
    std::optional<int> EndNear(const CTimeBlock &block, const CTimeLine &line, int x) const;

    CLineEditor &editor;
    const CTimeScaleCtrl &scale;
    const Part part;
    const int pressTime;
    std::vector<int> pressStarts;  // of the selected blocks
};
