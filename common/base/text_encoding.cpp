#include "common/base/text_encoding.h"

#include <QTextCodec>

QString DecodeText(const QByteArray &bytes, const QTextCodec *codec) {
    const QTextCodec *const marked = QTextCodec::codecForUtfText(bytes, nullptr);
    const QString text = (marked ? marked : codec)->toUnicode(bytes);
    return marked && text.startsWith(QChar::ByteOrderMark) ? text.mid(1) : text;
}
