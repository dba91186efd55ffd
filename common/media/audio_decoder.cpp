/*
 * Reduces a sound file to a row of points, each the mean magnitude of a short stretch of samples,
 * and derives a filtered row and beat marks from it. Decode comes first: it clears the earlier
 * results and fills the points and the sample rate that Filter uses. FindBeats works on the points
 * or on the filtered row, and the latter is empty until Filter has run after a Decode. Lengths are
 * in milliseconds, positions are indices into the row.
 */
#include "common/media/audio_decoder.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "common/media/files/sound_decoder.h"

namespace {

/// Further channels of a file aren't drawn.
constexpr int kMaxChannels = 6;
/// Filter: taps on each side of the middle one
constexpr int kSideTaps = 10;
/// Beats: points between two onsets, steady intervals that make a tempo, and how far those may differ
constexpr int kShortestInterval = 10;
// More than nine intervals have to follow the first one, so a tempo takes at least eleven similar
// intervals.
constexpr int kSteadyIntervals = 9;
// Measured against the first interval of a stretch, not the one before, so a slow drift ends the
// stretch as well.
constexpr int kIntervalTolerance = 3;

QString StatusOf(CMediaFile::Result result) {
    switch (result) {
        case CMediaFile::kOpened:
            return "Decoder succeed";
        case CMediaFile::kNoFile:
            return "Error opening the file";
        case CMediaFile::kNoStreamInfo:
            return "Error finding the stream info";
        case CMediaFile::kNoStream:
            return "Could not find any audio stream in the file";
        case CMediaFile::kNoDecoder:
            return "Couldn't find a proper decoder";
        case CMediaFile::kDecoderFailed:
            break;
    }
    return "Couldn't open the context with the decoder";
}

int MaximumOf(const QVector<int> &row) {
    // max_element returns the end of an empty row, which must not be read.
    return row.isEmpty() ? 0 : *std::max_element(row.begin(), row.end());
}

}  // namespace

// In milliseconds; -1 when the file can't be opened.
int GetMediaDuration(const QString &file) {
    CMediaFile media;
    return media.OpenContainer(file) == CMediaFile::kOpened ? media.MeasureDuration() : -1;
}

namespace {

/// Adds up samples until they make a point.
class PointMaker {
public:
    PointMaker(const QAudioFormat &format, int pointsPerSecond)
        : channels(format.channelCount()),
          sampleBytes(format.sampleSize() / 8),
          framesPerPoint(std::max(format.sampleRate() / std::max(pointsPerSecond, 1), 1)) {}

    /// True when a point is complete.
    bool Add(const char *frame) {
        // The sums are reset when the next frame arrives, not when the point is complete, so that
        // PointOf and MeanPoint can be read in between.
        if (counted == framesPerPoint) {
            sums.fill(0);
            counted = 0;
        }
        for (int i = 0; i < UsedChannels(); ++i) {
            sums[size_t(i)] += MagnitudeOf(frame + i * sampleBytes);
        }
        return ++counted == framesPerPoint;
    }

    // The cap is needed for 32-bit samples, whose magnitude can reach 2^31, one more than an int
    // holds.
    int PointOf(int channel) const { return int(std::min<qint64>(sums[size_t(channel)] / framesPerPoint, INT_MAX)); }

    int MeanPoint() const {
        // Several points near INT_MAX would overflow an int.
        qint64 sum = 0;
        for (int i = 0; i < UsedChannels(); ++i) {
            sum += PointOf(i);
        }
        return int(sum / UsedChannels());
    }

private:
    int UsedChannels() const { return std::min(channels, kMaxChannels); }

    // Samples of one byte are unsigned with silence at 128. Larger ones are signed and copied out,
    // as they may lie unaligned, and widened first because the lowest value has no positive
    // counterpart in its own type. Sizes other than one and two bytes are read as four.
    qint64 MagnitudeOf(const char *sample) const {
        if (sampleBytes == 1) {
            return std::abs(quint8(*sample) - 128);
        }
        if (sampleBytes == 2) {
            qint16 value;
            memcpy(&value, sample, sizeof value);
            return std::abs(int(value));
        }
        qint32 value;
        memcpy(&value, sample, sizeof value);
        return std::abs(qint64(value));
    }

