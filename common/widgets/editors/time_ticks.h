#pragma once

#include <QString>

/// How a time scale is divided: a label at each step, and small ticks between them.
struct TickStep {
    int ms;
    int divisions;
};

/// For a scale that shows so much time at once. Steps are whole seconds unless parts of them are wanted.
TickStep ChooseTickStep(int shownMs, bool belowOneSecond);

/// "1h 2m 3s", without the parts that are zero; "0.4s" below a second.
QString TickText(int ms);
