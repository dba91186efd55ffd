#pragma once

#include <QString>

class QTextCodec;

/// The text of a file. A byte-order mark at its start decides the encoding and isn't part of the text; without one the
/// given codec does.
QString DecodeText(const QByteArray &bytes, const QTextCodec *codec);
