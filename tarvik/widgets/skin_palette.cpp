/*
 * Builds the colours anew for the skin that is current at the call, so a set taken earlier doesn't
 * follow a later Load().
 */
#include "tarvik/widgets/skin_palette.h"

#include "tarvik/widgets/skin_manager.h"

NewColors GetNewColors() {
    NewColors colors;
    colors.scene = colors.group = CSkinManager::Color(52);
    colors.button = CSkinManager::Color(53);
    colors.channel = CSkinManager::Color(22);
    const int skin = CSkinManager::Skin();
    colors.groupView = skin == 2 ? QColor(160, 160, 160) : skin == 3 ? QColor(20, 20, 20) : QColor(Qt::white);
    return colors;
}
