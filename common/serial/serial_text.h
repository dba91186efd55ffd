#pragma once

#include <QByteArray>
#include <QStringList>

/// Puts together what the reads of a serial port have cut. A text ends at its line end, at a zero byte, or when the
/// port pauses.
class CSerialText {
public:
    /// The texts that these bytes end, without their ends.
    QStringList Take(const QByteArray &bytes);
    /// After a pause: the text that has waited for its end, or an empty one.
    QString TakeRest();
    bool IsWaiting() const { return !begun.isEmpty(); }

private:
    QByteArray begun;
};
