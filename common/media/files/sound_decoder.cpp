/*
 * Decodes the sound of a file into blocks of one output format, each with its start time. Open
 * decodes a first frame to learn the file's format and seeks back; Read then takes frames from the
 * media file, works out their place, converts them and cuts off what lies before the wanted
 * moment. Seek prepares that by setting skipUntil and dropping the state of the old place.
 */
#include "common/media/files/sound_decoder.h"

#include <cmath>

extern "C" {
#include <libavutil/channel_layout.h>
#include <libswresample/swresample.h>
}

/// Lossy formats need the sound before a moment to decode the moment itself.
constexpr double kLeadInMs = 150;
/// Time stamps are rounded, so blocks count as joined up to this distance.
constexpr double kJoinedMs = 30;

namespace {

AVSampleFormat SampleFormatOf(const QAudioFormat &format) {
    const bool isFloat = format.sampleType() == QAudioFormat::Float;
    const bool isSigned = format.sampleType() == QAudioFormat::SignedInt;
    if (format.sampleSize() == 32) {
        return isFloat ? AV_SAMPLE_FMT_FLT : isSigned ? AV_SAMPLE_FMT_S32 : AV_SAMPLE_FMT_NONE;
    }
    if (format.sampleSize() == 16 && isSigned) {
        return AV_SAMPLE_FMT_S16;
    }
    return format.sampleSize() == 8 && !isSigned && !isFloat ? AV_SAMPLE_FMT_U8 : AV_SAMPLE_FMT_NONE;
}

// Types other than unsigned 8 and signed 32 bits become signed 16, so planar float is described as
// 16 bits too. The resampler does the conversion.
QAudioFormat FormatOf(const AVFrame &frame) {
    const AVSampleFormat packed = av_get_packed_sample_fmt(AVSampleFormat(frame.format));
    QAudioFormat format;
    format.setCodec("audio/pcm");
    format.setByteOrder(QAudioFormat::Endian(QSysInfo::ByteOrder));
    format.setSampleRate(frame.sample_rate);
    format.setChannelCount(frame.ch_layout.nb_channels);
    format.setSampleSize(packed == AV_SAMPLE_FMT_U8 ? 8 : packed == AV_SAMPLE_FMT_S32 ? 32 : 16);
    format.setSampleType(packed == AV_SAMPLE_FMT_U8 ? QAudioFormat::UnSignedInt : QAudioFormat::SignedInt);
    return format;
}

}  // namespace

void CSoundDecoder::FreeResampler::operator()(SwrContext *context) const {
    swr_free(&context);
}

CSoundDecoder::CSoundDecoder() : frame(av_frame_alloc()) {}

CSoundDecoder::~CSoundDecoder() = default;

CMediaFile::Result CSoundDecoder::Open(const QString &name) {
    const CMediaFile::Result result = file.Open(name, AVMEDIA_TYPE_AUDIO);
    if (result != CMediaFile::kOpened) {
        return result;
    }
    if (!file.Next(*frame) || frame->sample_rate <= 0 || frame->ch_layout.nb_channels <= 0) {
        return CMediaFile::kDecoderFailed;
    }
    fileFormat = FormatOf(*frame);
    outputFormat = fileFormat;
    // Goes back so that the frame decoded for its format is delivered as well.
    return Seek(0) ? CMediaFile::kOpened : CMediaFile::kDecoderFailed;
}

bool CSoundDecoder::CanDeliver(const QAudioFormat &format) {
    return format.isValid() && format.byteOrder() == QAudioFormat::Endian(QSysInfo::ByteOrder) &&
           SampleFormatOf(format) != AV_SAMPLE_FMT_NONE;
}

bool CSoundDecoder::Seek(double ms) {
    // The resampler may still hold samples of the old place, and with -1 as the expected time the
    // next block goes by its own stamp.
    resampler.reset();
    skipUntil = ms;
    expected = -1;
    return file.Seek(ms - kLeadInMs);
}

bool CSoundDecoder::Read(SoundBlock &block) {
    while (file.Next(*frame)) {
        const double stamp = file.TimeOf(*frame);
        // If 1000 ms are expected, a stamp of 1020 counts as joined and the block starts at 1000,
        // while 1040 is a gap and is kept.
        const bool joined = stamp < 0 || (expected >= 0 && std::abs(stamp - expected) < kJoinedMs);
        block.startMs = joined ? std::max(expected, 0.0) : stamp;
        expected = block.startMs + frame->nb_samples * 1000.0 / std::max(frame->sample_rate, 1);
        // Blocks of the lead-in are decoded but not converted; their end still counts as the next
        // expected time.
        if (expected <= skipUntil || !Convert(*frame, block)) {
            continue;
        }
        CutFront(block);
        if (!block.samples.isEmpty()) {
            return true;
        }
    }
    return false;
}

void CSoundDecoder::CutFront(SoundBlock &block) const {
    if (block.startMs >= skipUntil) {
        return;
    }
    // From 990 to 1000 ms at 44100 Hz, 441 frames go, which are 1764 bytes for 16-bit stereo.
    const int frames = int(std::lround((skipUntil - block.startMs) * outputFormat.sampleRate() / 1000));
    block.samples.remove(0, frames * outputFormat.bytesPerFrame());
    block.startMs = skipUntil;
}

bool CSoundDecoder::PrepareResampler(const AVFrame &from) {
    // The format can change within a file, so a resampler is kept only while frames look like the
    // last ones.
    if (resampler && inputFormat == from.format && inputRate == from.sample_rate &&
        inputChannels == from.ch_layout.nb_channels) {
        return true;
    }
    inputFormat = from.format;
    inputRate = from.sample_rate;
    inputChannels = from.ch_layout.nb_channels;
    AVChannelLayout source{};
    if (from.ch_layout.order == AV_CHANNEL_ORDER_UNSPEC) {
        av_channel_layout_default(&source, inputChannels);
    } else if (av_channel_layout_copy(&source, &from.ch_layout) < 0) {
        return false;
    }
    AVChannelLayout target{};
    if (outputFormat.channelCount() == inputChannels) {
        // A plain copy that shares what source may own, so only source is released below. The same
        // layout also avoids mixing channels.
        target = source;
    } else {
        av_channel_layout_default(&target, outputFormat.channelCount());
    }
    SwrContext *context = nullptr;
    const int made = swr_alloc_set_opts2(&context, &target, SampleFormatOf(outputFormat), outputFormat.sampleRate(),
                                         &source, AVSampleFormat(from.format), from.sample_rate, 0, nullptr);
    resampler.reset(context);
    if (made < 0 || swr_init(context) < 0) {
        resampler.reset();
    }
    av_channel_layout_uninit(&source);
    return resampler != nullptr;
}

bool CSoundDecoder::Convert(const AVFrame &from, SoundBlock &block) {
    if (from.nb_samples <= 0 || from.sample_rate <= 0 || !PrepareResampler(from)) {
        return false;
    }
    // An upper limit that counts samples held back from earlier calls; the block is cut to the
    // real number afterwards.
    const int room = swr_get_out_samples(resampler.get(), from.nb_samples);
    if (room <= 0) {
        return false;
    }
    const int bytesPerFrame = outputFormat.bytesPerFrame();
    block.samples.resize(room * bytesPerFrame);
    auto *target = reinterpret_cast<uint8_t *>(block.samples.data());
    const int frames =
        swr_convert(resampler.get(), &target, room, const_cast<const uint8_t **>(from.extended_data), from.nb_samples);
    block.samples.resize(std::max(frames, 0) * bytesPerFrame);
    return frames > 0;
}
