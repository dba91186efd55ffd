#include <gtest/gtest.h>
#include <signal.h>
#include <unistd.h>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QThread>

#include "common/platform/audio_devices.h"
#include "common/platform/audio_input.h"
#include "common/platform/audio_output.h"

namespace {

constexpr int kPatienceMs = 20000;

/// A sound server of the test's own. What is played on its only output can be recorded from "<output>.monitor".
class CSoundServer {
public:
    CSoundServer() {
        qputenv("PULSE_SERVER", ("unix:" + Socket()).toUtf8());
        qputenv("PULSE_RUNTIME_PATH", folder.path().toUtf8());
        qputenv("PULSE_STATE_PATH", folder.path().toUtf8());
    }
    ~CSoundServer() { Kill(); }

    void Start(const QString &output) {
        QFile::remove(Socket());
        process.setStandardErrorFile(QProcess::nullDevice());
        process.start("pulseaudio", {"-n", "--daemonize=no", "--exit-idle-time=-1", "--use-pid-file=no", "-L",
                                     "module-null-sink sink_name=" + output, "-L", "module-stream-restore", "-L",
                                     "module-native-protocol-unix auth-anonymous=1 socket=" + Socket()});
        for (QElapsedTimer timer = Started(); !QFile::exists(Socket()) && !timer.hasExpired(kPatienceMs);) {
            QThread::msleep(10);
        }
    }
    /// As if the program had been muted in the system's mixer when it ran last.
    static void MuteLastEvening() {
        QProcess last;
        last.start("paplay", {"--raw", "--client-name=" + QCoreApplication::applicationName(), "/dev/zero"});
        for (QElapsedTimer timer = Started(); !timer.hasExpired(kPatienceMs);) {
            if (QProcess::execute("pactl", {"set-sink-input-mute", "0", "1"}) == 0) {
                break;
            }
        }
        last.kill();
        last.waitForFinished();
    }
    void Halt() { ::kill(pid_t(process.processId()), SIGSTOP); }
    void GoOn() { ::kill(pid_t(process.processId()), SIGCONT); }
    void Kill() {
        process.kill();
        process.waitForFinished();
    }

    static QElapsedTimer Started() {
        QElapsedTimer timer;
        timer.start();
        return timer;
    }

private:
    QString Socket() const { return folder.filePath("server"); }

    QTemporaryDir folder;
    QProcess process;
};

QAudioFormat Format() {
    QAudioFormat format;
    format.setCodec("audio/pcm");
    format.setSampleRate(44100);
    format.setChannelCount(1);
    format.setSampleSize(16);
    format.setSampleType(QAudioFormat::SignedInt);
    return format;
}

class Ear : public QIODevice {
public:
    Ear() { open(WriteOnly); }

    bool isLoud = false;
    qint64 longest = 0, shortest = INT_MAX;  ///< bytes at once

protected:
    qint64 readData(char *, qint64) override { return 0; }
    qint64 writeData(const char *data, qint64 length) override {
        const auto *samples = reinterpret_cast<const qint16 *>(data);
        isLoud = std::any_of(samples, samples + length / 2, [](int sample) { return std::abs(sample) > 5000; });
        longest = std::max(longest, length);
        shortest = std::min(shortest, length);
        return length;
    }
};

/// Plays on until the sound is heard, or no longer.
bool Becomes(bool loud, const Ear &ear, AudioOutput &output) {
    for (QElapsedTimer timer = CSoundServer::Started(); ear.isLoud != loud && !timer.hasExpired(kPatienceMs);) {
        std::vector<qint16> samples(size_t(output.Room()) / 2);
        for (size_t i = 0; i < samples.size(); ++i) {
            samples[i] = i % 100 < 50 ? 20000 : -20000;
        }
        output.Write(reinterpret_cast<const char *>(samples.data()), int(samples.size() * 2));
        QCoreApplication::processEvents();
        QThread::msleep(5);
    }
    return ear.isLoud == loud;
}

}  // namespace

TEST(SoundServer, SoundGoesOnWhenTheServerWasStartedAnewWithOtherDevices) {
    if (QStandardPaths::findExecutable("pulseaudio").isEmpty()) {
        GTEST_SKIP() << "There is no sound server.";
    }
    CSoundServer server;
    server.Start("hall");
    const QAudioDeviceInfo to = FindAudioDevice(QAudio::AudioOutput, "hall");
    const QAudioDeviceInfo from = FindAudioDevice(QAudio::AudioInput, "hall.monitor");
    if (!IsOfSoundServer(to)) {
        GTEST_SKIP() << "Qt knows no sound servers here.";
    }
    ASSERT_EQ(from.deviceName(), "hall.monitor");

    CSoundServer::MuteLastEvening();
    Ear ear;
    std::unique_ptr<AudioInput> input = OpenAudioInput(from, Format(), ear);
    std::unique_ptr<AudioOutput> output = OpenAudioOutput(to, Format());
    EXPECT_TRUE(Becomes(true, ear, *output));

    ear.isLoud = false;
    ear.longest = 0;
    QThread::msleep(500);
    EXPECT_TRUE(Becomes(true, ear, *output));
    EXPECT_LT(Format().durationForBytes(int(ear.longest)), 200000) << "beats are lost when the program was busy";
    EXPECT_GE(Format().durationForBytes(int(ear.shortest)), 20000) << "a low note would count as several beats";

    server.Kill();
    EXPECT_TRUE(Becomes(false, ear, *output)) << "the last sound seems to go on";
    server.Start("garden");
    EXPECT_TRUE(Becomes(true, ear, *output));

    output->SetVolume(0.1);
    EXPECT_TRUE(Becomes(false, ear, *output));
    output->SetVolume(1);
    EXPECT_TRUE(Becomes(true, ear, *output));

    input->Suspend();
    EXPECT_FALSE(input->IsActive());
    ear.isLoud = false;
    input->Resume();
    EXPECT_TRUE(Becomes(true, ear, *output));

    // Nothing waits for a server that doesn't answer, or the test would never end.
    server.Halt();
    output = OpenAudioOutput(to, Format());
    input = OpenAudioInput(from, Format(), ear);
    input->Suspend();
}

/// In a process of its own, since Qt asks the server only once.
TEST(SoundServerDeathTest, OneThatHangsHoldsUpNoStartAndPlaysOnTheChosenDeviceOnceItGoesOn) {
    if (QStandardPaths::findExecutable("pulseaudio").isEmpty()) {
        GTEST_SKIP() << "There is no sound server.";
    }
    testing::FLAGS_gtest_death_test_style = "threadsafe";
    const auto start = [] {
        CSoundServer server;
        server.Start("porch");
        for (const char *order : {"load-module module-null-sink sink_name=hall", "set-default-sink porch",
                                  "set-default-source hall.monitor"}) {
            QProcess::execute("pactl", QString(order).split(' '));
        }
        server.Halt();
        const QAudioDeviceInfo to = FindAudioDevice(QAudio::AudioOutput, "hall");
        Ear ear;
        const std::unique_ptr<AudioInput> input = OpenAudioInput({}, SupportedInputFormat({}, Format()), ear);
        const std::unique_ptr<AudioOutput> output = OpenAudioOutput(to, SupportedOutputFormat(to, Format()));
        server.GoOn();
        return to.isNull() && Becomes(true, ear, *output);
    };
    EXPECT_EXIT(_exit(start() ? 0 : 1), testing::ExitedWithCode(0), "");  // Qt still looks for the server
}
