#pragma once

#include <QString>

class CSummerDates;

// The summer dates as a value of a settings file. A year without a valid start stays as it is.

void ReadValue(const QString &value, CSummerDates &dates);
QString ValueText(const CSummerDates &dates);
