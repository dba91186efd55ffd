/*
 * Drives CTriggerDlg as a user and connected devices would: a test fills the CTriggerSet, opens
 * the dialog, presses keys and buttons or passes in MIDI, DMX, serial and shortcut messages, then
 * closes it and reads the set. Edits reach the set when the dialog is accepted or the question on
 * leaving is answered with Yes. The tab, the place and the learning switch belong to the fixture
 * and outlive a dialog, so the next Open() starts from what the last one left.
 */
#include "common/windows/triggers/trigger_dlg.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QPushButton>
#include <QSpinBox>
#include <QTabWidget>
#include <QtTest>

#include "common/triggers/time_trigger.h"
#include "common/triggers/trigger_set.h"
#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/times/clock_edit.h"
#include "common/windows/triggers/calendar/time_trigger_tab.h"
#include "common/windows/triggers/midi_trigger_box.h"
#include "common/windows/triggers/serial_text_box.h"
#include "common/windows/triggers/shortcut_tab.h"
#include "common/windows/triggers/trigger_input_tab.h"
#include "common/windows/triggers/trigger_output_tab.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/windows/triggers/numbered_theme.h"

namespace {

// The order of the tabs in the dialog; Time is there only when the set has a timeTrigger.
enum Tab { Shortcuts, Input, Output, Time };

// What can be chosen, as texts of the program.
const QString kMidiNote = "319", kDmxLevel = "452", kLearnDmx = "661", kAutoRelease = "322", kStartOnly = "679",
              kOnOff = "902", kFeedback = "987";

/// The dialog of a button, in a program with two universes.
class Dialog : public testing::Test {
protected:
    Dialog() { set.Init(false, true, true, true); }

    CTriggerDlg &Open(int shownTab) {
        tab = shownTab;
        return Open();
    }
    CTriggerDlg &Open() {
        // The dialog writes the current tab and the learning switch back into these members. It
        // gets the levels as a pointer, so a test can change them while it is open.
        TriggerSurroundings program{
            tab, place, closes, learnsDmx, takesButtons, int(levels.size()), [this](int universe) {
                return levels[size_t(universe)].data();
            }};
        program.asksStartOnly = !isMapper;
        program.hasDefaultValue = isMapper;
        dialog = std::make_unique<CTriggerDlg>(set, program);
        dialog->show();
        // Without an active window there is no focus widget, and the key tests send their keys to
        // that.
        EXPECT_TRUE(QTest::qWaitForWindowActive(dialog.get()));
        return *dialog;
    }
    // The press alone counts; no release follows.
    void Ok() { QTest::mousePress(dialog->findChild<CCustomButtonBox *>()->okButton, Qt::LeftButton); }

    QAbstractButton *Find(const QString &text) {
        for (auto *one : dialog->findChildren<QAbstractButton *>()) {
            // Several tabs carry the same texts, kMidiNote for one, so hidden buttons are passed
            // over.
            if (one->text() == text && one->isVisible()) {
                return one;
            }
        }
        ADD_FAILURE() << "There is no " << text.toStdString();
        return nullptr;
    }
    void Choose(const QString &text) { Find(text)->click(); }

    // Members are destroyed in reverse order: the dialog before the set and the levels it was
    // opened with, the theme last.
    CNumberedTheme theme;
    int tab = Input;
    QRect place;
    bool isMapper = false;
    bool closes = false, learnsDmx = true, takesButtons = false;
    std::vector<std::array<quint8, 512>> levels{{}, {}};
    CTriggerSet set;
    std::unique_ptr<CTriggerDlg> dialog;
};

}  // namespace

