#pragma once

#include <QByteArray>

// The character rules of the JSON text that JsonNode writes and reads. The texts are bytes; a byte above 0x7E is
// escaped by itself, so a name in UTF-8 is handed over unescaped when the reader is to see the character.

/// What stands for an escaped quote while JsonNode takes a text apart, so that no quote in a string seems to end it.
constexpr char kJsonQuote = 1;

/// Appends the text, escaped when the flag is set.
void JsonEscapeString(const QByteArray &text, bool escape, QByteArray &output);
/// \u00 and the byte as two upper-case digits.
QByteArray JsonHexEscape(quint8 byte);

/// Appends the byte that an escape stands for. `cursor` is on the byte after the backslash and is left on the last byte
/// of the escape.
void JsonUnescapeChar(const char *&cursor, const char *end, QByteArray &output);
/// The value of two hexadecimal digits; `cursor` is left on the second.
quint8 JsonHexByte(const char *&cursor);

/// The position of the next comma or colon that stands outside of strings, brackets and braces; -1 when there is none.
int JsonFindNextComma(const QByteArray &text, int start);
int JsonFindNextColon(const QByteArray &text, int start);
