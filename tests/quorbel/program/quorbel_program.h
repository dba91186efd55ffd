#pragma once

#include <gtest/gtest.h>

#include <QTest>

#include "tests/harness/program.h"

/// Quorbel on a computer of its own, in its maximised window.
class CQuorbelProgram : public CProgramUnderTest {
public:
    static constexpr const char *kTitle = "^Quorbel Remote$";

    CQuorbelProgram() : CProgramUnderTest("Quorbel") {}

    /// On the network that it offers first.
    void StartPanel() {
        Start();
        ASSERT_NE(WaitForWindow("^Network Interface$"), 0u) << Output().toStdString();
        Display().Key("Return");
        ASSERT_NE(WaitForWindow(kTitle), 0u) << Output().toStdString();
    }

    // Where buttons are, below their names, while the desk has both kinds.
    static QPoint Scene(int index) { return {90 + 168 * index, 95}; }
    static QPoint Program(int index) { return {90 + 168 * index, 615}; }

    /// Waits until a button is there, and lit or not.
    [[nodiscard]] bool Shows(const QPoint &button, bool isLit) {
        return QTest::qWaitFor(
            [&] {
                const QColor color = Display().Picture().pixelColor(button - QPoint(10, 0));  // beside the pointer
                return color.saturation() > 40 && (color.red() > color.green()) == isLit;
            },
            30000);
    }
};
