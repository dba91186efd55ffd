/*
 * Two threads share one queue under one mutex: run() fills it from the decoder, PlayOutput()
 * drains it to the device at the pace of the clock. The calls from outside only change the shared
 * state and notify; the threads notice through fileChanged and the two run counters. Slow work
 * such as seeking, reading, opening the device and writing is done with the mutex released, so the
 * state has to be checked again after locking.
 */
#include "common/media/players/sound_thread.h"

#include <QDebug>
#include <chrono>

namespace {

/// How far decoding runs ahead, so that a slow disk isn't heard; less where it's open whether anything will play.
constexpr double kAheadMs = 10000;
constexpr double kPreparedMs = 1000;
constexpr std::chrono::milliseconds kFeedPeriod(10);
constexpr unsigned long kPatienceMs = 5000;

void Join(QThread &thread) {
    if (!thread.wait(kPatienceMs)) {
        qDebug("Sound thread deadlock detected!!!");
        // Waits without limit, since the thread still uses members that are about to be destroyed.
        thread.wait();
    }
}

/// Makes a decoder that delivers what the device takes; null when the file can't be played.
auto Opener(const QString &file, const QAudioDeviceInfo &device) {
    return [file, device]() -> std::unique_ptr<CSoundDecoder> {
        auto decoder = std::make_unique<CSoundDecoder>();
        if (decoder->Open(file) != CMediaFile::kOpened) {
            return nullptr;
        }
        const QAudioFormat offered = SupportedOutputFormat(device, decoder->GetFileFormat());
        // Otherwise the decoder keeps the output format it has.
        if (CSoundDecoder::CanDeliver(offered)) {
            decoder->SetOutputFormat(offered);
        }
        return decoder;
    };
}

}  // namespace

CSoundThread::CSoundThread(AudioOutputOpener opener) : openOutput(std::move(opener)) {}

CSoundThread::~CSoundThread() {
    {
        // Set under the mutex, so that a thread between its check and its wait can't miss the
        // notification.
        const std::lock_guard guard(mutex);
        leaving = true;
    }
    changed.notify_all();
    Join(*this);
    if (outputThread) {
        Join(*outputThread);
    }
}

void CSoundThread::SetOutputDevice(const QAudioDeviceInfo &info) {
    if (info != nextDevice) {
        nextDevice = info;
        // A decoder opened ahead was set to a format for the old device.
        ahead.Forget();
    }
}

bool CSoundThread::Prepare(const QString &file) {
    return ahead.Prepare(file, Opener(file, nextDevice));
}

bool CSoundThread::Load(const QString &file, unsigned &lengthMs) {
    lengthMs = 0;
    std::unique_ptr<CSoundDecoder> decoder = ahead.Take(file, Opener(file, nextDevice));
    if (!decoder) {
        Unload();
        return false;
    }
    lengthMs = unsigned(decoder->File().GetDuration());
    TakeFile(std::move(decoder));
    // Both threads start with the first file that loads and then serve the later ones too.
    if (!isRunning()) {
        start();
        outputThread.reset(QThread::create([this] { PlayOutput(); }));
        outputThread->start(QThread::TimeCriticalPriority);
    }
    return true;
}

void CSoundThread::Unload() {
    TakeFile(nullptr);
}

// The decoding thread may be using its decoder right now, so the new one is only left in newFile
// for it to fetch. A null decoder unloads.
void CSoundThread::TakeFile(std::unique_ptr<CSoundDecoder> decoder) {
    const std::lock_guard guard(mutex);
    device = nextDevice;
    loaded = decoder != nullptr;
    if (decoder) {
        format = decoder->GetOutputFormat();
    }
    newFile = std::move(decoder);
    fileChanged = true;
    StopHeld();
}

// The mutex must be held. Decoding starts again at 0, so the next Play finds sound waiting.
void CSoundThread::StopHeld() {
    playing = false;
    paused = false;
    clock.Halt(0);
    DecodeFrom(0);
}

// The mutex must be held. A new decodeRun makes run() seek and drop a block it is just reading; a
// new playRun makes FeedOutput return, so that the output with its old sound is given up.
void CSoundThread::DecodeFrom(double ms) {
    queue.Reset(format);
    decodeFrom = ms;
    decoded = false;
    ++decodeRun;
    ++playRun;
    changed.notify_all();
}

bool CSoundThread::Play() {
    const std::lock_guard guard(mutex);
    if (!loaded) {
        return false;
    }
    if (!playing || paused) {
        playing = true;
        paused = false;
        // Goes on from where the clock was halted, be it by a pause, a stop or SetPosition.
        clock.Start(clock.Position());
        changed.notify_all();
    }
    return true;
}

