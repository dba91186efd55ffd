/*
 * Declares a matrix effect whose one setting of its own is a file path; while that is empty,
 * LacksFile reports true.
 */
#pragma once

#include "tarvik/effects/kinds/matrix_color_effect.h"

/// An animated GIF picture on a matrix.
class CMatrixGifEffect : public CMatrixColorEffect {
public:
    explicit CMatrixGifEffect(int frameTime = 0);

    QString file;

    QString Name() const override;
    bool LacksFile() const override { return file.isEmpty(); }
    void ReadXml(CEffectsFile &xml) override;
    void WriteXml(CEffectsFile &xml) const override;
};
