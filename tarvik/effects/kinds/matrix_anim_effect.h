#pragma once

#include "tarvik/effects/kinds/color_pattern.h"
#include "tarvik/effects/kinds/matrix_color_effect.h"

/// An animation that the program draws on a matrix; see MatrixPattern.
class CMatrixAnimEffect : public CMatrixColorEffect, public ColorPattern {
public:
    CMatrixAnimEffect();                        // for file readers
    explicit CMatrixAnimEffect(int frameTime);  // what an editor starts with

    int space = 0;  // cells between two colours
    bool vertical = false;

    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
