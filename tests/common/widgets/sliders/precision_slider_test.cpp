/*
 * Checks first the conversion between values and pixels alone, then the slider under a moving
 * pointer, then with keys and clicks sent by the test. ShownSlider puts a frameless slider at a
 * fixed place on the screen, because CPointer is told where to go in the screen's coordinates. A
 * drag starts with a jump to the pressed value and counts on from there, more slowly while Shift
 * is held.
 */
#include "common/widgets/sliders/precision_slider.h"

#include <gtest/gtest.h>

#include <QCursor>
#include <QSignalSpy>
#include <QTest>

#include "common/widgets/sliders/slider_math.h"
#include "tests/harness/pointer.h"

namespace {

/// A slider on the screen whose handle moves over 200 pixels, 5 values each.
struct ShownSlider {
    explicit ShownSlider(Qt::Orientation way, double fineFactor = 0.5) : slider(way, fineFactor) {
        slider.setWindowFlags(Qt::FramelessWindowHint);
        slider.setGeometry(QRect(300, 300, way == Qt::Vertical ? 60 : 200, way == Qt::Vertical ? 200 : 60));
        slider.SetRange(0, 1000);
        slider.show();
        EXPECT_TRUE(QTest::qWaitForWindowActive(&slider));
    }
    void PressAt(int x, int y) {
        CPointer::MoveTo(slider.mapToGlobal(QPoint(x, y)));
        CPointer::Press();
    }
    CPrecisionSlider slider;
};

}  // namespace

TEST(SliderMath, MapsValuesToPixelsAndBack) {
    // The distance from atMin is rounded: half of 153 pixels is 76.5, which becomes 77 and gives
    // 176 - 77 = 99 upwards, while 55.5 becomes 56 and gives 44 + 56 = 100 the other way. Values
    // outside the range end at its edges, and the empty range 7 to 7 gives atMin.
    const struct {
        int value, minimum, maximum, atMin, atMax, pixel;
    } cases[] = {
        {50, 0, 100, 176, 23, 99},  // upwards
        {0, 0, 100, 176, 23, 176},
        {100, 0, 100, 176, 23, 23},
        {50, 0, 100, 44, 155, 100},
        {500, 0, 100, 44, 155, 155},
        {-5, 0, 100, 44, 155, 44},
        {7, 7, 7, 176, 23, 176},
        {3600000, 0, 7200000, 24, 1023, 524},  // a video: the product doesn't fit into 32 bits
    };
    for (const auto &c : cases) {
        EXPECT_EQ(ValueToPixel(c.value, c.minimum, c.maximum, c.atMin, c.atMax), c.pixel) << c.value;
    }
    // Both end pixels count here: 24 to 1023 are 1000 pixels, and 500 of them make half the range.
    EXPECT_EQ(PixelToValue(524, 0, 7200000, 24, 1023), 3600000);
    EXPECT_EQ(PixelToValue(0, 0, 255, 176, 23), 255);
    EXPECT_EQ(PixelToValue(300, 0, 255, 176, 23), 0);
    for (int pixel = 24; pixel < 176; ++pixel) {
        EXPECT_GE(PixelToValue(pixel - 1, 0, 255, 176, 23), PixelToValue(pixel, 0, 255, 176, 23));
    }
}

