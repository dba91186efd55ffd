#pragma once

#include <gtest/gtest.h>

#include <QTest>

#include "tests/harness/program.h"

/// Quorbel on a computer of its own, in its maximised window.
class CQuorbelProgram : public CProgramUnderTest {
public:
    static constexpr const char *kTitle = "^Quorbel Remote$";
    static constexpr QPoint kTop{30, 45}, kBottom{30, -5};  ///< in a slider

    CQuorbelProgram() : CProgramUnderTest("Quorbel") {}

    /// On the network that it offers first, or that of last time.
    void StartPanel() {
        Start();
        ASSERT_NE(WaitForWindow("^Network Interface$"), 0u) << Output().toStdString();
        Display().Key("Return");
        ASSERT_NE(WaitForWindow(kTitle), 0u) << Output().toStdString();
    }

    /// Nothing while its button isn't there.
    std::optional<bool> IsLit(const QString &scene) {
        const QColor color = ColorBehind(scene);
        return color.saturation() > 40 ? std::optional(color.red() > color.green()) : std::nullopt;
    }
    /// Waits until the button of a scene is there, and lit or not.
    [[nodiscard]] bool Shows(const QString &scene, bool isLit) {
        return QTest::qWaitFor([&] { return IsLit(scene) == isLit; }, 30000);
    }
};