void CSoundThread::Stop() {
    const std::lock_guard guard(mutex);
    // When halted at 0 already, the sound decoded in advance is kept.
    if (playing || clock.Position() > 0) {
        StopHeld();
    }
}

void CSoundThread::SetPaused(bool on) {
    if (!on) {
        if (IsPaused()) {
            Play();
        }
        return;
    }
    const std::lock_guard guard(mutex);
    if (playing && !paused) {
        paused = true;
        clock.Halt(clock.Position());
        // What the device was given but had not played yet has left the queue, so it is decoded
        // once more from the pause on.
        DecodeFrom(clock.Position());
    }
}

bool CSoundThread::IsPaused() const {
    const std::lock_guard guard(mutex);
    return paused;
}

bool CSoundThread::IsPlaying() const {
    const std::lock_guard guard(mutex);
    return playing;
}

void CSoundThread::SetVolume(float newVolume) {
    const std::lock_guard guard(mutex);
    volume = newVolume;
}

void CSoundThread::SetPosition(unsigned ms) {
    const std::lock_guard guard(mutex);
    if (IsHeard()) {
        clock.Start(ms);
        DecodeFrom(ms);
        return;
    }
    clock.Halt(ms);
    if (decodeFrom != ms) {  // else the sound from there on is waiting already
        DecodeFrom(ms);
    }
}

unsigned CSoundThread::Position() const {
    const std::lock_guard guard(mutex);
    return unsigned(clock.Position());
}

void CSoundThread::run() {
    std::unique_ptr<CSoundDecoder> decoder;
    int begun = 0;
    Lock lock(mutex);
    while (!leaving) {
        // Comes before the seek: TakeFile raises decodeRun as well, and the seek has to reach the
        // new decoder.
        if (fileChanged) {
            fileChanged = false;
            std::unique_ptr<CSoundDecoder> old = std::exchange(decoder, std::move(newFile));
            // Closing the old file may take time, and no caller should wait for it.
            lock.unlock();
            old.reset();
            lock.lock();
        } else if (begun != decodeRun) {
            begun = decodeRun;
            const double from = decodeFrom;
            lock.unlock();
            const bool found = decoder && decoder->Seek(from);
            lock.lock();
            // If the place changed during the seek, this stays false and the next round seeks
            // again. Without a decoder it becomes true, which sends the thread to wait.
            decoded = begun == decodeRun && !found;
        } else if (decoded || queue.WaitingMs() >= (IsHeard() ? kAheadMs : kPreparedMs)) {
            // FeedOutput notifies after taking samples, so the stock is measured again then.
            changed.wait(lock);
        } else {
            SoundBlock block;
            lock.unlock();
            const bool more = decoder->Read(block);
            lock.lock();
            // The block belongs to a place that was left meanwhile, and the queue has been reset.
            if (begun != decodeRun) {
                continue;
            }
            decoded = !more;
            if (more) {
                queue.Push(std::move(block));
            }
        }
    }
}

void CSoundThread::PlayOutput() {
    Lock lock(mutex);
    while (!leaving) {
        if (!IsHeard()) {
            changed.wait(lock);
            continue;
        }
        // Noted before the device is opened: if the place changes during that, FeedOutput returns
        // at once and the output is opened afresh.
        const int run = playRun;
        const QAudioDeviceInfo info = device;
        const QAudioFormat wanted = format;
        lock.unlock();
        std::unique_ptr<AudioOutput> output = openOutput(info, wanted);
        lock.lock();
        FeedOutput(lock, *output, run);
        lock.unlock();
        output.reset();
        lock.lock();
    }
}

// The mutex is held on entry and on return, but not during calls to the output.
void CSoundThread::FeedOutput(Lock &lock, AudioOutput &output, int run) {
    float usedVolume = -1;
    while (IsHeard() && run == playRun) {
        const float wantedVolume = volume;
        lock.unlock();
        if (usedVolume != wantedVolume) {
            usedVolume = wantedVolume;
            output.SetVolume(usedVolume);
        }
        const int room = output.Room();
        const int waitingMs = output.WaitingMs();
        lock.lock();
        if (!IsHeard() || run != playRun) {
            return;
        }
        const double now = clock.Position();
        // The clock decides, not an empty queue, so the last samples handed out are still heard.
        // After a failed seek EndMs is 0, and playback stops at once.
        if (decoded && now >= queue.EndMs()) {
            StopHeld();
            return;
        }
        // New samples are heard after those the device still holds: at 2000 ms with 40 ms waiting,
        // the sound for 2040 ms is due.
        const QByteArray samples = queue.Take(now + waitingMs, room);
        changed.notify_all();
        lock.unlock();
        output.Write(samples.constData(), samples.size());
        lock.lock();
        // A notification ends the wait early, so a stop or pause takes effect without the full
        // period.
        changed.wait_for(lock, kFeedPeriod);
    }
}
