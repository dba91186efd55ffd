#include "common/base/safe_file.h"

#include <fcntl.h>
#include <unistd.h>
#include <zlib.h>

#include <QFileInfo>
#include <QSaveFile>
#include <QThreadPool>
#include <QtEndian>
#include <algorithm>

namespace {

constexpr int kLengthBytes = 4;
constexpr qint64 kLargestArray = 0x7fffff00;
constexpr int kLongestSyncMs = 60'000;

/// Unpacks at most `limit` bytes. `complete` says whether the stream has to end within them.
std::optional<QByteArray> Inflate(const QByteArray &packed, qint64 limit, bool complete) {
    if (packed.size() < kLengthBytes) {
        return {};
    }
    const qint64 declared = qFromBigEndian<quint32>(packed.constData());
    const qint64 streamLength = packed.size() - kLengthBytes;
    if (streamLength == 0) {
        return declared == 0 ? std::optional<QByteArray>(QByteArray()) : std::nullopt;
    }
    // One byte more than allowed shows whether the stream goes on.
    const qint64 most = std::min(limit, kLargestArray) + (complete ? 1 : 0);

    z_stream stream = {};
    stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(packed.constData())) + kLengthBytes;
    stream.avail_in = uInt(streamLength);
    if (inflateInit(&stream) != Z_OK) {
        return {};
    }
    QByteArray data(int(std::clamp<qint64>(std::min(declared + 1, streamLength * kHighestPackRatio), 1, most)),
                    Qt::Uninitialized);
    int result = Z_OK;
    while (result == Z_OK) {
        if (qint64(stream.total_out) == data.size()) {
            if (data.size() == most) {
                break;
            }
            data.resize(int(std::min<qint64>(qint64(data.size()) * 2, most)));
        }
        stream.next_out = reinterpret_cast<Bytef *>(data.data()) + stream.total_out;
        stream.avail_out = uInt(data.size() - stream.total_out);
        result = inflate(&stream, Z_NO_FLUSH);
    }
    const qint64 length = qint64(stream.total_out);
    inflateEnd(&stream);

    const bool whole = result == Z_STREAM_END && length <= limit;
    const bool enough = !complete && result == Z_OK && length == most;
    if (!whole && !enough) {
        return {};
    }
    data.resize(int(length));
    return data;
}

/// The program ends once the disks have what it has saved, unless one hangs.
struct SyncThreads {
    ~SyncThreads() { pool.waitForDone(kLongestSyncMs); }
    QThreadPool &pool = *new QThreadPool;  // stays: its own end would wait for ever
};

/// Else a stick that is pulled a moment later still has the old file under this name. On many sticks the name finds the
/// new content only once the file is synced again, too. Nobody waits for it, since a disk may be slow.
void SyncName(const QString &path) {
    const QFileInfo file(path);
    const QByteArrayList places{QFile::encodeName(file.canonicalFilePath()), QFile::encodeName(file.canonicalPath())};
    static SyncThreads threads;
    threads.pool.start([places] {
        for (const QByteArray &place : places) {
            if (const int handle = open(place.constData(), O_RDONLY | O_CLOEXEC); handle >= 0) {
                fsync(handle);
                close(handle);
            }
        }
    });
}

}  // namespace

bool ReplaceFile(const QString &path, const std::function<bool(QIODevice &)> &write, QString *error) {
    QSaveFile file(path);
    QString reason;
    if (file.open(QIODevice::WriteOnly)) {
        // Committing flushes and syncs too, but goes on when that fails. Where the disk gets full on the way, only the
        // next try tells why.
        if (write(file) && (file.flush() || file.flush())) {
            if (fsync(file.handle()) != 0) {
                reason = qt_error_string();
            } else if (file.commit()) {
                SyncName(path);
                return true;
            }
        }
    }
    if (error) {
        *error = QStringLiteral("\"%1\" could not be written:\n%2")
                     .arg(path, reason.isEmpty() ? file.errorString() : reason);
    }
    return false;
}

bool ReplaceFile(const QString &path, const QByteArray &content, QString *error) {
    const auto write = [&content](QIODevice &file) {
        const qint64 written = file.write(content);
        return written == content.size() || file.write(content.mid(int(written))) == content.size() - written;
    };
    return ReplaceFile(path, write, error);
}

std::optional<QByteArray> Unpack(const QByteArray &packed, qint64 limit) {
    return Inflate(packed, limit, true);
}

std::optional<QByteArray> UnpackStart(const QByteArray &packed, qint64 count) {
    return Inflate(packed, count, false);
}
