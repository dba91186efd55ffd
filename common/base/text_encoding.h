#pragma once

#include <QString>
#include <QStringList>

class QTextCodec;

/// The text of a file. A byte-order mark at its start decides the encoding and isn't part of the text; without one the
/// given codec does.
QString DecodeText(const QByteArray &bytes, const QTextCodec *codec);

/// The lines of a text without their ends, whichever system wrote them.
QStringList TextLines(const QString &text);

/// UTF-8 for a field that holds so many bytes, cut between characters.
QByteArray CutUtf8(const QString &text, int mostBytes);
