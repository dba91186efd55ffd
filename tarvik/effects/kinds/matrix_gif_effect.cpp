/*
 * Keeps the path of a GIF picture next to the settings that matrix effects share, and names the
 * effect after the file without its folders. The XML parameters are called xml because file is the
 * member with the path.
 */
#include "tarvik/effects/kinds/matrix_gif_effect.h"

#include <QtCore/QFileInfo>

#include "tarvik/document/effects_file.h"

CMatrixGifEffect::CMatrixGifEffect(int frameTime) : CMatrixColorEffect(EffectType::MatrixGif) {
    this->frameTime = frameTime;
}

QString CMatrixGifEffect::Name() const {
    return file.isEmpty() ? QStringLiteral("Animated") : QFileInfo(file).fileName();
}

void CMatrixGifEffect::ReadXml(CEffectsFile &xml) {
    CMatrixColorEffect::ReadXml(xml);
    xml.ReadMediaPath("VNEFile", file);
}

void CMatrixGifEffect::WriteXml(CEffectsFile &xml) const {
    CMatrixColorEffect::WriteXml(xml);
    xml.WriteString("VNEFile", file);
}
