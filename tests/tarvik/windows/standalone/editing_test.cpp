/*
 * Drives the stand-alone window with simulated drags, clicks, key presses, menus and dialogs, then
 * compares the scene triggers, device settings, options and card image that result. Scenes, areas
 * and connected devices are prepared before the window opens; widgets are then found by caption,
 * name or neighbouring label. References to triggers taken before opening stay in use afterwards,
 * so a test can both read what a click stored and write a state directly between clicks. Where a
 * result comes from an interface, the test waits for the interfaces before reading it. The last
 * test opens no window and feeds triggers straight into the calculation of calendar blocks.
 */
#include <QCalendarWidget>
#include <QPushButton>
#include <QSpinBox>

#include "common/base/shown_time.h"
#include "common/widgets/numbers/step_number.h"
#include "common/widgets/times/clock_edit.h"
#include "common/windows/standalone/calendar/sa_time_line.h"
#include "common/windows/standalone/calendar/sa_time_scale_ctrl.h"
#include "common/windows/standalone/scenes/sa_modes.h"
#include "common/windows/standalone/scenes/sa_triggers_wnd.h"
#include "common/windows/standalone/scenes/time_triggers_wnd.h"
#include "tarvik/widgets/colors/color_picker.h"
#include "tarvik/windows/standalone/areas/sa_areas_ctrl.h"
#include "tarvik/windows/standalone/sa_buttons.h"
#include "tarvik/windows/standalone/sa_dimmer_channels_dlg.h"
#include "tarvik/windows/standalone/stand_alone_wnd.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/widget_drag.h"
#include "tests/tarvik/windows/standalone/stand_alone_desk.h"

namespace {

struct Editing : StandAloneDesk {
    // Reading the flag also clears it, so each call reports only what changed since the call
    // before. Inside an && chain it's skipped when an earlier term is false, and the flag then
    // stays set for the next call.
    bool WasModified() {
        const bool wasModified = desk.desk.state.showChanges.HasUnsaved();
        desk.desk.state.showChanges.SetSaved();
        return wasModified;
    }
};

}  // namespace

TEST_F(Editing, ScenesAreDraggedIntoTheMemoryOrderedAndPutOnButtons) {
    CScene &a = AddScene("a"), &b = AddScene("b");
    AddScene("c");
    // Flagged for memory, yet it appears in neither list in the checks below, and "Save in Memory"
    // stays disabled as long as it's the only flagged scene.
    desk.AddScene("empty").memory = true;
    QWidget &window = Open();
    EXPECT_FALSE(Button(window, "Save in Memory").isEnabled());
    QWidget &outside = *TableOf(kOutside).viewport(), &memory = *TableOf(kMemory).viewport();
    EXPECT_FALSE(DropScene(outside, {5, 5}));
    EXPECT_TRUE(DropScene(memory, {5, 5}) && WasModified());
    Button(window, "Drop all scenes").click();
    Select(kMemory, 2);
    // Dropping on a row inserts before it: c, taken from row 2 and dropped on row 0, turns "a b c"
    // into "c a b". A drop near the bottom edge, further down, appends instead and gives "c b a".
    DropScene(memory, RowPoint(kMemory, 0));
    EXPECT_EQ(Names(kMemory), "c a b");
    Select(kMemory, 1);
    DropScene(memory, {5, memory.height() - 5});
    EXPECT_EQ(Names(kMemory), "c b a");

    auto &buttons = Find<CSaButtons>();
    // Both points are computed once and reused after the page changes, because they are positions
    // in the widget and not button numbers.
    const QPoint third = OnButton(buttons, 2), pageBack = PlaceIn(buttons, 0.65, 0.25);
    DropScene(buttons, third);
    Select(kMemory, 1);
    // A button holds one scene: b takes number 2, and a ends up without a button, which is stored
    // as -1.
    DropScene(buttons, third);
    EXPECT_EQ(std::pair(a.timeTrigger.button, b.timeTrigger.button), std::pair(-1, 2));
    // Going back from the first page wraps round to the last. The third place there is button 74,
    // so that page begins at 74 - 2 = 72.
    QTest::mouseClick(&buttons, Qt::LeftButton, {}, pageBack);
    DropScene(buttons, third);
    EXPECT_EQ(b.timeTrigger.button, 74);
    // RightClick picks the named entry and returns the whole menu joined by "|". The second entry
    // names the display to switch to, so it reads "Display buttons" once the list is shown.
    EXPECT_EQ(RightClick(buttons, third, "Display scenes list"), "Remove|Display scenes list");
    // Makes the widget paint itself in list form; the picture isn't compared with anything.
    buttons.grab();
    EXPECT_EQ(RightClick(buttons, third, "Remove"), "Remove|Display buttons");
    EXPECT_EQ(b.timeTrigger.button, -1);

    // Written directly so that the drag out of memory has a trigger to preserve. Leaving the
    // memory clears only the membership here, not the remote number.
    b.timeTrigger.remote = 3;
    EXPECT_TRUE(DropScene(outside, {5, 5}));
    EXPECT_EQ(Names(kOutside) + " / " + Names(kMemory), "b / c a");
    EXPECT_EQ(b.timeTrigger.remote, 3) << "for when it returns";
    Select(kMemory, 0);
    Button(window, "Up").click();
    EXPECT_EQ(Names(kMemory), "a");
}

