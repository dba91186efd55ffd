/*
 * Decodes a looping video on a media worker and passes its pictures to the GUI thread. PictureAt
 * leaves a wanted time in CWork, whose Run takes it, decodes and stores a new picture in
 * `finished`, from where Take moves it to the feed. The mutex guards what both sides touch; the
 * decoder and its position are used by the worker alone.
 */
#include "grelmo/effects/pictures/video_feed.h"

#include <condition_variable>
#include <mutex>

#include "common/files/media_folder.h"
#include "common/media/files/video_decoder.h"
#include "grelmo/effects/pictures/media_workers.h"

/// The side of the worker. At most one runs at a time, for as long as a time is wanted.
class CVideoFeed::CWork : public std::enable_shared_from_this<CWork> {
public:
    explicit CWork(const QString &path) : path(path) {}

    void Want(const Time &time) {
        const std::lock_guard lock(mutex);
        // Replaces a time that the worker hasn't taken yet, so slow decoding skips times and
        // doesn't fall behind.
        wanted = time;
        if (!std::exchange(isRunning, true)) {
            // The job holds the work itself, so it may outlive the feed.
            RunOnMediaWorker([self = shared_from_this()] { self->Run(); });
        }
    }

    /// False while the worker is still busy.
    bool Take(QImage &image, QString &foundPath, int patienceMs) {
        std::unique_lock lock(mutex);
        hasEnded.wait_for(lock, std::chrono::milliseconds(patienceMs), [this] { return !isRunning; });
        // A finished picture is taken even while the worker is busy with the next time.
        if (!finished.isNull()) {
            image = std::exchange(finished, {});
            foundPath = path;
        }
        return !isRunning;
    }

private:
    void Run() {
        std::unique_lock lock(mutex);
        while (const std::optional<Time> time = std::exchange(wanted, std::nullopt)) {
            // Unlocked while it decodes, or Want and Take would block the GUI thread.
            lock.unlock();
            const bool isNew = Decode(*time);
            lock.lock();
            if (isNew) {
                finished = current.image;
            }
        }
        // Cleared under the same lock that found nothing wanted, so a time that comes later starts
        // a new run.
        isRunning = false;
        hasEnded.notify_all();
    }

    /// False when the picture stays.
    bool Decode(const Time &time) {
        const bool isFirst = !decoder;
        if (isFirst) {
            path = FindMediaFile(path);
            decoder.emplace();
            isOpen = !path.isEmpty() && decoder->Open(path, current);
        }
        // A file that didn't open isn't tried again, because `decoder` stays set.
        if (!isOpen) {
            return false;
        }
        const int duration = decoder->GetDuration();
        // With start 1000, stop 9000 and a file of 5000 ms the loop lasts 4000 ms, so 9500 played
        // ms lead to 1000 + 1500 = 2500.
        const qint64 loop = qint64(duration > 0 ? std::min(time.stopMs, duration) : time.stopMs) - time.startMs;
        const double position = double(time.startMs + (loop > 0 ? time.playedMs % loop : 0));
        // Nothing to decode while the current picture covers the position. The first time still
        // reports a new picture, the one from opening.
        if (position == lastPosition || (position >= current.startMs && position < decoder->GetEnd())) {
            return isFirst;
        }
        lastPosition = position;
        return decoder->Find(position, current);
    }

    std::mutex mutex;
    std::condition_variable hasEnded;
    std::optional<Time> wanted;
    QImage finished;
    bool isRunning = false;

    // The worker's own. The path doesn't change once there is a picture.
    QString path;
    std::optional<CVideoDecoder> decoder;
    VideoPicture current;
    double lastPosition = -1;
    bool isOpen = false;
};

CVideoFeed::CVideoFeed(const QString &path) : work(std::make_shared<CWork>(path)) {}

// The work lies in a shared box, so that the reset on the worker drops the feed's reference for
// all copies of the job.
CVideoFeed::~CVideoFeed() {
    // Closing a decoder waits for its threads.
    RunOnMediaWorker([last = std::make_shared<std::shared_ptr<CWork>>(std::move(work))] { last->reset(); });
}

const QImage &CVideoFeed::PictureAt(const Time &time, quint64 turn) {
    // An effect that joins late has a lower turn and gets the current picture without asking.
    if (turn > lastTurn) {
        lastTurn = turn;
        work->Want(time);
        work->Take(picture, foundPath, 0);
    }
    return picture;
}

std::optional<QImage> CVideoFeed::LastPicture(int patienceMs) {
    return work->Take(picture, foundPath, patienceMs) ? std::optional(picture) : std::nullopt;
}
