// floor: grelmo_shell grelmo_support common_support resources_grelmo
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <QCheckBox>
#include <QDir>
#include <QTabWidget>
#include <QTemporaryDir>
#include <QTest>
#include <thread>

#include "bench/limits.h"
#include "common/profiles/profile.h"
#include "common/widgets/editors/curve_channels.h"
#include "common/widgets/pictures/select_area.h"
#include "grelmo/effects/pictures/picture_effect.h"
#include "grelmo/effects/pictures/video_effect.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/widgets/sliders/v_slider_ctrl.h"
#include "grelmo/windows/scenes/dock_scenes_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "tests/common/support/media_files.h"
#include "tests/common/support/widget_drag.h"
#include "tests/grelmo/support/test_project.h"
#include "tests/harness/display.h"

// The real program with its window open, playing four layers on 255 x 170 pixels, as a receiver of its sACN sees it.

namespace {

using Clock = std::chrono::steady_clock;

// A row has 255 pixels and a column 170. At three channels each, 170 pixels fill 510 channels, so
// the wall takes 255 universes.
constexpr QSize kWall(255, 170);
constexpr int kWarmUpMs = 2000, kPlayMs = 20000;
constexpr int kFreeChannel = 511;  // of the first universe: 170 pixels end before it

/// Without a screen there is no OpenGL. It is there before the application.
const CDisplay display;
// Set up after the display because it stands after it in the same file. The second variable is set
// only if the first could be.
const bool hasDisplay = qputenv("DISPLAY", display.Name()) && qputenv("QT_QPA_PLATFORM", "xcb");

// Makes the wall, plays its scene and saves the project to the path. The mapper under test then
// loads the file as it would a user's.
void WriteProject(const QString &path) {
    CTestProject wall;
    CMatrix &matrix = wall.AddMatrix(kWall, 0);
    matrix.jumpUniverse = true;
    PatchMatrix(matrix, 0);
    wall.project.Reset(false, true);
    const int scene = wall.AddScene("Four layers", Qt::darkBlue);
    // Three layers join the one that the scene already has, which makes the four.
    for (const EffectType type : {EffectType::Matrix2D, EffectType::Shader, EffectType::Text}) {
        wall.Scene(scene).layers.push_back(MakeEffect(type));
        // Screen only ever brightens what is below, so an upper layer can't cover the others and
        // spare the program their work.
        wall.Scene(scene).layers.back()->blendMode = QPainter::CompositionMode_Screen;
    }
    // The checks run in this order and stop at the first failure: the scene must play, the last
    // universe must be in use, and only then is the file written.
    if (!wall.project.playback.PlayScene(scene) || !wall.project.universes.used.back() ||
        !wall.project.files.SaveNow(path).ok) {
        qFatal("The project can't be made.");
    }
}

/// Numbers the frames, and times the ticks.
struct TickWatch : CMapperWindow {
    // Measures from one call to the next, both by the clock and by the processor time of the
    // calling thread. The calls must therefore all come from one thread.
    void AdvanceTime(int) override {
        const auto now = Clock::now();
        // The exchange stores this tick's time and yields the one before, so the difference is the
        // gap that has just ended.
        longestGap = std::max(longestGap, now - std::exchange(last, now));
        timespec used{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
        const double usedMs = double(used.tv_sec) * 1e3 + double(used.tv_nsec) / 1e6;
        mostWorkMs = std::max(mostWorkMs, usedMs - std::exchange(lastUsedMs, usedMs));
    }
    void TimerTick(int) override {
        // The number wraps from 255 to 0, which still differs from its predecessor, and that is
        // all the receiver compares.
        mapper->project.universes.SetLevel(0, kFreeChannel, ++number);  // playing would have put it back to 0
        // Handed over right after the number is written, so that each frame goes out with its own.
        mapper->dmxThread->HandOver(mapper->project.universes, mapper->options.dmx);
    }

    // Start must set it before it adds the watch to the windows, because TimerTick uses it without
    // a check.
    Grelmo *mapper = nullptr;
    quint8 number = 0;
    Clock::time_point last = Clock::now();
    Clock::duration longestGap{};
    double lastUsedMs = 0, mostWorkMs = 0;  // processor time between two ticks, which a busy machine doesn't stretch
};

/// Counts the packets of the first universe, and those that have the number of the one before.
class CReceiver {
public:
    // A second loopback address, so that the receiver has the port to itself while the mapper
    // sends from 127.0.0.1. The constructor binds the same address as INADDR_LOOPBACK + 1, and the
    // two must agree.
    static constexpr const char *kAddress = "127.0.0.2";

