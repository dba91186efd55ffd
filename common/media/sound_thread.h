#pragma once

#include <QAudioDeviceInfo>
#include <QThread>
#include <memory>

#include "common/media/media_clock.h"
#include "common/platform/audio_output.h"

/// Decodes a sound file ahead on a thread of its own and plays it in time with a clock: what comes late is skipped, so
/// the sound never drifts from the time line. All calls come from one thread; none but Open waits for file or device.
class CSoundThread : public QThread {
    Q_OBJECT

public:
    explicit CSoundThread(QObject *parent = nullptr, AudioOutputOpener openOutput = OpenAudioOutput);
    ~CSoundThread() override;

    /// Opens the first sound stream of the file. Afterwards nothing plays.
    bool Open(const QString &file, const QAudioDeviceInfo &device);
    void Close();
    bool IsOpen() const;
    /// Milliseconds; 0 when the file doesn't say.
    int GetDuration() const;

    /// Plays from the clock's position on. Also moves a sound that plays already.
    void Play(const CMediaClock &clock);
    void StopSound();
    /// Lets the start of the next Play be decoded beforehand.
    void Prepare(int positionMs);
    void SetVolume(int percent);

signals:
    /// The clock has passed the last sample. The number counts the calls of Play: an older one is out of date.
    void ended(int run);

protected:
    void run() override;

private:
    struct State;
    std::unique_ptr<State> state;
};
