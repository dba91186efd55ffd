/*
 * Checks the colour controls through the mouse and through their setters: the wheel with its
 * brightness bar, the bar of preset cells, the drag data and the label. TestWheel lays out a wheel
 * without showing it and keeps the last colour reported, its quiet flag and the number of reports.
 * Tests therefore compare what a listener gets, and also see when a report should have stayed out.
 * The numbers expected for points depend on the sizes set in each test.
 */
#include <gtest/gtest.h>

#include <QDataStream>
#include <QSignalSpy>
#include <QTest>

#include "common/widgets/colors/color_drag.h"
#include "common/widgets/colors/color_label.h"
#include "common/widgets/colors/color_preset_bar.h"
#include "common/widgets/colors/color_wheel.h"
#include "tests/harness/slipping_hand.h"

// Gives googletest a readable form for failed comparisons. It is found through the namespace of
// Rgbw, so it can't move into the unnamed one below. The casts print numbers where a type of char
// size would come out as a character.
void PrintTo(const Rgbw &color, std::ostream *out) {
    *out << int(color.red) << ' ' << int(color.green) << ' ' << int(color.blue) << ' ' << int(color.white);
}

namespace {

/// A wheel of 200 x 180 with its middle at (85, 90), and what it reports.
struct TestWheel {
    TestWheel() {
        wheel.resize(200, 180);
        wheel.grab();  // lays it out
        QObject::connect(&wheel, &CColorWheelCtrl::colorChanged, [this](const Rgbw &color, bool isQuiet) {
            reported = color;
            quiet = isQuiet;
            ++reports;
        });
    }
    void Click(int x, int y) {
        // Lives until the function returns, so it covers both the press and the release.
        const CSlippingHand::CPause still;
        QTest::mouseClick(&wheel, Qt::LeftButton, {}, QPoint(x, y));
    }

    CColorWheelCtrl wheel;
    Rgbw reported;
    bool quiet = false;
    int reports = 0;
};

}  // namespace

TEST(HueWheel, PicksAnglesAndDistances) {
    // Hues run counterclockwise from the right, so a point straight above the middle is 90.
    // Saturation grows with the distance: 25 of 50 pixels give 255 / 2, cut to 127. A point
    // outside, such as x 400, counts as one on the rim.
    const struct {
        QPoint point;
        ColorTriple hsv;
    } cases[] = {
        {{100, 100}, {0, 0, 255}},    {{150, 100}, {0, 255, 255}},   {{100, 50}, {90, 255, 255}},
        {{50, 100}, {180, 255, 255}}, {{100, 150}, {270, 255, 255}}, {{125, 100}, {0, 127, 255}},
        {{400, 100}, {0, 255, 255}},
    };
    CHueWheel wheel;
    wheel.SetLayout({100, 100}, 50, 5);
    for (const auto &c : cases) {
        wheel.SetRgb({0, 0, 0});  // black becomes visible with the pick
        wheel.PickAt(c.point);
        EXPECT_TRUE(wheel.Hsv() == c.hsv) << c.point.x() << ' ' << c.point.y();
    }
    // The last pick was far outside at x 400, yet the cursor stays 5 pixels within the rim: 100 +
    // 50 - 5.
    EXPECT_EQ(wheel.Cursor(), QPoint(145, 100));
}

TEST(ColorWheel, ReportsPicksOnWheelAndBar) {
    TestWheel test;
    test.Click(165, 90);
    EXPECT_EQ(test.reported, (Rgbw{255, 0, 0, 0}));
    EXPECT_FALSE(test.quiet);
    // The bar runs from y 49 to 168.
    test.Click(180, 168);
    EXPECT_EQ(test.reported, (Rgbw{0, 0, 0, 0}));
    // The colour was black just before, and red still comes back: hue and saturation outlive a
    // brightness of zero.
    test.Click(180, 109);
    EXPECT_EQ(test.reported, (Rgbw{125, 0, 0, 0}));
    EXPECT_EQ(test.reports, 3);

    // A press beside both doesn't go on with the last drag.
    QTest::mousePress(&test.wheel, Qt::LeftButton, {}, QPoint(2, 2));
    // Built by hand so that the event names the left button as held, as in a drag.
    QMouseEvent move(QEvent::MouseMove, QPoint(85, 90), Qt::NoButton, Qt::LeftButton, {});
    QCoreApplication::sendEvent(&test.wheel, &move);
    EXPECT_EQ(test.reports, 3);
}

