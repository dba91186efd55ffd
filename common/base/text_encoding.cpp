/*
 * Decodes file bytes, splits text into lines and cuts UTF-8 to a size.
 */
#include "common/base/text_encoding.h"

#include <QTextCodec>

QString DecodeText(const QByteArray &bytes, const QTextCodec *codec) {
    const QTextCodec *const marked = QTextCodec::codecForUtfText(bytes, nullptr);
    const QString text = (marked ? marked : codec)->toUnicode(bytes);
    return marked && text.startsWith(QChar::ByteOrderMark) ? text.mid(1) : text;
}

QStringList TextLines(const QString &text) {
    QStringList lines = text.split(QLatin1Char('\n'));
    for (QString &line : lines) {
        if (line.endsWith(QLatin1Char('\r'))) {
            line.chop(1);
        }
    }
    return lines;
}

QByteArray CutUtf8(const QString &text, int mostBytes) {
    QByteArray bytes = text.toUtf8();
    if (bytes.size() <= mostBytes) {
        return bytes;
    }
    // bytes.at(end) is the first byte to go; while it continues a character, the cut moves back to
    // that character's start. "aé" is 61 C3 A9: with room for 2 the cut moves from 2 to 1 and
    // leaves "a".
    int end = mostBytes;
    while (end > 0 && (bytes.at(end) & 0xC0) == 0x80) {
        end--;
    }
    bytes.truncate(end);
    return bytes;
}
