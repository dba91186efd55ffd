#pragma once

#include <QAudioFormat>
#include <QByteArray>
#include <memory>

#include "common/media/files/media_file.h"

struct SwrContext;

/// Samples that follow each other, all channels of a moment side by side.
struct SoundBlock {
    double startMs = 0;
    QByteArray samples;
};

/// Reads the sound of a file as samples of one chosen format, whatever the file holds.
class CSoundDecoder {
public:
    CSoundDecoder();
    ~CSoundDecoder();

    /// Fails also when not a single sample can be decoded.
    CMediaFile::Result Open(const QString &file);
    CMediaFile &File() { return file; }
    /// The format closest to the file's own: its rate and channels, and whole numbers of 8, 16 or 32 bits.
    const QAudioFormat &GetFileFormat() const { return fileFormat; }

    /// Holds from the next Seek on. Signed or unsigned whole numbers, or floating-point numbers of 32 bits.
    void SetOutputFormat(const QAudioFormat &format) { outputFormat = format; }
    const QAudioFormat &GetOutputFormat() const { return outputFormat; }
    static bool CanDeliver(const QAudioFormat &format);

    /// The next block starts exactly there, unless the file's sound starts later.
    bool Seek(double ms);
    /// False at the end.
    bool Read(SoundBlock &block);

private:
    struct FreeResampler {
        void operator()(SwrContext *context) const;
    };

    bool Convert(const AVFrame &from, SoundBlock &block);
    bool PrepareResampler(const AVFrame &from);
    void CutFront(SoundBlock &block) const;

    CMediaFile file;
    FramePointer frame;
    std::unique_ptr<SwrContext, FreeResampler> resampler;
    QAudioFormat fileFormat;
    QAudioFormat outputFormat;
    double skipUntil = 0;
    double expected = -1;
    int inputFormat = -1;
    int inputRate = 0;
    int inputChannels = 0;
};
