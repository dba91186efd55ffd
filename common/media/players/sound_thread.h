#pragma once

#include <QAudioDeviceInfo>
#include <QThread>
#include <condition_variable>
#include <memory>
#include <mutex>

#include "common/media/files/opened_ahead.h"
#include "common/media/players/media_clock.h"
#include "common/media/players/sound_queue.h"
#include "common/platform/audio_output.h"
#include "common/platform/stream_audio.h"

/// Decodes a sound file ahead on a thread of its own, while a second one plays it in time with a monotonic clock. All
/// calls come from one thread; none but Load waits for the file, and none for the device.
class CSoundThread : public QThread, public StreamAudio {
public:
    explicit CSoundThread(AudioOutputOpener openOutput = OpenAudioOutput);
    ~CSoundThread() override;

    /// Holds from the next Load on.
    void SetOutputDevice(const QAudioDeviceInfo &info);

    bool Load(const QString &file, unsigned &lengthMs) override;
    bool Prepare(const QString &file) override;
    void Unload() override;
    bool Play() override;
    void Stop() override;
    void SetPaused(bool on) override;
    bool IsPaused() const override;
    bool IsPlaying() const override;
    void SetVolume(float newVolume) override;
    void SetPosition(unsigned ms) override;
    unsigned Position() const override;

protected:
    void run() override;

private:
    using Lock = std::unique_lock<std::mutex>;

    void TakeFile(std::unique_ptr<CSoundDecoder> decoder);
    void StopHeld();
    void DecodeFrom(double ms);
    void PlayOutput();
    void FeedOutput(Lock &lock, AudioOutput &output, int run);
    bool IsHeard() const { return playing && !paused && !leaving; }

    AudioOutputOpener openOutput;
    std::unique_ptr<QThread> outputThread;
    QAudioDeviceInfo nextDevice;
    COpenedAhead<std::unique_ptr<CSoundDecoder>> ahead;

    // All that follows is shared between the threads.
    mutable std::mutex mutex;
    std::condition_variable changed;
    std::unique_ptr<CSoundDecoder> newFile;  ///< waits for the decoding thread
    QAudioDeviceInfo device;
    QAudioFormat format;
    CSoundQueue queue;
    CMediaClock clock;
    double decodeFrom = 0;
    float volume = 1;
    int decodeRun = 0;  ///< counts the places from which decoding began
    int playRun = 0;    ///< counts what the output has to begin afresh
    bool fileChanged = false;
    bool loaded = false;
    bool decoded = false;
    bool playing = false;
    bool paused = false;
    bool leaving = false;
};
