/*
 * Exercises CClockEdit and its variants, which show a QTime as a row of fields, with or without
 * buttons around them. Tests type into the inner spin boxes or click the buttons, found by their
 * position among the children, and then compare GetTime with the expected time. The main rules are
 * how typed or stepped values carry into the neighboring field, when they are refused, and that
 * milliseconds stay on frames of 40 ms.
 */
#include "common/widgets/times/clock_edit.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QLineEdit>
#include <QPushButton>
#include <QSignalSpy>
#include <QSpinBox>
#include <QtTest>

namespace {

// Turns the recorded signal arguments into text, so that a whole sequence can be compared at once
// and a failure prints readable times.
QStringList Reports(const QSignalSpy &changes) {
    QStringList times;
    for (const QList<QVariant> &change : changes) {
        times += change[0].toTime().toString("hh:mm:ss.zzz");
    }
    return times;
}

/// The remote controller's clock, with a minus and a plus around each field.
ClockLook Around() {
    ClockLook look;
    look.buttons = ClockLook::Around;
    return look;
}

}  // namespace

TEST(ClockEdit, TellsOfEveryFieldThatChanges) {
    CHMSTimeEdit edit;
    edit.SetTime(QTime(1, 2, 3));
    QSignalSpy changes(&edit, &CClockEdit::timeChanged);
    edit.SetTime(QTime(4, 5, 6));
    // The fields are set from left to right and each reports its own change, so listeners see
    // mixed times such as 04:02:03 before the final one.
    EXPECT_EQ(Reports(changes), QStringList({"04:02:03.000", "04:05:03.000", "04:05:06.000"}));
    EXPECT_EQ(edit.GetTime(), QTime(4, 5, 6));
}

TEST(ClockEdit, TypedMillisecondsCountAsWholeFrames) {
    CSpinBoxTimeEdit edit;
    edit.show();
    QSpinBox *ms = edit.findChildren<QSpinBox *>()[2];
    QSignalSpy changes(&edit, &CClockEdit::timeChanged);
    ms->selectAll();
    QTest::keyClicks(ms, "95");
    // 95 ms hold two whole frames of 40 ms, hence 80. The reported time is rounded while typing;
    // the box itself is checked after Return.
    EXPECT_EQ(Reports(changes).last(), "00:00:00.080");
    QTest::keyClick(ms, Qt::Key_Return);
    EXPECT_EQ(ms->value(), 80);
}

TEST(ClockEdit, DigitsCountAlsoAfterAClickBehindTheUnit) {
    CHMTimeEdit edit;
    edit.SetTime(QTime(1, 7));
    edit.show();
    QSpinBox *minutes = edit.findChildren<QSpinBox *>()[1];
    // Puts the cursor behind the unit, where digits would not belong to the number if the field
    // took them literally.
    minutes->findChild<QLineEdit *>()->end(false);
    QTest::keyClicks(minutes, "23");
    EXPECT_EQ(edit.GetTime(), QTime(1, 23));
}

TEST(ClockEdit, MoreThanAFieldHoldsIsCarriedOrRefused) {
    struct Case {
        TimeFields fields;
        QTime before;
        int field;
        const char *typed;
        QTime after;
    };
    const TimeFields clock{kHourField, kMinuteField, kSecondField};
    const TimeFields cell{{TimeUnit::Minutes, 43}, kSecondField, kFrameField};
    // 90 minutes become 1:30, but from 23:05 they would pass midnight and are refused. 600 seconds
    // add 10 minutes to the 5. The cell's minutes have no hour field to carry into, so 90 is
    // refused there. 1500 ms become 1 s and 500 ms, cut to 480, the last whole frame.
    const Case cases[] = {
        {clock, {0, 5, 0}, 1, "90", {1, 30, 0}},      {clock, {23, 5, 0}, 1, "90", {23, 5, 0}},
        {clock, {0, 5, 0}, 2, "600", {0, 15, 0}},     {cell, {0, 5, 0}, 0, "90", {0, 5, 0}},
        {cell, {0, 5, 0}, 2, "1500", {0, 5, 1, 480}},
    };
    for (const Case &one : cases) {
        SCOPED_TRACE(one.typed);
        CClockEdit edit(one.fields, {});
        edit.SetTime(one.before);
        edit.show();
        QSpinBox *field = edit.findChildren<QSpinBox *>()[one.field];
        field->selectAll();
        QTest::keyClicks(field, one.typed);
        EXPECT_EQ(edit.GetTime(), one.after) << "an OK button that takes no focus reads it so";
        QTest::keyClick(field, Qt::Key_Return);
        EXPECT_EQ(edit.GetTime(), one.after);
        // After a carry or a refusal the number on display must agree with the field's value, not
        // with what was typed.
        EXPECT_EQ(field->value(), edit.findChildren<QSpinBox *>()[one.field]->cleanText().toInt());
    }
}

