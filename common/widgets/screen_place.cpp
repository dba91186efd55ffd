/*
 * Compares the place with each screen's full geometry; a rectangle without width or height is
 * refused before that.
 */
#include "common/widgets/screen_place.h"

#include <QGuiApplication>
#include <QScreen>
#include <algorithm>

bool IsRectOnScreen(const QRect &place) {
    const auto screens = QGuiApplication::screens();
    return place.isValid() && std::any_of(screens.begin(), screens.end(),
                                          [&](const QScreen *screen) { return screen->geometry().contains(place); });
}
