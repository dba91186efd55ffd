#pragma once

#include <gtest/gtest.h>

#include <QRegularExpression>
#include <QTest>

#include "tests/harness/program.h"

/// Sorvane on a computer of its own, touched at places that are shares of its window.
class CSorvaneProgram : public CProgramUnderTest {
public:
    enum Menu { kScenes, kColors, kChannels, kDevice, kParameters, kExit };

    CSorvaneProgram() : CProgramUnderTest("Sorvane") {}

    void StartSorvane() {
        Start();
        window = QString::number(WaitForWindow("^Sorvane$"));
        ASSERT_NE(window, "0") << Output().toStdString();
    }
    void Touch(double x, double y) { Touch(x, y, {"click", "1"}); }
    /// In a hundred steps that take two seconds.
    void DragToTheLeft(double x, double y) {
        QStringList deed{"mousedown", "1"};
        for (int i = 0; i < 100; ++i) {
            deed += {"sleep", "0.02", "mousemove_relative", "--", QString::number(-(i % 5 == 0 ? 3 : 4)), "0"};
        }
        Touch(x, y, deed + QStringList{"mouseup", "1"});
    }
    void TouchMenu(Menu menu) { Touch((menu + 0.5) / 6, 0.96); }
    void TouchToolBar(int place) { Touch((place + 0.5) / 6, 0.04); }
    /// On the page of colours and commands.
    void TouchCommands() { Touch(0.69, 0.136); }
    void TouchBlackOut() { Touch(0.185, 0.45); }
    /// Of the first zone.
    void HideFirstScene() {
        Touch(0.08, 0.04, {"mousedown", "1", "sleep", "2", "mouseup", "1"});
        Touch(0.64, 0.138);
        Touch(0.5, 0.23);
        TouchToolBar(4);
    }
    /// Of the first row.
    void TouchTile(int column) { Touch(TileX(column), kTileY); }

    enum Tile { kNoTile, kOff, kOn };
    /// Waits until the first row of the scenes page shows the tile so.
    [[nodiscard]] bool WaitForTile(int column, Tile wanted) {
        const QRgb color = wanted == kNoTile ? qRgb(50, 50, 50)
                           : wanted == kOff  ? qRgb(75, 75, 75)
                                             : QColor(45, 205, 115).darker(200).rgb();
        return WaitForColor(TileX(column) - 0.11, kTileY, color);
    }
    [[nodiscard]] bool WaitForColor(double x, double y, QRgb color) {
        const QStringList place =
            QString(Display().Tool({"mousemove", "--window", window, QString::number(int(x * kWidth)),
                                    QString::number(int(y * kHeight)), "getmouselocation"}))
                .split(QRegularExpression("[: ]"));
        const QPoint point(place.value(1).toInt(), place.value(3).toInt());
        Display().Tool({"mousemove", "0", "0"});
        return QTest::qWaitFor([&] { return Display().Picture().pixel(point) == color; }, 30000);
    }

private:
    void Touch(double x, double y, const QStringList &deed) {
        Display().Tool(QStringList{"mousemove", "--window", window, QString::number(int(x * kWidth)),
                                   QString::number(int(y * kHeight))} +
                       deed);
    }

    static constexpr int kHeight = 864, kWidth = 518;
    static constexpr double kTileY = 0.18;
    static double TileX(int column) { return 0.183 + 0.315 * column; }

    QString window;
};
