#pragma once

#include "common/effects/pan_tilt_shape.h"
#include "grelmo/effects/steps/preset_effect.h"

/// Lets moving heads follow a closed path. It begins as a diamond.
class CPanTiltEffect : public CPresetEffect {
public:
    CPanTiltEffect();

    std::unique_ptr<CPresetEffect> Clone() const override { return std::make_unique<CPanTiltEffect>(*this); }
    EffectIcon Icon() const override;
    QString Name() const override { return GetPanTiltShapeName(shape.type); }
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    PanTiltShape shape;  ///< has a path once a runtime has the effect
    int start = 0;       ///< the path point at which the movement begins
    bool backwards = false;
};
