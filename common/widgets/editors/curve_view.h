#pragma once

#include <QColor>
#include <QWidget>

#include "common/effects/curve_entry.h"

/// One cycle of a curve, with a line that runs along it while the effect plays.
class CDrawCurveCtrl : public QWidget {
    Q_OBJECT

public:
    /// The ground's colour at the upper and lower edge, and in the middle.
    CDrawCurveCtrl(const QColor &edge, const QColor &middle, QWidget *parent = nullptr);

    /// Belongs to the caller; null for none. After the samples have changed, call update().
    void SetSamples(const CurveSamples *newSamples);
    /// How many points of the cycle the effect uses.
    void SetPointCount(int count);

    void ShowCursor();  ///< at the start of the cycle, unless it is shown
    void HideCursor();
    void SetCursorPos(int sample);
    int CursorPos() const { return cursor; }  ///< -1 while hidden

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    const QColor edge, middle;
    const CurveSamples *samples = nullptr;
    int pointCount = kCurveSamples;
    int cursor = -1;
};
