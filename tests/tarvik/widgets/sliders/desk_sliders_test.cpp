/*
 * Clicks, drags, scrolls and types on the desk's sliders and compares their value with the signals
 * that went out. Most input goes straight to the widget by QTest, while the drag that begins
 * beside a slider uses a pointer on a shown window. The spies live as long as their slider, so the
 * expected counts are running totals. The skin and the trigger editing function are global, and
 * tests that change them set them back at their end.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTest>
#include <QWheelEvent>

#include "common/triggers/trigger_set.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/dmx_slider.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tests/common/support/paint_recorder.h"
#include "tests/harness/pointer.h"
#include "tests/harness/slipping_hand.h"

namespace {

void Press(QWidget &widget, int x, int y) {
    // Lives until the function returns, so it covers both the press and the release.
    const CSlippingHand::CPause still;
    QTest::mouseClick(&widget, Qt::LeftButton, {}, QPoint(x, y));
}

}  // namespace

TEST(WideSlider, EndZonesHoldTheEndsOfTheRange) {
    CHWideSlider slider;
    slider.resize(320, 60);
    slider.SetRange(0, 201);
    const struct {
        int x, value;
    } cases[] = {{5, 0}, {40, 0}, {60, 0}, {61, 1}, {160, 100}, {258, 198}, {259, 201}, {315, 201}};
    for (const auto &c : cases) {
        Press(slider, c.x, 30);
        EXPECT_EQ(slider.Value(), c.value) << c.x;
    }
}

TEST(DmxSlider, ReportsValuesAndNumbersItsChannel) {
    const struct {
        int channel;
        // Channels count from 0 but are shown from 1, so 511 reads "512"; a negative channel has
        // no label.
        const char *label;
    } cases[] = {{-1, ""}, {0, "1"}, {511, "512"}};
    for (const auto &c : cases) {
        EXPECT_EQ(CDmxSlider(c.channel).Label(), c.label);
    }
    CDmxSlider slider(0);
    QSignalSpy changed(&slider, &CDmxSlider::valueChanged);
    QSignalSpy moved(&slider, &CPrecisionSlider::sliderMoved);
    // The flag decides whether valueChanged is sent: 300 is cut to 255 and reported, 12 is set
    // silently. Neither counts as a move by the user.
    slider.SetValue(300, true);
    slider.SetValue(12, false);
    ASSERT_EQ(changed.count(), 1);
    EXPECT_EQ(changed[0][0].toInt(), 255);
    EXPECT_EQ(moved.count(), 0);
}

TEST(DmxSlider, TakesOverADragThatBeganBesideIt) {
    QWidget window(nullptr, Qt::FramelessWindowHint);
    window.setGeometry(300, 300, 200, 300);
    CDmxSlider slider(-1, &window);
    slider.resize(40, 300);
    slider.SetValue(100, false);
    window.show();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    QSignalSpy changed(&slider, &CDmxSlider::valueChanged);
    // x = 150 is outside the slider, which is 40 wide, so it never sees the press itself and
    // learns of the drag by StartDrag.
    CPointer::MoveTo(window.mapToGlobal(QPoint(150, 20)));
    CPointer::Press();
    slider.StartDrag();
    // Taking over must not make the value jump to the pointer; the drag counts from where the
    // pointer is now.
    CPointer::MoveBy({0, 0});
    EXPECT_EQ(changed.count(), 0);
    CPointer::MoveBy({0, -20});
    // The pointer ends at y = 20 - 20 - 40 = -40, above the window, and the slider must still
    // follow.
    CPointer::MoveBy({0, -40});
    EXPECT_NEAR(slider.Value(), 153, 4);  // 54 pixels higher
    EXPECT_GE(changed.count(), 1);
    CPointer::Release();
    const int value = slider.Value();
    CPointer::MoveBy({0, 50});
    EXPECT_EQ(slider.Value(), value);
}

TEST(ProSlider, ArrowsAndTypingMoveItOnce) {
    for (const int skin : {1, 2}) {
        CSkinManager::Load(skin);
        CProSlider slider("Red", true);
        slider.resize(34, 300);
        QSignalSpy moved(&slider, &CPrecisionSlider::sliderMoved);
        slider.SetValue(254, false);
        EXPECT_EQ(moved.count(), 0);
        // The top arrow adds one, 254 to 255. The second press finds the end of the range and
        // reports nothing, so with the bottom arrow below, three presses make two moves.
        Press(slider, 17, 5);
        Press(slider, 17, 5);  // at its end
        EXPECT_EQ(slider.Value(), 255);
        Press(slider, 17, 295);
        EXPECT_EQ(slider.Value(), 254);
        EXPECT_EQ(moved.count(), 2);
        // The value is 254 already, yet asking for a report sends one.
        slider.SetValue(254, true);
        EXPECT_EQ(moved.count(), 3);

        auto *number = slider.findChild<QSpinBox *>();
        EXPECT_EQ(number->value(), 254);
        // Typing reaches the slider through the number field and is reported once, without an echo
        // from the two updating each other.
        number->setValue(10);
        EXPECT_EQ(slider.Value(), 10);
        EXPECT_EQ(moved.count(), 4);
        Press(slider, 17, 100);
        EXPECT_EQ(number->value(), slider.Value());
        EXPECT_GT(slider.Value(), 150);
        EXPECT_EQ(moved.count(), 5);
    }
    CSkinManager::Load(1);
}

TEST(DeskSliders, TheWheelGoesOnToThePage) {
    CProSlider level("Red", true);
    CDmxSlider channel(1);
    CHWideSlider crossFade;
    for (CPrecisionSlider *slider : std::initializer_list<CPrecisionSlider *>{&level, &channel, &crossFade}) {
        slider->SetValue(20, false);
        // One notch of 120 units. Qt offers a wheel event that nobody accepted to the parent
        // widget, which is how it reaches the page.
        QWheelEvent notch({}, {}, {}, {0, 120}, {}, {}, Qt::NoScrollPhase, false);
        QApplication::sendEvent(slider, &notch);
        EXPECT_FALSE(notch.isAccepted());
        EXPECT_EQ(slider->Value(), 20);
    }
}

TEST(ProSlider, NumbersDontGlareInDarkSkins) {
    for (const int skin : {1, 2, 3, 4}) {
        CSkinManager::Load(skin);
        CProSlider slider("Red", false);
        slider.resize(34, 300);
        const QRect number = slider.findChild<QSpinBox *>()->geometry();
        // One pixel inside the lower left corner of the field, which shows its ground and not its
        // digits.
        const QColor ground = slider.grab().toImage().pixelColor(number.bottomLeft() + QPoint(1, -1));
        EXPECT_EQ(ground.lightness() > 128, skin == 1) << skin;
    }
    CSkinManager::Load(1);
}

TEST(ProSlider, ItsHandleLeavesTheNameInSight) {
    for (const QString name : {"Ref", "Phasing", "Staffelung", "ステップ"}) {
        CProSlider slider(name, false);
        slider.resize(34, 115);
        for (const int value : {0, 255}) {
            slider.SetValue(value, false);
            CPaintRecorder recorder(slider.size());
            // The empty flags leave child widgets out, so the text of the number field isn't
            // recorded.
            slider.render(&recorder, {}, {}, {});
            int letters = 0;
            for (const DrawnText &drawn : recorder.texts) {
                // A name may be drawn in several pieces. Their lengths must add up to the whole
                // name, so a shortened one fails below.
                letters += drawn.text.size();
                EXPECT_GT(drawn.ink.top(), value ? 48 : 30) << name.toStdString();
                EXPECT_LT(drawn.ink.bottom(), value ? 92 : 81) << name.toStdString();
            }
            EXPECT_EQ(letters, name.size()) << name.toStdString();
        }
    }
}

TEST(TriggerSlider, AltEditsTriggersWhereThereAreSome) {
    const CSlippingHand::CPause still;
    CVWideSlider slider;
    slider.resize(60, 200);
    CTriggerSet triggers;
    int edited = 0;
    SetTriggerEditing([&](CTriggerSet &set) {
        // Counts the calls made for this very set. Returning true takes the press away from the
        // slider, false lets it go on.
        edited += &set == &triggers;
        return bool(QGuiApplication::keyboardModifiers() & Qt::AltModifier);
    });
    QSignalSpy modified(&slider, &CTriggerSlider::triggerModified), pressed(&slider, &CTriggerSlider::sliderPressed);
    QTest::mouseClick(&slider, Qt::LeftButton, Qt::AltModifier, QPoint(30, 100));
    EXPECT_NEAR(slider.Value(), 50, 1);  // an ordinary press
    slider.SetTriggers(&triggers);
    QTest::mouseClick(&slider, Qt::LeftButton, Qt::AltModifier, QPoint(30, 20));
    EXPECT_NEAR(slider.Value(), 50, 1);
    EXPECT_EQ(modified.count(), 1);
    EXPECT_EQ(pressed.count(), 1) << "the dialog swallows the release, and the fader would stay held";
    // The function is asked here too, which makes the second call, but without Alt it declines and
    // the press moves the slider to its end.
    QTest::mouseClick(&slider, Qt::LeftButton, {}, QPoint(30, 20));
    EXPECT_EQ(slider.Value(), 100);
    EXPECT_EQ(edited, 2);
    // The function refers to local variables, so it has to go before they do.
    SetTriggerEditing(nullptr);
}
