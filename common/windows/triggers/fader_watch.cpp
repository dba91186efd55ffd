/*
 * Tells a moved fader from a trembling one by its distance from where it last rested; the current
 * fader is believed at any distance.
 */
#include "common/windows/triggers/fader_watch.h"

#include <cstdlib>

#include "common/triggers/fader_move.h"

bool CFaderWatch::IsMeant(int number, int level) {
    Fader &fader = faders[size_t(number)];
    const bool isNew = fader.last < 0;
    const bool isMoved = level == fader.last || std::abs(level - fader.rest) > kTremble;
    const bool isMeant = number == current || (isNew ? current == kNobodyYet : isMoved);
    if (isMeant) {
        current = number;
    }
    // The rest stays put while a fader isn't meant, so small steps add up until they exceed
    // kTremble.
    if (isMeant || isNew) {
        fader.rest = level;
    }
    fader.last = level;
    return isMeant;
}

int CFaderWatch::FindMeant(int first, const unsigned char *row, int count) {
    int trembling = -1;
    for (int i = 0; i < count; ++i) {
        if (faders[size_t(first + i)].last == row[i]) {
            continue;
        }
        if (first + i == current) {
            trembling = i;  // unless another one is moved by now
        } else if (IsMeant(first + i, row[i])) {
            // The faders after it, and a trembling current one, aren't recorded, so the next call
            // can still find them.
            return i;
        }
    }
    if (trembling >= 0) {
        IsMeant(current, row[trembling]);
    }
    return trembling;
}

void CFaderWatch::Follow(int first, const unsigned char *row, int count) {
    for (int i = 0; i < count; ++i) {
        faders[size_t(first + i)] = {row[i], row[i]};
    }
}