    int channels;
    int sampleBytes;
    int framesPerPoint;
    int counted = 0;
    std::array<qint64, kMaxChannels> sums{};
};

}  // namespace

// `length` goes in as the wanted length, below 1 for the whole file, and comes out as the file's
// length if that is shorter or nothing was asked for. A cancelled run returns false with the
// points so far, while the maxima are still 0.
bool CAudioDecoder::Decode(const QString &file, int pointsPerSecond, int &length, bool wantStereo,
                           const std::atomic<bool> *isCancelled) {
    Clear();
    stereo = wantStereo;
    CSoundDecoder decoder;
    const CMediaFile::Result result = decoder.Open(file);
    status = StatusOf(result);
    if (result != CMediaFile::kOpened) {
        return false;
    }
    const QAudioFormat &format = decoder.GetFileFormat();
    sampleRate = format.sampleRate();
    // Two rows are only made for exactly two channels; otherwise points holds the mean of the
    // channels.
    stereo = stereo && format.channelCount() == 2;
    const int duration = decoder.File().MeasureDuration();
    const bool isWhole = length < 1 || (duration > 0 && duration < length);
    if (isWhole && duration > 0) {
        length = duration;
    }
    // 150 points per second for 2000 ms give 300 points. The product is formed in 64 bits, as long
    // files would overflow an int.
    const qint64 limit = length > 0 ? qint64(pointsPerSecond) * length / 1000 : INT_MAX;
    if (!decoder.Seek(0)) {
        status = "Decoder Failed";
        return false;
    }
    PointMaker maker(format, pointsPerSecond);
    SoundBlock block;
    while (points.size() < limit && decoder.Read(block)) {
        if (isCancelled && *isCancelled) {
            return false;
        }
        const char *const end = block.samples.constData() + block.samples.size();
        for (const char *frame = block.samples.constData(); frame < end && points.size() < limit;
             frame += format.bytesPerFrame()) {
            // A last stretch that is too short for a point is dropped.
            if (!maker.Add(frame)) {
                continue;
            }
            points.append(stereo ? maker.PointOf(0) : maker.MeanPoint());
            if (stereo) {
                rightPoints.append(maker.PointOf(1));
            }
        }
    }
    // The duration was unknown, so the length follows from the points that were read.
    if (length < 1) {
        length = int(qint64(points.size()) * 1000 / std::max(pointsPerSecond, 1));
    }
    maximum = MaximumOf(points);
    rightMaximum = MaximumOf(rightPoints);
    return true;
}

void CAudioDecoder::Clear() {
    points.clear();
    rightPoints.clear();
    filtered.clear();
    beats.clear();
    maximum = 0;
    rightMaximum = 0;
    filteredMaximum = 0;
}

namespace {

// A low-pass sinc under a Hamming window, moved up to the centre frequency by a cosine. Both
// arguments are fractions of the sample rate. The middle tap is the limit 2 * width, since the
// formula would divide by zero there.
std::array<double, 2 * kSideTaps + 1> MakeTaps(double width, double centre) {
    std::array<double, 2 * kSideTaps + 1> taps{};
    for (int k = -kSideTaps; k <= kSideTaps; ++k) {
        double tap = k == 0 ? 2 * width : std::sin(k * 2 * width * 3.1415) / (3.1415 * k);
        tap *= 0.54 + 0.46 * std::cos(k * 6.283 / 21);
        if (centre > 0) {
            tap *= std::cos(k * centre * 6.283);
        }
        taps[size_t(k + kSideTaps)] = tap;
    }
    return taps;
}

}  // namespace

