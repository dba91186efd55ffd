#pragma once

#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/effects/kinds/color_pattern.h"

/// A sequence of colours that runs over the fixtures: 0 Rainbow, 1 Wave, 2 Half Wave, 3 Random, 4 Wagons, 5 to 11
/// further sequences.
class CTrichroEffect : public CColorEffect, public ColorPattern {
public:
    CTrichroEffect();                        // for file readers
    explicit CTrichroEffect(int frameTime);  // what an editor starts with

    int frameTime = 0;  // ms
    bool continuous = false;

    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
