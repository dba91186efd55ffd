/*
 * Wraps frames into a cycle and spreads delays and levels over fixtures.
 */
#include "common/effects/fixture_spread.h"

int WrapFrame(qint64 frame, int frameCount) {
    // The remainder keeps the sign: -5 of 200 stays -5, then becomes 195.
    const int wrapped = int(frame % frameCount);
    return wrapped < 0 ? wrapped + frameCount : wrapped;
}

int GetLaggingFrame(int frame, int index, int shift, int frameCount) {
    return WrapFrame(frame - qint64(index) * shift, frameCount);
}

quint8 GetFannedLevel(int centre, int step, int index, int count) {
    // Centre 100, step 10 and 4 fixtures give 85, 95, 105, 115.
    const qint64 lowest = centre - qint64(step) * (count / 2) + (count % 2 == 0 ? step / 2 : 0);
    return quint8(qBound<qint64>(0, lowest + qint64(index) * step, 255));
}
