/*
 * Shows a still picture as soon as a worker has read it. LoadFile takes hold of the source and
 * then sets isWaiting; Play polls until the content is there, paints it once and has nothing more
 * to do. As isWaiting is set only after the source, it also guards the pointer in Play.
 */
#include "grelmo/effects/pictures/picture_effect.h"

#include "grelmo/effects/pictures/picture_file.h"
#include "grelmo/project/file/project_xml.h"

EffectIcon CPictureEffect::Icon() const {
    return EffectIcon(CPictureFile::Icon(file));
}

void CPictureEffect::InitName() {
    if (name.isEmpty()) {
        name = QStringLiteral("Picture");
    }
}

void CPictureEffect::Init(const EffectArea &area) {
    CEffect::Init(area);
    LoadFile();
}

void CPictureEffect::SetFile(const QString &path) {
    file = path;
    // Has to come before LoadFile, which would otherwise get the pictures that are already held.
    CPictureFile::ReadAnew(file);
    LoadFile();
}

void CPictureEffect::LoadFile() {
    source = CPictureFile::Still(file);
    isWaiting = true;
    Play(0);
}

void CPictureEffect::Play(int /*elapsedMs*/) {
    const CPictureFile::Content *content = isWaiting ? source->Get() : nullptr;
    if (!content) {
        return;
    }
    isWaiting = false;
    file = content->path;
    if (!content->frames.empty()) {
        part.Sample(content->frames.front(), image);
    }
}

bool CPictureEffect::FetchPicture() {
    Play(0);
    return !isWaiting;
}

void CPictureEffect::Load(CProjectXml &xml) {
    CEffect::Load(xml);
    xml.ReadMediaPath("VNEFile", file);
    part.ReadXml(xml);
}

void CPictureEffect::Save(CProjectXml &xml) const {
    CEffect::Save(xml);
    xml.WriteString("VNEFile", file);
    part.WriteXml(xml);
}
