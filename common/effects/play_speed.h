#pragma once

#include <QtCore/QtGlobal>

constexpr int kNormalPlaySpeed = 50;

/// What a time becomes at the speed of a scene or effect, 0 to 100, in hundredths of a millisecond: a twentieth of it
/// at the lowest speed, fifteen times as much at the highest.
inline qint64 ScaleFinely(qint64 ms, int speed) {
    if (speed >= kNormalPlaySpeed) {
        return 100 * ms + ms * (speed - kNormalPlaySpeed) * 144 / 5;
    }
    return ms * (speed * 95 / 50 + 5);
}
