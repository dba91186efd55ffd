/*
 * Tests the duration editors, which hold a length in milliseconds instead of a time of day, and
 * the dialog built around one. One pair of plus and minus buttons steps the chosen field, and
 * steps carry between fields but stop at the ends. Setting a time from code is silent and may lie
 * outside the range; steps and typed edits bring it back inside and emit timeChanged. The helpers
 * show a window, pick a field by index and press a button.
 */
#include "common/widgets/times/duration_edit.h"

#include <gtest/gtest.h>

#include <QLineEdit>
#include <QPushButton>
#include <QSignalSpy>
#include <QSpinBox>
#include <QtTest>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/times/time_dlg.h"

namespace {

constexpr int kMinute = 60000;
constexpr int kHour = 60 * kMinute;

void Show(QWidget &window) {
    window.show();
    window.activateWindow();
    // A failed ASSERT leaves just this helper; the calling test runs on.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&window));
}

QSpinBox *Field(QWidget &edit, int index) {
    return edit.findChildren<QSpinBox *>()[index];
}

/// As a user does: the pointer is really there.
void ClickField(QWidget &edit, int index) {
    QSpinBox *field = Field(edit, index);
    // The hover state is updated by the event loop, so the click waits until the field knows that
    // the pointer is over it.
    QTest::mouseMove(field, field->rect().center());
    ASSERT_TRUE(QTest::qWaitFor([field] { return field->underMouse(); }));
    QTest::mouseClick(field->findChild<QLineEdit *>(), Qt::LeftButton);
}

void Press(QWidget &edit, bool up) {
    for (QPushButton *button : edit.findChildren<QPushButton *>()) {
        // The buttons are told apart by their tooltips. The minus is the typographic sign, not the
        // keyboard's hyphen, and has to match exactly.
        if (button->toolTip() == (up ? "+" : "−")) {
            return QTest::mouseClick(button, Qt::LeftButton);
        }
    }
    FAIL() << "no such button";
}

}  // namespace

TEST(DurationEdit, ButtonsCarryAndStopAtTheEnds) {
    struct Case {
        const char *what;
        std::function<CDurationEdit *()> create;
        TimeUnit unit;
        int before;
        bool up;
        int after;
    };
    const auto hours = [] { return new CHMSMsTimeEdit; };
    const auto minutes = [] { return new CMSMsTimeEdit; };
    const auto seconds = [] { return new CSMsTimeEdit; };
    const auto whole = [] { return new CSTimeEdit; };
    // 3599960 ms, or 59:59.960: the last frame before a full hour.
    const int top = kHour - 40;
    // With an hours field, one frame after top gives a full hour. The editor with minutes as its
    // largest field stays at top, while the one with seconds reaches 3600 s. A day of 86400000 ms
    // is the upper end, and neither end wraps around.
    const Case cases[] = {
        {"seconds into minutes", hours, TimeUnit::Seconds, 59000, true, kMinute},
        {"milliseconds into hours", hours, TimeUnit::Milliseconds, top, true, kHour},
        {"borrowed from hours", hours, TimeUnit::Milliseconds, kHour, false, top},
        {"the last frame of a day", hours, TimeUnit::Milliseconds, 24 * kHour - 40, true, 24 * kHour},
        {"a day is the maximum", hours, TimeUnit::Milliseconds, 24 * kHour, true, 24 * kHour},
        {"hours don't begin again", hours, TimeUnit::Hours, 24 * kHour, true, 24 * kHour},
        {"never below 0", hours, TimeUnit::Seconds, 0, false, 0},
        {"minutes don't begin again", minutes, TimeUnit::Milliseconds, top, true, top},
        {"an hour of seconds", seconds, TimeUnit::Milliseconds, top, true, kHour},
        {"whole seconds", whole, TimeUnit::Seconds, 5000, false, 4000},
    };
    for (const Case &one : cases) {
        SCOPED_TRACE(one.what);
        const std::unique_ptr<CDurationEdit> edit(one.create());
        QSignalSpy changes(edit.get(), &CDurationEdit::timeChanged);
        // Chooses which unit the buttons step; the time itself comes from SetTime.
        edit->SelectField(one.unit);
        edit->SetTime(one.before);
        EXPECT_EQ(edit->GetTime(), one.before);
        EXPECT_EQ(changes.size(), 0);
        Press(*edit, one.up);
        EXPECT_EQ(edit->GetTime(), one.after);
        // A press is reported once even where the time can't move, as at 0 or at a full day.
        ASSERT_EQ(changes.size(), 1);
        EXPECT_EQ(changes[0][0].toInt(), one.after);
    }
}

