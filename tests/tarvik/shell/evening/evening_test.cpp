/*
 * Plays a long stretch of desk time with random clicks, keys, triggers and newly opened shows, and
 * checks that the memory used at rest doesn't keep growing. The constructor writes three shows,
 * stops the desk's ticker and DMX thread and adds a made-up device; Play then drives both by hand
 * in steps of 25 ms. Every tenth tick DoSomething picks an action, while a timer answers the menus
 * and boxes that come up. After each part MemoryAtRest empties the desk and measures, and Close
 * has to come last, since it destroys the desk.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QDialog>
#include <QMenu>
#include <QPixmapCache>
#include <QPointer>
#include <QTest>
#include <QTimer>
#include <QToolBar>
#include <algorithm>
#include <random>

#include "tarvik/engine/dmx_thread.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/windows/pages/pages_wnd.h"
#include "tests/common/support/loopback.h"
#include "tests/common/support/playground.h"
#include "tests/common/support/random_user.h"
#include "tests/tarvik/support/show_builder.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();

namespace {

size_t MemoryInUse() {
    return __sanitizer_get_current_allocated_bytes();
}

}  // namespace

#else

namespace {

// Without the address sanitizer each reading is 0. The growth is then 0 too, and what the test
// still checks is that something played and that the desk closes.
size_t MemoryInUse() {
    return 0;
}

}  // namespace

#endif

namespace {

constexpr int kTickMs = 25;
// EveningLength is given 1,800,000 ms / 25 ms = 72,000 ticks.
const int kTicks = EveningLength(30 * 60 * 1000 / kTickMs);  // half an hour

/// A desk at which somebody does whatever comes to his mind. Time is passed in, so that an evening takes minutes.
class CEvening {
public:
    explicit CEvening(unsigned seed) : random(seed) {
        playground.Reset();
        for (int i = 0; i < 3; ++i) {
            shows.append(playground.Path() + QStringLiteral("/Show %1.ol3").arg(i));
            WriteShow(shows.last());
        }
        desk = std::make_unique<Tarvik>();
        COptionsStore &options = desk->options;
        options.wizard.showStartPage = options.wizard.showDevicesPage = false;
        options.SetLockPassword("nobody knows");  // so that no click ends the evening
        options.lockFlags[0] = true;
        auto &addresses = options.localAddresses;  // nothing leaves this computer
        addresses.artNet = addresses.remoteServer = LoopbackAddress();
        desk->startRoad.ShowWizard();
        EXPECT_TRUE(QTest::qWaitFor([this] { return bool(desk->state.started); }));
        desk->ticker.Stop();
        // From here on Play calls Pass in place of the thread, so output and ticker move in step.
        desk->dmxThread->Stop();
        // Shows are opened here without a question, which the desk allows no user under that window.
        desk->commands[Command::StandAlone].setEnabled(false);

        interface = std::make_shared<CDeviceRecord>(kUsbDevice);
        interface->ports[0].mode = kPortOutput;
        // Universe 0 is the one whose levels Play looks at. The input below is on universe 1,
        // which the DMX triggers in WriteShow listen to.
        interface->ports[0].universe = 0;
        interface->ports[1].mode = kPortInput;
        interface->ports[1].universe = 1;
        desk->devices.InsertOpenDevice(interface);
        desk->dmxThread->StartOutput();

        // Queued, since an answer may open the next box, and a timer isn't called again until its call has ended.
        QObject::connect(&janitor, &QTimer::timeout, &janitor, [this] {
            QMetaObject::invokeMethod(
                &janitor, [this] { AnswerBoxes(); }, Qt::QueuedConnection);
        });
        // A modal box runs its own event loop inside the click or key that opened it. The timer
        // fires there as well; without it Play would never get past the first such box.
        janitor.start(2);
    }

    void Play(int ticks) {
        for (int tick = 0; tick < ticks; ++tick) {
            desk->ticker.Tick(kTickMs);
            desk->dmxThread->Pass(kTickMs);
            // The comparison adds 0 or 1, so this counts the ticks at which at least one level of
            // universe 0 was up.
            litTicks += desk->document.layers.outputLevels[0] != Levels{};
            // One action in 10 ticks is one in 250 ms of desk time.
            if (tick % 10 == 0) {
                DoSomething();
                QApplication::processEvents();
            }
        }
    }

    int litTicks = 0;

    /// What is left when nothing is open and nothing plays.
    size_t MemoryAtRest() {
        // The 80 ticks last 2 s, longer than the longest fade of 2 * 700 = 1400 ms. Play also acts
        // 8 times meanwhile and may start scenes or open a show, so all is released and emptied
        // once more after it.
        desk->releases.ReleaseAll();
        desk->file.OpenFirst({});
        Play(80);
        desk->releases.ReleaseAll();
        desk->file.OpenFirst({});
        // processEvents doesn't carry out a deleteLater() that was called at this loop level, so
        // those events are sent explicitly. It is repeated because a destructor may post further
        // events.
        for (int i = 0; i < 3; ++i) {
            QApplication::processEvents();
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
        }
        QPixmapCache::clear();  // has a limit of its own
        return MemoryInUse();
    }

    bool Close() {
        desk->options.lockFlags[0] = false;
        desk->state.showChanges.SetSaved();
        desk->state.triggerChanges.SetSaved();
        // The answer is kept before the desk is destroyed. The lock and the unsaved changes are
        // cleared above, as either could hold up the closing.
        const bool closed = desk->close();
        desk.reset();
        return closed;
    }

private:
    // The distribution includes both its ends, hence below - 1. The argument has to be 1 or more.
    int Random(int below) { return std::uniform_int_distribution<int>(0, below - 1)(random); }

    void WriteShow(const QString &path) {
        ShowBuilder show;
        std::vector<CFixture *> pars = show.AddFixtures(GenericProfile::Rgb, 40);
        for (int i = 0; i < 24; ++i) {
            CScene &scene = show.AddScene(QStringLiteral("Scene %1").arg(i), i % 3);
            scene.fadeIn = Random(3) * 700;
            scene.fadeOut = Random(3) * 700;
            for (int step = 0; step < 4; ++step) {
                CFixture &par = *pars[size_t(Random(40))];
                show.AddStep(scene, Random(2000), Random(2000), {{par, {quint8(Random(256)), quint8(Random(256)), 9}}});
            }
            CTriggerSet &set = scene.triggers[CScene::StartTrigger];
            // The 24 scenes get A to X, notes 0 to 23 and channels 0 to 23. DoSomething draws from
            // 26 keys and notes, so the last two belong to no scene.
            set.SetShortCut(QString(QChar('A' + i)));
            set.autoRelease = Random(3) == 0;
            set.onOff = Random(2);
            set.midiIn.kind = CMidiTrigger::Note;
            set.midiIn.number = quint8(i);
            set.dmxIn.kind = CDmxTrigger::Level;
            set.dmxIn.universe = 1;
            set.dmxIn.channel = i;
            set.rs232In = QStringLiteral("go %1").arg(i);
        }
        show.show.saver.Save(path, {}, {});
        EXPECT_TRUE(show.show.saver.Wait().ok);
    }

    void DoSomething() {
        switch (Random(12)) {
            case 0:
            case 1:
            case 2:
            case 3:
                return Click(*static_cast<CPagesWnd *>(desk->windows.pages));
            case 4:
                return Click(desk->commands.ToolBar());
            case 5:
            case 6:
                return QTest::keyClick(desk.get(), Qt::Key(Qt::Key_A + Random(26)));
            case 7:
                // The index runs from 0 to 7 and so stays clear of the closing null character.
                return QTest::keyClick(desk.get(), Qt::Key("EFLYKUTB"[Random(8)]), Qt::ControlModifier);
            case 8:
                emit desk->midiIn.noteOn(0, uchar(Random(26)), 100);
                return;
            case 9: {
                // The first three channels get random levels and the other 21 become 0, so the
                // triggers on those see their level drop.
                const quint8 levels[24] = {quint8(Random(256)), quint8(Random(256)), quint8(Random(256))};
                desk->dmxThread->Input().Set(1, levels, 24);
                desk->triggerSources.UniverseChanged(1);
                return;
            }
            case 10:
                // Switches the device between open and not open while scenes play, so the desk has
                // to cope with its coming and going.
                interface->state = interface->IsOpen() ? -1 : 0;
                desk->triggerSources.Text(QStringLiteral("go %1").arg(Random(24)));
                return;
            default:
                // One draw in 12 comes here and one in 20 of those opens a show: one action in
                // 240, or about one in a minute of desk time.
                if (Random(20) == 0) {
                    desk->file.OpenFirst(shows[Random(shows.size())]);
                }
        }
    }

    void Click(QWidget &area) {
        const QPoint place(Random(std::min(area.width(), 900)), Random(std::min(area.height(), 400)));
        QWidget *hit = area.childAt(place);
        // childAt gives null where the area has no child, and nothing is clicked then. Otherwise
        // the place is converted to the child's own coordinates.
        if (hit && hit->isEnabled()) {
            const Qt::MouseButton button = Random(8) ? Qt::LeftButton : Qt::RightButton;
            QTest::mouseClick(hit, button, {}, hit->mapFrom(&area, place));
        }
    }

    /// Does what a menu or a box offers, or leaves it. A box that stays after that has to go.
    void AnswerBoxes() {
        // Popups come before dialogs, since a menu may be open on top of a modal box and has to go
        // first.
        if (auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget())) {
            const QList<QAction *> entries = menu->actions();
            // The draw goes one past the last entry, for which value() gives null, and the menu is
            // closed. With 3 entries that is one case in 4; an empty menu is always closed.
            if (QAction *entry = entries.value(Random(entries.size() + 1)); entry && entry->isEnabled()) {
                menu->setActiveAction(entry);
                QTest::keyClick(menu, Qt::Key_Return);
            } else {
                menu->close();
            }
        } else if (QWidget *popup = QApplication::activePopupWidget()) {
            popup->close();
        } else if (auto *box = qobject_cast<QDialog *>(QApplication::activeModalWidget())) {
            // Return is tried once for a box. If it is still there at the next call, because its
            // input wasn't accepted for instance, it is rejected.
            if (box != answered && Random(2)) {
                answered = box;
                QTest::keyClick(box, Qt::Key_Return);
            } else {
                box->reject();
            }
        }
    }

    std::mt19937 random;
    QStringList shows;
    std::unique_ptr<Tarvik> desk;
    // Shared with the desk's devices and kept here so that DoSomething can change its state.
    DeviceRef interface;
    QTimer janitor;
    // Becomes null when the box is deleted, so a new box at the same address isn't taken for the
    // old one.
    QPointer<QDialog> answered;
};

}  // namespace

TEST(Evening, HalfAnHourOfAnythingLeavesTheDeskAsItWas) {
    CEvening evening(EveningSeed(2741638511));
    // Whatever opens for the first time takes memory once; a leak takes some in every part.
    constexpr int kParts = 8;
    std::vector<qint64> growth;
    qint64 before = 0;
    for (int part = 0; part < kParts; ++part) {
        evening.Play(kTicks / kParts);
        const auto memory = qint64(evening.MemoryAtRest());
        fprintf(stderr, "%lld kB at rest\n", memory / 1024);
        // The first part only sets the starting value, so 8 parts give 7 differences. They are
        // signed, as memory may also shrink.
        if (part > 0) {
            growth.push_back(memory - before);
        }
        before = memory;
    }
    std::sort(growth.begin(), growth.end());
    // This is the median, index 3 of the 7 sorted values. Up to three parts may grow by more, as
    // when a window opens for the first time, but a steady leak raises the middle one too.
    EXPECT_LT(growth[growth.size() / 2], 150'000);
    EXPECT_GT(evening.litTicks, kTicks / 10) << "hardly anything played";
    EXPECT_TRUE(evening.Close());
}
