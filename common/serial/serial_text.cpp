/*
 * Collects bytes until an end byte or the size limit. In "\r\n" the second byte finds nothing
 * waiting and gives no empty text.
 */
#include "common/serial/serial_text.h"

#include <utility>

namespace {

constexpr int kMostBytes = 4096;  // a device that never pauses

}  // namespace

QStringList CSerialText::Take(const QByteArray &bytes) {
    QStringList texts;
    for (const char byte : bytes) {
        const bool isEnd = byte == '\n' || byte == '\r' || byte == '\0';
        if (!isEnd) {
            begun += byte;
        }
        if ((isEnd && IsWaiting()) || begun.size() >= kMostBytes) {
            texts += TakeRest();
        }
    }
    return texts;
}

QString CSerialText::TakeRest() {
    // Decoding waits until here, so a UTF-8 character cut between two reads stays whole.
    return QString::fromUtf8(std::exchange(begun, {}));
}
