#include "tarvik/effects/kinds/trichro_effect.h"

#include "common/files/attributes.h"
#include "tarvik/document/effects_file.h"

CTrichroEffect::CTrichroEffect() : CColorEffect(EffectType::Rgb) {}

CTrichroEffect::CTrichroEffect(int frameTime) : CTrichroEffect() {
    number = 8;
    size = 2;
    this->frameTime = frameTime;
    fadeSize = 1;
    hasFade = true;
    colors = GetDefaultEffectColors().mid(0, 8);
}

QString CTrichroEffect::Name() const {
    static const char *const names[] = {"Rainbow", "Wave", "Half Wave", "Random", "Wagons"};
    return QString::fromLatin1(kind >= 0 && kind < 5 ? names[kind] : "Sequencer");
}

void CTrichroEffect::ReadXml(CEffectsFile &file) {
    CColorEffect::ReadXml(file);
    file.ReadInt("VNETrichroType", kind);
    file.ReadInt("VNENumber", number);
    file.ReadInt("VNESize", size);
    AttributeReader{file}("VNEFade", frameTime, 0, kLargestNumber);
    fadeSize = size / 2;
    file.ReadInt("VNEFadeSize", fadeSize);
    file.ReadInt("VNEStep", step);
    file.ReadBool("VNESens", reverse);
    file.ReadBool("VNEHasFade", hasFade);
    file.ReadBool("VNEComeBack", comeBack);
    file.ReadBool("VNEContinue", continuous);
    ReadEffectColors(file, colors);
}

void CTrichroEffect::WriteXml(CEffectsFile &file) const {
    CColorEffect::WriteXml(file);
    file.WriteInt("VNETrichroType", kind);
    file.WriteInt("VNENumber", number);
    file.WriteInt("VNESize", size);
    file.WriteInt("VNEFade", frameTime);
    file.WriteInt("VNEFadeSize", fadeSize);
    file.WriteInt("VNEStep", step);
    file.WriteBool("VNESens", reverse);
    file.WriteBool("VNEHasFade", hasFade);
    file.WriteBool("VNEComeBack", comeBack);
    file.WriteBool("VNEContinue", continuous);
    WriteEffectColors(file, colors);
}
