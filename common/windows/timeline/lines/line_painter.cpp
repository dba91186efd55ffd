/*
 * Draws the time line from back to front: ground, rows with their blocks, markers, and last the
 * dashed line at the current block's start. Rows and blocks that miss the area to be repainted are
 * skipped, and waves are computed only for the columns inside it. Media blocks are drawn here with
 * wave, film holes and label, while other blocks are left to the look. Positions come from the
 * same layout functions that the mouse handling uses.
 */
#include "common/windows/timeline/lines/line_painter.h"

#include "common/widgets/frame.h"
#include "common/widgets/readable_color.h"
#include "common/widgets/theme.h"
#include "common/windows/timeline/time_line_parts.h"

namespace {

constexpr int kLabelMargin = 4, kLoopMarkRoom = 20, kNarrowestLabel = 19, kNarrowestLoopMark = 15;
constexpr int kFilmHolesHeight = 12;

/// The loudest point of a stretch of the file; past its end the stretch goes on at the start.
int PeakOf(const QVector<int> &levels, int first, int count) {
    int peak = 0;
    // Capping the count at the number of levels visits none of them twice, however long the
    // stretch. With 5 levels, first 3 and count 4, the indexes are 3, 4, 0, 1. Empty levels give 0
    // without a division by zero.
    for (int i = 0; i < std::min(count, levels.size()); ++i) {
        peak = std::max(peak, levels[(first + i) % levels.size()]);
    }
    return peak;
}

}  // namespace

QColor RowColor(const TimeLineLook &look, const LineRow &row) {
    if (row.line->IsMedia()) {
        return look.Color(row.line->kind == kSoundTrack ? LineCol::MusicLine : LineCol::VideoLine);
    }
    if (row.line->kind == kStandAloneTrack) {
        return look.Color(LineCol::StandAloneLine);
    }
    return look.Color(row.isEven ? LineCol::EvenLine : LineCol::OddLine);
}

void CLinePainter::Paint(const QSize &size) {
    painter.fillRect(area, parts.look.Color(LineCol::Ground));
    for (const LineRow &row : LineRows(parts.editor.Lines(), size.width())) {
        if (row.rect.intersects(area)) {
            PaintRow(row);
        }
    }
    PaintMarkers(size.height());
    const CTimeBlock *const current = parts.editor.Selection().Current().block;
    if (current && parts.scale.View().Contains(current->start)) {
        PaintDashes(parts.scale.View().ToX(current->start), size.height(), parts.look.Color(LineCol::CurrentBlock));
    }
}

void CLinePainter::PaintRow(const LineRow &row) {
    // The box reaches one pixel below the row, so that its lower frame falls on the upper frame of
    // the next row and the two do not add up to a double line.
    DrawBox(painter, row.rect.adjusted(0, 0, 0, 1), RowColor(parts.look, row), Theme().Color(Col::Frame));
    for (const auto &block : row.line->blocks) {
        const QRect rect = BlockRect(parts.scale.View(), row.rect, *block);
        // A block out of view has a null rectangle, which intersects nothing, so it is skipped
        // here too.
        if (!rect.intersects(area)) {
            continue;
        }
        if (const CMediaTimeBlock *media = block->AsMedia()) {
            PaintMediaBlock(*row.line, *media, rect);
        } else {
            parts.look.PaintBlock(painter, *row.line, *block, rect, parts.editor.Selection().Contains(block.get()));
        }
    }
}

void CLinePainter::PaintMediaBlock(const CTimeLine &line, const CMediaTimeBlock &block, const QRect &rect) {
    const TimeLineLook &look = parts.look;
    // Film holes and wave would share the same room, so a video line shows holes only while its
    // wave is switched off.
    const bool isVideo = line.kind == kVideoTrack, hasHoles = isVideo && !line.wave;
    const LineCol usual = isVideo ? LineCol::VideoBlock : LineCol::MusicBlock;
    const QColor ground = look.Color(parts.editor.Selection().Contains(&block) ? LineCol::SelectedMediaBlock : usual);
    painter.fillRect(rect, ground);
    if (hasHoles) {
        PaintFilmHoles(rect);
    }
    // The library may have no wave for the block; the block is then painted without one.
    if (const MediaWave *wave = line.wave ? parts.library.Wave(block.media) : nullptr) {
        const int channels = wave->channels.size();
        for (int i = 0; i < channels; ++i) {
            // Channels are stacked. A media row of 47 pixels leaves 45 for the block, so two
            // channels get 22 each and one pixel stays free at the bottom.
            const int height = rect.height() / channels;
            PaintWave(block, *wave, i, QRect(rect.left(), rect.top() + i * height, rect.width(), height));
        }
    }
    DrawFrame(painter, rect, look.Color(LineCol::BlockFrame));

    const bool loops = block.media.loop;
    // With a wave the label is confined to the upper half; a loop mark takes its room on the left.
    const QRect label =
        rect.adjusted(loops ? kLoopMarkRoom : kLabelMargin, 0, -kLabelMargin, line.wave ? -rect.height() / 2 : 0);
    if (label.width() >= kNarrowestLabel) {
        // On a ground of its own, or a loud wave would hide it.
        const bool fits = painter.fontMetrics().horizontalAdvance(block.label) <= label.width();
        // A label that is too long is aligned left, so that its beginning stays readable instead
        // of its middle.
        const int place = fits ? Qt::AlignCenter : Qt::AlignLeft | Qt::AlignVCenter;
        painter.fillRect(painter.boundingRect(label, place, block.label) & label, ground);
        painter.setPen(ReadableOn(ground, look.Color(LineCol::MediaText)));
        painter.drawText(label, place, block.label);
    }
    if (loops && rect.width() >= kNarrowestLoopMark) {
        painter.drawPixmap(rect.left(), rect.top() + (hasHoles ? kFilmHolesHeight : 0),
                           look.Picture(LinePic::LoopingBlock));
    }
}

