/*
 * Plays a video file on a matrix by handing out the current frame on request: GetFrameImage fits
 * the picture and ColorOf turns a pixel into levels. When the video ends, the handler set up in
 * Connect starts it again or calls onFinished.
 */
#include "tarvik/effects/kinds/matrix_video_effect.h"

#include <QtCore/QFileInfo>

#include "tarvik/document/effects_file.h"

CMatrixVideoEffect::CMatrixVideoEffect(int frameTime) : CMatrixColorEffect(EffectType::MatrixVideo) {
    this->frameTime = frameTime;
    Connect();
}

CMatrixVideoEffect::CMatrixVideoEffect(const CMatrixVideoEffect &other)
    : CMatrixColorEffect(other),
      file(other.file),
      videoLength(other.videoLength),
      loops(other.loops),
      part(other.part) {
    // The other's connection watches the other's video and its handler holds the other's this, so
    // the copy needs one of its own.
    Connect();
}

void CMatrixVideoEffect::Connect() {
    // The handler looks up loops and onFinished when the video ends, so changes made during
    // playing count.
    QObject::connect(&video, &CAvVideoManager::finished, &video, [this] {
        if (loops) {
            video.Play();
        } else if (onFinished) {
            onFinished();
        }
    });
}

Rgbw CMatrixVideoEffect::ColorOf(QRgb pixel) const {
    // A saturation of 50 at an intensity of 50 gives 1.5 * 0.5 = 0.75, so 200 becomes 150. With
    // 100 for both the factor is 2, and 200 is cut to 255 instead of wrapping round in the quint8.
    const float factor = float(saturation + 100) / 100 * float(intensity) / 100;
    const auto scaled = [factor](int component) { return quint8(std::min(int(float(component) * factor), 255)); };
    return {scaled(qRed(pixel)), scaled(qGreen(pixel)), scaled(qBlue(pixel)), 0};
}

QImage CMatrixVideoEffect::GetFrameImage() {
    return part.Fit(video.GetFrame(), {columns, rows});
}

QString CMatrixVideoEffect::Name() const {
    return file.isEmpty() ? QStringLiteral("Video") : QFileInfo(file).fileName();
}

void CMatrixVideoEffect::ReadXml(CEffectsFile &xml) {
    CMatrixColorEffect::ReadXml(xml);
    xml.ReadMediaPath("VNEFile", file);
    xml.ReadInt("VNEVideoLen", videoLength);
    xml.ReadBool("VNELoop", loops);
    part.ReadXml(xml);
}

void CMatrixVideoEffect::WriteXml(CEffectsFile &xml) const {
    CMatrixColorEffect::WriteXml(xml);
    xml.WriteString("VNEFile", file);
    xml.WriteInt("VNEVideoLen", videoLength);
    xml.WriteBool("VNELoop", loops);
    part.WriteXml(xml);
}
