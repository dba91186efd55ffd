#pragma once

#include <QTest>
#include <QWidget>

/// They take their places after the window has its own; then the view stays where it is.
inline bool WaitForDocks(const QWidget &view) {
    constexpr int kLookMs = 100, kPatienceMs = 30000;
    QRect former;
    return QTest::qWaitFor(
        [&] {
            QTest::qWait(kLookMs);
            const QRect present(view.mapToGlobal(QPoint()), view.size());
            return std::exchange(former, present) == present;
        },
        kPatienceMs);
}
