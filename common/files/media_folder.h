#pragma once

#include <QString>

/// Where a picture, a sound or a video is now. Shows from another computer name places that only that one has: their
/// files lie beside the show (in `showFolder`, if it isn't empty), in the folders that came along with it, in "Media"
/// there or in that of the program folder, which is the current one; what came with the program lies in its "System".
/// Empty when the file is nowhere. Any thread.
QString FindMediaFile(const QString &path, const QString &showFolder = {});
