#pragma once

#include <QPainter>
#include <QPixmap>
#include <QRect>

#include "common/widgets/program/screen_place.h"

enum PictureMode { kStretchPicture, kFitPicture, kCenterPicture };

/// Draws a picture into a rectangle by a PictureMode. A centred one keeps its size and may reach out of the rectangle.
void DrawPicture(QPainter &painter, const QRect &area, const QPixmap &picture, int mode);
