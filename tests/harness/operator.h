#pragma once

#include <QThread>
#include <algorithm>
#include <random>

#include "tests/harness/display.h"

/// Somebody at the keyboard who presses keys by chance, as fast as a hand does. SEED plays another evening, and
/// SONGS=50 a whole one.
class COperator {
public:
    explicit COperator(CDisplay &keyboard) : display(keyboard) {}
    virtual ~COperator() = default;
    Q_DISABLE_COPY(COperator)

    static int Songs() { return std::max(qEnvironmentVariableIntValue("SONGS"), 2); }

    int Dice(int below) { return int(random() % unsigned(below)); }
    void Press(int count) {
        QStringList keys{"key", "--delay", QString::number(60 + Dice(60))};
        while (count-- > 0) {
            keys << Next();
        }
        display.Tool(keys, 60000);
    }
    void Hold() {
        const QString key = Next();
        display.Tool({"keydown", key});
        QThread::msleep(1500);
        display.Tool({"keyup", key});
    }
    void Tap(const QString &key) {
        for (int tap = 0; tap < 4; ++tap) {
            display.Key(key);
            QThread::msleep(250);
        }
    }

protected:
    /// The key that he presses next; he remembers what it does.
    virtual QString Next() = 0;

    CDisplay &display;

private:
    std::mt19937 random{unsigned(qEnvironmentVariableIntValue("SEED"))};
};
