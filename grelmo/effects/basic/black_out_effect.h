#pragma once

#include "grelmo/effects/effect.h"

/// Opaque black all over.
class CBlackOutEffect : public CEffect {
public:
    CBlackOutEffect() : CEffect(EffectType::BlackOut) {}

    EffectIcon Icon() const override;
    void InitName() override;
    void Init(const EffectArea &area) override;
};
