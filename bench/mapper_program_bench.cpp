// floor: grelmo_shell grelmo_support resources_grelmo
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QDir>
#include <QTemporaryDir>
#include <QTest>
#include <thread>

#include "bench/limits.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/shell/grelmo.h"
#include "tests/grelmo/support/test_project.h"
#include "tests/harness/display.h"

// The real program with its window open, playing four layers on 255 x 170 pixels, as a receiver of its sACN sees it.

namespace {

using Clock = std::chrono::steady_clock;

constexpr QSize kWall(255, 170);
constexpr int kWarmUpMs = 2000, kPlayMs = 20000;
constexpr int kFreeChannel = 511;  // of the first universe: 170 pixels end before it

/// Without a screen there is no OpenGL. It is there before the application.
const CDisplay display;
const bool hasDisplay = qputenv("DISPLAY", display.Name()) && qputenv("QT_QPA_PLATFORM", "xcb");

void WriteProject(const QString &path) {
    CTestProject wall;
    CMatrix &matrix = wall.AddMatrix(kWall, 0);
    matrix.jumpUniverse = true;
    PatchMatrix(matrix, 0);
    wall.project.Reset(false, true);
    const int scene = wall.AddScene("Four layers", Qt::darkBlue);
    for (const EffectType type : {EffectType::Matrix2D, EffectType::Shader, EffectType::Text}) {
        wall.Scene(scene).layers.push_back(MakeEffect(type));
        wall.Scene(scene).layers.back()->blendMode = QPainter::CompositionMode_Screen;
    }
    if (!wall.project.playback.PlayScene(scene) || !wall.project.universes.used.back() ||
        !wall.project.files.SaveNow(path).ok) {
        qFatal("The project can't be made.");
    }
}

/// Numbers the frames, and times the ticks.
struct TickWatch : CMapperWindow {
    void AdvanceTime(int) override {
        GetProject()->universes.SetLevel(0, kFreeChannel, ++number);
        const auto now = Clock::now();
        longestGap = std::max(longestGap, now - std::exchange(last, now));
    }

    quint8 number = 0;
    Clock::time_point last = Clock::now();
    Clock::duration longestGap{};
};

/// Counts the packets of the first universe, and those that have the number of the one before.
class CReceiver {
public:
    static constexpr const char *kAddress = "127.0.0.2";

    CReceiver() {
        const int on = 1, room = 1 << 22;
        const timeval patience{0, 100000};
        setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        setsockopt(descriptor, SOL_SOCKET, SO_RCVBUF, &room, sizeof room);
        setsockopt(descriptor, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        const sockaddr_in own{AF_INET, htons(5568), {htonl(INADDR_LOOPBACK + 1)}, {}};
        if (bind(descriptor, reinterpret_cast<const sockaddr *>(&own), sizeof own) != 0) {
            qFatal("The port of sACN is taken.");
        }
        thread = std::thread([this] { Run(); });
    }
    ~CReceiver() {
        isEnding = true;
        thread.join();
        close(descriptor);
    }

    std::atomic<int> frames = 0, repeated = 0;

private:
    void Run() {
        constexpr int kUniverseAt = 113, kLevelsAt = 126;
        quint8 packet[kLevelsAt + kUniverseChannels];
        for (int last = -1; !isEnding;) {
            if (recv(descriptor, packet, sizeof packet, 0) == sizeof packet && packet[kUniverseAt] == 0 &&
                packet[kUniverseAt + 1] == 1) {
                const int number = packet[kLevelsAt + kFreeChannel];
                frames++;
                repeated += std::exchange(last, number) == number;
            }
        }
    }

    const int descriptor = socket(AF_INET, SOCK_DGRAM, 0);
    std::atomic<bool> isEnding = false;
    std::thread thread;
};

void RunFor(int ms) {
    QEventLoop loop;
    QTimer::singleShot(ms, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    loop.exec();
}

void MapperPlaysAWall(benchmark::State &state) {
    const QTemporaryDir folder;
    QDir::setCurrent(folder.path());
    WriteProject("Wall.ol4");

    TickWatch watch;
    Grelmo mapper("Wall.ol4");
    mapper.options.wizard = {false, false};
    mapper.options.localAddresses.sacn = "127.0.0.1";
    DmxSettings &dmx = mapper.options.dmx;
    dmx.artNet = dmx.sacnOut.multicast = false;
    dmx.sacn = true;
    dmx.sacnOut.unicastAddress = CReceiver::kAddress;
    mapper.Windows().Add(watch);
    mapper.startRoad.ShowWizard();
    if (!QTest::qWaitFor([&mapper] { return mapper.isStarted; }, 20000)) {
        qFatal("The mapper doesn't come.");
    }
    RunFor(kWarmUpMs);

    const CReceiver receiver;
    watch.longestGap = {};
    for (auto _ : state) {
        RunFor(kPlayMs);
    }
    const int expected = kPlayMs / CDmxThread::kPeriodMs;
    LimitFigure(state, "frames repeated of 100", 100.0 * receiver.repeated / std::max(1, int(receiver.frames)), 1);
    LimitFigure(state, "frames missing of 100", 100.0 * std::max(0, expected - receiver.frames) / expected, 1);
    LimitFigure(state, "longest ms between ticks", std::chrono::duration<double, std::milli>(watch.longestGap).count(),
                50);
}
BENCHMARK(MapperPlaysAWall)->Iterations(1);

}  // namespace
