#pragma once

#include <QPainter>

#include "common/widgets/colors/hue_wheel.h"

// A square of two levels from 0 to 255: the first grows to the right, the second upwards.
QPoint FieldLevelsAt(const QRect &field, const QPoint &point);
QPoint FieldCursor(const QRect &field, const QPoint &levels);

// The field of one hue: saturation and value.
void PickInField(CHueWheel &color, const QRect &field, const QPoint &point);
QPoint FieldCursor(const QRect &field, const CHueWheel &color);
void PaintField(QPainter &painter, const QRect &field, const CHueWheel &color);

void PaintWheel(QPainter &painter, const CHueWheel &color);
/// White and hot white.
void PaintWhiteField(QPainter &painter, const QRect &field, const QPoint &levels, const QColor &cold,
                     const QColor &hot);

/// Channel 0, 1 or 2.
void SetRgbChannel(CHueWheel &color, int channel, int level);
int RgbChannel(const CHueWheel &color, int channel);
