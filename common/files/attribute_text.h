#pragma once

#include <QByteArray>
#include <QColor>
#include <QRect>
#include <QVector>
#include <optional>
#include <string_view>

// The text forms of numbers, lists, flags and data in the attributes of a CVNFile. The texts hold ASCII characters
// only; who has a QString passes it through TextOf. CVNFile offers all of them as typed attributes too, without the
// detour.

/// A decimal number with an optional sign and blanks around it; 0 for any other text and outside of the limits.
qint64 TextToNumber(std::string_view text, qint64 lowest = INT32_MIN, qint64 highest = INT32_MAX);

/// Nothing for numbers that no screen or picture has, and whose sums would overflow.
std::optional<QRect> StoredRect(int left, int top, int width, int height);

/// red + 256 x green + 65536 x blue; the way back gives an opaque colour.
int ColorToInt(const QColor &color);
QColor IntToColor(int value);

/// "4|-1|12"; an empty text reads as a list with one 0, as any empty part does.
QByteArray IntListToText(const QVector<int> &list);
QVector<int> TextToIntList(std::string_view text);

/// Three digits for each byte, nothing between them; one or two digits left at the end are ignored.
QByteArray BytesToDecimalText(const QByteArray &bytes);
QByteArray DecimalTextToBytes(std::string_view text);

/// One character for each flag. Reading ends at the shorter of text and `count`; the flags behind stay as they are.
QByteArray FlagsToBitString(const quint8 *flags, int count);
void BitStringToFlags(std::string_view text, quint8 *flags, int count);
QByteArray BoolListToBitString(const QVector<bool> &list);
QVector<bool> BitStringToBoolList(std::string_view text);

/// Data packed by `qCompress`, in hexadecimal digits.
QByteArray CompressToText(const QByteArray &data);

/// The data of hexadecimal digits; all other characters are skipped.
QByteArray HexToData(std::string_view text);

/// A view on a byte array, for the functions above.
inline std::string_view TextOf(const QByteArray &text) {
    return {text.constData(), size_t(text.size())};
}
