/*
 * Answers questions about media files from caches and fills these in the background. A file's
 * facts come first, as their stamp is part of the keys for waves and decoded sound: a changed file
 * gets new keys once Forget has dropped its facts. Ask runs a read in a pool and hands the result
 * to the library's own thread, where facts, waves and wavesAsked are kept.
 */
#include "common/timeline/media_library.h"

#include <QDateTime>
#include <QFileInfo>

#include "common/files/media_folder.h"

namespace {

constexpr int kPointsPerSecond = 1000 / kTimeStepMs;
constexpr int kMostPoints = 16'000'000;  // that a cache keeps: half a week in stereo

MediaFacts ReadFacts(const QString &file) {
    MediaFacts facts;
    facts.path = FindMediaFile(file);
    if (facts.path.isEmpty()) {
        return facts;
    }
    const QFileInfo info(facts.path);
    facts.length = qBound(0, GetMediaDuration(facts.path), kLongestTimeLineMs);
    facts.stamp = QStringLiteral("%1 %2 ").arg(info.size()).arg(info.lastModified().toMSecsSinceEpoch()) + facts.path;
    return facts;
}

QString SoundKey(const TimeMedia &media, const MediaFacts &file) {
    return QString::number(media.stereo) + file.stamp;
}

QString WaveKey(const TimeMedia &media, const MediaFacts &file) {
    // Width and shift count only with the filter on, so unfiltered blocks that differ just in
    // these share a wave.
    const QString filter = QStringLiteral("%1 %2").arg(media.filterWidth).arg(media.filterShift);
    return QStringLiteral("%1|%2|").arg(media.filter ? filter : QString()).arg(media.beats) + SoundKey(media, file);
}

int CountPoints(const MediaWave &wave) {
    return wave.channels.isEmpty() ? 1 : wave.channels.size() * wave.channels.first().levels.size();
}

// Takes a copy of the decoder, as filtering and the search for beats change it and the cached one
// must stay as decoded.
MediaWave Shape(CAudioDecoder decoder, const TimeMedia &media) {
    const auto channel = [&](const QVector<int> &points, int peak) -> MediaWave::Channel {
        if (!media.filter) {
            return {points, peak};
        }
        decoder.Filter(points, media.filterWidth, media.filterShift);
        return {decoder.GetFiltered(), decoder.GetFilteredMaximum()};
    };
    MediaWave wave;
    wave.channels.append(channel(decoder.GetPoints(), decoder.GetMaximum()));
    if (media.beats) {
        // By now the filtered points, if any, are the first channel's; the right channel replaces
        // them below.
        decoder.FindBeats(media.filter);
        wave.beats = decoder.GetBeats();
    }
    if (decoder.IsStereo()) {
        wave.channels.append(channel(decoder.GetRightPoints(), decoder.GetRightMaximum()));
    }
    return wave;
}

}  // namespace

bool MediaWave::HasBeat(const TimeMedia &media, int from, int to) const {
    if (media.length <= 0 || from < 0) {
        return false;
    }
    // From 50 to 130 this looks at 80 and 120. A start of 40 is itself left out, so steps that
    // follow each other test no time twice. Past the end of beats, value gives false.
    for (int ms = WholeTimeSteps(from) + kTimeStepMs; ms <= to; ms += kTimeStepMs) {
        if (beats.value((media.loop ? ms % media.length : ms) / kTimeStepMs)) {
            return true;
        }
    }
    return false;
}

CMediaLibrary::CMediaLibrary() : waves(kMostPoints), decoded(kMostPoints) {
    factsReader.setMaxThreadCount(1);
    // With one thread, decoded needs no lock.
    waveReader.setMaxThreadCount(1);
}

CMediaLibrary::~CMediaLibrary() {
    Clear();
    factsReader.waitForDone();
    waveReader.waitForDone();
}

/// `read` runs in the pool, and `take` here with its result, unless all was cleared meanwhile.
template <class Read, class Take>
void CMediaLibrary::Ask(QThreadPool &pool, Read read, Take take) {
    // Each job holds the flag of its own time. Clear sets that one and puts a new one in its
    // place, so old results are dropped and new questions aren't.
    pool.start([this, read, take, flag = cancelled] {
        const auto deliver = [take, flag, result = read(*flag)] {
            if (!*flag) {
                take(result);
            }
        };
        QMetaObject::invokeMethod(this, deliver, Qt::QueuedConnection);
    });
}

std::optional<MediaFacts> CMediaLibrary::Facts(const QString &file) {
    const auto known = facts.constFind(file);
    if (known != facts.constEnd()) {
        return *known;
    }
    // The empty entry marks the read as under way, so asking again starts no second one.
    facts.insert(file, {});
    Ask(
        factsReader, [file](const std::atomic<bool> &) { return ReadFacts(file); },
        [this, file](const MediaFacts &read) {
            facts.insert(file, read);
            emit factsKnown(file);
        });
    return {};
}

const MediaWave *CMediaLibrary::Wave(const TimeMedia &media) {
    const std::optional<MediaFacts> file = Facts(media.file);
    if (!file || file->length == 0) {
        return nullptr;
    }
    const QString key = WaveKey(media, *file);
    const MediaWave *const known = waves.object(key);
    if (known || wavesAsked.contains(key)) {
        return known;
    }
    wavesAsked.insert(key);
    Ask(
        waveReader, [this, media, file](const std::atomic<bool> &flag) { return ReadWave(media, *file, flag); },
        [this, media, key](const MediaWave &wave) {
            wavesAsked.remove(key);
            // The cache may at once delete a wave that is too large for it, so the signal passes
            // on the result itself.
            waves.insert(key, new MediaWave(wave), CountPoints(wave));
            emit waveKnown(media, wave);
        });
    return nullptr;
}

MediaWave CMediaLibrary::ReadWave(const TimeMedia &media, const MediaFacts &file,
                                  const std::atomic<bool> &isCancelled) {
    const QString key = SoundKey(media, file);
    if (const CAudioDecoder *known = decoded.object(key)) {
        return Shape(*known, media);
    }
    CAudioDecoder decoder;
    int length = kLongestTimeLineMs;
    if (!decoder.Decode(file.path, kPointsPerSecond, length, media.stereo, &isCancelled)) {
        return {};
    }
    decoded.insert(key, new CAudioDecoder(decoder), decoder.GetPoints().size() + decoder.GetRightPoints().size());
    return Shape(decoder, media);
}

void CMediaLibrary::Forget(const QString &file) {
    facts.remove(file);
}

// The flag comes first, so a running job can't deliver any more. Jobs dropped from the pools never
// remove their keys, so wavesAsked must be emptied too, or those waves would not be read again.
// What was decoded stays, as it belongs to the other thread.
void CMediaLibrary::Clear() {
    *std::exchange(cancelled, std::make_shared<std::atomic<bool>>(false)) = true;
    factsReader.clear();
    waveReader.clear();
    facts.clear();
    waves.clear();
    wavesAsked.clear();
}
