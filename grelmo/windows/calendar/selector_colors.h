#pragma once

#include <QRgb>

// Of the selectors of days and months.
constexpr QRgb kSelectorPen = qRgb(50, 50, 50);
constexpr QRgb kSelectorOff = qRgb(140, 140, 140);
constexpr QRgb kSelectorOn = qRgb(245, 180, 130);