TEST_F(Dialog, ThePressedKeyFiresTheButton) {
    struct Case {
        Qt::Key key;
        Qt::KeyboardModifiers modifiers;
        QString text, shortCut;
    };
    const Case cases[] = {
        {Qt::Key_B, {}, "b", "b"},
        {Qt::Key_Exclam, Qt::ShiftModifier, "!", "!"},
        {Qt::Key_F4, {}, "", "F4"},  // opens lists elsewhere
        {Qt::Key_Space, {}, " ", "Space"},
        {Qt::Key_Left, {}, "", "Left"},
        {Qt::Key_Enter, Qt::KeypadModifier, "\r", "Enter"},
    };
    for (const Case &one : cases) {
        // Another key stands there first, so a key that was not taken cannot pass as success.
        set.SetShortCut("a");
        Open(Shortcuts);
        QWidget *focus = QApplication::focusWidget();
        ASSERT_TRUE(focus);
        QTest::sendKeyEvent(QTest::Click, focus, one.key, one.text, one.modifiers);
        // A modifier and a dead key follow the real one and must not replace it.
        for (const Qt::Key silent : {Qt::Key_Shift, Qt::Key_Dead_Circumflex}) {
            QTest::sendKeyEvent(QTest::Click, focus, silent, QString(), Qt::NoModifier);
        }
        QInputMethodQueryEvent writing(Qt::ImEnabled);
        QCoreApplication::sendEvent(focus, &writing);
        EXPECT_FALSE(writing.value(Qt::ImEnabled).toBool()) << "a Chinese word is no key";
        // Return confirms the dialog, whereas the keypad's Enter, in the last case, is a key that
        // can be chosen.
        QTest::keyClick(focus, Qt::Key_Return);
        EXPECT_EQ(dialog->result(), QDialog::Accepted);
        EXPECT_EQ(set.shortCut, one.shortCut);
        EXPECT_TRUE(set.MatchesKey(one.key, QKeySequence(one.key).toString())) << one.shortCut.toStdString();
    }
}

TEST_F(Dialog, TheKeyBoxCanBeEmptied) {
    set.SetShortCut("F5");
    Open(Shortcuts);
    QWidget *focus = QApplication::focusWidget();
    QTest::keyClick(focus, Qt::Key_A, Qt::ControlModifier);
    // Delete empties the box instead of being taken as the new key.
    QTest::keyClick(focus, Qt::Key_Delete);
    QTest::keyClick(focus, Qt::Key_Return);
    EXPECT_EQ(set.shortCut, "");
    EXPECT_EQ(set.keyCode, -1);
}

TEST_F(Dialog, LearnsTheMidiControlThatIsMeant) {
    struct Message {
        int kind, number, value;
    };
    struct Case {
        const char *what;
        std::vector<Message> messages;
        const char *learned;
    };
    constexpr int N = CMidiTrigger::Note, C = CMidiTrigger::Controller, P = CMidiTrigger::ProgramChange;
    // A note counts when it is pressed, with a value above 0, and the latest press wins. A fader
    // is taken at once when nothing is learned yet, but to replace another control it has to move:
    // controller 8 going from 64 to 65 and back is not enough, going from 64 to 68 is. Two equal
    // values of 127 count as a button.
    const Case cases[] = {
        {"a key that is let go late", {{N, 60, 1}, {N, 62, 1}, {N, 60, 0}, {N, 62, 0}}, "N62"},
        {"the key that opened the dialog", {{N, 60, 0}}, ""},
        {"one touch of a fader", {{C, 7, 12}}, "C7"},
        {"a second fader trembles", {{C, 7, 12}, {C, 8, 64}, {C, 8, 65}, {C, 8, 64}, {C, 7, 15}, {C, 8, 65}}, "C7"},
        {"a second fader is moved", {{C, 7, 12}, {C, 8, 64}, {C, 8, 66}, {C, 8, 68}}, "C8"},
        {"a fader trembled first", {{C, 8, 64}, {C, 7, 1}, {C, 7, 5}, {C, 8, 65}}, "C7"},
        {"a fader trembles after a key", {{N, 60, 1}, {C, 8, 64}, {C, 8, 65}}, "N60"},
        {"a button that never tells its release", {{C, 7, 12}, {C, 9, 127}, {C, 9, 127}}, "C9"},
        {"a program", {{N, 60, 1}, {P, 5, -1}}, "P5"},
    };
    for (const Case &one : cases) {
        for (const Tab shown : {Input, Output}) {
            set.Init(false, true, true, true);
            Open(shown);
            for (const Message &message : one.messages) {
                dialog->OnMidiReceived(message.kind, 3, message.number, message.value);
            }
            Ok();
            const CMidiTrigger &learned = shown == Input ? set.midiIn : set.midiOut;
            EXPECT_EQ(learned.GetText(), one.learned) << one.what;
            // The messages come on channel 3; where nothing was learned the channel stays 0.
            EXPECT_EQ(learned.channel, learned.kind == 0 ? 0 : 3) << one.what;
            // Only the side whose tab is open learns.
            EXPECT_EQ((shown == Input ? set.midiOut : set.midiIn).kind, 0) << one.what;
        }
    }
}

