#pragma once

#include <QDate>
#include <QLocale>
#include <QTime>

// Dates and times as users read them. The digits are the same everywhere: Qt's own toString() takes the system's, which
// its fromString() and the files of another computer don't understand.

/// The habits of the chosen language; English before one is set.
QLocale TextLocale();

/// As the chosen language writes dates, each part in full: "05.04.2026".
QString ShownDate(const QDate &date);

/// "02m 05s 120", as tables show durations and take them back.
QString MinutesText(const QTime &time);
QTime ToMinutes(const QString &text);
