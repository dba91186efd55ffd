#pragma once

#include <QPainter>

#include "tarvik/widgets/skin_pictures.h"

/// Fills an area with a slider piece, with the next one and the one after that: an end, a middle that is
/// stretched, and the other end.
void DrawSliderTrack(QPainter &painter, const QRect &area, Qt::Orientation orientation, SliderPiece piece);
