#pragma once

#include <QImage>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>

/// Writes pictures into a video file, on a thread of its own: MPEG-4 in the container that the name's suffix asks for,
/// else AVI. All calls come from one thread.
class CRecordManager {
public:
    CRecordManager();
    /// Waits until the file is whole.
    ~CRecordManager();

    /// False, with an error, when the file can't be written.
    bool Start(const QString &file, QSize size, int framesPerSecond);
    /// Never waits: a picture for which the encoder has no time is dropped, and the one before it stays longer. It is
    /// scaled to fit, keeping its proportions. Frames count from 0 and may leave gaps.
    void WriteFrame(const QImage &image, qint64 frame);
    /// The file is finished in the background.
    void Stop();
    /// Also false once writing has failed.
    bool IsRecording() const;
    /// What went wrong since the last call; empty for nothing.
    QString TakeError();

private:
    class CEncoder;

    void Run(CEncoder &encoder);
    void Join();

    mutable std::mutex mutex;
    std::condition_variable changed;
    std::deque<std::pair<QImage, qint64>> waiting;
    bool isRecording = false;
    QString error;
    std::thread thread;
};
