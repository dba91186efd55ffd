/*
 * Passes bytes from the writing side to a thread that puts them into the file. writeData appends
 * to pending under the lock and returns at once; TakePending hands the whole heap to WriteFile,
 * which stops at the promised size, on an abort or on a failed write. The result travels back as a
 * queued call.
 */
#include "common/windows/standalone/writing/sa_file_stream.h"

#include <QFileInfo>
#include <QStorageInfo>

#include "common/base/safe_file.h"
#include "common/base/texts.h"

namespace {

constexpr int kMostPendingBytes = 1 << 20;

}  // namespace

CSaFileStream::CSaFileStream(const QString &path, qint64 size, bool removesOld, Done done) {
    // Unbuffered lets each write reach writeData directly, so pending and IsCongested tell the
    // true amount.
    open(WriteOnly | Unbuffered);
    // The text is translated here, before the thread starts.
    thread = std::thread([=, noRoom = Translate(Text::NoRoomForFile), done = std::move(done)]() mutable {
        if (removesOld) {
            QFile::remove(path);
        }
        const QString error = WriteFile(path, size, noRoom);
        // The call is queued to the thread of this object, and Qt drops it if the object is
        // destroyed first.
        QMetaObject::invokeMethod(
            this, [done = std::move(done), error] { done(error); }, Qt::QueuedConnection);
    });
}

CSaFileStream::~CSaFileStream() {
    Abort();
    // Without the abort, join could wait forever for bytes that nobody sends.
    thread.join();
}

bool CSaFileStream::HasRoomOnlyInPlaceOf(const QString &path, qint64 size) {
    const QFileInfo old(path);
    const qint64 room = QStorageInfo(old.absolutePath()).bytesAvailable();
    // With 3 free, an old file of 6 and a need of 8, only removing the old one helps, as 3 + 6 >=
    // 8.
    return old.exists() && room < size && room + old.size() >= size;
}

bool CSaFileStream::IsCongested() const {
    const std::lock_guard guard(lock);
    return pending.size() > kMostPendingBytes;
}

void CSaFileStream::Abort() {
    const std::lock_guard guard(lock);
    isAborted = true;
    hasNews.notify_one();
}

qint64 CSaFileStream::writeData(const char *data, qint64 length) {
    const std::lock_guard guard(lock);
    pending.append(data, int(length));
    hasNews.notify_one();
    return length;
}

/// Waits for bytes; empty when it was aborted.
QByteArray CSaFileStream::TakePending() {
    std::unique_lock guard(lock);
    hasNews.wait(guard, [this] { return isAborted || !pending.isEmpty(); });
    return isAborted ? QByteArray() : std::exchange(pending, {});
}

QString CSaFileStream::WriteFile(const QString &path, qint64 size, const QString &noRoom) {
    const QStorageInfo card(QFileInfo(path).absolutePath());
    // A volume that reports no size is not checked.
    if (card.isValid() && card.bytesTotal() > 0 && card.bytesAvailable() < size) {
        return noRoom.arg('"' + path + '"', QString::number(size / 1024 + 1),
                          QString::number(card.bytesAvailable() / 1024));
    }
    const auto write = [this, size](QIODevice &file) {
        for (qint64 written = 0; written < size;) {
            const QByteArray bytes = TakePending();
            if (bytes.isEmpty() || file.write(bytes) != bytes.size()) {
                return false;
            }
            written += bytes.size();
        }
        return true;
    };
    QString error;
    ReplaceFile(path, write, &error);
    return error;
}