// `from` must not be the filtered row itself, which is overwritten while its neighbours are still
// needed. At both ends the missing neighbours count as 0.
void CAudioDecoder::Filter(const QVector<int> &from, int bandwidth, int centre) {
    const double rate = sampleRate > 0 ? sampleRate : 44100;
    const auto taps = MakeTaps(bandwidth / rate, centre / rate);
    filtered.resize(from.size());
    for (int i = 0; i < from.size(); ++i) {
        // An int, so each step loses its fraction: ten steps of 0.9 leave 0, not 9.
        int sum = 0;
        const int last = std::min(i + kSideTaps, from.size() - 1);
        for (int j = std::max(i - kSideTaps, 0); j <= last; ++j) {
            // Whole numbers after each step: the stored wave pictures were made so.
            sum = int(std::clamp(sum + taps[size_t(i - j + kSideTaps)] * from[j], -double(INT_MAX), double(INT_MAX)));
        }
        // The clamp ends at -INT_MAX, so the absolute value always fits.
        filtered[i] = std::abs(sum);
    }
    filteredMaximum = MaximumOf(filtered);
}

namespace {

/// A stretch of steady tempo: points between two onsets, and its first and last onset.
struct Run {
    int period;
    int first;
    int last;
};

struct Onsets {
    QVector<int> positions;
    QVector<int> intervals;  ///< points that lie between an onset and the one before
};

// An onset is a point more than a fifth above the running average, with more than ten points since
// the last onset. With an average of 100, a point of 130 counts, and the average then becomes 115.
// Both lists grow together, so they share their indices.
Onsets FindOnsets(const QVector<int> &row) {
    Onsets onsets;
    int since = 0;
    int average = 0;
    for (int i = 0; i < row.size(); ++i) {
        if (since > kShortestInterval && row[i] > 1.2 * average) {
            onsets.positions.append(i);
            onsets.intervals.append(since);
            since = 0;
        } else {
            ++since;
        }
        // Updated after the comparison, so a point is measured against those before it.
        average = int((qint64(row[i]) + average) / 2);
    }
    return onsets;
}

// With 50, 52, 53, 54 the stretch ends before 54, which is 4 away from the first interval although
// only 1 from its neighbour. The next stretch starts there, so runs come in order and don't
// overlap.
QVector<Run> FindRuns(const Onsets &onsets) {
    QVector<Run> runs;
    const QVector<int> &intervals = onsets.intervals;
    for (int i = 0; i + 1 < intervals.size();) {
        int steady = 0;
        while (i + steady + 1 < intervals.size() &&
               std::abs(intervals[i + steady + 1] - intervals[i]) <= kIntervalTolerance) {
            ++steady;
        }
        if (steady > kSteadyIntervals) {
            runs.append({intervals[i], onsets.positions[i], onsets.positions[i + steady]});
        }
        i += steady + 1;
    }
    return runs;
}

}  // namespace

// Marks the onsets, then lays an even grid over the parts outside the steady runs, which also
// removes onsets there that are off the grid. Within a run the onsets themselves stay. Without any
// run only the onsets are marked.
void CAudioDecoder::FindBeats(bool useFiltered) {
    const QVector<int> &row = useFiltered ? filtered : points;
    const Onsets onsets = FindOnsets(row);
    beats.fill(false, row.size());
    for (const int position : onsets.positions) {
        beats[position] = true;
    }
    // The first tempo reaches back to the start, and each goes on until the next begins.
    const QVector<Run> runs = FindRuns(onsets);
    int begin = 0;
    for (int r = 0; r < runs.size(); ++r) {
        const Run &run = runs[r];
        const int end = r + 1 < runs.size() ? runs[r + 1].first : row.size() - 1;
        // With the first onset at 100 and a period of 20, this marks 100, 80 and so on down to 0.
        // The period is never 0, as FindOnsets only records intervals above ten.
        for (int i = run.first; i >= begin; --i) {
            beats[i] = (run.first - i) % run.period == 0;
        }
        for (int i = run.last; i <= end; ++i) {
            beats[i] = (i - run.last) % run.period == 0;
        }
        // Puts begin one past the next run's first onset, so only the first run is extended
        // backwards.
        begin = end + 1;
    }
}
