/*
 * Drives the window of live commands with triggers, mouse clicks and dialogs, and checks what
 * comes out as DMX levels, playing scenes, MIDI answers and stored settings. The common commands
 * have rows with negative ids, and a custom channel's row has the channel's index as its id. Tests
 * that add channels or change positions in the show's content call ShowLoaded before they use the
 * rows. Reading an output ticks the desk first, so each reading also moves time on by 25 ms.
 */
#include <gtest/gtest.h>

#include <QCheckBox>
#include <QComboBox>
#include <QRadioButton>
#include <QSpinBox>
#include <QTableWidget>
#include <QTest>
#include <QToolBar>

#include "common/base/texts.h"
#include "tarvik/model/fixtures/custom_channel.h"
#include "tarvik/widgets/colors/color_picker.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tarvik/widgets/values/check_marks.h"
#include "tarvik/widgets/values/tile_buttons.h"
#include "tarvik/windows/live/commands/add_channel_dlg.h"
#include "tarvik/windows/live/commands/common_commands.h"
#include "tarvik/windows/live/commands/custom_channel_wnd.h"
#include "tarvik/windows/live/commands/live_commands_wnd.h"
#include "tarvik/windows/live/mini_cmd_list.h"
#include "tarvik/windows/presets/preset_mode_ctrl.h"
#include "tests/common/support/form_user.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/shell/listening_desk.h"

namespace {

using Row = CLiveCmdWnd;

struct LiveCommands : testing::Test {
    LiveCommands() {
        LoadTranslations(":/Tarvik/Resources/");
        desk.windows.Add(window);
        // The six levels of the steps below land on addresses 10 to 15. The tests read 200 at
        // address 10 or 1 at address 12 as the sign that the scene's own level is back.
        CFixture &par = desk.show.AddFixture(GenericProfile::Rgbw, 0, 10);
        for (CScene *each : {&scene, &next}) {
            desk.show.AddStep(*each, 0, 1000, {{par, {200, 0, 1, 1, 1, 1}}});
        }
        // Wide enough for the rows to stand side by side, and shown, because Strip skips rows that
        // aren't visible and the clicks need a real place to land.
        window.resize(1500, 500);
        window.show();
    }
    // The window is destroyed before the desk, so it has to leave the desk's list first, or the
    // list would keep a pointer to a dead window.
    ~LiveCommands() override { desk.windows.Remove(window); }

    // The show owns the new channel and the caller may go on changing it through the reference.
    // Besides the given addresses in universe 0 it gets one in universe 200, which the output
    // checks don't look at.
    CCustomChannel &AddChannel(int type, const QVector<int> &addresses = {}) {
        CCustomChannel &channel = *content.customChannels.Append(std::make_unique<CCustomChannel>(type));
        channel.universes = {{0, addresses}, {200, {1}}};
        return channel;
    }
    CVWideSlider &Slider(int id) { return *window.CommandById(id)->findChild<CVWideSlider *>(); }
    void Flip(int id) { QTest::mouseClick(window.CommandById(id)->findChild<COnOffCtrl *>(), Qt::LeftButton); }
    quint8 Output(int address) {
        desk.Tick();
        return desk.show.Output(0, address);
    }
    /// The ids of the rows that show, from the left.
    QString Strip() {
        // Pending layout work has to run before positions are read. The map sorts by the left
        // edge, which turns the unordered children into the order on the screen.
        QCoreApplication::processEvents();
        QMap<int, QString> ids;
        for (const Row *row : window.findChildren<Row *>()) {
            if (row->isVisible()) {
                ids[row->x()] = QString::number(row->CommandId());
            }
        }
        return ids.values().join(' ');
    }

    // The content and both scenes are references into the desk's show, so the desk has to be
    // declared first.
    CListeningDesk desk;
    ShowContent &content = desk.show.show.Content();
    CScene &scene = desk.show.AddScene("First"), &next = desk.show.AddScene("Next");
    CLiveCommandsWnd window;
};

}  // namespace

