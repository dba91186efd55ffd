#pragma once

#include <QRect>

class CStrip;
class QPainter;

/// Paints the cells of strips that lie in an area, over the wire between them.
class CStripPainter {
public:
    CStripPainter(QPainter &painter, const QRect &area, int cellSize);

    /// With its selection, its two ends and its address.
    void Draw(const CStrip &strip);
    /// While strips are addressed by clicks. `label` may be empty.
    void DrawAddressing(const CStrip &strip, const QString &label);
    /// In test play: the cells from `firstLit` on and before `endLit` shine.
    void DrawHighlighted(const CStrip &strip, int firstLit, int endLit);

private:
    void DrawLinks(const CStrip &strip);
    void Fill(const QRect &cell, const QColor &color);
    void DrawStart(const CStrip &strip, const QColor &color, const QString &label);

    QPainter &painter;
    const QRect area;
    const int cellSize;
};
