/*
 * Combines the settings that matrix effects share with those of a colour pattern and adds a space
 * and an orientation. Both bases read and write the same element, one after the other.
 */
#include "tarvik/effects/kinds/matrix_anim_effect.h"

#include "tarvik/document/effects_file.h"

CMatrixAnimEffect::CMatrixAnimEffect() : CMatrixColorEffect(EffectType::MatrixAnimation) {
    // Reading keeps this value when the element has no VNEHasFade, so such an effect fades.
    hasFade = true;
}

CMatrixAnimEffect::CMatrixAnimEffect(int frameTime) : CMatrixAnimEffect() {
    this->frameTime = frameTime;
    SetDefaults();
    // Has to follow SetDefaults, which sets the size to 2.
    space = size;
}

QString CMatrixAnimEffect::Name() const {
    static const char *const names[] = {"Circle", "Square", "Rain",    "Butterfly", "Border Lines", "Rainbow",
                                        "Lines",  "Lines",  "Ellipse", "Bubbles",   "Matrix",       "Checkerboard"};
    return QString::fromLatin1(pattern >= 0 && pattern < int(std::size(names)) ? names[pattern] : "Matrix");
}

void CMatrixAnimEffect::ReadXml(CEffectsFile &file) {
    CMatrixColorEffect::ReadXml(file);
    ColorPattern::Read(file, "VNEMatrixType");
    // The size just read stands in for a missing VNESpace.
    space = size;
    file.ReadInt("VNESpace", space);
    file.ReadBool("VNEVertical", vertical);
}

void CMatrixAnimEffect::WriteXml(CEffectsFile &file) const {
    CMatrixColorEffect::WriteXml(file);
    file.WriteInt("VNESpace", space);
    file.WriteBool("VNEVertical", vertical);
    ColorPattern::Write(file, "VNEMatrixType");
}