TEST_F(LiveCommands, EachCommandWorksFromEachKindOfTriggerAndAnswers) {
    const CLiveCommands &live = desk.show.show.live;
    // Pairs a command with the check that it has worked. Next counts as done when the second scene
    // is on the page. Speed and dimmer must reach 100 both in the show and on their sliders.
    const std::pair<COptionsStore::Command, std::function<bool()>> commands[] = {
        {COptionsStore::CommonBlackOut, [&] { return live.blackOut; }},
        {COptionsStore::CommonBeamOn, [&] { return live.beamOn; }},
        {COptionsStore::CommonPause, [&] { return live.paused; }},
        {COptionsStore::CommonNext, [&] { return desk.show.Page().FindEntry(&next) != nullptr; }},
        {COptionsStore::CommonSpeed, [&] { return live.speed == 100 && Slider(Row::SpeedRow).Value() == 100; }},
        {COptionsStore::CommonDimmer, [&] { return live.dimmer == 100 && Slider(Row::DimmerRow).Value() == 100; }}};
    const auto sendDmx = [this](quint8 level) {
        desk.input.Set(1, &level, 1);
        desk.sources.UniverseChanged(1);
        desk.Tick();
    };
    // The text comes last, so that the loop below can leave it out for level commands by stopping
    // one earlier. The note has velocity 100 of 127, yet a level command is expected to go to its
    // full 100, just as with the key.
    const std::function<void()> ways[] = {[this] { desk.Press(Qt::Key_F5); },
                                          [this] {
                                              desk.Midi({0x90, 7, 100});
                                          },
                                          [&] { sendDmx(255); }, [this] { desk.sources.Text("go"); }};
    for (const auto &[command, isDone] : commands) {
        CTriggerSet &set = desk.show.options.commandTriggers[command];
        const bool isLevel = set.valueTrigger;
        set.SetShortCut("F5");
        set.midiIn = {0, 7, 0, 127, false, CMidiTrigger::Note};
        set.midiOut = {0, 9, 0, 127, false, CMidiTrigger::Controller};
        set.dmxIn.kind = CDmxTrigger::Scale;
        set.dmxIn.universe = 1;
        set.rs232In = "go";
        for (int way = 0; way < (isLevel ? 3 : 4); ++way) {  // a text gives no level
            // Puts back what the previous way has set, then starts a scene, since Next needs one
            // to move on from. The MIDI sent by this is thrown away, so that the count below sees
            // the answer to the trigger alone.
            desk.releases.ReleaseAll();
            desk.Tick();
            desk.show.Start(scene);
            desk.TakeMidi();
            ASSERT_FALSE(isDone());
            ways[way]();
            desk.Tick();
            EXPECT_TRUE(isDone()) << command << " by " << way;
            const std::vector<Bytes> sent = desk.TakeMidi();  // the lamp of a press goes out by itself, some time later
            EXPECT_EQ(std::count(sent.begin(), sent.end(), Bytes{0xB0, 9, 127}), 1) << command << " by " << way;
        }
        // The triggers are cleared before the DMX level falls, so the fall sets nothing off.
        // Without the reset, F5 would also run this command in the next round, and another 255
        // would be no change.
        set = {};
        sendDmx(0);
    }
}

TEST_F(LiveCommands, NextLeavesAloneWhatIsFadingOut) {
    CScene &last = desk.show.AddScene("Last");
    desk.show.AddStep(last, 0, 1000, {{*content.fixtures.At(0), {200}}});
    // The first press makes the first scene fade out and the second press does the same to the
    // next one. The checks come 75 ms after the first press, long before the 1000 ms fade has
    // ended, so all three scenes must still be on the page.
    scene.fadeOut = next.fadeOut = 1000;
    desk.show.Start(scene);
    for (int press = 0; press < 2; ++press) {
        desk.Tick();
        PlayNextScenes();
    }
    desk.Tick();
    desk.Tick();
    const CPage &page = desk.show.Page();
    EXPECT_TRUE(page.FindEntry(&scene)) << "cut off";
    EXPECT_TRUE(page.IsEnding(next));
    EXPECT_TRUE(page.FindEntry(&last));
}