TEST_F(Dialog, LearnsTheDmxFaderThatIsMoved) {
    levels[1][0] = 200;  // stands there all the time
    // Movement is measured from the levels found on opening, so a channel that stands at 200 is
    // not learned.
    Open(Input);
    const auto move = [this](int channel, quint8 level) {
        levels[1][size_t(channel)] = level;
        dialog->OnDmxInReceived(1);
    };
    move(36, 2);  // trembles
    Ok();
    EXPECT_EQ(set.dmxIn.kind, CDmxTrigger::None);

    Open(Input);
    // Channels are counted from 0 here and from 1 in the text: index 37 becomes C38. The small
    // change of index 36 that follows, from 2 to 1, does not take its place.
    move(37, 90);
    move(36, 1);
    Ok();
    EXPECT_EQ(set.dmxIn.universe, 1);
    EXPECT_EQ(set.dmxIn.GetText(), "C38-(127-255)");

    Open(Input);
    Choose(kDmxLevel);
    Choose(kLearnDmx);
    move(5, 50);  // isn't learned, and stays known
    EXPECT_FALSE(learnsDmx);
    Choose(kLearnDmx);
    move(37, 120);
    // Two steps are enough once the channel is learned: the level follows from 120 to 122.
    move(37, 122);
    Ok();
    EXPECT_EQ(set.dmxIn.GetText(), "C38-122");

    Open(Input);
    move(40, 255);  // a flash button
    // Letting go does not turn the learned level of 255 into 0. The choice of a level still holds
    // from the OK before.
    move(40, 0);
    Ok();
    EXPECT_EQ(set.dmxIn.GetText(), "C41-255");
}

TEST_F(Dialog, ClosesWithTheFirstTriggerIfWanted) {
    closes = true;
    CTimeTrigger time;
    set.timeTrigger = &time;
    Open(3);
    // Messages that meet the time tab are not kept for later either: midiIn is still None after
    // the dialog has closed.
    dialog->OnMidiReceived(CMidiTrigger::Note, 0, 60, 1);
    dialog->OnRS232Received("GO");
    dialog->OnShortcutReceived({1, 0, 0});
    EXPECT_TRUE(dialog->isVisible());  // nothing there to learn them

    dialog->tabs->setCurrentIndex(Input);
    dialog->OnDmxInReceived(0);
    EXPECT_TRUE(dialog->isVisible());  // no fader was moved
    dialog->OnRS232Received("GO");
    EXPECT_FALSE(dialog->isVisible());
    EXPECT_EQ(dialog->result(), QDialog::Accepted);
    EXPECT_EQ(set.rs232In, "GO");
    EXPECT_EQ(set.midiIn.kind, CMidiTrigger::None);

    Open(Shortcuts);
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Shift);
    EXPECT_TRUE(dialog->isVisible());
    dialog->OnShortcutReceived({3, 0, 2});
    EXPECT_FALSE(dialog->isVisible());
    EXPECT_EQ(set.saTrigger, (std::array<quint8, 3>{3, 0, 2}));
}

TEST_F(Dialog, AFaderIsOfferedWhatHasALevel) {
    // A set with a range of levels is offered neither a serial text nor a remote key, so both
    // messages are ignored and the dialog stays open although closes is set.
    set.Init(0, 100);
    closes = true;
    for (const Tab shown : {Input, Output, Shortcuts}) {
        Open(shown);
        for (const CSerialTextBox *box : dialog->findChildren<CSerialTextBox *>()) {
            EXPECT_FALSE(box->isVisible());
        }
        dialog->OnRS232Received("GO");
        dialog->OnShortcutReceived({3, 0, 2});
        EXPECT_TRUE(dialog->isVisible());
        Ok();
    }
    EXPECT_FALSE(set.HasTrigger());
}

TEST_F(Dialog, OkWithoutAChangeKeepsEverything) {
    for (const char *text : {
             "1;0;0;F5;1|9|7|10|100|1;2|1|4|0|10|20;3|99|2;2|0|12|5|90;IN;OUT",  // more remote keys than are offered
             "0;1;1;x;2|9|7|10|100|0;1|9|4|77|10|20;0|0|1;1|15|12|1|90;;",       // more universes than there are
             "0;1;0;;3|0|5|64|127|0;;;3|0|12|64|127;;",
         }) {
        set.Init(false, true, true, true);
        set.FromSettingsText(text);
        // Taken after loading, so only what the dialog changes can fail the comparison, not what
        // FromSettingsText makes of these texts.
        const QString before = set.ToSettingsText();
        for (const Tab shown : {Shortcuts, Input, Output}) {
            Open(shown);
            Ok();
            EXPECT_EQ(set.ToSettingsText(), before);
        }
    }
}

