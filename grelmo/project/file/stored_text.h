#pragma once

#include <QByteArray>
#include <functional>

class CProjectXml;

/// What a file would say of a part of the project. An editor compares it to know whether anything has changed. `write`
/// gets an empty document.
QByteArray StoredText(const std::function<void(CProjectXml &)> &write);
