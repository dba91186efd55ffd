#include "tarvik/widgets/program_look.h"

#include <QApplication>
#include <QFont>
#include <QPalette>

#include "common/widgets/program/program_palette.h"
#include "tarvik/widgets/skin_colors.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

// The desk is laid out in pixels, so its font must not grow with the resolution of the screen.
constexpr double kPixelsInPoint = 96.0 / 72;

QPalette MakePalette(int skin) {
    // Red texts need a darker one than others.
    const QColor ground = GetSkinColor(skin, skin == 3 ? SkinColor::ButtonBottom : SkinColor::PanelLight);
    const QColor text = GetSkinColor(skin, SkinColor::Text);
    const QColor field =
        skin == 1 ? QColor(Qt::white) : GetSkinColor(skin, skin == 3 ? SkinColor::PanelDark : SkinColor::Panel);

    // Faint enough for texts that keep their colour on it, and for a frame in the full one.
    const QColor highlight = skin == 3 ? GetSkinColor(skin, SkinColor::Outline)
                                       : ColorBetween(GetSkinColor(skin, SkinColor::Current), field);
    return MakeProgramPalette(ground, text, field, highlight);
}

}  // namespace

void ApplyProgramLook(int skin) {
    QApplication::setPalette(MakePalette(skin));
    if (QApplication::font().pixelSize() < 0) {
        ApplyProgramFont({});
    }
}

void ApplyProgramFont(const CAppSettings::Font &chosen) {
    QFont font = QApplication::font();
    if (!chosen.family.isEmpty()) {
        font.setFamily(chosen.family);
    }
    font.setPixelSize(qRound((chosen.size > 0 ? chosen.size : CAppSettings::Font().size) * kPixelsInPoint));
    if (font != QApplication::font()) {
        QApplication::setFont(font);
    }
}

NewColors GetNewColors() {
    NewColors colors;
    colors.scene = colors.group = CSkinManager::Color(SkinColor::NewScene);
    colors.button = CSkinManager::Color(SkinColor::NewTriggerButton);
    colors.channel = CSkinManager::Color(SkinColor::NewCustomChannel);
    constexpr std::array<QRgb, 4> kPlans{0xFFFFFF, 0xA0A0A0, 0x141414, 0x2D2D2D};
    colors.groupView = kPlans[size_t(CSkinManager::Skin() - 1)];
    return colors;
}
