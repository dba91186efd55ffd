/*
 * Skin 1 takes the light value, 3 the night one and any other the dark one, so 2 and 4 share
 * theirs.
 */
#include "tarvik/widgets/skin_colors.h"

QColor GetSkinColor(int skin, SkinColor name) {
    const auto &[light, dark, night] = kSkinColorValues[int(name)];
    return QColor(skin == 1 ? light : skin == 3 ? night : dark);
}
