#include "common/effects/pan_tilt_player.h"

namespace {
enum ShapeType { kRandom, kLines, kCircle, kStar, kCross, kFlower, kVortex, kV8, kH8 };
}

void CPanTiltPlayer::SetSteps(int newCount, double newStepMs) {
    count = newCount;
    stepMs = newStepMs;
    if (step >= count) {
        step = 0;
        elapsed = 0;
    }
}

void CPanTiltPlayer::Start(bool rewind) {
    if (rewind) {
        step = 0;
        elapsed = 0;
    }
    playing = true;
}

bool CPanTiltPlayer::Tick(int ms) {
    if (!playing || count < 2 || stepMs <= 0) {
        return false;
    }
    elapsed += ms;
    if (elapsed >= stepMs) {
        elapsed = 0;
        step = Next();
    }
    return true;
}

void CPanTiltPlayer::SetStep(int newStep, double newElapsed) {
    if (newStep >= 0 && newStep < count) {
        step = newStep;
        elapsed = newElapsed;
    }
}

const QVector<PanTiltShapeChoice> &PanTiltShapeChoices() {
    static const QVector<PanTiltShapeChoice> choices{{kLines, 123, 4}, {kCircle, 389, 4}, {kV8, 0, 16},
                                                     {kH8, 0, 16},     {kRandom, 122, 5}, {kStar, 387, 5},
                                                     {kCross, 388, 4}, {kFlower, 390, 4}, {kVortex, 391, 4}};
    return choices;
}

int AdjustPointCount(int shapeType, int points) {
    switch (shapeType) {
        case kCircle:
        case kFlower:
        case kVortex:
            return qMax(4, points);
        case kV8:
        case kH8:
            return qMax(4, points - points % 2);
        default:
            return points;
    }
}