// Seventeen scenes, sixteen in the first area and one in the second, are numbered by each tool on
// three devices. Scenes beyond a device's range keep the default value, and numbering starts again
// in the second area.
TEST_F(Editing, NumbersGoAsFarAsTheInterfaceTellsThemApart) {
    UseAreas();
    for (int i = 0; i < 16; ++i) {
        AddScene("first area");
    }
    CScene &other = AddScene("second area", false, 1);
    Connect({"OLSA E PRO", "KELDA 1024", "VNSA TRIG"});
    QWidget &window = Open();
    // Resets one trigger field on both pages, presses a tool and returns the numbers of the first
    // area, then " / " and the number of the scene in the second area. The reset is needed because
    // the tools leave numbers alone that are already set, so the result of the previous device
    // would otherwise remain.
    const auto numbers = [&](const char *tool, auto field) {
        for (CPage *page : {&desk.Page(0), &desk.Page(1)}) {
            for (const auto &scene : page->scenes) {
                scene->timeTrigger.*field = CSaTimeTrigger().*field;
            }
        }
        Button(window, tool).click();
        QStringList all;
        for (const auto &scene : desk.Page().scenes) {
            all += QString::number(scene->timeTrigger.*field);
        }
        // Cuts the trailing run of unset values, -1 or 0. Each needs a space before it, so a value
        // at the very start survives: sixteen times -1 shrinks to "-1", not to nothing. A final "
        // 10" is kept too, since its 0 doesn't follow the space.
        return all.join(' ').remove(QRegExp("( -1| 0)+$")) + " / " + QString::number(other.timeTrigger.*field);
    };
    // One row per device, with columns for buttons, remotes and contacts. Buttons and contacts
    // count from 0, remotes from 1, as 0 means no remote. In the sparse contact lists each number
    // plus one is a power of two: 0, 1, 3, 7, 15 stand for 1, 2, 4, 8, 16.
    const char *rows[][3] = {
        {"0 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 / 0", "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 / 1",
         "0 1 3 7 15 31 63 / 0"},
        {"0 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 / 0", "1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 / 1",
         "0 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 / 0"},
        {"-1 / -1", "1 2 3 4 5 6 7 8 9 10 / 1", "0 1 3 7 15 / 0"},
    };
    for (int row = 0; row < 3; ++row) {
        ChooseDevice(row);
        EXPECT_EQ(numbers("Drop all scenes and set buttons", &CSaTimeTrigger::button), rows[row][0]);
        EXPECT_EQ(numbers("Drop all scenes and set remote triggers", &CSaTimeTrigger::remote), rows[row][1]);
        EXPECT_EQ(numbers("Drop all scenes and set contacts", &CSaTimeTrigger::contact), rows[row][2]);
        // The button panel is hidden on the third device, the same one whose button column stays
        // at -1.
        EXPECT_EQ(Find<CSaButtons>().isVisible(), row < 2);
    }
}

// Scene b gets its triggers before any tool runs. The tools must number a and c around them, and
// neither moving b out of memory nor clearing the memory may erase them.
TEST_F(Editing, WhatWasSetByHandStays) {
    CSaTimeTrigger &a = AddScene("a").timeTrigger, &b = AddScene("b").timeTrigger, &c = AddScene("c").timeTrigger;
    b.button = 0;
    b.remote = 7;
    b.contact = 2;
    b.dmxInChannel = 9;
    QWidget &window = Open();
    Button(window, "Drop all scenes and set buttons").click();
    Select(kMemory, 1);
    Button(window, "Up").click();
    // The names are checked before each answer, so the second round also proves that No left the
    // memory as it was.
    for (const auto answer : {QMessageBox::No, QMessageBox::Yes}) {
        EXPECT_EQ(Names(kMemory), "a c");
        InDialog([&] { Button(window, "Clear").click(); }, Press(answer));
    }
    EXPECT_EQ(Names(kMemory), "");
    Button(window, "Drop all scenes and set remote triggers").click();
    Button(window, "Drop all scenes and set contacts").click();
    // Button 0 belonged to b already, so a got 1 and c got 2. These numbers also outlive the
    // clearing and the two later drops.
    EXPECT_EQ(std::tuple(a.button, b.button, c.button), std::tuple(1, 0, 2));
    EXPECT_EQ(std::tuple(b.remote, b.contact, b.dmxInChannel), std::tuple(7, 2, 9));
}

// Among scenes that share a number, the first in order keeps it and later ones move to the next
// free number. Here a keeps 0, 1 is taken by other, so the copies get 2 and 3.
TEST_F(Editing, CopiesOfASceneGetNumbersOfTheirOwn) {
    CSaTimeTrigger &a = AddScene("a").timeTrigger, &copy = AddScene("a copy").timeTrigger,
                   &other = AddScene("other").timeTrigger, &copyOfCopy = AddScene("another copy").timeTrigger;
    a.button = copy.button = copyOfCopy.button = 0;
    other.button = 1;
    Button(Open(), "Drop all scenes and set buttons").click();
    EXPECT_EQ(std::tuple(a.button, copy.button, other.button, copyOfCopy.button), std::tuple(0, 2, 1, 3));
}