TEST_F(LiveCommands, TheRowsShowWhatOthersSetAndTheirMarksTakeItBack) {
    desk.show.Start(scene);
    Flip(Row::ColorRow);
    EXPECT_EQ(Output(12), 255) << "the colour that the picker shows";
    auto &picker = *window.findChild<CColorPicker *>();
    picker.SetColor({9, 8, 7, 6}, false);
    EXPECT_EQ(Output(15), 6);
    // The white level is set from outside the window. The picker must take over 99 and keep its
    // other three colours.
    desk.live.SetLiveWhite(99);
    EXPECT_EQ(picker.Color(), (Rgbw{9, 8, 7, 99}));
    Flip(Row::ColorRow);
    EXPECT_EQ(Output(12), 1);

    // Setting the dimmer from elsewhere also turns the row's mark on, so the click that follows
    // turns it off: the slider goes back to its neutral 50 and the scene's 200 returns.
    desk.live.SetDimmer(0, false);
    EXPECT_EQ(Slider(Row::DimmerRow).Value(), 0);
    Flip(Row::DimmerRow);
    EXPECT_EQ(Output(10), 200);
    EXPECT_EQ(Slider(Row::DimmerRow).Value(), 50);
}

TEST_F(LiveCommands, TheShowKeepsTheStripThroughMovesAndRemovals) {
    for (const int address : {100, 101, 102}) {
        AddChannel(CCustomChannel::Dmx, {address});
    }
    content.commandPositions = "3|2|1|0|-1";
    window.ShowLoaded();
    EXPECT_EQ(Strip(), "-1 -2 -3 -4 -5 0 1 2") << "one position too few";
    // An entry is the place of one row, first for rows -1 to -5 and then for the channels. Rows -1
    // to -4 get places 3, 2, 1 and 0, and -1 hides row -5. The unreadable x counts as 0, so
    // channel 0 shares a place with row -4 and comes after it. Channel 1 goes to the end with 9,
    // and channel 2 is hidden.
    content.commandPositions = "3|2|1|0|-1|x|9|-1";
    window.ShowLoaded();
    EXPECT_EQ(Strip(), "-4 0 -3 -2 -1 1");
    desk.state.showChanges.SetSaved();
    // Dropping a row on itself is no move and must not mark the show as changed.
    window.MoveCommand(0, window.CommandById(0)->geometry().center());
    EXPECT_FALSE(desk.state.showChanges.HasUnsaved());
    window.MoveCommand(Row::LiveButtonsRow, window.CommandById(Row::DimmerRow)->geometry().center());
    window.MoveCommand(Row::ColorRow, {1490, 100});
    EXPECT_EQ(Strip(), "0 -3 -4 -2 1 -1");

    CBoxAnswers boxes;
    // The first removal is refused and leaves three channels, the second is confirmed and leaves
    // two.
    boxes.Press(QMessageBox::No).Press(QMessageBox::Yes);
    for (const int left : {3, 2}) {
        emit static_cast<CCustomChannelWnd *>(window.CommandById(0))->remove();
        EXPECT_EQ(content.customChannels.Count(), left);
    }
    // The channels behind the removed one move down by one number and take their places along: the
    // old channel 1 is now channel 0 at place 3, and the old channel 2 is channel 1, still hidden.
    // Rows to the right of the gap move one place left, as row -1 does from 5 to 4.
    EXPECT_EQ(content.commandPositions, "4|2|0|1|-1|3|-1");
    auto *list = window.findChild<CMiniList *>();
    emit list->maximize(1);
    EXPECT_EQ(Strip(), "-3 -4 -2 0 -1 1");
    // Channel 1 now drives address 102, which belonged to channel 2 before the removal.
    Slider(1).SetValue(77, true);
    EXPECT_EQ(Output(102), 77);
    window.CommandById(0)->findChild<QToolBar *>()->actions().last()->trigger();
    // Hiding channel 0 at place 3 closes the gap: row -1 goes from 4 to 3 and channel 1 from 5 to
    // 4.
    EXPECT_EQ(content.commandPositions, "3|2|0|1|-1|-1|4");
}

