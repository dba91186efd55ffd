/*
 * Drives the number widgets with synthetic clicks and keys and compares their values, signals and
 * grabbed pixels with expected numbers. Some tests build a fresh widget for each row of a table,
 * while the live box and the beat counter keep one, so there each row starts from what the last
 * one left. Many clicks aim at fixed pixels or at fractions of a widget, so they depend on its
 * layout.
 */
#include <gtest/gtest.h>

#include <QLineEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QSignalSpy>
#include <QSpinBox>
#include <QTest>

#include "common/widgets/numbers/beat_widgets.h"
#include "common/widgets/numbers/number_box.h"
#include "common/widgets/numbers/step_number.h"
#include "common/widgets/numbers/switch_ctrl.h"
#include "common/widgets/numbers/text_progress.h"
#include "common/widgets/numbers/universe_selector.h"
#include "tests/common/support/widget_drag.h"
#include "tests/harness/slipping_hand.h"

namespace {

QList<int> Values(const QSignalSpy &spy) {
    QList<int> values;
    for (const QList<QVariant> &arguments : spy) {
        values << arguments.first().toInt();
    }
    return values;
}

}  // namespace

TEST(NumberBox, ATypedNumberBeyondTheRangeBecomesTheNearestThatFits) {
    const struct {
        int minimum, maximum;
        QString suffix, typed;
        int expected;
    } cases[] = {
        {1, 20, {}, "40", 20},    {10, 99, " s", "5", 10}, {-50, 50, " Hz", "-300", -50},
        {0, 255, {}, "128", 128}, {0, 255, {}, "x", 7},  // stays
    };
    for (const auto &c : cases) {
        CNumberBox box;
        box.setRange(c.minimum, c.maximum);
        box.setSuffix(c.suffix);
        box.setValue(7);
        box.selectAll();
        QTest::keyClicks(&box, c.typed);
        QTest::keyClick(&box, Qt::Key_Return);
        EXPECT_EQ(box.value(), c.expected) << c.typed.toStdString();
    }
}

TEST(LiveNumberBox, WhatIsTypedCountsOnceHoweverItEnds) {
    QWidget window;
    CLiveNumberBox box(&window);
    QPushButton button(&window);
    // A press on this button leaves the focus in the box, so losing the focus can't be what ends
    // the typing there.
    button.setFocusPolicy(Qt::NoFocus);
    box.setRange(0, 255);
    window.show();
    QSignalSpy changed(&box, qOverload<int>(&QSpinBox::valueChanged));
    // Leaves the box with typed text that isn't reported yet. The spy is cleared after
    // ShowValue(90), and ShowValue(30) must neither replace the text nor report anything.
    const auto type = [&](const char *text) {
        box.setFocus();
        box.ShowValue(90);
        changed.clear();
        box.selectAll();
        QTest::keyClicks(&box, text);
        box.ShowValue(30);  // a fade goes on meanwhile
    };
    const struct {
        const char *name;
        std::function<void()> end;
    } ends[] = {
        {"Return", [&] { QTest::keyClick(&box, Qt::Key_Return); }},
        {"another field", [&] { box.clearFocus(); }},
        {"a button that takes no keyboard", [&] { QTest::mousePress(&button, Qt::LeftButton); }},
        {"its window", [&] { window.close(); }},
    };
    for (const auto &way : ends) {
        SCOPED_TRACE(way.name);
        for (const int level : {100, 90}) {  // also what was there: nobody may have set it by hand
            window.show();
            ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
            type(qPrintable(QString::number(level)));
            EXPECT_EQ(changed.count(), 0);
            way.end();
            ASSERT_EQ(changed.count(), 1);
            EXPECT_EQ(changed[0][0].toInt(), level);
            // After Return or the button press the box still has the focus; losing it now must not
            // report the same number again.
            box.clearFocus();
            EXPECT_EQ(changed.count(), 1);
        }
        // Backspace deletes the selected number, and an empty field must end without a report.
        type("\b");
        way.end();
        EXPECT_EQ(changed.count(), 0) << "nothing was typed";
    }
}