TEST(ColorWheel, WhiteFollowsTheColorInItsMode) {
    TestWheel test;
    test.wheel.SetColor({255, 255, 255, 9}, true);
    EXPECT_EQ(test.reported, (Rgbw{255, 255, 255, 0})) << "without a white channel";
    EXPECT_TRUE(test.quiet);
    test.wheel.SetWhiteMode(true, 0);
    test.wheel.SetColor({255, 255, 255, 9}, false);
    EXPECT_EQ(test.reported.white, 9);
    // In this mode the 9 passed in is ignored and white is calculated from the colour: 255, 255,
    // 255 gives 255, and without blue it falls to 0.
    test.wheel.SetWhiteMode(true, 1);
    test.wheel.SetColor({255, 255, 255, 9}, false);
    EXPECT_EQ(test.reported.white, 255);
    test.wheel.SetComponent(CColorWheelCtrl::Blue, 0);
    EXPECT_EQ(test.wheel.Color(), (Rgbw{255, 255, 0, 0}));
}

TEST(ColorWheel, LockedComponentsAreZeroAndCloseTheWheel) {
    TestWheel test;
    test.wheel.SetLocked(CColorWheelCtrl::Red, true);
    test.wheel.SetLocked(CColorWheelCtrl::Blue, true);
    test.wheel.SetColor({255, 100, 50, 0}, false);
    EXPECT_EQ(test.reported, (Rgbw{0, 100, 0, 0}));
    // Blue is still locked here, and one locked component is enough to keep the wheel disabled.
    test.wheel.SetLocked(CColorWheelCtrl::Red, false);
    EXPECT_FALSE(test.wheel.isEnabled());
    test.wheel.SetLocked(CColorWheelCtrl::Blue, false);
    EXPECT_TRUE(test.wheel.isEnabled());
}

TEST(ColorWheel, IgnoresColorsWhileItReports) {
    TestWheel test;
    // Setting a colour from within the report would report again and so call this handler without
    // end, if the wheel didn't ignore it.
    QObject::connect(&test.wheel, &CColorWheelCtrl::colorChanged, [&](const Rgbw &) {
        test.wheel.SetColor({1, 2, 3, 0}, false);
    });
    test.wheel.SetColor({10, 20, 30, 0}, false);
    EXPECT_EQ(test.wheel.Color(), (Rgbw{10, 20, 30, 0}));
}

TEST(ColorPresetBar, PicksCellsInBothPrograms) {
    // In the second case five cells of 28 with four gaps of 12 make 188, and two rows make 68. Its
    // seventh cell is the second one in the second row and starts at 40, 40. Five cells in a bar
    // of eight columns take only the width of five.
    const struct {
        int count, columns;
        ColorCellLook look;
        QSize size;
        QPoint inSeventh;
    } cases[] = {
        {16, 8, {}, {213, 57}, {170, 10}}, {10, 5, {28, 12, 0}, {188, 68}, {45, 45}}, {5, 8, {}, {135, 31}, {}}};
    for (const auto &c : cases) {
        CColorPresetBar bar(c.count, c.columns, c.look, false, false);
        EXPECT_EQ(bar.size(), c.size);
        QSignalSpy picked(&bar, &CColorPresetBar::colorPicked);
        // Falls into the gap behind the first cell, for the second look at x 30 of 28 to 39. It
        // must report nothing, so the one report counted below is that of the right click.
        QTest::mouseClick(&bar, Qt::LeftButton, {}, QPoint(c.look.margin + c.look.size + 2, 2));
        if (!c.inSeventh.isNull()) {
            QTest::mouseClick(&bar, Qt::RightButton, {}, c.inSeventh);
            ASSERT_EQ(picked.count(), 1);
            EXPECT_EQ(picked[0][0].toInt(), 6);
        }
    }
}

TEST(ColorDrag, CarriesTheColorAsAPreset) {
    const auto data = ColorDragData("vn-preset", QColor(1, 2, 3));
    QDataStream stream(data->data("vn-preset"));
    QPixmap picture;
    qint32 type, parameter;
    QString name, path;
    quint32 colors[4];
    // The order and the widths of these fields are the format itself. A field added, dropped or
    // resized shows up in the status or in bytes left at the end.
    stream >> picture >> type >> name >> path >> parameter >> colors[0] >> colors[1] >> colors[2] >> colors[3];
    EXPECT_EQ(stream.status(), QDataStream::Ok);
    EXPECT_TRUE(stream.atEnd());
    EXPECT_EQ(picture.size(), QSize(48, 48));
    EXPECT_EQ(type, 1);
    EXPECT_EQ(name, "Color");
    EXPECT_EQ(colors[0], 0xFF010203);
    EXPECT_EQ(colors[3], 0u);
}

TEST(ColorLabel, ShowsItsColorAndReportsPresses) {
    // Starts with another colour, so that the pixel can only come from SetColor.
    CColorLabel label(Qt::red, false);
    label.resize(40, 22);
    label.SetColor(QColor(10, 200, 30));
    EXPECT_EQ(label.grab().toImage().pixelColor(20, 11), QColor(10, 200, 30));
    QSignalSpy pressed(&label, &CColorLabel::pressed);
    QTest::mouseClick(&label, Qt::RightButton);
    EXPECT_EQ(pressed.count(), 1);
}
