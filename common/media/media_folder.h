#pragma once

#include <QString>

/// The path itself when the file is there. Shows from another computer find their files in "Media" of the program
/// folder, which is the current one: then that path, absolute. Empty when the file is in neither place. Any thread.
QString FindMediaFile(const QString &path);
