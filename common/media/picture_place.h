#pragma once

#include <QRect>

/// How a picture fills a display; the numbers are stored in the settings. Any other number means kOwnSize.
enum DisplayMode { kStretch = 0, kKeepRatio = 1, kOwnSize = 2 };

/// Where the picture lands in the area. At its own size it may reach beyond.
QRect PlacePicture(const QRect &area, const QSize &picture, int displayMode);
