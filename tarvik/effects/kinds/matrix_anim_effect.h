#pragma once

#include "tarvik/effects/kinds/matrix_color_effect.h"

/// An animation that the program draws on a matrix.
class CMatrixAnimEffect : public CMatrixColorEffect {
public:
    CMatrixAnimEffect();                        // for file readers
    explicit CMatrixAnimEffect(int frameTime);  // what an editor starts with

    int pattern = 0;                        // 0 to 16, see MatrixPattern
    int number = 0;                         // colours that the pattern uses
    int size = 0, space = 0, fadeSize = 0;  // cells
    int step = 1;                           // advance for each frame
    bool reverse = false, hasFade = true, comeBack = false, vertical = false;
    QVector<Rgbw> colors;

    QString Name() const override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;
};
