#pragma once

#include "tarvik/effects/kinds/color_effect.h"

/// What all effects that play on a matrix have in common.
class CMatrixColorEffect : public CColorEffect {
public:
    int rows = 0, columns = 0;        // cells of the matrix
    int frameTime = 0;                // ms
    bool appliesToSelection = false;  // plays on a matrix of the fixtures that are selected when it starts

    bool IsMatrixEffect() const override { return true; }
    void SetMatrix(CMatrix *shared) override;
    void SetMatrix(std::unique_ptr<CMatrix> owned) override;
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;

protected:
    using CColorEffect::CColorEffect;

private:
    void TakeSize();
};
