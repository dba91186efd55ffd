#pragma once

#include <QStringList>
#include <QVector>

class QFont;

/// Breaks a text into lines of these widths; the last one ends with dots when there is more.
QStringList BreakText(const QString &text, const QFont &font, const QVector<int> &widths);
