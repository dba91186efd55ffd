#pragma once

#include <QString>

#include "tools/pictures/library/shared_pictures.h"

constexpr char kIconTable[] = "resources/tarvik/icons.txt";

// What isn't a strip of icons. Folders end with "/".

/// With a scale of 2 for fine screens.
void DrawButtons(int skin, int scale, const QString &folder);
void DrawSliders(int skin, int scale, const QString &folder);
void DrawDirections(int skin, const QString &folder);
/// The tiles with two or four arrows that all skins share.
void DrawDirectionTiles(const QString &folder);
void DrawFixtures(int skin, const QString &folder);
void DrawSkinPictures(int skin, const QString &folder);

void DrawCommonPictures(const QString &folder);
void DrawBranding(const QString &folder);
void DrawHelp(const QString &folder);

// Beside the program, in "System/".
void DrawPresets(const QString &folder);
void DrawGobos(const QString &folder);
void DrawObjects(const QString &folder);
void DrawGifLibrary(const QString &folder);
/// An animation and a picture for a user to begin with.
void DrawMedia(const QString &folder);
