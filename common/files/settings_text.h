#pragma once

#include <QDate>
#include <QPair>
#include <QRect>
#include <QString>
#include <QStringList>
#include <QVector>
#include <functional>
#include <optional>

// The settings files of the four programs: one "key=value" a line. A value is a text, a number, a flag or a list joined
// by one of the separators | ; # & ~, and lists can be nested with different ones. Which keys there are is each
// program's own affair.

enum class SettingsEncoding {
    Utf8,
    Locale,  ///< the platform's own encoding; a file with characters that it lacks is written as UTF-8 with a mark
};

/// Hands every line to `take`, in the order of the file: the key, and all that follows the first "=". Lines without a
/// key are skipped. False when the file can't be read.
bool ReadSettings(const QString &path, SettingsEncoding encoding,
                  const std::function<void(const QString &key, const QString &value)> &take);

/// Keys and their values in the order of the file.
using SettingsLines = QVector<QPair<QString, QString>>;

/// What the file holds then.
QByteArray SettingsBytes(SettingsEncoding encoding, const SettingsLines &lines);

/// Replaces the file only when all of it could be written; otherwise the old one stays and `error` says why.
bool WriteSettings(const QString &path, SettingsEncoding encoding, const SettingsLines &lines,
                   QString *error = nullptr);

/// What a user typed, as part of a value. Line ends are escaped, and those of the characters | ; # & ~ that stand in
/// `separators`: name all that join the value, such as "|;" for a name within a pair within a list. Any other text
/// stays as it is. Call it once for each text, before joining.
QString EscapeSetting(const QString &text, const char *separators = "");
/// The way back, after splitting. Texts that were written without escapes read as they stand.
QString UnescapeSetting(const QString &text);

/// A signed 32-bit decimal number; 0 for any other text.
int ToInt(const QString &text);
/// True for the number 1 alone.
bool ToFlag(const QString &text);
inline QString FlagText(bool flag) {
    return flag ? QStringLiteral("1") : QStringLiteral("0");
}

/// The elements of a list, empty ones included; nothing when there aren't exactly `count`.
std::optional<QStringList> Fields(const QString &text, QChar separator, int count);

/// "left;top;width;height"; the null rectangle is four zeros.
QString RectText(const QRect &rect);
std::optional<QRect> ToRect(const QString &text);

/// Numbers joined by ";".
QString IntListText(const QVector<int> &list);
QVector<int> ToIntList(const QString &text);

/// "dd.MM.yyyy"
QString DateText(const QDate &date);
QDate ToDate(const QString &text);
