/*
 * Names, loads and saves a colour sequence effect; loading and saving run the base colour effect
 * first, then handle the frame time, the continue flag and the pattern under the same keys both
 * ways.
 */
#include "tarvik/effects/kinds/trichro_effect.h"

#include "common/files/attributes.h"
#include "tarvik/document/effects_file.h"

CTrichroEffect::CTrichroEffect() : CColorEffect(EffectType::Rgb) {}

CTrichroEffect::CTrichroEffect(int frameTime) : CTrichroEffect() {
    this->frameTime = frameTime;
    SetDefaults();
}

QString CTrichroEffect::Name() const {
    static const char *const names[] = {"Rainbow", "Wave", "Half Wave", "Random", "Wagons"};
    // A pattern below 0 or above 4 takes "Sequencer", so the table is only indexed within its
    // bounds.
    return QString::fromLatin1(pattern >= 0 && pattern < int(std::size(names)) ? names[pattern] : "Sequencer");
}

void CTrichroEffect::ReadXml(CEffectsFile &file) {
    CColorEffect::ReadXml(file);
    AttributeReader{file}("VNEFade", frameTime, 0, kLargestNumber);
    file.ReadBool("VNEContinue", continuous);
    ColorPattern::Read(file, "VNETrichroType");
}

void CTrichroEffect::WriteXml(CEffectsFile &file) const {
    CColorEffect::WriteXml(file);
    file.WriteInt("VNEFade", frameTime);
    file.WriteBool("VNEContinue", continuous);
    ColorPattern::Write(file, "VNETrichroType");
}
