/*
 * Holds a text with its font, colours, offsets and direction and stores them in the effects file,
 * the font split into family, point size, weight and italics. Frames of a text don't blend: both
 * constructors switch that off.
 */
#include "tarvik/effects/kinds/matrix_text_effect.h"

#include "common/files/attributes.h"
#include "tarvik/document/effects_file.h"

CMatrixTextEffect::CMatrixTextEffect(int frameTime) : CMatrixColorEffect(EffectType::MatrixText) {
    this->frameTime = frameTime;
    blendsFrames = false;
}

CMatrixTextEffect::CMatrixTextEffect(const CMatrixTextEffect &other)
    : CMatrixColorEffect(other),
      text(other.text),
      font(other.font),
      horizontalOffset(other.horizontalOffset),
      verticalOffset(other.verticalOffset),
      direction(other.direction),
      textColor(other.textColor),
      backColor(other.backColor) {
    // The base class has just copied the other's setting, so it is switched off again here.
    blendsFrames = false;
}

QString CMatrixTextEffect::Name() const {
    return QStringLiteral("Text");
}

void CMatrixTextEffect::ReadXml(CEffectsFile &file) {
    CMatrixColorEffect::ReadXml(file);
    file.ReadString("VNEText", text);
    // The font is built from locals and not from the member, so a missing attribute gives Arial or
    // the font's own size and weight, and not the 8 points that the member starts with.
    QString family = QStringLiteral("Arial");
    int pointSize = -1, weight = -1;  // the font's own
    bool italic = false;
    file.ReadString("VNEFontFamily", family);
    file.ReadInt("VNEFontPointSize", pointSize);
    file.ReadInt("VNEFontWeight", weight);
    file.ReadBool("VNEFontItalic", italic);
    // Caps the weight at 99 and sets no lower limit: 400 becomes 99, while -1 passes through.
    font = QFont(family, pointSize, qMin(weight, 99), italic);
    AttributeReader{file}("VNEHOffset", horizontalOffset);
    AttributeReader{file}("VNEVOffset", verticalOffset);
    direction = 0;
    file.ReadInt("VNEDirection", direction);
    ReadEffectColor(file, "VNETextClr", textColor);
    ReadEffectColor(file, "VNEBackClr", backColor);
}

void CMatrixTextEffect::WriteXml(CEffectsFile &file) const {
    CMatrixColorEffect::WriteXml(file);
    file.WriteString("VNEText", text);
    file.WriteString("VNEFontFamily", font.family());
    // This is -1 for a font that is sized in pixels, and ReadXml then gets the default size from
    // it.
    file.WriteInt("VNEFontPointSize", font.pointSize());
    file.WriteInt("VNEFontWeight", font.weight());
    file.WriteBool("VNEFontItalic", font.italic());
    file.WriteInt("VNEHOffset", horizontalOffset);
    file.WriteInt("VNEVOffset", verticalOffset);
    file.WriteInt("VNEDirection", direction);
    WriteEffectColor(file, "VNETextClr", textColor);
    WriteEffectColor(file, "VNEBackClr", backColor);
}
