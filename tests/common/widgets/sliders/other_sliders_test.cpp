/*
 * Clicks and sets three kinds of sliders and reads back their values and signals. The tests share
 * nothing; each builds its own slider and sends it events directly, without showing it.
 */
#include <gtest/gtest.h>

#include <QSignalSpy>
#include <QSpinBox>
#include <QTest>

#include "common/widgets/sliders/jump_slider.h"
#include "common/widgets/sliders/spin_slider.h"
#include "common/widgets/sliders/step_slider.h"
#include "tests/harness/slipping_hand.h"

TEST(JumpSlider, TakesTheValueUnderThePointerAtOnce) {
    CVNSlider slider(Qt::Horizontal);
    slider.resize(300, 20);
    slider.setRange(0, 1000);
    QTest::mousePress(&slider, Qt::LeftButton, {}, QPoint(299, 10));
    EXPECT_EQ(slider.value(), 1000);
    EXPECT_TRUE(slider.isSliderDown());
    // No move comes before, so the release itself has to set the value.
    QTest::mouseRelease(&slider, Qt::LeftButton, {}, QPoint(0, 10));
    EXPECT_EQ(slider.value(), 0);
    EXPECT_FALSE(slider.isSliderDown());
}

TEST(SpinSlider, KeepsNumberAndSliderTogether) {
    CSliderCtrl control(QString(), QPixmap(), true);
    control.resize(48, 300);
    QSignalSpy changed(&control, &CSliderCtrl::valueChanged);
    auto *number = control.findChild<QSpinBox *>();
    auto *slider = control.findChild<CVNSlider *>();
    number->setValue(77);
    EXPECT_EQ(slider->value(), 77);
    slider->setValue(12);
    EXPECT_EQ(number->value(), 12);
    // Two signals for each change, as number and slider set one another.
    EXPECT_EQ(changed.count(), 4);
    control.SetRange(0, 10);
    EXPECT_EQ(control.Value(), 10);
}

TEST(StepSlider, ArrowsStepAndTheTrackWaitsForTheMouse) {
    const CSlippingHand::CPause still;  // the press takes the pointer to the handle
    CHSlider slider(5);
    slider.resize(200, 32);
    slider.SetValue(98);
    QSignalSpy moved(&slider, &CHSlider::sliderMoved);
    // 98 and a step of 5 would pass 100, where the value stops; the second click changes nothing
    // but still counts as a move.
    QTest::mouseClick(&slider, Qt::LeftButton, {}, QPoint(190, 16));
    QTest::mouseClick(&slider, Qt::LeftButton, {}, QPoint(190, 16));
    EXPECT_EQ(slider.Value(), 100);
    EXPECT_EQ(moved.count(), 2);
    QTest::mouseClick(&slider, Qt::LeftButton, {}, QPoint(5, 16));
    EXPECT_EQ(slider.Value(), 95);

    // A press between the arrows takes hold without changing the value, and until the release
    // SetValue() must not pull it away.
    QTest::mousePress(&slider, Qt::LeftButton, {}, QPoint(100, 16));
    EXPECT_EQ(slider.Value(), 95);
    EXPECT_TRUE(slider.IsDragging());
    slider.SetValue(3);  // the program repeats an old value
    EXPECT_EQ(slider.Value(), 95);
    QTest::mouseRelease(&slider, Qt::LeftButton, {}, QPoint(100, 16));

    QSignalSpy edit(&slider, &CHSlider::editTrigger);
    // With Alt the left arrow asks for editing and takes no step.
    QTest::mouseClick(&slider, Qt::LeftButton, Qt::AltModifier, QPoint(5, 16));
    EXPECT_EQ(edit.count(), 1);
    EXPECT_EQ(slider.Value(), 95);
}