// Assigning a remote, DMX value or contact to one scene takes it from whatever held it, whether
// another scene or a function such as Stop. For remotes this holds within an area: the scene in
// the second area keeps 5.
TEST_F(Editing, AnInputStartsOneThingOnly) {
    UseAreas();
    CSaTimeTrigger &a = AddScene("a", true).timeTrigger, &b = AddScene("b").timeTrigger;
    CSaTimeTrigger &elsewhere = AddScene("elsewhere", true, 1).timeTrigger;
    a.remote = elsewhere.remote = 5;
    a.dmxInChannel = a.dmxInLevel = 7;
    Open();
    auto &triggers = Find<CSaTriggersWnd>();
    const auto list = [&](const char *name) -> QComboBox & { return Called<QComboBox>(triggers, name); };
    // Choosing the level the scene already has mustn't count as a clash with itself, which would
    // reset its channel.
    Choose(list("DMX level"), "7");
    EXPECT_EQ(a.dmxInChannel, 7) << "its own level";
    Select(kOutside, 0);
    // Scene b was still outside the memory. Giving it a trigger also moves it in, which the names
    // below confirm.
    Choose(list("remote"), "05");
    EXPECT_EQ(std::tuple(a.remote, b.remote, elsewhere.remote), std::tuple(0, 5, 5));
    EXPECT_EQ(Names(kMemory), "a b elsewhere");
    Choose(list("DMX channel"), "7");
    // Only with the level does b match a's pair of channel 7 and level 7; after that a's channel
    // is back to 0.
    Choose(list("DMX level"), "7");
    EXPECT_EQ(std::pair(int(a.dmxInChannel), int(b.dmxInChannel)), std::pair(0, 7));

    QWidget &functions = ShowTab(kContactsTab);
    // The shown contact numbers count from 1 and the stored ones from 0, so "04" becomes 3 in the
    // trigger.
    Choose(Beside<QComboBox>(functions, "Stop"), "04 - C / T3");
    Choose(list("contact"), "04 - C / T3");
    Choose(list("contact type"), "Auto release");
    EXPECT_EQ(std::pair(b.contact, int(b.contactType)), std::pair(3, 3));
    EXPECT_EQ(Beside<QComboBox>(functions, "Stop").currentText(), "");
    Choose(Beside<QComboBox>(functions, "Stop"), "04 - C / T3");
    // Blackout takes the contact from Stop, which had just taken it from b. The card image
    // therefore holds sixteen zeros and a single 4, the number counted from 1.
    Choose(Beside<QComboBox>(functions, "Blackout"), "04 - C / T3");
    Button(triggers, "Restore if power off").click();
    Button(triggers, "Play in priority").click();
    EXPECT_TRUE(b.contact == -1 && b.restart && b.noRelease);
    ASSERT_EQ(WriteCard(), "");
    EXPECT_EQ(Image().contactFunctions, QByteArray(16, 0) + char(4));
    EXPECT_TRUE(BoxAfter([&] { Button(triggers, "RS232 Protocol").click(); }).contains("9600"));
}

// Clicking a schedule off and on again, or trying out the yearly repeat, must bring back the end
// that was set before.
TEST_F(Editing, ASlipInTheCalendarMovesNoEnd) {
    CSaTimeTrigger &a = AddScene("a").timeTrigger;
    CSaTimeTrigger &b = AddScene("b").timeTrigger;
    Connect({"OLSA E PRO"});
    Open();
    auto &pane = Find<CTimeTriggersWnd>();
    // Ticking the start moves the selected scene into memory, so b is row 0 of the outside list by
    // the next step.
    Button(pane, "Start schedule :").click();
    Select(kOutside, 0);
    Button(pane, "Start schedule :").click();
    Button(pane, "End schedule :").click();
    const auto end = [&b] { return std::pair(b.endDate, b.endTime); };

    a.startDate = b.startDate = b.endDate = {2099, 5, 6};
    a.startTime = b.startTime = {21, 0};
    b.endTime = {21, 30};
    Button(pane, "Start schedule :").click();
    // Both scenes now start at the same moment, so switching the start back on reports two
    // triggers. The message must not change b's start or end.
    EXPECT_TRUE(BoxAfter([&] { Button(pane, "Start schedule :").click(); }).contains("2 triggers"));
    EXPECT_EQ(std::pair(b.startTime, end()), std::pair(QTime(21, 0), std::pair(QDate(2099, 5, 6), QTime(21, 30))));

    Button(pane, "Repeat every year").click();
    Called<QCheckBox>(pane, "by time end").click();
    // 02:00 is valid as the end of a night in a daily repeat, but as a single end on 6 May it lies
    // before the 21:00 start. Turning the repeat off must therefore move the end past the start,
    // and turning it on again restores 6 May, 02:00.
    Called<CClockEdit>(pane, "daily end").SetTime({2, 0});
    Button(pane, "Repeat every year").click();
    EXPECT_GT(end(), std::pair(b.startDate, b.startTime));
    Button(pane, "Repeat every year").click();
    EXPECT_EQ(end(), std::pair(QDate(2099, 5, 6), QTime(2, 0)));
}

