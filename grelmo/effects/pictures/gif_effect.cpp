/*
 * Plays an animated picture by the effect's own clock. LoadFile asks for the frames at the size of
 * the image, and HasFrames polls for them; the first call that finds them sets the period and
 * restarts. Play and Step must pass through HasFrames before they paint, since ShowFrame uses the
 * content without a check.
 */
#include "grelmo/effects/pictures/gif_effect.h"

#include <QtCore/QFileInfo>

#include "common/files/media_folder.h"
#include "grelmo/project/file/project_xml.h"

namespace {

constexpr float kFramesPerTick = 0.2f;

}  // namespace

EffectIcon CGifEffect::Icon() const {
    return EffectIcon(QImage(FindMediaFile(file)));
}

void CGifEffect::InitName() {
    if (name.isEmpty()) {
        name = QFileInfo(file).fileName();
    }
}

void CGifEffect::Init(const EffectArea &area) {
    C2DEffect::Init(area);
    LoadFile();
}

void CGifEffect::SetFile(const QString &path) {
    file = path;
    CPictureFile::ReadAnew(file);
    LoadFile();
}

void CGifEffect::LoadFile() {
    source = CPictureFile::Animation(file, image.size());
    // It pointed into the former source, which may be gone by now. Null also makes HasFrames begin
    // anew.
    content = nullptr;
    HasFrames();
}

bool CGifEffect::HasFrames() {
    if (source && !content && (content = source->Get())) {
        file = content->path;
        period = int(content->frames.size());
        Restart(true);
        ShowFrame(0);
    }
    return content && !content->frames.empty();
}

void CGifEffect::Play(int elapsedMs) {
    if (HasFrames()) {
        Advance(kFramesPerTick, elapsedMs);
        CatchUp();
        ShowFrame(Fraction());
    }
}

bool CGifEffect::FetchPicture() {
    HasFrames();
    // A file that can't be read counts as fetched too: its content arrives, only without frames.
    return !source || content;
}

void CGifEffect::Step() {
    if (HasFrames()) {
        StepForward();
        ShowFrame(0);
    }
}

void CGifEffect::ShowFrame(float fraction) {
    const std::vector<QImage> &frames = content->frames;
    if (frames.empty() || image.isNull()) {
        return;
    }
    QPainter painter(&image);
    painter.setCompositionMode(QPainter::CompositionMode_Source);
    painter.drawImage(image.rect(), frames[size_t(position) % frames.size()]);
    if (fraction > 0) {
        // Source mode mixes by opacity: 0.25 leaves three quarters of the current frame.
        painter.setOpacity(fraction);
        painter.drawImage(image.rect(), frames[size_t(position + 1) % frames.size()]);
    }
}

void CGifEffect::Load(CProjectXml &xml) {
    C2DEffect::Load(xml);
    xml.ReadMediaPath("VNEFile", file);
}

void CGifEffect::Save(CProjectXml &xml) const {
    C2DEffect::Save(xml);
    xml.WriteString("VNEFile", file);
}
