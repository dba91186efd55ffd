#pragma once

#include <QByteArray>
#include <QString>
#include <ostream>

// Every test file sees these, so that a failing comparison shows texts instead of lists of characters.
inline void PrintTo(const QString &text, std::ostream *out) {
    *out << '"' << text.toStdString() << '"';
}
inline void PrintTo(const QByteArray &bytes, std::ostream *out) {
    *out << '"' << bytes.left(200).toPercentEncoding(" !#$&'()*+,/:;=?@[]<>{}\n\"").toStdString() << "\" ("
         << bytes.size() << " bytes)";
}