TEST_F(Editing, TheCalendarOfAScene) {
    CSaTimeTrigger &a = AddScene("a").timeTrigger;
    CScene &second = AddScene("b");
    CSaTimeTrigger &b = second.timeTrigger;
    Connect({"OLSA E PRO"});
    Open();
    auto &pane = Find<CTimeTriggersWnd>();
    Button(pane, "Start schedule :").click();
    Select(kOutside, 0);
    Button(pane, "Start schedule :").click();
    // The second schedule doesn't take the start of the first, so the two don't clash from the
    // outset.
    EXPECT_NE(a.startTime, b.startTime);
    const QTime before = b.startTime;
    b.startTime = QTime(3, 21);
    Button(pane, "Start schedule :").click();
    Button(pane, "Start schedule :").click();
    EXPECT_EQ(b.startTime, QTime(3, 21)) << "a slip costs nothing";
    b.startTime = before;
    EXPECT_EQ(Names(kMemory), "a b");
    b.startDate = a.startDate;
    EXPECT_TRUE(BoxAfter([&] { Called<CClockEdit>(pane, "start").SetTime(a.startTime); }).contains("2 triggers"));
    Button(pane, "End schedule :").click();
    // The dialog opened by the button runs its own event loop, so the date is picked in a callback
    // while the click is still in progress.
    InDialog([&] { Button(pane, ShownDate(b.startDate)).click(); },
             [](QDialog &box) {
                 box.findChild<QCalendarWidget *>()->setSelectedDate({2099, 5, 6});
                 box.accept();
             });
    EXPECT_EQ(b.endDate, QDate(2099, 5, 6));
    // Start and end are put on one day with the start at 20:00, so the typed hours alone decide
    // whether the end is valid.
    b.startTime = QTime(20, 0);
    b.startDate = b.endDate;
    auto &endHour = *Called<CClockEdit>(pane, "end").findChild<QSpinBox *>();
    endHour.selectAll();
    // After the first key the field reads 2, which is before 20:00. Correcting it at once would
    // spoil the second digit, so the value has to be left alone while typing.
    QTest::keyClicks(&endHour, "23");
    EXPECT_EQ(b.endTime.hour(), 23) << "its first digit lies before the start";
    // Two backspaces empty the field, and Enter finishes the entry. 07 lies before the start, so
    // the end becomes the first minute after it, 20:01.
    QTest::keyClicks(&endHour, "\b\b7\r");
    EXPECT_EQ(b.endTime, QTime(20, 1));
    b.startDate = a.startDate;

    Button(pane, "Repeat every year").click();
    // The month and weekday buttons start pressed, so a click takes one out. Twelve months without
    // the second give 0xFFD, and seven weekdays without the last give 0x3F.
    Button(pane, "F").click();
    Button(pane, "Sun.").click();
    Choose(Beside<QComboBox>(pane, "Day Start"), "10");
    Choose(Beside<QComboBox>(pane, "Day Stop"), "10");
    // Looks the button up directly because the test also needs it while it's hidden.
    const auto warning = [&pane](const char *name) { return pane.findChild<QPushButton *>(name); };
    EXPECT_FALSE(warning("ends next month")->isVisible()) << "a single day";
    // Day 5 is before day 10, so the span runs into the next month; in the same way 20:00 to 08:00
    // runs into the next day. Equal days, as above, count as one day and give no warning.
    Choose(Beside<QComboBox>(pane, "Day Stop"), "05");
    Called<CClockEdit>(pane, "daily start").SetTime({20, 0});
    Called<QCheckBox>(pane, "by time end").click();
    Called<CClockEdit>(pane, "daily end").SetTime({8, 0});
    EXPECT_TRUE(warning("ends next month")->isVisible() && warning("ends next day")->isVisible());
    EXPECT_TRUE(BoxAfter([&] { warning("ends next month")->click(); }).contains("next Month"));
    EXPECT_TRUE(BoxAfter([&] { warning("ends next day")->click(); }).contains("next Day"));
    ASSERT_EQ(WriteCard(), "");
    const ShowImage::Scene stored = Image().scenes.at(1);
    EXPECT_EQ(std::tuple(stored.startTime, stored.endTime, stored.months, stored.weekDays, stored.firstDay),
              std::tuple(QTime(20, 0), QTime(8, 0), 0xFFD, 0x3F, 10));

    Called<QCheckBox>(pane, "by time start").click();
    EXPECT_EQ(std::pair(int(b.startLightValue), int(b.stopLightValue)), std::pair(500, 500));
    Called<QPushButton>(pane, "light direction start").click();
    // The light value is fetched from the interface in the background, so it can be compared only
    // after the wait.
    Called<QPushButton>(pane, "read light end").click();
    WaitForInterfaces();
    EXPECT_TRUE(b.startLightSense && b.stopLightValue == 1) << "read in the dark";
    // With both light conditions switched off the schedule would have no start left, so the timed
    // start is ticked again.
    Called<QCheckBox>(pane, "by light start").click();
    Called<QCheckBox>(pane, "by light end").click();
    EXPECT_TRUE(Called<QCheckBox>(pane, "by time start").isChecked());

    b.button = 4;
    QWidget &rows = *TableOf(kMemory).viewport();
    EXPECT_EQ(RightClick(rows, {}, "Copy Time Triggers"), "Copy Time Triggers");
    Select(kMemory, 0);
    // Discards the changes made so far, so that the check below sees only the paste.
    WasModified();
    RightClick(rows, {}, "Paste Time Triggers");
    // Pasting copies the schedule but not the button number 4, which would otherwise belong to two
    // scenes.
    EXPECT_TRUE(a.repeat && a.button == -1 && WasModified());
    // The copied triggers go with their scene: once it's gone, the menu no longer offers to paste.
    dialog->SceneGone(second);
    EXPECT_EQ(RightClick(rows, {}), "Copy Time Triggers");
}

