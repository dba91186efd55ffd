#include "tarvik/effects/kinds/matrix_anim_effect.h"

#include "tarvik/document/effects_file.h"

CMatrixAnimEffect::CMatrixAnimEffect() : CMatrixColorEffect(EffectType::MatrixAnimation) {}

CMatrixAnimEffect::CMatrixAnimEffect(int frameTime) : CMatrixAnimEffect() {
    this->frameTime = frameTime;
    number = 8;
    size = 2;
    space = 2;
    fadeSize = 1;
    colors = GetDefaultEffectColors().mid(0, 8);
}

QString CMatrixAnimEffect::Name() const {
    static const char *const names[] = {"Circle", "Square", "Rain",    "Butterfly", "Border Lines", "Rainbow",
                                        "Lines",  "Lines",  "Ellipse", "Bubbles",   "Matrix",       "Checkerboard"};
    return QString::fromLatin1(pattern >= 0 && pattern < int(std::size(names)) ? names[pattern] : "Matrix");
}

void CMatrixAnimEffect::ReadXml(CEffectsFile &file) {
    CMatrixColorEffect::ReadXml(file);
    pattern = 0;
    file.ReadInt("VNEMatrixType", pattern);
    file.ReadInt("VNENumber", number);
    file.ReadInt("VNESize", size);
    space = size;
    file.ReadInt("VNESpace", space);
    fadeSize = size / 2;
    file.ReadInt("VNEFadeSize", fadeSize);
    file.ReadInt("VNEStep", step);
    file.ReadBool("VNESens", reverse);
    file.ReadBool("VNEHasFade", hasFade);
    file.ReadBool("VNEComeBack", comeBack);
    file.ReadBool("VNEVertical", vertical);
    ReadEffectColors(file, colors);
}

void CMatrixAnimEffect::WriteXml(CEffectsFile &file) const {
    CMatrixColorEffect::WriteXml(file);
    file.WriteInt("VNEMatrixType", pattern);
    file.WriteInt("VNENumber", number);
    file.WriteInt("VNESize", size);
    file.WriteInt("VNESpace", space);
    file.WriteInt("VNEFadeSize", fadeSize);
    file.WriteInt("VNEStep", step);
    file.WriteBool("VNESens", reverse);
    file.WriteBool("VNEHasFade", hasFade);
    file.WriteBool("VNEComeBack", comeBack);
    file.WriteBool("VNEVertical", vertical);
    WriteEffectColors(file, colors);
}
