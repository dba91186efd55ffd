/*
 * Runs ffmpeg to make small media files in one temporary folder that all calls in the process
 * share. Clicks and Greys only build the input arguments; MakeMedia puts the output path behind
 * them and starts the program, unless a file of that name is there already.
 */
#include "tests/common/support/media_files.h"

#include <gtest/gtest.h>

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <cmath>

namespace {

QString PathOf(const QString &name) {
    static const QTemporaryDir folder;
    return folder.filePath(name);
}

}  // namespace

QString MakeMedia(const QString &name, const QStringList &arguments) {
    const QString path = PathOf(name);
    if (!QFile::exists(path)) {
        QProcess program;
        program.start("ffmpeg", QStringList{"-v", "error", "-y"} + arguments + QStringList{path});
        program.waitForFinished(60000);
        EXPECT_EQ(program.exitCode(), 0) << name.toStdString() << program.readAllStandardError().toStdString();
    }
    return path;
}

QString MakeFile(const QString &name, const QByteArray &content) {
    QFile file(PathOf(name));
    EXPECT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(content);
    return file.fileName();
}

QStringList Clicks(double seconds, int rate, int channels) {
    const QString wave = "if(lt(mod(t,0.5),0.005),0.8*sin(2*PI*1000*t),0)";
    QStringList waves;
    for (int i = 0; i < channels; ++i) {
        waves << wave;
    }
    return {"-f", "lavfi", "-i", QString("aevalsrc='%1':s=%2:d=%3").arg(waves.join('|')).arg(rate).arg(seconds)};
}

/// Brightness between two frames
constexpr int kGreyStep = 4;

// The brightness starts again after 50 frames: frame 49 has 16 + 4 * 49 = 212, frame 50 has 16
// like frame 0.
QStringList Greys(double seconds, int framesPerSecond, const QString &size) {
    return {"-f", "lavfi", "-i",
            QString("color=black:s=%1:r=%2:d=%3,geq=lum='16+%4*mod(N,50)':cb=128:cr=128")
                .arg(size)
                .arg(framesPerSecond)
                .arg(seconds)
                .arg(kGreyStep)};
}

// Undoes Greys: video black to white spans 219 steps, the grey of a picture 255. Frame 10 has
// brightness 56, shown as grey 47; 47 * 219 / 255 / 4 is 10.1, so 10.
int FrameShown(int grey) {
    return int(std::lround(grey * 219.0 / 255 / kGreyStep));
}
