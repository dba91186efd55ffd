/*
 * Paints strips of cells in three looks: for editing, for addressing and for test play. All three
 * lay the wire first, so that the cells cover it, then paint the cells through Fill, which skips
 * those outside the seen area. The looks for editing and addressing end with the labelled start
 * cell.
 */
#include "grelmo/windows/patch/strips/strip_painter.h"

#include <QPainter>

#include "common/widgets/frame.h"
#include "common/widgets/readable_color.h"
#include "grelmo/patch/strips/strip.h"
#include "grelmo/patch/universe_colors.h"
#include "grelmo/project/output/universe_store.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr QRgb kLink = 0xC8C8C8, kCell = 0x00A0E6, kSelectedCell = 0xFFB43C, kSelectedEnd = 0xF02832;

QColor ColorOf(const CStrip &strip) {
    // With 512 channels to a universe, channel 600 gives universe 1 here and the label 600 % 512 +
    // 1 = 89 in Draw.
    return UniverseColor(strip.channel / kUniverseChannels);
}

}  // namespace

CStripPainter::CStripPainter(QPainter &target, const QRect &seen, int size)
    : painter(target), area(seen), cellSize(size) {
    painter.setFont(QFont("Arial", 8));
}

void CStripPainter::DrawLinks(const CStrip &strip) {
    QVector<QLine> links;
    for (int cell = 1; cell < strip.Count(); ++cell) {
        // The box around both cells is tested, so a link that crosses the area between two unseen
        // cells is still drawn.
        if ((strip.CellRect(cell - 1) | strip.CellRect(cell)).intersects(area)) {
            links << QLine(strip.Centre(cell - 1), strip.Centre(cell));
        }
    }
    painter.setPen(QPen(QColor(kLink), cellSize / 2));
    painter.drawLines(links);
}

void CStripPainter::Fill(const QRect &cell, const QColor &color) {
    if (cell.intersects(area)) {
        painter.fillRect(cell, color);
    }
}

void CStripPainter::DrawStart(const CStrip &strip, const QColor &color, const QString &label) {
    Fill(strip.GripRect(0), color);
    painter.setPen(ReadableOn(color, Qt::black));
    painter.drawText(strip.GripRect(0), Qt::AlignCenter | Qt::TextDontClip, label);
}

void CStripPainter::Draw(const CStrip &strip) {
    DrawLinks(strip);
    const int last = strip.Count() - 1;
    // Backwards, so that where cells overlap the lower one lies on top. Cell 0 is left to
    // DrawStart; a strip of one cell skips the loop and so gets no end frame.
    for (int cell = last; cell > 0; cell--) {
        Fill(strip.GripRect(cell), strip.IsSelected(cell) ? kSelectedCell : kCell);
        if (cell == last) {
            DrawFrame(painter, strip.GripRect(last), strip.IsSelected(last) ? kSelectedEnd : ColorOf(strip), 2);
        }
    }
    DrawStart(strip, strip.IsSelected(0) ? kSelectedEnd : ColorOf(strip),
              QString::number(strip.channel % kUniverseChannels + 1));
}

void CStripPainter::DrawAddressing(const CStrip &strip, const QString &label) {
    DrawLinks(strip);
    for (int cell = 1; cell < strip.Count(); ++cell) {
        Fill(strip.CellRect(cell), kCell);
    }
    DrawStart(strip, ColorOf(strip), label);
}

void CStripPainter::DrawHighlighted(const CStrip &strip, int firstLit, int endLit) {
    DrawLinks(strip);
    for (int cell = 0; cell < strip.Count(); ++cell) {
        Fill(strip.CellRect(cell), CSkinManager::Color(SkinColor::TestUnlit));
    }
    // After the unlit cells, so that a lit one stays on top where cells overlap.
    for (int cell = firstLit; cell < endLit; ++cell) {
        Fill(strip.CellRect(cell), CSkinManager::Color(SkinColor::TestLit));
    }
}
