#pragma once

#include <QPixmap>
#include <QString>

#include "common/widgets/pictures/file_pictures.h"

class CProfilePreset;

/// A picture under a veil in the colour of what is active.
QPixmap GetActivePicture(const QPixmap &picture);

/// A picture at another size, scaled smoothly and only once.
QPixmap GetFittedPicture(const QPixmap &picture, const QSize &size);

/// The swatch or the picture of a preset. Colours, and gobos and prisms that move, come in a square of `size`, others
/// as large as their file.
QPixmap GetPresetPixmap(const CProfilePreset &preset, int size);
