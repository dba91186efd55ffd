/*
 * Reads and writes four values of its own after those of CEffect. Both methods have to use the
 * same names, or a written value would not be found again.
 */
#include "tarvik/effects/color_effect.h"

#include "tarvik/document/effects_file.h"

void CColorEffect::ReadXml(CEffectsFile &file) {
    CEffect::ReadXml(file);
    file.ReadInt("VNEChannel", channel);
    file.ReadInt("VNEIntensity", intensity);
    file.ReadInt("VNESaturation", saturation);
    file.ReadBool("VNEFadeTime", blendsFrames);
}

void CColorEffect::WriteXml(CEffectsFile &file) const {
    CEffect::WriteXml(file);
    file.WriteInt("VNEChannel", channel);
    file.WriteInt("VNEIntensity", intensity);
    file.WriteInt("VNESaturation", saturation);
    file.WriteBool("VNEFadeTime", blendsFrames);
}