TEST(DurationEdit, RangeHoldsStepsAndEdits) {
    CHMSMsTimeEdit edit;
    edit.SetRange(1000, 5000);
    edit.SetTime(0);
    // SetTime does not clamp: 0 stays although the range begins at 1000.
    EXPECT_EQ(edit.GetTime(), 0);
    Show(edit);
    QSignalSpy changes(&edit, &CDurationEdit::timeChanged);
    Field(edit, 2)->setFocus();
    // Return without typing is enough to finish an edit, and finishing pulls the 0 up to 1000.
    QTest::keyClick(Field(edit, 2), Qt::Key_Return);
    EXPECT_EQ(edit.GetTime(), 1000);
    edit.SetTime(60000);
    // From 60000 a step up lands on 5000, the upper limit, so a press can also lower the time.
    Press(edit, true);
    EXPECT_EQ(edit.GetTime(), 5000);
    EXPECT_EQ(changes.last()[0].toInt(), 5000);
}

TEST(DurationEdit, TheEndOfASecondShowsAsItsLastFrame) {
    CHMSMsTimeEdit edit;
    edit.SetTime(19999);
    // 19999 ms contain 499 whole frames of 40 ms, which makes 19960; rounding up would show the
    // next second.
    EXPECT_EQ(edit.GetTime(), 19960);
}

TEST(DurationEdit, TypedMillisecondsAreWholeFrames) {
    CSMsTimeEdit edit;
    Show(edit);
    QSpinBox *field = Field(edit, 1);
    field->setFocus();
    field->selectAll();
    QSignalSpy changes(&edit, &CDurationEdit::timeChanged);
    QTest::keyClicks(field, "55");
    // Half-typed numbers are not reported. Return then cuts 55 to one frame, 40, and sends a
    // single signal.
    EXPECT_EQ(changes.size(), 0);
    QTest::keyClick(field, Qt::Key_Return);
    EXPECT_EQ(field->value(), 40);
    ASSERT_EQ(changes.size(), 1);
    EXPECT_EQ(changes[0][0].toInt(), 40);
}

TEST(DurationEdit, TypedSecondsBecomeMinutes) {
    CHMSMsTimeEdit edit;
    Show(edit);
    QSignalSpy changes(&edit, &CDurationEdit::timeChanged);
    ClickField(edit, 2);
    // Typed straight after the click, without selectAll. The 90 seconds carry over as 1 minute and
    // 30 seconds.
    QTest::keyClicks(Field(edit, 2), "90");
    QTest::keyClick(Field(edit, 2), Qt::Key_Return);
    EXPECT_EQ(edit.GetTime(), 90000);
    EXPECT_EQ(changes.last()[0].toInt(), 90000);
}

TEST(DurationEdit, OnlyAClickChoosesTheFieldToStep) {
    CHMSMsTimeEdit edit;
    Show(edit);
    ClickField(edit, 1);
    Press(edit, true);
    EXPECT_EQ(edit.GetTime(), kMinute);
    // Moves the pointer off the fields, so that the focus below comes from Tab alone and can't
    // pass for a click.
    QTest::mouseMove(&edit, QPoint(edit.width() - 2, 2));
    Field(edit, 0)->setFocus(Qt::TabFocusReason);
    Press(edit, true);
    // Had Tab chosen the hours, this would be an hour and a minute.
    EXPECT_EQ(edit.GetTime(), 2 * kMinute);
}

TEST(TimeDlg, ReturnAndOkReadWhatIsTyped) {
    // The 0 stands for a click on the OK button instead of a key.
    for (const int key : {int(Qt::Key_Return), 0}) {
        CTimeDlg dialog(2000, 0, 10000, nullptr);
        Show(dialog);
        QSpinBox *seconds = Field(dialog, 2);
        seconds->setFocus();
        seconds->selectAll();
        QTest::keyClicks(seconds, "30");
        if (key) {
            QTest::keyClick(seconds, Qt::Key(key));
        } else {
            QTest::mouseClick(dialog.findChild<CCustomButtonBox *>()->okButton, Qt::LeftButton);
        }
        EXPECT_EQ(dialog.result(), int(QDialog::Accepted)) << key;
        // The typed 30 seconds exceed the limit of 10000 ms, so both ways must finish the edit and
        // clamp it before the dialog closes.
        EXPECT_EQ(dialog.GetTime(), 10000) << key;
    }
}