TEST(ClockEdit, AClickSelectsTheNumberAndTabGoesToTheNextField) {
    QWidget window;
    CClockEdit edit({kMinuteField, kSecondField}, Around(), &window);
    edit.SetTime(QTime(0, 12, 34));
    window.show();
    window.activateWindow();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
    auto *minutes = edit.findChildren<QLineEdit *>()[0];
    // No selectAll here: the click itself has to select the 12, or the 7 would be inserted into
    // it.
    QTest::mouseClick(minutes, Qt::LeftButton, {}, QPoint(minutes->width() / 2, minutes->height() / 2));
    QTest::keyClicks(QApplication::focusWidget(), "7");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    QTest::keyClicks(QApplication::focusWidget(), "8");
    EXPECT_EQ(edit.GetTime(), QTime(0, 7, 8));
}

TEST(ClockEdit, MinutesOfCellsEndAt43) {
    CSpinBoxTimeEdit edit(nullptr, true);
    edit.SetTime(QTime(0, 43));
    // The first spin box holds the minutes; a step beyond 43 begins again at 0.
    edit.findChild<QSpinBox *>()->stepUp();
    EXPECT_EQ(edit.GetTime(), QTime(0, 0));
}

TEST(ClockEdit, ButtonsCarryIntoTheNextUnitOnly) {
    struct Case {
        const char *what;
        TimeFields fields;
        QTime before;
        int button;  ///< counted from the left: minus, plus of each field
        QTime after;
    };
    // Button 5 is the plus of the third field and 4 its minus. With hours and seconds alone, 59 s
    // wraps to 0 and the hour stays 1, because the missing minutes break the chain. 960 ms plus
    // one frame of 40 make the next second.
    const Case cases[] = {
        {"midnight", {kHourField, kMinuteField, kSecondField}, {23, 59, 59}, 5, {0, 0, 0}},
        {"back again", {kHourField, kMinuteField, kSecondField}, {0, 0, 0}, 4, {23, 59, 59}},
        {"no minutes to carry into", {kHourField, kSecondField}, {1, 0, 59}, 3, {1, 0, 0}},
        {"frames", {kSecondField, kFrameField}, {0, 0, 1, 960}, 3, {0, 0, 2}},
    };
    for (const Case &one : cases) {
        SCOPED_TRACE(one.what);
        CClockEdit edit(one.fields, Around());
        edit.SetTime(one.before);
        QTest::mouseClick(edit.findChildren<QPushButton *>()[one.button], Qt::LeftButton);
        EXPECT_EQ(edit.GetTime(), one.after);
        for (const QLineEdit *field : edit.findChildren<QLineEdit *>()) {
            EXPECT_FALSE(field->hasSelectedText());
        }
    }
}

TEST(ClockEdit, FieldsTakeTheUnitsThatAreMissing) {
    CClockEdit edit({kMinuteField, kSecondField, kFrameField}, Around());
    edit.SetMSecs(2 * 60000 + 3080);
    EXPECT_EQ(edit.GetMSecs(), 2 * 60000 + 3080);
    // Without a minutes field the two minutes count as 120 seconds, so the single field holds 123.
    CClockEdit seconds({{TimeUnit::Seconds, 3600}}, Around());
    seconds.SetTime(QTime(0, 2, 3));
    EXPECT_EQ(seconds.GetMSecs(), 123000);
}
