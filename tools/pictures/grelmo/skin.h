#pragma once

#include <QString>

// What the mapper's windows show. Folders end with "/".

/// The strips of resources/grelmo/icons.txt, pads and sliders.
void DrawSkin(const QString &folder);
void DrawCommonPictures(const QString &folder);
void DrawBranding(const QString &folder);
void DrawHelp(const QString &folder);
