#pragma once

#include <QString>

/// Writes an executable script for each key that a second start of the program can press, so that an icon on the
/// desktop fires a trigger. Makes the folder. False when one of them couldn't be written.
bool WriteShortcutScripts(const QString &folder, const QString &program);