TEST(PrecisionSlider, JumpsToThePressAndFollowsTheMouse) {
    for (const Qt::Orientation way : {Qt::Vertical, Qt::Horizontal}) {
        ShownSlider shown(way);
        CPrecisionSlider &slider = shown.slider;
        QSignalSpy pressed(&slider, &CPrecisionSlider::sliderPressed);
        QSignalSpy released(&slider, &CPrecisionSlider::sliderReleased);
        const bool vertical = way == Qt::Vertical;
        vertical ? shown.PressAt(30, 149) : shown.PressAt(50, 30);
        // The press is 50 pixels from the low end, 199 - 149 or 50 - 0, at 5 values each.
        EXPECT_EQ(slider.Value(), 250);
        EXPECT_EQ(slider.cursor().shape(), Qt::BlankCursor);
        EXPECT_TRUE(slider.hasFocus());

        CPointer::MoveBy(vertical ? QPoint(0, -100) : QPoint(100, 0));
        EXPECT_EQ(slider.Value(), 700);  // 90 pixels further
        CPointer::Release();
        // The hidden pointer comes back at the handle, 90 pixels from the press and not 100: 149 -
        // 90 = 59 and 50 + 90 = 140.
        EXPECT_EQ(slider.mapFromGlobal(QCursor::pos()), vertical ? QPoint(30, 59) : QPoint(140, 30));
        EXPECT_EQ(slider.cursor().shape(), Qt::ArrowCursor);
        CPointer::MoveBy(QPoint(-20, 20));
        EXPECT_EQ(slider.Value(), 700);
        EXPECT_EQ(pressed.count(), 1);
        EXPECT_EQ(released.count(), 1);
    }
}

TEST(PrecisionSlider, FineDragGoesOnBeyondTheEdge) {
    ShownSlider shown(Qt::Vertical);
    CPrecisionSlider &slider = shown.slider;
    shown.PressAt(30, 149);
    CPointer::HoldKey("shift");
    CPointer::MoveBy(QPoint(0, -1));  // the first move only changes the speed
    EXPECT_EQ(slider.Value(), 250);

    int last = slider.Value();
    for (int i = 0; i < 12; ++i) {
        // With the factor 0.5 this is 15 pixels or 75 values; a limit of 85 leaves two pixels to
        // spare. Twelve moves give 900, enough for the 750 that are missing, but they go 360
        // pixels up from a height of 149, well past the slider's top.
        CPointer::MoveBy(QPoint(0, -30));
        EXPECT_GE(slider.Value(), last);
        EXPECT_LE(slider.Value(), last + 85) << "15 pixels at a time, " << i;
        last = slider.Value();
    }
    EXPECT_EQ(slider.Value(), 1000);
    CPointer::LetGoKey("shift");
    CPointer::Release();
}

TEST(PrecisionSlider, StepsWithKeysWithinItsRange) {
    CPrecisionSlider slider(Qt::Vertical, 0.1);
    slider.SetRange(0, 10);
    QSignalSpy moved(&slider, &CPrecisionSlider::sliderMoved);
    const struct {
        int key, value;
    } cases[] = {{Qt::Key_Plus, 5}, {Qt::Key_Up, 6},   {Qt::Key_Right, 7}, {Qt::Key_Plus, 10},
                 {Qt::Key_Left, 9}, {Qt::Key_Down, 8}, {Qt::Key_Minus, 3}, {Qt::Key_Minus, 0}};
    // Each step starts from the last value: plus from 7 would reach 12 and stops at 10, minus from
    // 3 stops at 0.
    for (const auto &c : cases) {
        QTest::keyClick(&slider, Qt::Key(c.key));
        EXPECT_EQ(slider.Value(), c.value);
    }
    EXPECT_EQ(moved.count(), 8);
    // Set with false, a value is still kept within the range, but sliderMoved stays quiet.
    slider.SetValue(99, false);
    EXPECT_EQ(slider.Value(), 10);
    slider.SetPercent(50, false);
    EXPECT_EQ(slider.Value(), 5);
    EXPECT_EQ(moved.count(), 8);
}

TEST(PrecisionSlider, AltAsksForTheTriggersInsteadOfMoving) {
    CPrecisionSlider slider(Qt::Vertical, 0.1);  // window managers take Alt for themselves, so these clicks aren't real
    slider.resize(60, 200);
    QSignalSpy edit(&slider, &CPrecisionSlider::editTrigger);
    QSignalSpy moved(&slider, &CPrecisionSlider::sliderMoved);
    QSignalSpy pressed(&slider, &CPrecisionSlider::sliderPressed);
    QTest::mouseClick(&slider, Qt::LeftButton, Qt::AltModifier, QPoint(30, 20));
    EXPECT_EQ(edit.count(), 1);
    EXPECT_EQ(moved.count() + pressed.count(), 0);
}
