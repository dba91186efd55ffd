#pragma once

#include <QWidget>
#include <functional>

#include "grelmo/effects/sound/spectrum_painter.h"

/// Shows a spectrum with its highlighted band, which the user drags as a whole or by its edges.
class CSpectrograph : public QWidget {
public:
    explicit CSpectrograph(const CAudioSpectrum &spectrum, QWidget *parent = nullptr);

    /// The owner gives the spectrum its new band.
    std::function<void(int lowHz, int highHz)> bandChanged;

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;

private:
    enum class Zone { Outside, Band, LeftEdge, RightEdge };

    int PixelOf(double hz) const;
    int HertzAt(int x) const;
    Zone ZoneAt(int x) const;
    void DragTo(int x);

    const CAudioSpectrum &spectrum;
    CSpectrumPainter bars;
    Zone zone = Zone::Outside;
    int pressX = 0, leftAtPress = 0, rightAtPress = 0;
};
