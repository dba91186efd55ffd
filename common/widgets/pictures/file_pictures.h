#pragma once

#include <QPixmap>
#include <QString>

class QPainter;

// Pictures that windows draw from files: of presets, and what users put on their buttons. Each is read once and kept
// while there is room. Paths are absolute or start at the program folder.

/// For a file that isn't there or is no picture, that of `spare`, or a null one.
QPixmap GetFilePicture(const QString &path, const QString &spare = {});
/// For what users choose, which may be photos of any size: a worker reads it, and it's null until the painter's widget
/// is painted again. With the size of the place that it's going to fill, it has no more pixels than that needs.
QPixmap GetPhoto(const QPainter &painter, const QString &path, const QSize &place = {},
                 Qt::AspectRatioMode mode = Qt::IgnoreAspectRatio);
/// The same under a veil; transparent parts stay so.
QPixmap GetVeiledPicture(QPixmap picture, const QColor &veil);
/// Read the file anew next time; for one that the user has chosen again.
void ForgetPicture(const QString &path);