TEST_F(LiveCommands, CustomChannelsDriveLevelsAndScenes) {
    CCustomChannel &dmx = AddChannel(CCustomChannel::Dmx, {100, 101});
    dmx.triggers.midiIn = {0, 7, 0, 127, false, CMidiTrigger::Controller};
    CCustomChannel &narrow = AddChannel(CCustomChannel::Dmx, {102});
    narrow.minimum = 10;
    narrow.maximum = 200;
    // Copied before the shortcut is set, so both channels follow controller 7 but F5 moves the
    // narrow one alone.
    narrow.triggers = dmx.triggers;
    narrow.triggers.SetShortCut("F5");
    // The scene starts when the level reaches 60 and stops when it falls below.
    AddChannel(CCustomChannel::Speed).scenes = {{0, 0, &desk.show.Page(), &scene, true, true, 60}};
    window.ShowLoaded();

    desk.Midi({0xB0, 7, 127});
    // The sum can be 510 only if both addresses are at 255. The same controller value takes the
    // narrow channel to 200, the top of its own range.
    EXPECT_EQ(Output(100) + Output(101), 2 * 255);
    EXPECT_EQ(Output(102), 200);
    // The key switches between the ends of the range. The controller has left the channel at 200,
    // so the first press gives 10 and the second 200.
    for (const int level : {10, 200}) {
        desk.Press(Qt::Key_F5);
        desk.Press(Qt::Key_F5, QEvent::KeyRelease);
        EXPECT_EQ(Output(102), level);
    }
    // Its light was released, and the fader stayed.
    desk.releases.ReleaseLive();
    EXPECT_EQ(Output(102), 0);
    // Tick doesn't reach the windows, so their timer is run by hand before the click that brings
    // the kept fader level back.
    desk.windows.ForEach(&CDeskWindow::TimerTick, 25);
    QTest::mouseClick(window.CommandById(1)->findChild<CPresetModeCtrl *>(), Qt::LeftButton);
    EXPECT_EQ(Output(102), 200);

    desk.releases.ReleaseCommands();
    EXPECT_EQ(Output(100) + Output(102), 0);
    EXPECT_EQ(Slider(1).Value(), 10);

    // With the threshold at 60, level 40 leaves the scene off, 70 starts it, 65 keeps it playing
    // and 55 stops it, while its speed follows the level throughout.
    for (const auto &[level, plays] : {std::pair(40, false), {70, true}, {65, true}, {55, false}}) {
        window.CommandById(2)->findChild<QSpinBox *>()->setValue(level);
        desk.Tick();
        desk.Tick();
        EXPECT_EQ(desk.show.Page().FindEntry(&scene) != nullptr, plays) << level;
        EXPECT_EQ(scene.speed, level);
    }
    // The first click switches the row off and gives the neutral speed 50, the second brings back
    // the level 55.
    for (const int speed : {50, 55}) {
        Flip(2);
        EXPECT_EQ(scene.speed, speed);
    }
}

TEST_F(LiveCommands, AChannelThatIsChangedOrRemovedLetsGoOfItsLampsAlone) {
    AddChannel(CCustomChannel::Dmx, {10, 100, 101, 102});
    AddChannel(CCustomChannel::Dmx, {101});
    AddChannel(CCustomChannel::Dmx, {10});
    window.ShowLoaded();
    desk.show.Start(scene);
    // Level 0 is tried as well because a channel at 0 still holds its lamps: address 10 stays dark
    // although the scene gives it 200. Going to 255 first makes sure that 0 is a change.
    for (const int level : {255, 0}) {
        SCOPED_TRACE(level);
        Slider(0).SetValue(255, true);
        Slider(0).SetValue(level, true);
        Slider(1).SetValue(255, true);
        desk.show.show.edit.SetChannelLevel(0, 102, 77);
        EXPECT_EQ(Output(10), level);
        CBoxAnswers boxes;
        // Queued before edit is emitted, because the dialog is answered while it is open. The line
        // edit is looked up beside the universe box to get the one with the addresses. They count
        // from 1 there, so "101" leaves the channel with address 100.
        boxes.Then([](QDialog &box) {
            static_cast<CAddChannelDlg &>(box)
                .findChild<QComboBox *>()
                ->parentWidget()
                ->findChild<QLineEdit *>()
                ->setText("101");
            box.accept();
        });
        emit static_cast<CCustomChannelWnd *>(window.CommandById(0))->edit();
        EXPECT_EQ(Output(10), 200);
        EXPECT_EQ(Output(100), level);
        EXPECT_EQ(Output(101), 255) << "of the other channel";
        EXPECT_EQ(Output(102), 77) << "of another hand";
        // Gives the channel its four addresses back for the second round.
        content.customChannels.At(0)->universes[0].addresses = {10, 100, 101, 102};
    }
    // Removal has to let go of the lamp while a scene is being edited, too.
    content.editScene = &next;
    CBoxAnswers boxes;
    boxes.Press(QMessageBox::Yes);
    emit static_cast<CCustomChannelWnd *>(window.CommandById(1))->remove();
    content.editScene = nullptr;
    EXPECT_EQ(Output(101), 0);
}

