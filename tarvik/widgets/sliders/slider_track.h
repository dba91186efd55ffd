#pragma once

#include <QPainter>

/// Fills an area with the skin's slider piece n, with the next one and the one after that: an end, a middle that is
/// stretched, and the other end.
void DrawSliderTrack(QPainter &painter, const QRect &area, Qt::Orientation orientation, int piece);
