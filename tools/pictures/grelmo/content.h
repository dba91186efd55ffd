#pragma once

#include <QString>

// What effects and selections are made with. Folders end with "/".

/// White on transparent, touching all four edges.
void DrawShapes(const QString &folder);
/// Light on transparent; the effect tints them.
void DrawSprites(const QString &folder);
void DrawBroadcastIcon(const QString &path);
void DrawAnimations(const QString &folder);
