#pragma once

#include <QPixmap>
#include <QString>

class CProfilePreset;

// Pictures that windows draw from files: of presets, and what users put on their buttons. Each is read once and kept
// while there is room. Paths are absolute or start at the program folder.

/// Null for a file that isn't there or is no picture.
QPixmap GetFilePicture(const QString &path);

/// The same under a veil in the colour of what is active.
QPixmap GetActivePicture(const QString &path);

/// Read the file anew next time; for one that the user has chosen again.
void ForgetPicture(const QString &path);

/// The swatch or the picture of a preset. Colours, and gobos and prisms that move, come in a square of `size`, others
/// as large as their file.
QPixmap GetPresetPixmap(const CProfilePreset &preset, int size);