TEST_F(Dialog, OnlyOkChangesTheButton) {
    const QString before = set.ToSettingsText();
    CUser user;
    const std::function<void()> ends[] = {[&] {
                                              // The answer has to be arranged before the key or
                                              // the close, because these return only when the
                                              // question is gone.
                                              user.Will({Press(QMessageBox::No)});
                                              QTest::keyClick(dialog.get(), Qt::Key_Escape);
                                          },
                                          [&] {
                                              user.Will({Press(QMessageBox::No)});
                                              dialog->close();
                                          },
                                          [this] {
                                              auto *buttons = dialog->findChild<CCustomButtonBox *>();
                                              QTest::mousePress(buttons->cancelButton, Qt::LeftButton);
                                          }};
    for (const auto &end : ends) {
        Open(Input);
        Choose(kMidiNote);
        Choose(kAutoRelease);
        dialog->tabs->setCurrentIndex(Output);
        end();
        EXPECT_FALSE(dialog->isVisible());
        EXPECT_EQ(dialog->result(), QDialog::Rejected);
        EXPECT_EQ(set.ToSettingsText(), before);
        // The tab is remembered even when the edits are dropped.
        EXPECT_EQ(tab, Output);
    }
}

TEST_F(Dialog, AnEndIsCorrectedOnlyAfterItsLastDigit) {
    // The start is 20:30 and the end was 21:00. Typing 20 makes the end 20:00 for a moment, before
    // the start, and that must be left alone until 45 follows. After 19 nothing follows, so
    // leaving moves the end to 20:31, one minute after the start.
    const struct {
        const char *hour, *minute;
        QTime end;
    } cases[] = {{"23", "", {23, 0}}, {"20", "45", {20, 45}}, {"19", "", {20, 31}}};
    for (const auto &[hour, minute, end] : cases) {
        for (const bool byMouse : {false, true}) {
            SCOPED_TRACE(testing::Message() << hour << ' ' << minute << (byMouse ? " by mouse" : ""));
            CTimeTrigger time;
            time.hasStart = time.hasEnd = true;
            time.startDate = time.endDate = {2030, 3, 31};
            time.startTime = QTime(20, 30);
            time.endTime = QTime(21, 0);
            set.timeTrigger = &time;
            Open(Time);
            // The second time field is the end, and its first spin box holds the hours.
            auto *hours = dialog->findChildren<CHMTimeEdit *>()[1]->findChild<QSpinBox *>();
            hours->setFocus();
            hours->selectAll();
            QTest::keyClicks(hours, hour);
            if (*minute) {
                QTest::keyClick(hours, Qt::Key_Tab);
                QTest::keyClicks(QApplication::focusWidget(), minute);
            }
            // Both ways out have to take over a field that is still being edited.
            byMouse ? Ok() : QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
            EXPECT_FALSE(dialog->isVisible());
            EXPECT_EQ(time.endTime, end);
        }
    }
}

TEST_F(Dialog, EscapeAsksBeforeAnEditIsLost) {
    CTimeTrigger time;
    time.hasStart = true;
    time.startDate = {2026, 12, 24};
    set.timeTrigger = &time;
    CUser user;
    Open(Input);
    QTest::keyClick(dialog.get(), Qt::Key_Escape);
    EXPECT_FALSE(dialog->isVisible()) << "nothing has changed";

    Open(Input);
    dialog->OnMidiReceived(CMidiTrigger::Note, 3, 60, 100);
    user.Will({Press(QMessageBox::Yes)});
    QTest::keyClick(dialog.get(), Qt::Key_Escape);
    EXPECT_EQ(set.midiIn.number, 60);

    Open(Input);
    dialog->timeTab->trigger.startDate = {2026, 12, 31};  // a date stands on a button, not in a field
    user.Will({Press(QMessageBox::Yes)});
    QTest::keyClick(dialog.get(), Qt::Key_Escape);
    EXPECT_EQ(time.startDate.day(), 31);
}

TEST_F(Dialog, ARangeThatEndsBeforeItBeginsIsNoTrigger) {
    // Low and high are 100 and 10 here, 127 and 0 below: neither range holds a value, so OK leaves
    // no trigger, and midiIn even loses its number 7.
    set.midiIn = {9, 7, 100, 10, false, CMidiTrigger::Controller};
    set.midiOut = {9, 7, 127, 0, false, CMidiTrigger::Controller};
    set.dmxIn.kind = CDmxTrigger::Scale;
    set.dmxIn.low = 20;
    set.dmxIn.high = 10;
    Open();
    Ok();
    EXPECT_FALSE(set.HasTrigger());
    EXPECT_FALSE(set.HasMidiOutput());
    EXPECT_EQ(set.midiIn.number, 68);
}

