#pragma once

#include <QPixmap>
#include <QString>

// Pictures that windows draw from files: of presets, and what users put on their buttons. Each is read once and kept
// while there is room. Paths are absolute or start at the program folder.

/// For a file that isn't there or is no picture, that of `spare`, or a null one.
QPixmap GetFilePicture(const QString &path, const QString &spare = {});
/// The same under a veil; transparent parts stay so.
QPixmap GetVeiledPicture(const QString &path, const QColor &veil);
/// Read the file anew next time; for one that the user has chosen again.
void ForgetPicture(const QString &path);
