#pragma once

#include "tarvik/effects/kinds/color_effect.h"

/// A sequence of colours that runs over the fixtures: rainbow, waves, random, wagons and others.
class CTrichroEffect : public CColorEffect {
public:
    CTrichroEffect();                        // for file readers
    explicit CTrichroEffect(int frameTime);  // what an editor starts with

    int kind = 0;       // 0 Rainbow, 1 Wave, 2 Half Wave, 3 Random, 4 Wagons, 5 to 11 further sequences
    int number = 0;     // colours that the sequence uses
    int size = 0;       // cells that one colour covers
    int frameTime = 0;  // ms
    int fadeSize = 0;   // cells over which neighbouring colours blend
    int step = 1;       // advance for each frame
    bool reverse = false, hasFade = false, comeBack = false, continuous = false;
    QVector<Rgbw> colors;

    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
