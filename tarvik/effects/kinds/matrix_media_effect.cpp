/*
 * Shows a picture file, an animation file or a stored sequence on a matrix. For a sequence,
 * SetImageSize comes first and fixes the frame size, then AddFrame scales and appends the
 * pictures, and WriteXml puts them into the effects file itself. The other kinds store the path
 * and no pictures.
 */
#include "tarvik/effects/kinds/matrix_media_effect.h"

#include <QtCore/QBuffer>
#include <QtCore/QFileInfo>
#include <algorithm>

#include "tarvik/document/effects_file.h"

CMatrixMediaEffect::CMatrixMediaEffect(int frameTime) : CMatrixColorEffect(EffectType::MatrixMedia) {
    this->frameTime = frameTime;
}

// The longer side becomes 100 and the other follows in proportion, rounded down: 1920 x 1080 gives
// 100 x 56. A very flat 5000 x 10 would come to 0, so 1 is the least. With 0 x 0 neither branch
// runs and 100 x 100 stays.
void CMatrixMediaEffect::SetImageSize(int width, int height) {
    constexpr int kSide = 100;
    pictures.clear();
    frameSize = {kSide, kSide};
    if (width > height) {
        frameSize.setHeight(std::max(int(qint64(height) * kSide / width), 1));
    } else if (height > 0) {
        frameSize.setWidth(std::max(int(qint64(width) * kSide / height), 1));
    }
}

void CMatrixMediaEffect::AddFrame(const QImage &picture) {
    // By default scaled ignores the proportions, so the frame gets exactly frameSize.
    pictures.append(picture.scaled(frameSize));
}

QImage CMatrixMediaEffect::GetMatrixImage(const QImage &source) const {
    return part.Fit(source, {columns, rows});
}

QString CMatrixMediaEffect::Name() const {
    return file.isEmpty() ? QStringLiteral("Media") : QFileInfo(file).fileName();
}

void CMatrixMediaEffect::ReadXml(CEffectsFile &xml) {
    CMatrixColorEffect::ReadXml(xml);
    kind = Picture;
    xml.ReadInt("VNEMediaType", kind);
    // Depends on the kind, which therefore has to be read first.
    xml.ReadMediaPath("VNEFile", file, kind != Sequence);
    part.ReadXml(xml);
    if (kind != Sequence || !xml.SelectElement("VNEParams")) {
        return;
    }
    for (int i = 0; xml.SelectElement("VNEPixmap", i); ++i) {
        QByteArray data;
        xml.ReadData("VNEData", data);
        pictures.append(QImage::fromData(data));
        xml.SelectElement("..");
    }
    xml.SelectElement("..");
}

void CMatrixMediaEffect::WriteXml(CEffectsFile &xml) const {
    CMatrixColorEffect::WriteXml(xml);
    xml.WriteInt("VNEMediaType", kind);
    xml.WriteString("VNEFile", file);
    part.WriteXml(xml);
    if (kind != Sequence || pictures.isEmpty()) {
        return;
    }
    xml.AddEffectElement("VNEParams", pictures.size());
    for (const QImage &picture : pictures) {
        QBuffer data;
        // On reading, fromData is given no format and recognises BMP by its header.
        picture.save(&data, "BMP");
        xml.AddEffectParam("VNEPixmap");
        xml.WriteData("VNEData", data.data());
    }
    xml.SelectEffect();
}