TEST(StepNumber, ButtonsStepAsEachProgramWants) {
    StepNumberLook mapper;
    mapper.plusAtLeft = false;
    mapper.wraps = false;
    mapper.buttonsAlwaysReport = true;
    const struct {
        StepNumberLook look;
        bool onLeave;
        QList<int> reported;
    } cases[] = {
        {{}, false, {1}},      // from the end of the range to its start
        {mapper, true, {10}},  // stays at the end, and says so
        {mapper, false, {10}},
    };
    for (const auto &c : cases) {
        // The last two rows differ in onLeave alone: it delays typed numbers, while a click on a
        // button reports at once in both.
        CStepNumberEdit edit(1, 10, c.look, c.onLeave);
        edit.resize(200, 34);
        edit.SetValue(10, false);
        QSignalSpy changed(&edit, &CStepNumberEdit::valueChanged);
        for (QPushButton *button : edit.findChildren<QPushButton *>()) {
            if (button->toolTip() == "+") {
                QTest::mouseClick(button, Qt::LeftButton);
            }
        }
        EXPECT_EQ(Values(changed), c.reported);
    }
}

TEST(StepNumber, TypedNumbersCountWithEachKeyOrOnLeaving) {
    for (const bool onLeave : {false, true}) {
        CStepNumberEdit edit(0, 255, {}, onLeave);
        QSignalSpy changed(&edit, &CStepNumberEdit::valueChanged);
        edit.Box()->selectAll();
        QTest::keyClicks(edit.Box(), "42");
        // With onLeave the keys leave the old 0 until Return. Without it each key counts, so 42 is
        // reported as 4 and then 42, and Return adds nothing.
        EXPECT_EQ(edit.GetValue(), onLeave ? 0 : 42);
        QTest::keyClick(edit.Box(), Qt::Key_Return);
        EXPECT_EQ(edit.GetValue(), 42);
        EXPECT_EQ(Values(changed), onLeave ? QList<int>({42}) : QList<int>({4, 42}));
        edit.SetValue(7, false);
        EXPECT_EQ(changed.count(), onLeave ? 1 : 2);
    }
}

TEST(UniverseSelector, PagesAndPicksOnlyWhatIsUsable) {
    CSelUniverseCtrl selector(false, 20, 128);
    QSignalSpy changed(&selector, &CSelUniverseCtrl::universeChanged);
    const QPoint previous = PlaceIn(selector, 0.25, 0.95), next = PlaceIn(selector, 0.75, 0.95);
    const QPoint firstCell = selector.CellRect(0).center(), sixthCell = selector.CellRect(5).center();
    const auto click = [&](const QPoint &point) { QTest::mouseClick(&selector, Qt::LeftButton, {}, point); };
    click(firstCell);  // is current already
    click(next);
    EXPECT_EQ(selector.First(), 16);
    click(firstCell);
    click(sixthCell);  // the 22nd of 20
    // Cells count from First(): on the second page the first cell is 16 and the sixth is 16 + 5 =
    // 21, beyond the usable 0 to 19.
    EXPECT_EQ(Values(changed), QList<int>({16}));
    // From 16 one step back leads to 0, and the next wraps to the last page, 128 - 16 = 112,
    // although only 20 are usable.
    click(previous);
    click(previous);
    EXPECT_EQ(selector.First(), 112);
    click(next);
    EXPECT_EQ(selector.First(), 0);

    QSignalSpy title(&selector, &CSelUniverseCtrl::buttonPressed);
    const QPoint onTitle = PlaceIn(selector, 0.5, 0.05);
    QTest::mousePress(&selector, Qt::LeftButton, {}, onTitle);
    QTest::mouseRelease(&selector, Qt::LeftButton, {}, firstCell);
    EXPECT_EQ(title.count(), 0);
    click(onTitle);
    EXPECT_EQ(title.count(), 1);
}

TEST(UniverseSelector, NeverPagesBeforeTheFirstUniverse) {
    CSelUniverseCtrl selector(true, 255, 255);
    // Forty steps back pass the start repeatedly, and 255 is no multiple of 32. First() may be at
    // most 223, so that 32 numbers from there still fit into 255.
    for (int i = 0; i < 40; ++i) {
        QTest::mouseClick(&selector, Qt::LeftButton, {}, PlaceIn(selector, 0.25, 0.95));
        EXPECT_GE(selector.First(), 0);
        EXPECT_LE(selector.First(), 223);
    }
}

TEST(SoundLevel, OnlyAShownThresholdCanBeMoved) {
    const CSlippingHand::CPause still;
    CSoundLevelCtrl meter(CSoundLevelCtrl::Wide);
    QList<qreal> reported;
    QObject::connect(&meter, &CSoundLevelCtrl::thresholdChanged, [&](qreal threshold) { reported << threshold; });
    QTest::mouseClick(&meter, Qt::LeftButton, {}, QPoint(50, 8));
    meter.SetThreshold(0.5, true);
    for (const int x : {105, 209, 1}) {
        QTest::mouseClick(&meter, Qt::LeftButton, {}, QPoint(x, 8));
    }
    // The scale is 210 pixels wide: 105 gives 105 / 210 = 0.5 and 1 gives 1 / 210, while 209, the
    // last pixel, gives the full 1.0.
    EXPECT_EQ(reported, QList<qreal>({0.5, 1.0, 1 / 210.0}));
}

