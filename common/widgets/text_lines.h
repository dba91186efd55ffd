#pragma once

#include <QStringList>
#include <QVector>

class QFont;

/// Breaks a name into lines of these widths; the last one ends with dots when there is more.
QStringList BreakText(const QString &name, const QFont &font, const QVector<int> &widths);
