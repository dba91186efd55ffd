#pragma once

#include "tarvik/effects/kinds/color_effect.h"

/// Colours at places between which the fixtures are coloured, still or moving.
class CGradientEffect : public CColorEffect {
public:
    struct Peg {
        Rgbw color;
        double position = 0;  // 0 to 1, ascending
    };

    CGradientEffect();                     // for file readers: no pegs
    explicit CGradientEffect(int length);  // from black to white

    int gradientType = 0;  // 0 still, else moving
    int direction = 0;     // 1 to 8 over a matrix; else along the cells
    std::vector<Peg> pegs;
    QVector<int> frameTimes;  // ms, written by the generator

    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