TEST(SoundLevel, ShowsThePictureUpToTheLevel) {
    CSoundLevelCtrl meter(CSoundLevelCtrl::Wide);
    meter.SetThreshold(0.5, true);
    const QImage picture = meter.grab().toImage();
    // The threshold 0.5 lies at 210 / 2 = 105 and is drawn two pixels wide, on 104 and 105. Their
    // neighbours are black, as no level was set.
    EXPECT_EQ(picture.pixelColor(104, 8), QColor(Qt::red));
    EXPECT_EQ(picture.pixelColor(105, 8), QColor(Qt::red));
    EXPECT_EQ(picture.pixelColor(103, 8), QColor(Qt::black));
    EXPECT_EQ(picture.pixelColor(106, 8), QColor(Qt::black));
}

TEST(BeatViewer, FlashesOnceForBeatsThatFollowQuickly) {
    CBeatViewerCtrl viewer;
    const auto isLit = [&] { return viewer.grab().toImage().pixelColor(8, 8) == QColor(Qt::red); };
    EXPECT_FALSE(isLit());
    viewer.Flash();
    EXPECT_TRUE(isLit());
    QTest::qWait(60);
    viewer.Flash();
    QTest::qWait(60);
    // 120 ms after the first flash and 60 ms after the second the light must be out: a beat that
    // follows quickly may not prolong it.
    EXPECT_FALSE(isLit());
}

TEST(BeatFrequency, CountsBeatsAndSelectsAllForTyping) {
    CBeatFrequencyCtrl box;
    const struct {
        int ms, beats, bpm;
    } cases[] = {{2000, 5, 150}, {2025, 4, 118}, {2000, 40, 999}, {0, 4, 999}};
    for (const auto &c : cases) {
        // Beats per minute are 60000 * beats / ms, cut to a whole number: 4 beats in 2025 ms are
        // 118.5 and give 118. 40 beats in 2000 ms would be 1200 and stop at 999, which a period of
        // 0 gives too.
        box.SetBeatPeriod(c.ms, c.beats);
        EXPECT_EQ(box.value(), c.bpm);
    }
    auto *edit = box.findChild<QLineEdit *>();
    // The click selects the whole number, so 128 replaces the 999 left by the last row.
    QTest::mouseClick(edit, Qt::LeftButton);
    QTest::keyClicks(edit, "128\r");
    EXPECT_EQ(box.value(), 128);
}

TEST(Switch, TogglesOnTheSwitchAndNotOnItsIcon) {
    CSwitchCtrl control(QPixmap(20, 10), QPixmap(20, 10), QSize(40, 20), Qt::black);
    control.SetIcon(QPixmap(20, 20));
    // The 68 are 40 for the switch, 20 for the icon and 8 more. So x = 10 hits the icon and x = 40
    // the switch.
    EXPECT_EQ(control.size(), QSize(68, 20));
    QSignalSpy changed(&control, &CSwitchCtrl::stateChanged);
    QTest::mouseClick(&control, Qt::LeftButton, {}, QPoint(10, 10));
    EXPECT_FALSE(control.State());
    QTest::mouseClick(&control, Qt::LeftButton, {}, QPoint(40, 10));
    EXPECT_TRUE(control.State());
    EXPECT_EQ(changed.count(), 1);
}

TEST(TextProgress, ShowsSharesOfLargeFilesAndStaysOpenOnCancel) {
    CTextProgressBarWnd window;
    auto *bar = window.findChild<QProgressBar *>();
    // Both numbers are too large for 32 bits, yet the bar must get the right share in percent.
    window.SetProgress(5000000000, 10000000000, "Half");
    EXPECT_EQ(bar->value(), 50);
    window.SetProgress(7, -1, "Unknown");
    EXPECT_EQ(bar->value(), 50);
    window.show();
    QSignalSpy cancelled(&window, &CTextProgressBarWnd::cancel);
    QTest::mouseClick(window.findChild<QPushButton *>(), Qt::LeftButton);
    EXPECT_EQ(cancelled.count(), 1);
    EXPECT_TRUE(window.isVisible());
}
