/*
 * Checks that a held key reaches a window as one press, however its automatic repeats arrive.
 * Finger() presses the keyboard of the X server through xdotool, and Arrives() adds events with a
 * chosen time and the scan code that CKeyLog noted from the real press. CKeyLog collects "down"
 * and "up" for what isn't marked as a repeat, and Take() empties it, so each check sees what came
 * since the last.
 */
#include "common/widgets/program/key_repeats.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QKeyEvent>
#include <QProcess>
#include <QTest>
#include <QWindow>

namespace {

constexpr int kPatienceMs = 20000;

/// Notes what isn't a repeat.
class CKeyLog : public QWidget {
public:
    QStringList Take() { return std::exchange(log, {}); }

    quint32 code = 0;

protected:
    bool event(QEvent *event) override {
        if (event->type() != QEvent::KeyPress && event->type() != QEvent::KeyRelease) {
            return QWidget::event(event);
        }
        const auto &key = static_cast<const QKeyEvent &>(*event);
        if (!key.isAutoRepeat()) {
            code = key.nativeScanCode();
            log += event->type() == QEvent::KeyPress ? "down" : "up";
        }
        return true;
    }

private:
    QStringList log;
};

/// Keys come as they do while a screen reader listens: Qt holds them back for it, and sends them again without their
/// time.
class CReader : public QObject {
public:
    CReader() { qApp->installEventFilter(this); }

protected:
    bool eventFilter(QObject *watched, QEvent *event) override {
        const auto *key = event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease
                              ? static_cast<const QKeyEvent *>(event)
                              : nullptr;
        // Its own events carry no time and pass here; otherwise each would be held back and posted
        // again without end.
        if (!key || !watched->isWindowType() || key->timestamp() == 0) {
            return false;
        }
        QCoreApplication::postEvent(watched, new QKeyEvent(key->type(), key->key(), {}, key->nativeScanCode(), 0, 0,
                                                           key->text(), key->isAutoRepeat()));
        return true;
    }
};

/// On the keyboard of the X server.
void Finger(const char *action) {
    // A failed ASSERT leaves this function, not the test that calls it.
    ASSERT_EQ(QProcess::execute("xdotool", {action, "q"}), 0);
}

/// What Qt makes of an event that it reads late.
void Arrives(QWidget &window, QEvent::Type type, ulong time, quint32 code) {
    // The event isn't marked as a repeat, so it has to be recognised by its time.
    QKeyEvent event(type, Qt::Key_Q, {}, code, 0, 0, "q");
    event.setTimestamp(time);
    QCoreApplication::sendEvent(window.windowHandle(), &event);
}

}  // namespace

TEST(KeyRepeats, AHeldKeyIsOnePressHoweverLateItsRepeatsAreRead) {
    const CKeyRepeats repeats(qApp);
    CKeyLog window;
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window, kPatienceMs));
    Finger("keydown");
    // xdotool is another process, so the press comes some time later; its scan code is needed for
    // the events below.
    ASSERT_TRUE(QTest::qWaitFor([&window] { return window.code != 0; }, kPatienceMs));
    EXPECT_EQ(window.Take(), QStringList{"down"});
    // A repeat is a release and a press with the same time, and such pairs must not reach the log.
    for (const ulong time : {1000u, 1040u, 1080u}) {
        Arrives(window, QEvent::KeyRelease, time, window.code);
        Arrives(window, QEvent::KeyPress, time, window.code);
    }
    EXPECT_EQ(window.Take(), QStringList());

    // Here 100 ms lie between release and press, so both count.
    Arrives(window, QEvent::KeyRelease, 2000, window.code);
    Arrives(window, QEvent::KeyPress, 2100, window.code);
    EXPECT_EQ(window.Take(), QStringList({"up", "down"})) << "two quick presses, though the key was down all the time";

    Finger("keyup");
    QStringList log;
    EXPECT_TRUE(QTest::qWaitFor([&] { return !(log += window.Take()).isEmpty(); }, kPatienceMs));
    Arrives(window, QEvent::KeyPress, 3000, window.code);
    Arrives(window, QEvent::KeyRelease, 3010, window.code);
    EXPECT_EQ(log + window.Take(), QStringList({"up", "down", "up"}));
}

TEST(KeyRepeats, AScreenReaderMakesNoRepeatOfAPressAndNoPressOfARepeat) {
    const CKeyRepeats repeats(qApp);
    CKeyLog window;
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window, kPatienceMs));
    const CReader reader;
    QStringList log;
    // The second round begins with the release from the first, hence "up" before its "down". The
    // pair at 1000 must add nothing, although the reader takes its time away.
    for (const QStringList &expected : {QStringList{"down"}, QStringList{"down", "up", "down"}}) {
        Finger("keydown");
        EXPECT_TRUE(QTest::qWaitFor([&] { return (log += window.Take()) == expected; }, kPatienceMs));
        Arrives(window, QEvent::KeyRelease, 1000, window.code);
        Arrives(window, QEvent::KeyPress, 1000, window.code);
        Finger("keyup");
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return (log += window.Take()).size() > 3; }, kPatienceMs));
    EXPECT_EQ(log, QStringList({"down", "up", "down", "up"}));
}
