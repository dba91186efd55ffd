#pragma once

#include "common/widgets/ruler/time_view.h"

class QPainter;
class QWidget;

/// The bar along the top of a ruler: its thumb is dragged to scroll the view, and by its ends to zoom. The ruler hands
/// it the mouse and the painter.
class CZoomBar {
public:
    static constexpr int kHeight = 15;

    CZoomBar(QWidget &ruler, CTimeView &view) : ruler(ruler), view(view) {}

    void Press(int x);
    /// False while nothing is held.
    bool Move(int x);
    /// True when an end was held.
    bool Release();
    void Paint(QPainter &painter) const;

private:
    enum class Part { None, Thumb, Left, Right };

    QWidget &ruler;
    CTimeView &view;
    Part held = Part::None;
    int grip = 0;  ///< from the left end of the thumb
};