// By default the first device is master and the second a slave. Settings stay with their device
// when another is chosen, while the default scene is stored in the show.
TEST_F(Editing, PortsRolesAndTheStandAloneMode) {
    AddScene("a", true);
    Connect({"OLSA E PRO", "OLSA 1024", "MARVO-E 1024"});
    QWidget &window = Open();
    EXPECT_EQ(std::pair(Config(0).slave, Config(1).slave), std::pair(false, true));
    Choose(Beside<QComboBox>(window, "In / Out Config"), "DMX 1 Out / DMX 2 In");
    Control<QSpinBox>(ShowTab(kConfigTab)).setValue(100);
    Button(ShowTab(kOptionsTab), "Merge Dmx In / Dmx Out").click();
    ChooseDevice(1);
    EXPECT_TRUE(Config(0).mergeInOut && Config(0).channelCounts[1] == 100);
    Choose(Control<QComboBox>(ShowTab(kOptionsTab)), "a");
    EXPECT_TRUE(desk.show.Content().saDefaultScenes[0] && WasModified());

    QWidget &roles = ShowTab(kRolesTab);
    // There is one master at a time, so promoting the second device demotes the first. The reverse
    // doesn't hold: making it a slave again promotes nobody, even after the device list changes.
    Choose(Control<QComboBox>(roles), "Master");
    EXPECT_TRUE(Config(0).slave && !Config(1).slave && WasModified());
    EXPECT_FALSE(Button(roles, "Ethernet Master / Slave").isEnabled());
    Choose(Control<QComboBox>(roles), "Slave");
    emit devices.listChanged();
    EXPECT_TRUE(Config(0).slave && Config(1).slave) << "of a master elsewhere";
    // Device 1 is the chosen one, yet the flag is checked on device 0: the setting spreads across
    // the group.
    Button(roles, "LTP").click();
    Button(roles, "No Release").click();
    EXPECT_TRUE(Config(0).msLtp && Config(1).slave && Config(1).msNoRelease);
    Button(roles, "Desynchronized").click();
    EXPECT_TRUE(!Config(0).slave && Config(1).msNoRelease);
    Button(roles, "Default").click();
    EXPECT_FALSE(Config(1).msNoRelease);
    ChooseDevice(2);
    EXPECT_FALSE(Button(roles, "Default").isEnabled() || Button(roles, "Default").isChecked());

    // The caption tells the current state, so this click turns the mode on and stops the live
    // output. Closing the window with Escape starts the output again.
    Button(window, "Stand alone mode : OFF").click();
    ChooseDevice(0);
    EXPECT_FALSE(thread.IsOutputRunning()) << "an exchange doesn't end it";
    QTest::keyClick(&window, Qt::Key_Escape);
    EXPECT_TRUE(thread.IsOutputRunning() && !desk.desk.state.standAloneOpen);
}

// The second device is made master and then closed. The remaining one must not promote itself.
TEST_F(Editing, ASlaveStaysOneWhileItsMasterIsAway) {
    Connect({"OLSA E PRO", "OLSA 1024"});
    Open();
    ChooseDevice(1);
    Choose(Control<QComboBox>(ShowTab(kRolesTab)), "Master");
    ASSERT_TRUE(Config(0).slave && !Config(1).slave);
    devices.CloseDevice(devices.OpenList()[1]);
    EXPECT_TRUE(Config(0).slave) << "else they change places when it returns";
}

