#pragma once

#include <QRect>

#include "common/timeline/undo.h"

class CTimeView;

// Where lines and blocks lie. Nothing is kept: it all follows from the list of lines and the view.

struct LineRow {
    int index = -1;
    CTimeLine *line = nullptr;  // null for no row
    QRect rect;
    bool isEven = false;  // the second, fourth ... of the scene lines
};

/// From top to bottom, as wide as given.
std::vector<LineRow> LineRows(const TimeLines &lines, int width);
LineRow RowAt(const TimeLines &lines, int width, const QPoint &point);
int LinesHeight(const TimeLines &lines);

/// Null when it is out of view; at least a pixel wide otherwise.
QRect BlockRect(const CTimeView &view, const QRect &row, const CTimeBlock &block);
CTimeBlock *BlockAt(const CTimeView &view, const LineRow &row, const QPoint &point);
