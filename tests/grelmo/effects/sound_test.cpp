/*
 * Feeds sine waves to a sound analyser and checks the levels, bars and picture it makes of them.
 * The fixture gives the analyser an input that does nothing and keeps the device it wants the
 * sound written to, so the tests push the samples in themselves. How many spectra appear depends
 * on the samples written, not on the time the test takes.
 */
#include <gtest/gtest.h>

#include <QPainter>
#include <cmath>

#include "grelmo/effects/sound/audio_spectrum.h"
#include "grelmo/effects/sound/spectrum_painter.h"
#include "grelmo/project/mapper.h"

namespace {

class Spectrum : public testing::Test {
protected:
    struct SilentInput : AudioInput {
        void Suspend() override {}
        void Resume() override {}
        bool IsActive() const override { return true; }
    };

    Spectrum() {
        QAudioFormat format;
        format.setCodec("audio/pcm");
        format.setSampleType(QAudioFormat::SignedInt);
        format.setSampleSize(16);
        format.setSampleRate(8000);
        format.setChannelCount(2);
        spectrum.Start({}, format);
        QObject::connect(&spectrum, &CAudioSpectrum::spectrumChanged, [this] { ++spectra; });
    }

    /// On the first channel, in blocks that end within a sample.
    void Hear(double hz, double amplitude, int ms) {
        QByteArray bytes;
        for (int i = 0; i < 8 * ms; ++i) {
            const qint16 frame[] = {qint16(32767 * amplitude * std::sin(2 * M_PI * hz * i / 8000)), 0};
            bytes.append(reinterpret_cast<const char *>(frame), sizeof frame);
        }
        for (int at = 0; at < bytes.size(); at += 333) {
            sink->write(bytes.mid(at, 333));
        }
    }

    QIODevice *sink = nullptr;
    int spectra = 0;
    CAudioSpectrum spectrum{[this](const QAudioDeviceInfo &, const QAudioFormat &, QIODevice &device) {
        sink = &device;
        return std::make_unique<SilentInput>();
    }};
};

}  // namespace

TEST_F(Spectrum, AToneRaisesItsBarWithoutEverDroppingOut) {
    Hear(1000, 0.1, 500);
    EXPECT_EQ(spectra, 0);
    EXPECT_NEAR(spectrum.PeakLevel(), 0.1, 0.001);
    // A sine of 0.1 has an RMS of 0.0707; with the silent second channel counted in it is 0.1 / 2
    // = 0.05.
    EXPECT_NEAR(spectrum.RmsLevel(), 0.05, 0.001);
    Hear(1000, 0.1, 11'000);
    EXPECT_EQ(spectra, 220);
    const SoundLevels levels = spectrum.Levels();
    for (size_t bar = 0; bar < levels.bars.size(); ++bar) {
        EXPECT_NEAR(levels.bars[bar], bar == 2 ? 0.2 * std::log(0.1 * 1024) : 0, 0.01) << bar;
    }

    Hear(3900, 0.9, 600);
    EXPECT_TRUE(spectrum.Bars()[9].clipped);
    spectrum.StopCapture();
    EXPECT_FALSE(spectrum.Levels().valid);
    EXPECT_EQ(spectrum.PeakLevel(), 0);
    EXPECT_EQ(spectrum.Bars()[9].value, 1);
}

TEST_F(Spectrum, IsDrawnAsBarsUnderTheChosenRange) {
    spectrum.SetBands({20, 100, 4000, 2050, 3025});
    Hear(1000, 0.01, 600);
    QImage picture(200, 100, QImage::Format_RGB32);
    QPainter painter(&picture);
    CSpectrumPainter display;
    display.Draw(painter, picture.rect(), spectrum);
    // On an axis from 100 to 4000 Hz, 2050 lies at 1950 / 3900 = 1/2 and 3025 at 2925 / 3900 = 3/4
    // of 200 pixels.
    EXPECT_EQ(display.rangeRect, QRect(100, 0, 50, 100));
    // The bar is 0.2 * ln(0.01 * 1024) = 0.47 of the height, so its top lies near y = 53, between
    // this pixel and the next one tested.
    EXPECT_GT(qGreen(picture.pixel(43, 57)), 180);
    EXPECT_EQ(picture.pixel(43, 52), qRgb(0, 0, 0));
    EXPECT_EQ(picture.pixel(105, 55), qRgb(128, 64, 0));
}