TEST_F(Editing, TheClockIsSetAndWhatFailsIsTold) {
    Connect({"OLSA E PRO", "VNSA TRIG"});
    Open();
    QWidget &tab = ShowTab(kClockTab);
    // Clicks the date button by the date it shows, so the caller must pass the current one; it
    // then sets 8 July 2031, 12:30.
    const auto setClock = [&](const QString &shownDate) {
        InDialog([&] { Button(tab, shownDate).click(); },
                 [](QDialog &box) {
                     box.findChild<QCalendarWidget *>()->setSelectedDate({2031, 7, 8});
                     box.accept();
                 });
        Control<CClockEdit>(tab).SetTime({12, 30, 0});
    };
    setClock("01/01/2020");
    Button(tab, "Summer time (+1h March) / Winter time (-1h October)").click();
    InDialog([&] { Button(tab, "Select").click(); },
             [&](QDialog &box) {
                 Choose(Control<QComboBox>(box), "2030");
                 auto &summer = *box.findChild<QCalendarWidget *>();
                 // Qt turns the page without moving the selected date, so the dialog has to carry
                 // the selection along, here to the last day of February.
                 summer.showPreviousMonth();
                 EXPECT_EQ(summer.selectedDate(), QDate(2030, 2, 28));
                 Button(box, "Save as default dates").click();
                 // Moves away from the saved date, so that applying the defaults has something to
                 // restore.
                 summer.showNextMonth();
                 Button(box, "Apply default dates").click();
                 box.accept();
             });
    EXPECT_EQ(desk.options.summerDates.Of(2030).start, QDate(2030, 2, 28));
    Button(tab, "Update").click();
    WaitForInterfaces();
    // Compared down to the hour only, since the clock keeps running; starting at half past leaves
    // room for the delay.
    EXPECT_EQ(Memory().Clock(CInterfaceRack::NowUs() / 1000).toString("yyyy-MM-dd hh"), "2031-07-08 12");
    // The bytes 1E 02 1C are 30, 2 and 28: the year within its century, the month and the day of
    // the summer date chosen above.
    EXPECT_TRUE(Memory().Block(0xA2).startsWith(1) && Memory().Block(0xA2).contains("\x1E\x02\x1C"));

    // Each run opens the dialog afresh and continues from the calibration the previous run stored,
    // so the order of the calls matters.
    const auto calibrate = [&](const char *button, int presses, const char *expected) {
        InDialog([&] { Button(tab, "Calibration").click(); },
                 [&](QDialog &box) {
                     for (int i = 0; i < presses; ++i) {
                         Button(box, button).click();
                     }
                     EXPECT_EQ(Control<QLabel>(box).text(), expected);
                     box.accept();
                 });
        WaitForInterfaces();
    };
    // The results fit steps of 350 ms above zero and 175 ms below: 31 × 350 = 10850, and 32
    // presses down from 31 end at -1, shown as -175.
    calibrate("+", 32, "+10850 ms / day");
    // The button's caption is a real minus sign, while the resulting text uses a hyphen; swapping
    // them would break the lookup or the comparison.
    calibrate("−", 32, "-175 ms / day");

    ChooseDevice(1);
    setClock("01/01/2020");
    EXPECT_TRUE(BoxAfter([&] { Button(tab, "Update").click(); }).contains("can't hold this date"));
    CableFaults pulled;
    pulled.isDead = true;
    // The device fails only now, after the refused date, so the two error messages can't be
    // confused.
    rack.SetFaults(1, pulled);
    EXPECT_EQ(BoxAfter([&] { Button(tab, "Calibration").click(); }), "Reading the calibration failed.");
}

TEST_F(Editing, ModesThatAnInterfaceLacksAreHiddenNotLost) {
    // The strip drops the repeated 2, the empty 255 and the 5 this device lacks, which leaves 2,
    // 0, 1.
    desk.options.saModes = {2, 2, 255, 0, 5, 1};
    AddScene("a", true);
    Connect({"OLSA 512"});
    Open();
    auto &strip = Find<CSaModes>();
    EXPECT_EQ(strip.Shown(), (std::vector<quint8>{2, 0, 1}));
    QTest::mousePress(&strip, Qt::RightButton, {}, strip.SlotRect(0).center());
    UseMenu("Remove");
    // The slot just past the last shown mode is the empty one whose menu adds a mode.
    QTest::mousePress(&strip, Qt::LeftButton, {}, strip.SlotRect(int(strip.Shown().size())).center());
    EXPECT_EQ(UseMenu("Speed"), "Colors|Speed|Dimmer");
    // Removing 2 deletes both copies, the hidden 5 keeps its place, and Speed is added as 3. On
    // the card, 5 is left out: 00 01 03, then ff for empty.
    EXPECT_EQ(desk.options.saModes, (std::array<quint8, 6>{0, 5, 1, 3, 255, 255}));
    ASSERT_EQ(WriteCard(), "");
    EXPECT_EQ(Image("sdcardshow.sdq").modes.left(4).toHex(), "000103ff");
}

