#include "grelmo/effects/basic/black_out_effect.h"

#include "grelmo/effects/basic/color_effect.h"

EffectIcon CBlackOutEffect::Icon() const {
    return ColorIcon(Qt::black);
}

void CBlackOutEffect::InitName() {
    if (name.isEmpty()) {
        name = QStringLiteral("Blackout");
    }
}

void CBlackOutEffect::Init(const EffectArea &area) {
    CEffect::Init(area);
    image.fill(Qt::black);
}
