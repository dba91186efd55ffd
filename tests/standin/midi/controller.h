#pragma once

#include <gtest/gtest.h>
#include <sys/stat.h>

#include <QCoreApplication>
#include <QThread>

#include "tests/harness/program.h"
#include "tests/harness/wire.h"

/// A MIDI controller that is plugged into a program under test.
class CMidiController {
public:
    CMidiController() { mkfifo(QFile::encodeName(folder.filePath("in")), 0600); }

    /// Starts it with the controller; nothing else is started with it.
    void Start(CProgramUnderTest &program, const QString &file) const {
        const QByteArray checks = qgetenv("ASAN_OPTIONS");
        qputenv("ASAN_OPTIONS", checks + ":verify_asan_link_order=0");
        qputenv("SUITE_MIDI", QFile::encodeName(folder.path()));
        qputenv("LD_PRELOAD", QFile::encodeName(QCoreApplication::applicationDirPath()) + "/midi/libmidi_standin.so");
        program.Start({file});
        qunsetenv("LD_PRELOAD");
        qputenv("ASAN_OPTIONS", checks);
        ASSERT_NE(program.WaitForWindow(QFileInfo(file).baseName()), 0u) << program.Output().toStdString();
    }
    void Control(int number, int value) const {
        QFile pipe(folder.filePath("in"));
        pipe.open(QFile::ReadWrite | QFile::Unbuffered);  // it doesn't wait for a reader
        pipe.write(QByteArray(1, char(0xB0)) + char(number) + char(value));
    }

private:
    CTestFolder folder;
};

constexpr quint8 kFirstPad = 20;

/// The scene "First" listens to the levels 64 to 127 of the first pad, "Second" to all of the next one, and the mouse
/// presses their buttons in `window`. They light a channel each.
inline void PlayWithPadsAndMouse(CProgramUnderTest &program, const CMidiController &controller, const CWire &wire,
                                 const QString &window, int firstChannel, quint8 light) {
    constexpr int kClick = -1;
    const struct {
        const char *name;
        int scene, value;
        bool isLit;
    } steps[] = {
        {"a pad", 0, 100, true},
        {"the mouse releases it", 0, kClick, false},
        {"the pad always sends 100", 0, 100, true},
        {"and again", 0, 100, true},
        {"0", 0, 0, false},
        {"the mouse starts it", 0, kClick, true},
        {"0 once more", 0, 0, false},
        {"a pad at its end", 0, 127, true},
        {"it always sends that", 0, 127, true},
        {"a fader to the edge of the range", 0, 64, true},
        {"it trembles", 0, 63, true},
        {"it trembles", 0, 65, true},
        {"the mouse releases it", 0, kClick, false},
        {"it still trembles", 0, 64, false},
        {"0 is in the whole range", 1, 0, true},
        {"all of it is", 1, 127, true},
        {"the mouse releases it", 1, kClick, false},
        {"0 plays it again", 1, 0, true},
    };
    for (const auto &step : steps) {
        if (step.value == kClick) {
            program.Press(window + (step.scene == 0 ? "/First" : "/Second"));
        } else {
            controller.Control(kFirstPad + step.scene, step.value);
        }
        const int channel = firstChannel + step.scene;
        const quint8 expected = step.isLit ? light : 0;
        EXPECT_TRUE(wire.WaitForLevel(channel, expected)) << step.name;
        QThread::msleep(250);  // by now a held pad would have been pressed anew
        EXPECT_EQ(wire.History(channel).back(), expected) << step.name << ", afterwards";
    }
}
