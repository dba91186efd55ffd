#pragma once

#include "common/effects/pan_tilt_shape.h"
#include "tarvik/effects/effect.h"

/// Moving heads that follow a closed path.
class CPanTiltEffect : public CEffect {
public:
    CPanTiltEffect();

    PanTiltShape shape;
    int start = 0;                      // index of the path point where playing begins
    int pointTime = 600;                // ms
    int panOffset = 0, tiltOffset = 0;  // coarse steps from fixture to fixture
    int offsetReference = 0;            // index of the fixture from which they are counted
    bool backwards = false;

    bool IsPanTiltEffect() const override { return true; }
    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
