#pragma once

#include <gtest/gtest.h>

#include <QTest>

#include "tests/harness/program.h"

/// Sorvane on a computer of its own.
class CSorvaneProgram : public CProgramUnderTest {
public:
    explicit CSorvaneProgram(QSize screen = {1920, 1080}) : CProgramUnderTest("Sorvane", {}, screen) {}

    void StartSorvane() {
        Start();
        ASSERT_NE(WaitForWindow("^Sorvane$"), 0u) << Output().toStdString();
    }
    void PressMenu(const QString &page) { Press("CMenuBar/" + page); }
    /// From its right end, in a hundred steps that take two seconds.
    void DragToTheLeft(const QString &slider) {
        const QPoint end = PointIn(slider, 0.98, 0.5);
        QStringList deed{"mousemove", QString::number(end.x()), QString::number(end.y()), "mousedown", "1"};
        for (int i = 0; i < 100; ++i) {
            deed += {"sleep", "0.02", "mousemove_relative", "--", QString::number(-(i % 5 == 0 ? 3 : 4)), "0"};
        }
        Display().Tool(deed + QStringList{"mouseup", "1"});
    }
    /// On the page of scenes: takes one of the first zone away.
    void HideScene(const QString &scene) {
        const QPoint zone = Find("Zone 1").center();
        Display().Tool({"mousemove", QString::number(zone.x()), QString::number(zone.y()), "mousedown", "1"});
        Find("Shown scenes");  // held for a while, the button opens its editor
        Display().Tool({"mouseup", "1"});
        for (const QString &control : {QString("Shown scenes"), scene, QString("OK")}) {
            Press(control);
        }
    }

    /// Nothing while its tile isn't there.
    std::optional<bool> IsLit(const QString &scene) {
        const QRgb color = ColorBehind(scene).rgb(), lit = QColor(45, 205, 115).darker(200).rgb();
        return color == lit || color == qRgb(75, 75, 75) ? std::optional(color == lit) : std::nullopt;
    }
    /// Waits until the tile of a scene is there, and lit or not.
    [[nodiscard]] bool Shows(const QString &scene, bool isLit) {
        return QTest::qWaitFor([&] { return IsLit(scene) == isLit; }, 30000);
    }
};
