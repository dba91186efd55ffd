/*
 * Runs a decoder on the thread and hands its pictures to the calling thread through fields under
 * one mutex. Calls only set what is wanted; run() then takes one step at a time: swap the file,
 * find the picture at the clock's position, read the next one, or wait until it's due. The slow
 * decoder work is done with the mutex released, so a step checks afterwards what was asked for
 * meanwhile. A picture is left in shown, announced by a signal and fetched with TakePicture.
 */
#include "common/media/players/video_thread.h"

CVideoThread::~CVideoThread() {
    {
        const std::lock_guard guard(mutex);
        // Set under the mutex, so that the loop can't miss it between its check and its wait.
        leaving = true;
    }
    changed.notify_all();
    // The thread uses the members until run() returns, so they may not be destroyed before.
    wait();
}

CVideoThread::Opened CVideoThread::OpenFile(const QString &file) {
    Opened opened{std::make_unique<CVideoDecoder>(), {}};
    if (!opened.decoder->Open(file, opened.first)) {
        opened.decoder.reset();
    }
    return opened;
}

bool CVideoThread::Prepare(const QString &file) {
    return ahead.Prepare(file, [file] { return OpenFile(file); });
}

bool CVideoThread::Open(const QString &file, VideoPicture &first, int &durationMs) {
    Opened opened = ahead.Take(file, [&file] { return OpenFile(file); });
    if (!opened.decoder) {
        Close();
        return false;
    }
    first = opened.first;
    durationMs = opened.decoder->GetDuration();
    TakeFile(std::move(opened.decoder));
    if (!isRunning()) {
        start();
    }
    return true;
}

void CVideoThread::Close() {
    TakeFile(nullptr);
}

void CVideoThread::OpenLater(const QString &file) {
    TakeFile(nullptr, file);
    if (!isRunning()) {
        start();
    }
}

bool CVideoThread::TakeOpened(QImage &first, int &durationMs) {
    const std::lock_guard guard(mutex);
    // Null when it was taken already or when TakeFile dropped it, so a late opened() finds
    // nothing.
    if (openedFirst.isNull()) {
        return false;
    }
    first = std::exchange(openedFirst, QImage());
    durationMs = openedDuration;
    return true;
}

// Gives the thread an open decoder, or a name to open itself; with neither, the old file is just
// closed. Rest locks the mutex too, so it has to be called before the lock here.
void CVideoThread::TakeFile(std::unique_ptr<CVideoDecoder> decoder, const QString &name) {
    Rest();
    const std::lock_guard guard(mutex);
    newFile = std::move(decoder);
    newName = name;
    openedFirst = QImage();
    fileChanged = true;
    changed.notify_all();
}

void CVideoThread::Begin(const CMediaClock &from, bool isShown) {
    const std::lock_guard guard(mutex);
    // The new number makes the loop search at the clock's position before it reads on.
    ++wantedRun;
    clock = from;
    resting = false;
    reachedEnd = false;
    shown = QImage();
    firstIsShown = isShown;
    changed.notify_all();
}

void CVideoThread::Follow(const CMediaClock &from) {
    const std::lock_guard guard(mutex);
    clock = from;
    changed.notify_all();
}

void CVideoThread::Rest() {
    const std::lock_guard guard(mutex);
    ++wantedRun;
    ++rests;
    resting = true;
    reachedEnd = false;
    shown = QImage();
}

QImage CVideoThread::TakePicture() {
    const std::lock_guard guard(mutex);
    return std::exchange(shown, QImage());
}

bool CVideoThread::HasEnded() const {
    const std::lock_guard guard(mutex);
    return reachedEnd;
}

void CVideoThread::run() {
    std::unique_ptr<CVideoDecoder> decoder;
    Lock lock(mutex);
    while (!leaving) {
        // Comes before the check for resting, because TakeFile leaves the thread at rest and the
        // file would never be swapped.
        if (fileChanged) {
            SwapFile(lock, decoder);
        } else if (resting || !decoder) {
            changed.wait(lock);
        } else if (begunRun != wantedRun) {
            FindPicture(lock, *decoder);
        } else if (!hasNext && !isRead) {
            ReadPicture(lock, *decoder);
        } else if (!clock.IsRunning()) {
            changed.wait(lock);
        } else {
            ShowInTime(lock, *decoder);
        }
    }
}

void CVideoThread::SwapFile(Lock &lock, std::unique_ptr<CVideoDecoder> &decoder) {
    fileChanged = false;
    std::unique_ptr<CVideoDecoder> old = std::exchange(decoder, std::move(newFile));
    const QString name = newName;
    lock.unlock();
    next = {};
    // Destroyed while the mutex is free, so that closing a file doesn't hold up the callers.
    old.reset();
    VideoPicture first;
    if (!name.isEmpty()) {
        decoder = std::make_unique<CVideoDecoder>();
        if (!decoder->Open(name, first)) {
            decoder.reset();
        }
    }
    lock.lock();
    // If fileChanged is set again, another file was asked for during the opening; this result is
    // dropped and the next pass swaps once more.
    if (decoder && !name.isEmpty() && !fileChanged) {
        openedFirst = first.image;
        openedDuration = decoder->GetDuration();
        // The mutex is held here, as with the other signals. Receivers on another thread get them
        // queued by Qt's automatic connection; a direct slot that calls back into this class would
        // lock up.
        emit opened();
    }
}

void CVideoThread::FindPicture(Lock &lock, CVideoDecoder &decoder) {
    // Copied before the mutex is released: if Begin is called during the search, begunRun stays
    // behind wantedRun and the loop searches again. An unchanged count of rests shows that the
    // picture is still wanted.
    const int run = wantedRun;
    const int restsBefore = rests;
    const double position = clock.Position();
    lock.unlock();
    hasNext = false;
    const bool found = decoder.Find(position, next);
    lock.lock();
    begunRun = run;
    isRead = !found;
    // Also when it was asked to go elsewhere meanwhile: who drags a slider wants to see where he is.
    if (found && rests == restsBefore && !firstIsShown) {
        Publish(next.image);
    }
    next = {};
}

void CVideoThread::ReadPicture(Lock &lock, CVideoDecoder &decoder) {
    const double now = clock.Position();
    lock.unlock();
    hasNext = decoder.Next(now, next);
    isRead = !hasNext;
    lock.lock();
}

void CVideoThread::ShowInTime(Lock &lock, const CVideoDecoder &decoder) {
    // After the last picture the end of the video is due, so that picture keeps its full time on
    // show.
    const double due = hasNext ? next.startMs : decoder.GetEnd();
    if (clock.Position() < due) {
        // The wait may end early because the clock was changed, so the loop looks at everything
        // afresh instead of showing the picture now.
        changed.wait_until(lock, clock.TimeOf(due));
        return;
    }
    if (hasNext) {
        Publish(next.image);
        next = {};
        hasNext = false;
        return;
    }
    resting = true;
    reachedEnd = true;
    emit ended();
}

void CVideoThread::Publish(const QImage &image) {
    // Pictures that aren't fetched in time replace one another: three in a row give one signal,
    // and TakePicture returns the third.
    const bool isAnnounced = !shown.isNull();
    shown = image;
    if (!isAnnounced) {
        emit pictureReady();
    }
}
