#pragma once

#include "grelmo/effects/2d_effect.h"

/// Repeats the five colours of the broadcast along the rows. It is transparent until the first ones have come.
class CChromaBroadcastEffect : public C2DEffect {
public:
    CChromaBroadcastEffect() : C2DEffect(EffectType::Broadcast) {}

    EffectIcon Icon() const override;
    void InitName() override;
    void Init(const EffectArea &area) override;
    void Play(int elapsedMs) override;
};

/// What the broadcast's library calls, on a thread of its own. The colours hold for all effects.
int ChromaBroadcastCallback(int event, void *data);
