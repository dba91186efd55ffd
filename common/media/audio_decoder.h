#pragma once

#include <QString>
#include <QVector>
#include <atomic>

/// Duration of a media file in milliseconds; -1 when it can't be read.
int GetMediaDuration(const QString &file);

/// Reduces a sound file to the wave picture of a time line: a row of points, each the mean loudness of its moment, and
/// the beats found in them. Works within the call; one decoder serves one file after the other.
class CAudioDecoder {
public:
    /// The length in milliseconds limits what is read (0: all) and becomes the length that was read. Stereo gives two
    /// rows when the file has exactly two channels. Another thread can make it fail early by setting the flag.
    bool Decode(const QString &file, int pointsPerSecond, int &length, bool stereo,
                const std::atomic<bool> *isCancelled = nullptr);
    /// Fills the filtered row from a row of points: a band of the given width around the centre, both in Hz.
    void Filter(const QVector<int> &points, int bandwidth, int centre);
    /// Marks the points on which beats fall, in the filtered row or in the (left) points.
    void FindBeats(bool useFiltered);
    void Clear();

    bool IsStereo() const { return stereo; }
    /// Why the last decoding failed, or that it succeeded.
    const QString &GetStatus() const { return status; }
    /// The left channel, or all channels together
    const QVector<int> &GetPoints() const { return points; }
    const QVector<int> &GetRightPoints() const { return rightPoints; }
    const QVector<int> &GetFiltered() const { return filtered; }
    const QVector<bool> &GetBeats() const { return beats; }
    int GetMaximum() const { return maximum; }
    int GetRightMaximum() const { return rightMaximum; }
    int GetFilteredMaximum() const { return filteredMaximum; }

private:
    QVector<int> points;
    QVector<int> rightPoints;
    QVector<int> filtered;
    QVector<bool> beats;
    QString status;
    int sampleRate = 0;
    int maximum = 0;
    int rightMaximum = 0;
    int filteredMaximum = 0;
    bool stereo = false;
};
