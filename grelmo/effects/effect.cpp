#include "grelmo/effects/effect.h"

#include "grelmo/effects/blend_modes.h"
#include "grelmo/project/file/project_xml.h"

void CEffect::Init(const EffectArea &area) {
    width = std::max(0, area.size.width());
    height = std::max(0, area.size.height());
    pixelCount = width * height;
    image = QImage(width, height, kImageFormat);
    image.fill(0);
}

void CEffect::Load(CProjectXml &file) {
    file.ReadString("VNName", name);
    int number = 0;
    if (file.ReadInt("VNBeatMode", number) && number >= 0 && number <= int(BeatMode::FullFadeOnBeat)) {
        beatMode = BeatMode(number);
    }
    if (file.ReadInt("VNMode", number) &&
        (number == QPainter::CompositionMode_SourceOver || GetBlendModeRow(number) >= 0)) {
        blendMode = QPainter::CompositionMode(number);
    }
}

void CEffect::Save(CProjectXml &file) const {
    file.AddElement("VNEffect");
    file.WriteInt("Type", int(type));
    file.WriteString("VNName", name);
    file.WriteInt("VNBeatMode", int(beatMode));
    file.WriteInt("VNMode", blendMode);
}
