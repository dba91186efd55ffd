// floor: common_data
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <QEventLoop>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include "bench/limits.h"
#include "common/media/audio_decoder.h"
#include "common/media/files/sound_decoder.h"
#include "common/media/files/video_decoder.h"
#include "common/media/sound_player.h"
#include "common/media/video_manager.h"

namespace {

// Makes test media with ffmpeg, loops short files through the players to see whether memory grows,
// and times how the decoders open, read and seek longer ones. A file is made on first request in a
// temporary folder that lasts until the program ends, and later requests for the same name get the
// existing file whatever their arguments. So a name must stand for one set of arguments. The
// growth benchmarks share one loop, which starts the player, waits for its finished signal and
// compares memory after a warm-up.
QString MakeMedia(const QString &name, const QStringList &arguments) {
    static const QTemporaryDir folder;
    const QString path = folder.filePath(name);
    if (!QFile::exists(path)) {
        QProcess::execute("ffmpeg", QStringList{"-v", "error"} + arguments + QStringList{path});
    }
    return path;
}

// The name holds the size but not the length, so each size must keep to one length. Here 320x240
// goes with 0.08 s, which is two pictures at 25 a second, and 1920x1080 with 4 s, which is a
// hundred.
QString MakeVideo(const QString &size, double seconds) {
    return MakeMedia(size + ".mp4", {"-f", "lavfi", "-i", QString("testsrc2=s=%1:r=25:d=%2").arg(size).arg(seconds),
                                     "-f", "lavfi", "-i", QString("sine=d=%1").arg(seconds), "-pix_fmt", "yuv420p"});
}

/// Memory that the program occupies, in bytes
double OccupiedMemory() {
    // Gives freed heap pages back to the system first; otherwise memory that is free but still
    // held would look like growth.
    malloc_trim(0);
    QFile file("/proc/self/statm");
    // The second field of statm is the number of resident pages, taken as 4096 bytes each: 2560
    // pages make 10 MB. Without the file the result is 0.
    return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ')[1].toDouble() * 4096 : 0;
}

/// Runs loop after loop and reports by how much the program has grown between the 200th and the last.
template <typename Player, typename Start>
void MeasureGrowth(benchmark::State &state, Player &player, Start start) {
    double early = 0;
    int loops = 0;
    QEventLoop wait;
    // Queued, so that a signal sent while start() is still running isn't lost: the quit waits in
    // the event queue until exec() runs. A direct call would come before the loop and leave it
    // waiting.
    QObject::connect(&player, &Player::finished, &wait, &QEventLoop::quit, Qt::QueuedConnection);
    for (auto _ : state) {
        start();
        wait.exec();
        // The first 200 loops fill caches and pools and don't count. With fewer iterations early
        // would stay 0 and the whole memory would pass for growth.
        if (++loops == 200) {
            early = OccupiedMemory();
        }
    }
    // With 2000 iterations the limit of 2048 kB is spread over 1800 loops, a little over 1 kB for
    // each.
    LimitFigure(state, "kB grown", (OccupiedMemory() - early) / 1024, 2048);
}

void LoopVideo(benchmark::State &state) {
    CAvVideoManager video;
    video.Open(MakeVideo("320x240", 0.08), true);
    video.SetSpeed(100);
    MeasureGrowth(state, video, [&] { video.Play(); });
}

}  // namespace

BENCHMARK(LoopVideo)->Iterations(2000)->Unit(benchmark::kMillisecond)->UseRealTime();

namespace {

void LoopSound(benchmark::State &state) {
    CSoundPlayer sound(kStreamSound);
    const QString file = MakeMedia("short.mp3", {"-f", "lavfi", "-i", "sine=d=0.03"});
    MeasureGrowth(state, sound, [&] {
        // The file is loaded again in every loop, so the growth includes loading and not just
        // playing.
        sound.BackEnd().Load(file);
        sound.BackEnd().Play();
    });
}

}  // namespace

BENCHMARK(LoopSound)->Iterations(2000)->Unit(benchmark::kMillisecond)->UseRealTime();

namespace {

/// The same with a file that is opened anew each time
void ReloadVideo(benchmark::State &state) {
    CAvVideoManager video;
    video.SetSpeed(100);
    MeasureGrowth(state, video, [&] {
        video.Close();
        video.Open(MakeVideo("320x240", 0.08), true);
        video.Play();
    });
}

}  // namespace

BENCHMARK(ReloadVideo)->Iterations(2000)->Unit(benchmark::kMillisecond)->UseRealTime();

namespace {

void ReadPictures(benchmark::State &state, const QString &size) {
    CVideoDecoder decoder;
    VideoPicture picture;
    decoder.Open(MakeVideo(size, 4), picture);
    for (auto _ : state) {
        // At the end of the video Next fails, and the round goes back to the start instead. The
        // benchmark can so run for any number of rounds, with a seek among them now and then.
        if (!decoder.Next(0, picture)) {
            decoder.Find(0, picture);
        }
    }
}

}  // namespace

BENCHMARK_CAPTURE(ReadPictures, FullHd, "1920x1080")->Unit(benchmark::kMillisecond)->UseRealTime();

namespace {

void FindPicture(benchmark::State &state) {
    CVideoDecoder decoder;
    VideoPicture picture;
    decoder.Open(MakeVideo("1920x1080", 4), picture);
    double at = 0;
    for (auto _ : state) {
        // The positions are 370, 740 and so on up to 4070, then 0 again. Leaps of this size keep
        // the decoder from just handing out the next picture.
        at = at > 3900 ? 0 : at + 370;
        decoder.Find(at, picture);
    }
}

}  // namespace

BENCHMARK(FindPicture)->Unit(benchmark::kMillisecond)->UseRealTime();

namespace {

void OpenVideo(benchmark::State &state) {
    // Made before the loop, so that ffmpeg's work isn't timed.
    const QString file = MakeVideo("1920x1080", 4);
    for (auto _ : state) {
        // Created inside the loop: a round includes making and destroying the decoder as well as
        // opening the file.
        CVideoDecoder decoder;
        VideoPicture picture;
        decoder.Open(file, picture);
    }
}

}  // namespace

BENCHMARK(OpenVideo)->Unit(benchmark::kMillisecond)->UseRealTime();

namespace {

void OpenSound(benchmark::State &state) {
    const QString file = MakeMedia("song.mp3", {"-f", "lavfi", "-i", "anoisesrc=d=240:a=0.3", "-ac", "2"});
    for (auto _ : state) {
        CSoundDecoder decoder;
        decoder.Open(file);
    }
}

}  // namespace

BENCHMARK(OpenSound)->Unit(benchmark::kMillisecond)->UseRealTime();

namespace {

void DrawWave(benchmark::State &state) {
    // The same name and arguments as in OpenSound, so whichever runs first makes the song and the
    // other reuses it.
    const QString file = MakeMedia("song.mp3", {"-f", "lavfi", "-i", "anoisesrc=d=240:a=0.3", "-ac", "2"});
    for (auto _ : state) {
        CAudioDecoder decoder;
        int length = 0;
        decoder.Decode(file, 25, length, true);
    }
}

}  // namespace

BENCHMARK(DrawWave)->Unit(benchmark::kMillisecond)->UseRealTime();