    CReceiver() {
        // Asks for 4 MiB of buffer. One frame of 255 universes is 255 packets of 638 bytes, about
        // 163 kB, and they come in bursts.
        const int on = 1, room = 1 << 22;
        // A receive gives up after 100 ms, so that the thread looks at isEnding even when no
        // packets come. Otherwise the destructor could wait forever in join.
        const timeval patience{0, 100000};
        setsockopt(descriptor, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        setsockopt(descriptor, SOL_SOCKET, SO_RCVBUF, &room, sizeof room);
        setsockopt(descriptor, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        const sockaddr_in own{AF_INET, htons(5568), {htonl(INADDR_LOOPBACK + 1)}, {}};
        if (bind(descriptor, reinterpret_cast<const sockaddr *>(&own), sizeof own) != 0) {
            qFatal("The port of sACN is taken.");
        }
        // Started last, when the socket is bound and the members that Run uses are there.
        thread = std::thread([this] { Run(); });
    }
    // The order matters: the thread is told to end, then awaited, and only then is the socket
    // closed that it receives from.
    ~CReceiver() {
        isEnding = true;
        thread.join();
        close(descriptor);
    }

    // Written by the receiving thread and read by the benchmark while packets still come in, hence
    // atomic.
    std::atomic<int> frames = 0, repeated = 0;

private:
    void Run() {
        // Where the packet has its universe, high byte first, and its first level. 126 + 512 makes
        // 638 bytes, and the free channel is the very last of them.
        constexpr int kUniverseAt = 113, kLevelsAt = 126;
        quint8 packet[kLevelsAt + kUniverseChannels];
        // No level is -1, so the first packet can't count as a repeat.
        for (int last = -1; !isEnding;) {
            // A timeout returns -1, which isn't the size of a packet either, so the loop just goes
            // round and checks the flag again.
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

// An event loop rather than a sleep, because the ticks, the painting and the dialogs of the mapper
// run in this same thread.
void RunFor(int ms) {
    QEventLoop loop;
    QTimer::singleShot(ms, Qt::PreciseTimer, &loop, &QEventLoop::quit);
    loop.exec();
}

// Leaves unicast sACN to the receiver as the one output, hooks in the watch and returns when the
// mapper has started and settled. The options must be set before the start road is taken.
void Start(Grelmo &mapper, TickWatch &watch) {
    mapper.options.wizard = {false, false};
    mapper.options.localAddresses.sacn = "127.0.0.1";
    DmxSettings &dmx = mapper.options.dmx;
    dmx.artNet = dmx.sacnOut.multicast = false;
    dmx.sacn = true;
    dmx.sacnOut.unicastAddress = CReceiver::kAddress;
    watch.mapper = &mapper;
    mapper.Windows().Add(watch);
    mapper.startRoad.ShowWizard();
    if (!QTest::qWaitFor([&mapper] { return mapper.isStarted; }, 20000)) {
        qFatal("The mapper doesn't come.");
    }
    // Lets the work of starting die down, so that it doesn't count as playing.
    RunFor(kWarmUpMs);
}

void MapperPlaysAWall(benchmark::State &state) {
    const QTemporaryDir folder;
    // The project has a relative path, so the folder must be current before it is written and when
    // the mapper opens it.
    QDir::setCurrent(folder.path());
    WriteProject("Wall.ol4");

    // Declared before the mapper and so destroyed after it, since the mapper's windows refer to
    // the watch.
    TickWatch watch;
    Grelmo mapper("Wall.ol4");
    Start(mapper, watch);

    // Comes only after the warm-up, so the frames of the start aren't counted.
    const CReceiver receiver;
    // Drops the gaps of the start. The time of the last tick stays, so the next gap is still
    // measured in full.
    watch.longestGap = {};
    for (auto _ : state) {
        RunFor(kPlayMs);
    }
    // With a period of 25 ms, for example, this would be 20000 / 25 = 800 frames.
    const int expected = kPlayMs / CDmxThread::kPeriodMs;
    // At least 1 as the divisor, in case nothing was received; the next figure then shows all
    // frames missing.
    LimitFigure(state, "frames repeated of 100", 100.0 * receiver.repeated / std::max(1, int(receiver.frames)), 1);
    // A few frames more than expected can arrive, as the receiver listens slightly longer than the
    // play lasts. They count as none missing.
    LimitFigure(state, "frames missing of 100", 100.0 * std::max(0, expected - receiver.frames) / expected, 1);
    LimitFigure(state, "longest ms between ticks", std::chrono::duration<double, std::milli>(watch.longestGap).count(),
                50);
}
BENCHMARK(MapperPlaysAWall)->Iterations(1);

/// Works in the scene editor as a user does, and keeps the longest gaps between ticks.
struct EditorUser {
    // Does one thing and rests. A tick that the act held up only comes while the events run again,
    // so the gap is read after the rest, not before. The caller chooses whether it counts as
    // opening or as dragging.
    void Step(const char *what, double &longest, const std::function<void()> &act, int restMs) {
        watch.longestGap = {};
        watch.mostWorkMs = 0;
        act();
        RunFor(restMs);
        const double ms = std::chrono::duration<double, std::milli>(watch.longestGap).count();
        longest = std::max(longest, ms);
        work = std::max(work, watch.mostWorkMs);
        // More work than one tick lasts is only reported, with the step and the kind of effect, to
        // show where to look. The limit itself is judged in Report.
        if (watch.mostWorkMs > kTickMs) {
            qInfo("%s in the editor of kind %d: %.0f ms of work", what, int(kind), watch.mostWorkMs);
        }
    }

    // Adds a scene, puts the effect in place of its first layer and opens the editor on it.
    // Without an effect a new one of the type is made.
    void Open(EffectType type, std::unique_ptr<CEffect> effect = nullptr) {
        kind = type;
        CScenesWnd &panel = static_cast<CDockScenesWnd *>(mapper.findChild<QDockWidget *>("Effects"))->Panel();
        panel.AddScene();
        // The panel has added its scene at the end, so the last index is the new one.
        const int scene = mapper.project.content.scenes.Count() - 1;
        mapper.project.content.scenes.At(scene)->layers.front() = effect ? std::move(effect) : MakeEffect(type);
        // Lets the adding of the scene pass, so that only the editor's own opening is measured in
        // the next step.
        RunFor(kRestMs);
        Step(
            "Opening", opening, [&] { panel.editScene(scene); }, kRestMs);
        // The newest of the dialogs directly below the mapper. It is looked up after the rest,
        // when the editor is there.
        editor = mapper.findChildren<QDialog *>(QString(), Qt::FindDirectChildrenOnly).last();
    }

    // Clicks the first visible button with this tip. The search goes down through all children of
    // the editor, so it also finds the buttons of dialogs that belong to it.
    void Press(const QString &tip) {
        for (QAbstractButton *button : editor->findChildren<QAbstractButton *>()) {
            if (button->isVisible() && button->toolTip() == tip) {
                return Step(
                    qPrintable(tip), opening, [&] { button->click(); }, kRestMs);
            }
        }
        qFatal("There is no button %s.", qPrintable(tip));
    }

    /// On every tab.
    void DragSliders() {
        QTabWidget *tabs = editor->findChild<QTabWidget *>();
        // An editor without tabs gets one round, in which the step for the tab does nothing.
        for (int tab = 0; tab < (tabs ? tabs->count() : 1); ++tab) {
            Step(
                "A tab", opening, [&] { tabs ? tabs->setCurrentIndex(tab) : void(); }, kRestMs);
            for (CVSliderCtrl *slider : editor->findChildren<CVSliderCtrl *>()) {
                // Seven moves, at 10, 25, 40, 55, 70, 85 and 100 percent. Each one asks again
                // whether the slider can be used, since a move may hide or disable controls.
                for (int percent = 10; percent <= 100 && slider->isVisible() && slider->isEnabled(); percent += 15) {
                    Step(
                        "Dragging", dragging, [&] { slider->Slider().SetPercent(percent, true); }, kMoveMs);
                }
            }
        }
    }

    void MarkPart() {
        // Gives the editor two seconds to read the picture or video before a part is marked.
        RunFor(kReadingMs);
        Press("Select");
        auto *picture = editor->findChild<CSelectAreaCtrl *>();
        // Each round is a whole drag from the middle to another point at the same height. A
        // picture 400 pixels wide gets 20 of them, to x = 0 up to 380.
        for (int x = 0; x < picture->width(); x += 20) {
            const QPoint middle = picture->rect().center();
            Step(
                "Marking", dragging,
                [&] {
                    Drag(picture, middle, {x, middle.y()});
                },
                kMoveMs);
        }
        editor->reject();
    }

    void Report(benchmark::State &state) const {
        LimitFigure(state, "longest ms between ticks while opening", opening, kLongestGapMs);
        LimitFigure(state, "longest ms between ticks while dragging", dragging, kLongestGapMs);
        LimitFigure(state, "most ms of work between ticks", work, kLongestGapMs);
    }

    // A move rests for 15 ms, less than a tick, so moves come faster than the mapper can play
    // them. The longest gap allowed is two ticks.
    static constexpr int kRestMs = 300, kMoveMs = 15, kReadingMs = 2000, kTickMs = 25, kLongestGapMs = 50;
    Grelmo &mapper;
    TickWatch &watch;
    EffectType kind = EffectType::None;
    QDialog *editor = nullptr;
    double opening = 0, dragging = 0, work = 0;
};

void EditEachEffect(benchmark::State &state, const std::function<void(const QString &path)> &writeProject) {
    const QTemporaryDir folder;
    QDir::setCurrent(folder.path());
    // A link in the current folder to the program's System folder, made before the mapper starts
    // there.
    QFile::link(SUITE_PROGRAM_DIR "/System", "System");
    writeProject("Edited.ol4");
    TickWatch watch;
    Grelmo mapper("Edited.ol4");
    Start(mapper, watch);
    // The references are filled in the order of the members, the mapper first; the rest keep their
    // defaults.
    EditorUser user{mapper, watch};
    for (auto _ : state) {
        for (int type = int(EffectType::Color); type <= int(EffectType::Gradient); ++type) {
            if (EffectType(type) == EffectType::Broadcast) {
                continue;  // it has no controls, and reports that its library is missing
            }
            user.Open(EffectType(type));
            // Steps get one entry first, so that the editor has something to drag at.
            if (user.kind == EffectType::Steps) {
                user.Press("Add");
            }
            user.DragSliders();
            user.editor->reject();
        }
    }
    user.Report(state);
}

void MapperEditsEachEffectOnAWall(benchmark::State &state) {
    EditEachEffect(state, WriteProject);
}
BENCHMARK(MapperEditsEachEffectOnAWall)->Iterations(1);

void MapperEditsEachEffectInAVolume(benchmark::State &state) {
    EditEachEffect(state, [](const QString &path) {
        CTestProject volume;
        // 51 x 85 x 10 is 43,350 pixels, as many as the wall has.
        volume.AddVolume({51, 85}, 10);
        volume.project.Reset(false, true);
        volume.project.files.SaveNow(path);
    });
}
BENCHMARK(MapperEditsEachEffectInAVolume)->Iterations(1);

/// The user marks a part of them, which drags a frame over the picture.
void MapperEditsALargePictureAndVideo(benchmark::State &state) {
    const QTemporaryDir folder;
    QDir::setCurrent(folder.path());
    WriteProject("Wall.ol4");
    // 48 million pixels, at four bytes each 192 MB once decoded.
    QImage photo(8000, 6000, QImage::Format_RGB32);
    photo.fill(Qt::darkCyan);
    photo.save("Photo.jpg");
    auto picture = std::make_unique<CPictureEffect>();
    picture->file = folder.filePath("Photo.jpg");
    auto video = std::make_unique<CVideoEffect>();
    // The video of four seconds is made before the mapper starts, so the encoding doesn't disturb
    // the figures.
    video->file = MakeMedia("Large.mp4", {"-f", "lavfi", "-i", "testsrc=s=3840x2160:d=4", "-preset", "ultrafast"});

    TickWatch watch;
    Grelmo mapper("Wall.ol4");
    Start(mapper, watch);
    EditorUser user{mapper, watch};
    for (auto _ : state) {
        user.Open(EffectType::Picture, std::move(picture));
        user.MarkPart();
        user.Open(EffectType::Video, std::move(video));
        user.MarkPart();
    }
    user.Report(state);
}
// One iteration only, because the effects are moved into the scenes and a second one would have
// none left to open.
BENCHMARK(MapperEditsALargePictureAndVideo)->Iterations(1);

/// As many as 255 universes hold.
void MapperEditsTheChannelsOfMovingHeads(benchmark::State &state) {
    using namespace ChannelType;
    const QTemporaryDir folder;
    QDir::setCurrent(folder.path());
    {
        CTestProject heads;
        // Six channels a head and 85 heads a column make 510 channels, so 255 columns take 255
        // universes. The test project is gone again before the mapper starts.
        CMatrix &matrix = heads.AddMatrix({255, 85}, 0, MakeProfile({{Pan}, {Tilt}, {Dimmer}, {Red}, {Green}, {Blue}}));
        matrix.jumpUniverse = true;
        PatchMatrix(matrix, 0);
        heads.project.Reset(false, true);
        heads.project.files.SaveNow("Heads.ol4");
    }
    TickWatch watch;
    Grelmo mapper("Heads.ol4");
    Start(mapper, watch);
    EditorUser user{mapper, watch};
    for (auto _ : state) {
        user.Open(EffectType::Steps);
        for (const char *button : {"Add", "Add", "Add", "Channels"}) {
            user.Press(button);
        }
        user.DragSliders();
        user.Press("Curve");
        // The clicks aren't a step of their own. Their time still shows in the next one, whose
        // first gap runs from the last tick before them.
        for (QCheckBox *box : user.editor->findChild<CCurveChannelTable *>()->findChildren<QCheckBox *>()) {
            box->click();
        }
        user.DragSliders();
        for (const char *button : {"Cancel", "Pan / Tilt", "Play"}) {
            user.Press(button);
        }
        user.DragSliders();
        for (const char *button : {"Cancel", "Cancel", "DMX Levels"}) {
            user.Press(button);
        }
        user.DragSliders();
        user.editor->reject();
    }
    user.Report(state);
}
BENCHMARK(MapperEditsTheChannelsOfMovingHeads)->Iterations(1);

}  // namespace
