#pragma once

#include <QCache>
#include <QHash>
#include <QObject>
#include <QSet>
#include <QThreadPool>
#include <atomic>
#include <memory>
#include <optional>

#include "common/media/audio_decoder.h"
#include "common/timeline/records.h"

struct MediaFacts {
    QString path;    // where the file lies now; empty when it is nowhere
    int length = 0;  // ms; 0 when it can't be read
    QString stamp;   // differs when the file was changed
};

/// The loudness of a file as a block shows it, one point for each frame of the time line.
struct MediaWave {
    struct Channel {
        QVector<int> levels;
        int peak = 0;
    };

    /// Whether a beat falls after one time of a block, and no later than the other; ms from the block's start.
    bool HasBeat(const TimeMedia &media, int from, int to) const;

    QVector<Channel> channels;  // none when the file has no sound
    QVector<bool> beats;        // empty unless they were asked for
};

/// What a time line knows of its sound and video files. They are read on other threads, and once for all blocks and
/// undo points that name them. Asking never waits: what isn't known yet is read, and a signal says when to ask again.
class CMediaLibrary : public QObject {
    Q_OBJECT

public:
    CMediaLibrary();
    ~CMediaLibrary() override;

    std::optional<MediaFacts> Facts(const QString &file);
    /// With the block's channels, filter and beats. Valid until the event loop runs again.
    const MediaWave *Wave(const TimeMedia &media);

    /// The file may have been changed or put back: the next question looks at it again.
    void Forget(const QString &file);
    /// Forgets all, and breaks off what is being read.
    void Clear();

signals:
    void factsKnown(const QString &file);
    void waveKnown(const TimeMedia &media, const MediaWave &wave);

private:
    using Flag = std::shared_ptr<std::atomic<bool>>;

    template <class Read, class Take>
    void Ask(QThreadPool &pool, Read read, Take take);
    MediaWave ReadWave(const TimeMedia &media, const MediaFacts &file, const std::atomic<bool> &isCancelled);

    QHash<QString, std::optional<MediaFacts>> facts;  // without a value while it is read
    QCache<QString, MediaWave> waves;
    QSet<QString> wavesAsked;
    QCache<QString, CAudioDecoder> decoded;  // belongs to the thread of the waves
    Flag cancelled = std::make_shared<std::atomic<bool>>(false);
    QThreadPool factsReader, waveReader;  // a length doesn't wait for an hour of music
};
