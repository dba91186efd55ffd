#include "tarvik/widgets/skin_palette.h"

#include "tarvik/widgets/skin_manager.h"

static constexpr int kGround = 2, kText = 8, kChosen = 15;  // colours of the skin

QPalette GetSkinPalette() {
    const QColor ground = CSkinManager::Color(kGround), text = CSkinManager::Color(kText);
    const bool isDark = ground.lightness() < 128;
    QColor faint = text;
    faint.setAlphaF(0.4);

    QPalette palette(ground);
    palette.setColor(QPalette::Base, isDark ? ground.darker(150) : ground.lighter(120));
    palette.setColor(QPalette::AlternateBase, ground);
    palette.setColor(QPalette::Highlight, CSkinManager::Color(kChosen));
    palette.setColor(QPalette::HighlightedText, isDark ? Qt::black : Qt::white);
    palette.setColor(QPalette::ToolTipBase, palette.color(QPalette::Base));
    palette.setColor(QPalette::PlaceholderText, faint);
    for (const QPalette::ColorRole role :
         {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::ToolTipText}) {
        palette.setColor(role, text);
        palette.setColor(QPalette::Disabled, role, faint);
    }
    return palette;
}

NewColors GetNewColors() {
    NewColors colors;
    colors.scene = colors.group = CSkinManager::Color(52);
    colors.button = CSkinManager::Color(53);
    colors.channel = CSkinManager::Color(22);
    const int skin = CSkinManager::Skin();
    colors.groupView = skin == 2 ? QColor(160, 160, 160) : skin == 3 ? QColor(20, 20, 20) : QColor(Qt::white);
    return colors;
}
