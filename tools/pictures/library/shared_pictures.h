#pragma once

#include <QString>

struct Inks;

// Pictures with files of their own that desk and mapper both have. Folders end with "/".

/// A picture with a file of its own, by its path without ".png".
struct NamedPicture {
    const char *name;
    const char *words;
};

/// For dark grounds.
void SaveWords(const QString &path, int width, int height, const QString &words);

/// Keys and digits of interfaces, point cursors, sound levels, film holes, the dragged tab and the warning.
void DrawSharedPictures(const QString &folder);
/// Hue runs counter-clockwise from the right, saturation outwards.
void DrawColorWheel(const QString &path, int size);
/// Channel types, 96 pixels.
void DrawChannelPictures(const QString &folder, const Inks &inks);
void DrawPlugAnimations(const QString &folder);