TEST_F(Dialog, WhatComesInIsSentBackInsteadOfTheOutput) {
    set.midiOut = {2, 12, 0, 127, false, CMidiTrigger::Note};
    Open(Input);
    CMidiTriggerBox &out = *dialog->outputTab->midi;
    Choose(kFeedback);
    dialog->tabs->setCurrentIndex(Output);
    EXPECT_FALSE(Find(kMidiNote)->isEnabled());
    // The locked output does not learn either, so N12 is there again once feedback is off.
    dialog->OnMidiReceived(CMidiTrigger::ProgramChange, 0, 5, -1);
    EXPECT_EQ(out.Result().GetText(), "N12");

    dialog->tabs->setCurrentIndex(Input);
    Choose(kFeedback);
    dialog->tabs->setCurrentIndex(Output);
    EXPECT_TRUE(Find(kMidiNote)->isEnabled());
    Ok();
    EXPECT_EQ(set.midiOut.GetText(), "N12");
    EXPECT_EQ(set.midiOut.low, 1);  // a note without velocity would be its end
}

TEST_F(Dialog, OpensWhereItWas) {
    // No timeTrigger is set, so there is no tab 3 and the dialog opens on Input.
    Open(3);
    EXPECT_EQ(dialog->tabs->currentIndex(), Input);  // another button had a fourth tab
    const auto hasFrame = [this] { return dialog->frameGeometry() != dialog->geometry(); };
    // The window manager adds its frame some time after showing; a position read before that could
    // differ from the final one.
    ASSERT_TRUE(QTest::qWaitFor(hasFrame));
    dialog->move(300, 200);
    ASSERT_TRUE(QTest::qWaitFor([this] { return dialog->pos() == QPoint(300, 200); }));
    // geometry() starts inside the frame while pos() includes it, so this finds a dialog that
    // creeps by the size of its frame at each opening.
    const QPoint pos = dialog->geometry().topLeft();
    Ok();
    Open();
    ASSERT_TRUE(QTest::qWaitFor(hasFrame));
    EXPECT_TRUE(QTest::qWaitFor([&] { return dialog->geometry().topLeft() == pos; }));
    Ok();
    // A stored place far off to the right must not leave the dialog out of sight.
    place.moveLeft(100000);
    Open();
    EXPECT_LT(dialog->pos().x(), 2000);
}

TEST_F(Dialog, StartsOnlyOrStartsAndStops) {
    set.onOff = true;
    Open();
    Choose(kStartOnly);
    Ok();
    EXPECT_FALSE(set.onOff);
    // Where the set leaves no choice, OK puts onOff back to true; for the mapper, in the next
    // test, it stays false.
    set.canOnOff = false;
    Open();
    Ok();
    EXPECT_TRUE(set.onOff);
}

TEST_F(Dialog, TheMapperAsksForOnOffAndADefaultValue) {
    isMapper = true;
    set.Init(10, 60);
    set.canOnOff = true;
    Open();
    EXPECT_FALSE(dialog->shortcutTab->findChild<QSpinBox *>());
    // Only spin boxes directly on the dialog are meant, not those inside the tabs; 35 lies within
    // the range of 10 to 60 given to Init.
    for (QSpinBox *box : dialog->findChildren<QSpinBox *>(QString(), Qt::FindDirectChildrenOnly)) {
        EXPECT_TRUE(box->isVisible());
        box->setValue(35);
    }
    Choose(kOnOff);
    Ok();
    EXPECT_EQ(set.value, 35);
    EXPECT_FALSE(set.onOff);

    set.canOnOff = false;
    Open();
    Ok();
    EXPECT_FALSE(set.onOff);
}

TEST_F(Dialog, WhoeverOnlyLooksThroughItsTabsIsAskedNothing) {
    Open(Input);
    for (const int tab : {Output, Shortcuts, Output}) {
        dialog->findChild<QTabWidget *>()->setCurrentIndex(tab);
        QTest::qWait(10);
    }
    int questions = 0;
    // The timer is set before the key because a question would keep keyClick from returning. It
    // then rejects the question, so a failure is counted instead of hanging the test. Without a
    // question nothing waits for the timer, and it goes with the dialog.
    QTimer::singleShot(200, dialog.get(), [&questions] {
        if (auto *question = qobject_cast<QDialog *>(QApplication::activeModalWidget())) {
            questions++;
            question->reject();
        }
    });
    QTest::keyClick(dialog.get(), Qt::Key_Escape);
    EXPECT_FALSE(dialog->isVisible());
    EXPECT_EQ(questions, 0);
}
