#pragma once

#include "grelmo/effects/effect.h"

/// One colour all over.
class CColorEffect : public CEffect {
public:
    CColorEffect() : CEffect(EffectType::Color) {}

    EffectIcon Icon() const override;
    void InitName() override;
    void Init(const EffectArea &area) override;
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// Shows a new colour.
    void FillImage();

    QColor color = Qt::red;  // the invalid one is black
};

/// A small square of the colour.
EffectIcon ColorIcon(const QColor &color);
