/*
 * Computes the rectangles of lines and blocks from the line list and the view, and finds what lies
 * under a point by searching those same rectangles. Painting and mouse handling can therefore not
 * disagree about where something is, as long as both pass the same width.
 */
#include "common/windows/timeline/lines/line_layout.h"

#include "common/widgets/ruler/time_view.h"

namespace {

constexpr int kSceneLineHeight = 32, kMediaLineHeight = 47;

int HeightOf(const CTimeLine &line) {
    return line.IsMedia() ? kMediaLineHeight : kSceneLineHeight;
}

}  // namespace

std::vector<LineRow> LineRows(const TimeLines &lines, int width) {
    std::vector<LineRow> rows;
    rows.reserve(lines.size());
    int top = 0, sceneLines = 0;
    for (const auto &line : lines) {
        // Counted over scene lines only, so a media line between two of them does not upset the
        // alternating colours. For scene, media, scene the tops are 0, 32 and 79, and the last row
        // is even.
        sceneLines += line->kind == kSceneTrack;
        rows.push_back({int(rows.size()), line.get(), QRect(0, top, width, HeightOf(*line)), sceneLines % 2 == 0});
        top += HeightOf(*line);
    }
    return rows;
}

LineRow RowAt(const TimeLines &lines, int width, const QPoint &point) {
    for (const LineRow &row : LineRows(lines, width)) {
        if (row.rect.contains(point)) {
            return row;
        }
    }
    return {};
}

int LinesHeight(const TimeLines &lines) {
    int height = 0;
    for (const auto &line : lines) {
        height += HeightOf(*line);
    }
    return height;
}

QRect BlockRect(const CTimeView &view, const QRect &row, const CTimeBlock &block) {
    // A block that began before the view is cut off at the row's left edge.
    const int left = std::max(view.ToX(block.start), row.left());
    const int last = row.right() - 1;
    if (left >= last || (block.HasEnd() && block.stop <= view.Start())) {
        return {};
    }
    // Neighbours keep a pixel between them.
    const int right = (block.HasEnd() ? std::min(view.ToX(block.stop), last) : last) - 1;
    // A block too short for the zoom still gets one pixel, so it can be seen and clicked.
    return {QPoint(left, row.top() + 1), QPoint(std::max(left, right), row.bottom() - 1)};
}

CTimeBlock *BlockAt(const CTimeView &view, const LineRow &row, const QPoint &point) {
    if (!row.line) {
        return nullptr;
    }
    // The null rectangle of a block out of view contains no point, so such blocks are never hit.
    for (const auto &block : row.line->blocks) {
        if (BlockRect(view, row.rect, *block).contains(point)) {
            return block.get();
        }
    }
    return nullptr;
}
