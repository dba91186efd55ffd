#pragma once

#include <QIODevice>
#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

/// A file that the GUI thread fills and a thread of its own writes, so that a slow card holds nobody up. It takes the
/// place of an older file only when all of it has reached the card.
class CSaFileStream : public QIODevice {
public:
    /// The error is empty when the file is written. `done` comes once, from the event loop, and at once when something
    /// fails.
    using Done = std::function<void(const QString &error)>;

    /// The file is complete when it has got `size` bytes. With `removesOld` the older file makes room for it.
    CSaFileStream(const QString &path, qint64 size, bool removesOld, Done done);
    ~CSaFileStream() override;

    /// Whoever goes on writing then fills the memory.
    bool IsCongested() const;
    static bool HasRoomOnlyInPlaceOf(const QString &path, qint64 size);
    void Abort();

    bool isSequential() const override { return true; }

protected:
    qint64 readData(char *, qint64) override { return -1; }
    qint64 writeData(const char *data, qint64 length) override;

private:
    QString WriteFile(const QString &path, qint64 size, const QString &noRoom);
    QByteArray TakePending();

    mutable std::mutex lock;
    std::condition_variable hasNews;
    QByteArray pending;
    bool isAborted = false;
    std::thread thread;  ///< last, as it uses all others
};