TEST_F(Editing, ButtonColoursAreSeenLiveAndOnlyKeptWithOk) {
    CScene &scene = AddScene("a");
    desk.Start(scene);
    Open();
    // Cancel comes first, as its check expects the original colour, which OK then replaces. Either
    // way the live colour must be off once the dialog closes.
    for (const bool isKept : {false, true}) {
        InDialog(
            [this] {
                auto &buttons = Find<CSaButtons>();
                QTest::mouseClick(&buttons, Qt::LeftButton, {}, buttons.ColorSquare(0).center());
            },
            [&](QDialog &box) {
                box.findChild<CColorPicker *>()->SetColor({1, 2, 3, 4}, false);
                const CLiveCommands &live = desk.show.live;
                EXPECT_TRUE(live.liveColorOn && live.liveColor == Rgbw({1, 2, 3, 4}));
                isKept ? box.accept() : box.reject();
            });
        EXPECT_FALSE(desk.show.live.liveColorOn);
        // Red is in the lowest byte and white in the highest, so 1, 2, 3, 4 is stored as
        // 0x04030201.
        EXPECT_EQ(desk.options.saColors[0], isKept ? 0x04030201 : 0xFF0000FF);
    }
}

// Each dialog is run first with Cancel and then with OK. Only OK may alter the data and set the
// unsaved flag.
TEST_F(Editing, DimmerChannelsAndAreasChangeTheShowOnlyWithOk) {
    UseAreas();
    desk.AddFixture(GenericProfile::Dimmer, 0, 10);
    desk.Page(2);
    desk.show.Content().saAreaBounds = {1023, 0, 0, 0, 0};
    Open();
    const auto &marks = desk.show.layers.saDimmerMarks[0];
    const auto &bounds = desk.show.Content().saAreaBounds;
    for (const bool isKept : {false, true}) {
        InDialog([this] { Button(ShowTab(kOptionsTab), "Select Dimmer channels").click(); },
                 [&](QDialog &box) {
                     Button(box, "Select RGBW channels").click();
                     Button(box, "Select RGBW channels").click();
                     QTest::mouseClick(&Inside<CSaDimmerChannelsWnd>(box), Qt::LeftButton, {},
                                       CSaDimmerChannelsWnd::CellRect(33).center());
                     isKept ? box.accept() : box.reject();
                 });
        // OK changes channel 0 from 2 to 0 and marks the clicked channel 33, while channel 10,
        // where the dimmer fixture sits, stays at 1.
        EXPECT_EQ(std::tuple(marks[0], marks[10], marks[33], WasModified()),
                  std::tuple(isKept ? 0 : 2, 1, isKept, isKept));

        InDialog([this] { RightClick(ShowTab(kAreasTab), {}, "Edit"); },
                 [&](QDialog &box) {
                     auto &bar = *box.findChild<CDynamicSaAreasCtrl *>();
                     const QPoint handle(bar.width() / 3, bar.height() / 2);
                     // A move without a pressed button comes first, so the bar sees the pointer on
                     // its first boundary before the drag begins.
                     QMouseEvent hover(QEvent::MouseMove, handle, Qt::NoButton, Qt::NoButton, {});
                     QCoreApplication::sendEvent(&bar, &hover);
                     Drag(&bar, handle, {bar.width(), handle.y()});
                     Beside<CStepNumberEdit>(Called<QWidget>(box, "C"), "U").SetValue(1, true);  // it begins there
                     isKept ? box.accept() : box.reject();
                 });
        // Three areas split the range evenly, 1023 / 3 = 341, and this happens without marking the
        // show as changed. Although the handle is dragged to the right edge, the first bound ends
        // at 681, just below the second at 682, so the order holds.
        EXPECT_EQ(bounds, isKept ? (std::array{681, 682, 1023, 0, 0}) : (std::array{341, 682, 1023, 0, 0}));
        EXPECT_EQ(WasModified(), isKept);
    }
}

TEST_F(Editing, TheCalendarZoomsToTheDayUnderItsCursor) {
    Open();
    auto &line = Find<CSaTimeLine>();
    auto &scale = Find<CSaTimeScaleCtrl>();
    Called<QSpinBox>(line, "year").setValue(2027);
    const int y = scale.height() / 2;
    // One pixel before the end of the first twelfth is the last day of January.
    QTest::mouseClick(&scale, Qt::LeftButton, {}, {scale.width() / 12 - 1, y});
    EXPECT_EQ(scale.Period().date, QDate(2027, 1, 31));
    Button(line, "Zoom in").click();
    // February has no 31st, so the day under the cursor drops to the 28th, and the next zoom opens
    // that day.
    Called<QSpinBox>(line, "month").setValue(2);
    Button(line, "Zoom in").click();
    EXPECT_TRUE(scale.Period() == SaPeriod({SaPeriod::Day, {2027, 2, 28}}));
    EXPECT_EQ(scale.ToX(kDayMs), scale.width());
    constexpr int kOnZoomBar = CZoomBar::kHeight / 2;
    // Dragging the left end of the zoom bar to the middle pushes the early hours out of view,
    // while midnight stays at the right edge within a pixel.
    Drag(&scale, {5, kOnZoomBar}, {scale.width() / 2, kOnZoomBar});
    EXPECT_LT(scale.ToX(kDayMs / 3), 0);
    EXPECT_NEAR(scale.ToX(kDayMs), scale.width(), 1);
}

