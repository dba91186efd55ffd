/*
 * Stores a gradient as pegs, colours at positions from 0 to 1, which the effects file keeps as
 * whole percents. Reading appends to the pegs, so it expects an object without any, as the default
 * constructor makes it.
 */
#include "tarvik/effects/kinds/gradient_effect.h"

#include <cmath>

#include "tarvik/document/effects_file.h"

CGradientEffect::CGradientEffect() : CColorEffect(EffectType::Gradient) {}

CGradientEffect::CGradientEffect(int length) : CGradientEffect() {
    this->length = length;
    pegs = {{{0, 0, 0, 0}, 0}, {{255, 255, 255, 0}, 1}};
}

QString CGradientEffect::Name() const {
    return QStringLiteral("Gradient");
}

void CGradientEffect::ReadXml(CEffectsFile &file) {
    CColorEffect::ReadXml(file);
    // An attribute that is missing then gives 0, whatever the object held before.
    gradientType = direction = 0;
    file.ReadInt("VNEGradType", gradientType);
    file.ReadInt("VNEDirection", direction);
    if (!file.SelectElement("VNEParams")) {
        return;
    }
    // What a peg leaves out repeats the peg before it.
    Rgbw color;
    int percent = 0;
    for (int i = 0; file.SelectElement("VNEPeg", i); ++i) {
        ReadEffectColor(file, "VNEPegClr", color);
        file.ReadInt("VNEPegPos", percent);
        pegs.push_back({color, percent / 100.0});
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

void CGradientEffect::WriteXml(CEffectsFile &file) const {
    CColorEffect::WriteXml(file);
    file.WriteInt("VNEGradType", gradientType);
    file.WriteInt("VNEDirection", direction);
    file.AddEffectElement("VNEParams", int(pegs.size()));
    for (const Peg &peg : pegs) {
        file.AddEffectParam("VNEPeg");
        WriteEffectColor(file, "VNEPegClr", peg.color);
        // Rounds because 0.29 * 100 is slightly below 29 as a double, and a plain cast would store
        // 28. Finer places are lost: 0.126 comes back as 0.13.
        file.WriteInt("VNEPegPos", int(std::lround(peg.position * 100)));
    }
    file.SelectEffect();
}
