#pragma once

#include <QString>

/// How a time scale is divided: a label at each step, and small ticks between them.
struct TickStep {
    int ms;
    int divisions;
};

/// For a scale that shows so much time at once.
TickStep ChooseTickStep(int shownMs);

/// "1h 2m 3s", without the parts that are zero; "0.4s" below a second.
QString TickText(int ms);
