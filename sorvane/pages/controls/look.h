#pragma once

#include <QColor>
#include <QFont>
#include <QSize>

// The colours of Sorvane, and the measures of its pages, which all follow from the size of its window.

namespace sorvane {

constexpr QColor kBackColor{50, 50, 50}, kBarColor{35, 35, 40}, kTileColor{75, 75, 75}, kFrameColor{200, 200, 200};
constexpr QColor kOnColor{45, 205, 115}, kLevelColor{35, 180, 240}, kOffColor{240, 40, 40};
constexpr QColor kHintColor{160, 160, 165};

/// Called before the first page is built. Returns the size of the window for a screen with so much room.
QSize FitPagesToScreen(int availableHeight);

int OfWidth(double share);
int OfHeight(double share);
/// Pixels that are meant for the window on a usual screen.
int Fitted(int pixels);
/// Grows and shrinks with the window, so that what fits one screen fits all.
QFont BoldFont(int points);

inline int Margin() {
    return OfWidth(0.05);
}
inline int ControlSize() {
    return OfHeight(0.05);
}
inline int BarHeight() {
    return OfHeight(0.08);
}

/// For the few controls that Qt draws.
void ApplyDarkStyle();

}  // namespace sorvane