TEST_F(LiveCommands, TheDialogChangesOnlyWhatTheUserChanges) {
    CCustomChannel &own = AddChannel(CCustomChannel::Dmx, {3, 4, 5, 9});
    own.picture = "Mine.png";
    own.triggers.value = own.value = 120;
    CAddChannelDlg dialog(&own, nullptr);
    dialog.show();
    // The ends are entered the wrong way round and must come back as 20 to 80. The channel's value
    // 120 is then cut to 80, but the value kept with its triggers stays 120.
    Beside<QSpinBox>(dialog, "Min").setValue(80);
    Beside<QSpinBox>(dialog, "Max").setValue(20);
    auto *universes = dialog.findChild<QComboBox *>();
    auto *text = universes->parentWidget()->findChild<QLineEdit *>();
    EXPECT_EQ(text->text(), "4-6+10");
    text->clear();
    QTest::keyClick(universes, Qt::Key_Down);
    // Addresses start at 1 here, so 0 can't be read and keeps the dialog open, while 7 is still
    // taken as address 6.
    text->setText("0+7");
    CBoxAnswers answers;
    dialog.accept();
    EXPECT_TRUE(answers.Said().join('/').endsWith(": 0")) << "it says what it can't read";
    EXPECT_TRUE(dialog.isVisible());
    CCustomChannel edited = dialog.GetChannel();
    EXPECT_EQ(std::tuple(edited.minimum, edited.maximum, edited.value, edited.triggers.value),
              std::tuple(20, 80, 80, 120));
    EXPECT_EQ(edited.picture, "Mine.png");
    ASSERT_EQ(edited.universes.size(), 2u);
    EXPECT_EQ(edited.universes[1].universe, 1);
    EXPECT_EQ(edited.universes[1].addresses, QVector<int>{6});

    Button(dialog, "Dimmer").click();
    Button(dialog, "No over dimming").click();
    auto *table = dialog.findChild<QTableWidget *>();
    // Types into the cell's open editor and then clicks the mark in column 2, which makes the
    // scene start at that level.
    const auto typeThreshold = [table](int row, const char *number) {
        table->setCurrentCell(row, 4);
        table->editItem(table->currentItem());
        QTest::keyClicks(QApplication::focusWidget(), number);
        QTest::mouseClick(table->cellWidget(row, 2), Qt::LeftButton);
    };
    dialog.activateWindow();
    // Without an active window there is no focus widget to send the typed keys to.
    ASSERT_TRUE(QTest::qWaitForWindowActive(&dialog));
    typeThreshold(0, "10");
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    // No Tab follows this number, so accept has to take it from there.
    typeThreshold(1, "30");
    dialog.accept();
    edited = dialog.GetChannel();
    // A dimmer that may not go over its neutral level ends at 50, which also brings the value down
    // from 80. It has no addresses of its own, so the universes are gone.
    EXPECT_EQ(std::tuple(edited.type, edited.maximum, edited.value, edited.noOverride), std::tuple(3, 50, 50, true));
    EXPECT_TRUE(edited.universes.empty());
    ASSERT_EQ(edited.scenes.size(), 2u);
    EXPECT_EQ(edited.scenes[0].level, 10);
    const CCustomChannel::SceneTarget &target = edited.scenes[1];
    EXPECT_EQ(std::tuple(target.scene, target.start, target.stop, target.level), std::tuple(&next, true, false, 30));
}