void CLinePainter::PaintFilmHoles(const QRect &rect) {
    const QPixmap holes = parts.look.Picture(LinePic::FilmHoles);
    // The lower strip is placed so that its last pixel row is the block's last one.
    for (const int top : {rect.top(), rect.bottom() + 1 - kFilmHolesHeight}) {
        painter.drawTiledPixmap(rect.left(), top, rect.width(), kFilmHolesHeight, holes);
    }
}

void CLinePainter::PaintWave(const CMediaTimeBlock &block, const MediaWave &wave, int channel, const QRect &rect) {
    const auto &[levels, peak] = wave.channels[channel];
    const int length = block.media.length;
    if (levels.isEmpty() || peak <= 0 || length <= 0) {
        return;
    }
    const CTimeView &view = parts.scale.View();
    const QColor barColor = parts.look.Color(LineCol::Wave);
    for (int x = std::max(rect.left(), area.left()); x <= std::min(rect.right(), area.right()); ++x) {
        // The column stands for the stretch between its own time and that of the next column,
        // measured from the block's start. The limits keep it from being negative or running
        // backwards.
        const int from = std::max(view.TimeAt(x) - block.start, 0);
        const int to = std::max(view.TimeAt(x + 1) - block.start, from);
        // Times only grow to the right, so behind the end of a file that does not loop there is
        // nothing more to draw.
        if (from >= length && !block.media.loop) {
            return;
        }
        const QRect column(x, rect.top(), 1, rect.height());
        if (!wave.beats.isEmpty() && wave.HasBeat(block.media, from, to)) {
            painter.fillRect(column, Qt::red);
        }
        // The remainder is taken first: in a looping file of 1000 ms, 2300 ms into the block is
        // 300 ms into the file. The cap covers a level list shorter than the stated length.
        const int first = std::min(from % length / kTimeStepMs, levels.size() - 1);
        // At least one point, or columns narrower than a time step would show gaps when zoomed in.
        // A loop may run past the end here, since PeakOf wraps around.
        const int points = std::max(((block.media.loop ? to : std::min(to, length)) - from) / kTimeStepMs, 1);
        // Scaled so that the channel's peak fills the height: a level of 50 with a peak of 100 in
        // 22 pixels gives 11. The product is formed in 64 bits because it could overflow an int.
        const int height = int(qint64(PeakOf(levels, first, points)) * rect.height() / peak);
        painter.fillRect(x, rect.bottom() + 1 - height, 1, height, barColor);
        // The seam lies where the count of finished rounds changes. With a length of 1000, a
        // column from 990 to 1010 goes from round 0 to 1 and is painted over the bar.
        if (block.media.loop && from / length != to / length) {
            painter.fillRect(column, parts.look.Color(LineCol::LoopSeam));
        }
    }
}

void CLinePainter::PaintMarkers(int height) {
    const CMarkerList &markers = parts.scale.Markers();
    for (const auto &marker : markers.markers) {
        if (parts.scale.View().Contains(marker->time)) {
            PaintDashes(parts.scale.View().ToX(marker->time), height,
                        Theme().Color(markers.IsSelected(marker.get()) ? Col::MarkerSelected : Col::Marker));
        }
    }
}

void CLinePainter::PaintDashes(int x, int height, const QColor &color) {
    // A pixel of tolerance on both sides, so that a line right at the border of the area is still
    // drawn.
    if (x >= area.left() - 1 && x <= area.right() + 1) {
        painter.setPen(QPen(color, 1, Qt::DashLine, Qt::SquareCap, Qt::BevelJoin));
        painter.drawLine(x, 1, x, height - 1);
    }
}