// Where two schedules overlap from the same start, the shorter one must be drawn on top, or it
// would be hidden completely. Both scenes take a turn as the shorter, so the order in the list
// can't decide the result.
TEST_F(Editing, TheCalendarShowsAllSchedulesThatBeginTogether) {
    CScene &first = AddScene("first", true), &second = AddScene("second", true);
    Open();
    auto &line = Find<CSaTimeLine>();
    Called<QSpinBox>(line, "year").setValue(2027);
    QWidget &row = *line.childAt(Find<CSaTimeScaleCtrl>().geometry().bottomLeft() + QPoint(5, 5));
    for (CScene *shorter : {&first, &second}) {
        for (CScene *scene : {&first, &second}) {
            CSaTimeTrigger &trigger = scene->timeTrigger;
            trigger.hasStart = trigger.hasEnd = true;
            trigger.startDate = {2027, 1, 1};
            trigger.endDate = {2027, scene == shorter ? 6 : 12, 30};
        }
        // Loads the triggers again, since they were changed behind the window's back.
        dialog->Start();
        const QImage shown = row.grab().toImage();
        const int y = shown.height() - 2, width = shown.width();
        // A quarter of the year lies before the shorter end in June and shows that scene; three
        // quarters lies after it and shows the longer one.
        EXPECT_EQ(shown.pixelColor(width / 4, y), SaSceneColor(shorter == &second));
        EXPECT_EQ(shown.pixelColor(width * 3 / 4, y), SaSceneColor(shorter == &first));
    }
}

TEST_F(Editing, TheCompactFormHasWhatASmallInterfaceNeeds) {
    CScene &scene = AddScene("a");
    CDeskSaHost host(devices, thread, true);
    // The session refers to the host and the window to the session, so this order of declaration
    // also makes them go away in the right order.
    CSaSession session(host);
    CStandAloneWnd window(session);
    session.Start();
    window.show();
    Choose(Beside<QComboBox>(window, "Remote"), "02");
    Choose(Beside<QComboBox>(window, "Channels"), "64");
    Choose(Beside<QComboBox>(window, "Default start scene"), "a");
    EXPECT_TRUE(scene.memory && session.devices.Config().channelCounts[0] == 64 && host.DefaultScene(0) == &scene);
    EXPECT_THROW(Control<QComboBox>(window, 5), std::runtime_error);
}

// Each case turns triggers into blocks and compares their hours, counted from the start of the
// viewed period, with a hand-worked list.
TEST(SaCalendar, ShowsWhenScenesPlay) {
    constexpr qint64 kHour = kDayMs / 24;
    // Without a last day the trigger has no end. With one, it ends at the same hour it starts.
    const auto once = [](QDate day, int hour, QDate lastDay = {}) {
        CSaTimeTrigger trigger;
        trigger.hasStart = true;
        trigger.startDate = day;
        trigger.startTime = trigger.endTime = QTime(hour, 0);
        trigger.endDate = lastDay;
        trigger.hasEnd = lastDay.isValid();
        return trigger;
    };
    CSaTimeTrigger nights = once({2020, 1, 1}, 20);
    // Months and days count from 0 here: March, from the 30th to the 2nd of April, each night from
    // 20:00 to 08:00. Seen from 1 April, the nights give 0-8, 20-32 and 44-56.
    nights.repeat = nights.releaseTime = nights.months[2] = true;
    nights.endTime = QTime(8, 0);
    nights.dayStart = 29;
    nights.dayStop = 1;
    CSaTimeTrigger byLight = nights;
    byLight.stopLightValue = 500;
    const QDate day(2027, 4, 2);
    const struct {
        const char *what;
        SaPeriod::View view;
        std::vector<CSaTimeTrigger> triggers;
        int loops;
        QString hours;
    } cases[] = {
        {"over midnight", SaPeriod::Day, {nights}, 0, "0-8 20-24"},
        {"over the end of its month", SaPeriod::Month, {nights}, 0, "0-8 20-32 44-56"},
        {"as long as it loops", SaPeriod::Day, {once(day, 23), nights}, 1, "20-21 23-24"},
        {"until the next starts", SaPeriod::Day, {once(day.addDays(-9), 1), once(day, 6)}, 0, "0-6 6-24"},
        {"from an earlier year", SaPeriod::Year, {once({2025, 6, 1}, 0, {2027, 3, 1})}, 0, "0-1488"},
        {"never", SaPeriod::Year, {byLight, once(day, 5, day), once({2028, 1, 1}, 0)}, 0, ""},
    };
    // The copy lives for the whole round, so the entries can point into its triggers.
    for (auto row : cases) {
        bool isInMemory = true;
        std::vector<SaEntry> scenes(row.triggers.size());
        for (size_t i = 0; i < scenes.size(); ++i) {
            scenes[i].trigger = &row.triggers[i];
            scenes[i].isInMemory = &isInMemory;
            scenes[i].loops = row.loops;
            scenes[i].lengthMs = kHour;
        }
        QStringList hours;
        for (const SaBlock &block : SaBlocksOf(scenes, 0, {row.view, day})) {
            hours += QString("%1-%2").arg(block.from / kHour).arg(block.to / kHour);
        }
        EXPECT_EQ(hours.join(' '), row.hours) << row.what;
    }
}
