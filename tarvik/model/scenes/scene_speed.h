#pragma once

#include <QtCore/QtGlobal>

constexpr int kNormalSceneSpeed = 50;

/// What a time becomes at a scene's speed, 0 to 100, in hundredths of a millisecond.
inline qint64 ScaleFinely(qint64 ms, int speed) {
    if (speed >= kNormalSceneSpeed) {
        return 100 * (ms + (speed - kNormalSceneSpeed) * 360 / 50);
    }
    return ms * (speed * 95 / 50 + 5);
}
