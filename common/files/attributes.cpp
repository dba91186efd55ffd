/*
 * Holds the longer conversions between a record's members and the attributes of a CVNFile. The
 * reader takes each value into a local variable and assigns it only when it was found and fits, so
 * defaults set beforehand survive. Rows of numbers have a pair of functions of their own.
 */
#include "common/files/attributes.h"

#include <QtCore/QStringList>

#include "common/files/attribute_text.h"

void AttributeReader::operator()(const char *name, Rgbw &value) const {
    quint8 parts[4] = {};
    if (file.ReadByteValues(name, parts, 4)) {
        value = {parts[0], parts[1], parts[2], parts[3]};
    }
}

void AttributeReader::operator()(const char *name, int &value, int low, int high) const {
    int number = 0;
    // Both limits are allowed values. Enums and times are read through here too.
    if (file.ReadInt(name, number) && number >= low && number <= high) {
        value = number;
    }
}

void AttributeReader::operator()(const char *name, qint16 &value) const {
    qint16 number = 0;
    if (file.ReadInt16(name, number) && number >= 0) {
        value = number;
    }
}

void AttributeWriter::operator()(const char *name, const QColor &value) const {
    if (value.isValid()) {
        file.WriteColor(name, value);
    }
}

void AttributeWriter::operator()(const char *name, const Rgbw &value) const {
    const quint8 parts[] = {value.red, value.green, value.blue, value.white};
    file.WriteByteValues(name, parts, 4);
}

void AttributeWriter::Optional(const char *name, const QString &value) const {
    if (!value.isEmpty()) {
        file.WriteString(name, value);
    }
}

void WriteIntRows(CVNFile &file, const char *name, const IntRows &rows) {
    if (rows.empty()) {
        return;
    }
    // The rows {1, 2} and {3} become "1;2|3".
    QByteArray text;
    for (const QVector<int> &row : rows) {
        if (!text.isEmpty()) {
            text += '|';
        }
        for (int i = 0; i < row.size(); ++i) {
            if (i > 0) {
                text += ';';
            }
            text += QByteArray::number(row[i]);
        }
    }
    file.WriteString(name, QString::fromLatin1(text));
}

bool ReadIntRows(const CVNFile &file, const char *name, IntRows &rows) {
    QString text;
    if (!file.ReadString(name, text)) {
        return false;
    }
    // Emptied only now, so that a missing attribute leaves the rows alone.
    rows.clear();
    const QByteArray bytes = text.toLatin1();
    for (const QByteArray &part : bytes.split('|')) {
        // The reference holds only until the next emplace_back, which comes after this row is
        // filled.
        QVector<int> &row = rows.emplace_back();
        for (const QByteArray &number : part.split(';')) {
            // An empty, damaged or too large number becomes 0 and keeps its place: "1;x;3" gives
            // 1, 0, 3.
            row.append(int(TextToNumber(TextOf(number), -kLargestNumber, kLargestNumber)));
        }
    }
    return true;
}
