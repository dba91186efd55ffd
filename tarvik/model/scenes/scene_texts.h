#pragma once

#include <QtCore/QString>

class CScene;

// What tables and editors show of a scene.

/// "01h 02m 03s 004", or short "01:02:03:004".
QString FormatDuration(int ms, bool longForm);

/// A time from a time editor in milliseconds; hours don't count.
int EditorTime(const class QTime &time);

QString FadeTypeText(bool dynamic);
