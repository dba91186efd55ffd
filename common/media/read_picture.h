#pragma once

#include <QImage>

/// A picture that the user has chosen: upright, as phones mean it. Null when it can't be read.
///
/// With the size of the place that it's going to fill, it has no more pixels than that needs, and comes much faster.
QImage ReadPicture(const QString &path, const QSize &place = {}, Qt::AspectRatioMode mode = Qt::IgnoreAspectRatio);
