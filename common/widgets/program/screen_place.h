#pragma once

#include <QRect>

class QWidget;

/// Whether a stored window place lies on one screen as a whole; one that straddles two doesn't.
bool IsRectOnScreen(const QRect &place);
/// Whether nothing of it lies beside the screens, be it on one or on several.
bool IsRectOnScreens(const QRect &place);

/// Moves a window or pop-up, with its frame, into the free part of the screen that shows most of it, and shrinks one
/// that is too large for it.
void KeepOnScreen(QWidget &window);

/// From now on that happens to every window of the program when it opens or grows. The user may still drag it away.
void KeepAllWindowsOnScreen();
