/*
 * Plays the boot code of an interface: it checks length and sum of a frame, then acts on the
 * command byte behind them. A download sets address and size, pages fill the image up to that
 * size, and the start command accepts it only when it is complete.
 */
#include "tests/standin/boot_loader.h"

#include <QtEndian>

namespace {

constexpr char kYes = char(0xCC);
constexpr char kNo = 0x33;
constexpr int kFrameHead = 4;
constexpr int kPageBytes = 512;

}  // namespace

QByteArray CBootLoader::Take(const QByteArray &frame, QStringList &complaints) {
    const auto *head = reinterpret_cast<const uchar *>(frame.constData());
    const QByteArray data = frame.mid(kFrameHead);
    quint16 sum = 0;
    for (const char byte : data) {
        sum = quint16(sum + quint8(byte));
    }
    // The test for empty data comes first because it also catches frames of less than four bytes,
    // whose head can't be read. The length counts the head, the sum doesn't: command 0x26 alone
    // travels as 00 05 00 26 26.
    if (data.isEmpty() || qFromBigEndian<quint16>(head) != frame.size() || qFromBigEndian<quint16>(head + 2) != sum) {
        complaints << "boot code: broken frame";
        return QByteArray(1, kNo);
    }
    switch (data[0]) {
        case 0x21:
            return StartDownload(data, complaints);
        case 0x24:
            return TakePage(data.mid(1), complaints);
        case 0x25:
            hasFirmware = announced >= 0 && image.size() == announced;
            if (!hasFirmware) {
                complaints << "boot code: started without a whole image";
            }
            return {};
        case 0x26:
            return QByteArray(1, char(type));
        case 0x27:
            prepares++;
            return {};
        default:
            complaints << QString("boot code: unknown command %1").arg(quint8(data[0]));
            return QByteArray(1, kNo);
    }
}

QByteArray CBootLoader::StartDownload(const QByteArray &data, QStringList &complaints) {
    if (data.size() != 9) {
        complaints << "boot code: download without address and size";
        return QByteArray(1, kNo);
    }
    address = qFromBigEndian<quint32>(data.constData() + 1);
    announced = qFromBigEndian<qint32>(data.constData() + 5);
    image.clear();
    return QByteArray(1, kYes);
}

QByteArray CBootLoader::TakePage(const QByteArray &page, QStringList &complaints) {
    // Only the page that completes the image may be short: 1000 announced bytes arrive as 512 and
    // 488. Before a download `announced` is -1, and each page is refused.
    const bool isLast = image.size() + page.size() == announced;
    if (announced < 0 || image.size() + page.size() > announced || page.size() > kPageBytes ||
        (page.size() < kPageBytes && !isLast)) {
        complaints
            << QString("boot code: page of %1 bytes after %2 of %3").arg(page.size()).arg(image.size()).arg(announced);
        return QByteArray(1, kNo);
    }
    image += page;
    return QByteArray(1, kYes);
}
