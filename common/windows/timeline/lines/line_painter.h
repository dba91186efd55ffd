#pragma once

#include <QPainter>

#include "common/timeline/media_library.h"
#include "common/windows/timeline/lines/line_layout.h"

class TimeLineLook;
struct TimeLineParts;

/// The ground of a line and of its header.
QColor RowColor(const TimeLineLook &look, const LineRow &row);

/// Paints lines, blocks, waves and markers, and of these only what lies in the given area: for the moving cursor that
/// is a column of a few pixels. Lives for one paint event.
class CLinePainter {
public:
    CLinePainter(QPainter &painter, TimeLineParts &parts, const QRect &area)
        : painter(painter), parts(parts), area(area) {}

    void Paint(const QSize &size);

private:
    void PaintRow(const LineRow &row);
    void PaintMediaBlock(const CTimeLine &line, const CMediaTimeBlock &block, const QRect &rect);
    void PaintFilmHoles(const QRect &rect);
    void PaintWave(const CMediaTimeBlock &block, const MediaWave &wave, int channel, const QRect &rect);
    void PaintMarkers(int height);
    void PaintDashes(int x, int height, const QColor &color);

    QPainter &painter;
    TimeLineParts &parts;
    const QRect area;
};
