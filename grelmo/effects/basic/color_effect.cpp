#include "grelmo/effects/basic/color_effect.h"

#include "grelmo/project/file/project_xml.h"

namespace {

constexpr int kIconSide = 10;

QColor OrBlack(const QColor &color) {
    return color.isValid() ? color : QColor(Qt::black);
}

}  // namespace

EffectIcon CColorEffect::Icon() const {
    return ColorIcon(color);
}

void CColorEffect::InitName() {
    if (name.isEmpty()) {
        name = QStringLiteral("Color");
    }
}

void CColorEffect::Init(const EffectArea &area) {
    CEffect::Init(area);
    FillImage();
}

void CColorEffect::Load(CProjectXml &file) {
    CEffect::Load(file);
    file.ReadColor("VNEColor", color);
}

void CColorEffect::Save(CProjectXml &file) const {
    CEffect::Save(file);
    file.WriteColor("VNEColor", color);
}

void CColorEffect::FillImage() {
    image.fill(OrBlack(color));
}

EffectIcon ColorIcon(const QColor &color) {
    QImage square(kIconSide, kIconSide, kImageFormat);
    square.fill(OrBlack(color));
    return EffectIcon(square);
}
