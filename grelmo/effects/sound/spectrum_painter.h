#pragma once

#include <QtGui/QImage>

class CAudioSpectrum;
class QPainter;

/// Paints the bars of a spectrum over a grid, and the highlighted range over them.
class CSpectrumPainter {
public:
    void Draw(QPainter &painter, const QRect &rect, const CAudioSpectrum &spectrum);

    /// Where the range lies in the picture. Draw takes it from the bands while it is invalid; a display moves its
    /// edges while the user drags them.
    QRect rangeRect;

private:
    void BuildGrid(const QSize &size, int barCount);

    QImage grid;
    int gridBars = 0;
};
