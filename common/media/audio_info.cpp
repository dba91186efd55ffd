/*
 * Measures recorded blocks as they are written to the device. Samples of the first channel are
 * read as magnitudes on the scale of their format, amplified, cut at the format's maximum and
 * counted into peak, mean and rise. The getters keep the values of one block until the next write
 * replaces them. A running count of frames puts the rises of successive blocks on one time axis.
 */
#include "common/media/audio_info.h"

#include <QtEndian>
#include <algorithm>
#include <cmath>

namespace {

// Full scale of a format; 0 marks one that can't be read, and writeData then measures nothing.
// ReadMagnitude relies on that check.
quint32 MaximumOf(const QAudioFormat &format) {
    const bool isSigned = format.sampleType() == QAudioFormat::SignedInt;
    const bool isUnsigned = format.sampleType() == QAudioFormat::UnSignedInt;
    const bool isFloat = format.sampleType() == QAudioFormat::Float;
    switch (format.sampleSize()) {
        case 8:
            return isSigned ? 127 : isUnsigned ? 255 : 0;
        case 16:
            return isSigned ? 32767 : isUnsigned ? 65535 : 0;
        case 32:
            return isSigned || isFloat ? 2147483647u : isUnsigned ? 4294967295u : 0;
        default:
            return 0;
    }
}

// The wide argument leaves room for the lowest value: -32768 becomes 32768, one above the maximum,
// and writeData clamps it.
quint32 Magnitude(qint64 sample) {
    return quint32(std::abs(sample));
}

template <typename Integer>
Integer Read(const char *sample, bool isBigEndian) {
    return isBigEndian ? qFromBigEndian<Integer>(sample) : qFromLittleEndian<Integer>(sample);
}

quint32 ReadMagnitude(const char *sample, const QAudioFormat &format) {
    const bool isBigEndian = format.byteOrder() == QAudioFormat::BigEndian;
    const bool isSigned = format.sampleType() == QAudioFormat::SignedInt;
    switch (format.sampleSize()) {
        case 8:
            return isSigned ? Magnitude(qint8(*sample)) : quint8(*sample);
        case 16:
            return isSigned ? Magnitude(Read<qint16>(sample, isBigEndian)) : Read<quint16>(sample, isBigEndian);
        default:
            break;
    }
    if (format.sampleType() != QAudioFormat::Float) {
        return isSigned ? Magnitude(Read<qint32>(sample, isBigEndian)) : Read<quint32>(sample, isBigEndian);
    }
    const quint32 bits = Read<quint32>(sample, isBigEndian);
    float value;
    memcpy(&value, &bits, sizeof value);
    return std::isnan(value) ? 0 : quint32(std::min(std::abs(double(value)), 1.0) * 2147483648.0);
}

}  // namespace

CAudioInfo::CAudioInfo(const QAudioFormat &sampleFormat, QObject *parent)
    : QIODevice(parent), format(sampleFormat), maximum(MaximumOf(sampleFormat)) {}

qint64 CAudioInfo::writeData(const char *data, qint64 length) {
    const int frameBytes = format.bytesPerFrame();
    if (maximum == 0 || frameBytes <= 0) {
        return length;
    }
    const qint64 frames = length / frameBytes;
    quint32 loudest = 0;
    quint32 risen = 0;
    qint64 riseFrame = 0;
    double sum = 0;
    for (qint64 i = 0; i < frames; ++i) {
        const double amplified = ReadMagnitude(data + i * frameBytes, format) * gain;
        const quint32 level = quint32(std::clamp(amplified, 0.0, double(maximum)));
        sum += level;
        loudest = std::max(loudest, level);
        // Only a level of about twice the last rise counts as a new one: of 10, 15 and 40, the
        // first and the last do, since 15 / 2 gives 7 but 40 / 2 gives 20.
        if (level / 2 > risen) {
            risen = level;
            riseFrame = i;
        }
    }
    peak = double(loudest) / maximum;
    mean = frames > 0 ? sum / frames / maximum : 0;
    const double framesPerMs = std::max(format.sampleRate(), 1) / 1000.0;
    blockMs = frames / framesPerMs;
    riseTime = (framesBefore + riseFrame) / framesPerMs;
    framesBefore += frames;
    emit update();
    return length;
}
