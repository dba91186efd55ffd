/*
 * Runs time lines in a real dock window and checks them by the light that the project sends, by
 * the list of blocks on a line and by the names of what is playing. A test fills the records of
 * the project, calls Open, and from then on moves time by hand with Tick and RunTo, so that
 * results don't hang on a clock. Each tick moves the dock first and the project after it. Mouse
 * clicks, menus, keys and dialogs go through the widgets, while scenes that a hand would play go
 * straight to the project's playback.
 */
#include <gtest/gtest.h>

#include <QDrag>
#include <QDropEvent>
#include <QMenu>
#include <QMimeData>
#include <QRandomGenerator>
#include <QSpinBox>
#include <QTemporaryDir>
#include <QTest>
#include <QToolButton>

#include "common/windows/timeline/bars/marker_bar.h"
#include "common/windows/timeline/bars/transport_bar.h"
#include "common/windows/timeline/lines/time_line_ctrl.h"
#include "common/windows/timeline/lines/time_line_header.h"
#include "common/windows/video/video_dlg.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/colors/color_dlg.h"
#include "grelmo/widgets/colors/color_picker.h"
#include "grelmo/widgets/tabs_wnd.h"
#include "grelmo/windows/main_wnd.h"
#include "grelmo/windows/scenes/scenes_wnd.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/media_files.h"
#include "tests/grelmo/support/test_project.h"

namespace {

// The most that a wait may take. A wait returns as soon as its condition holds, so the size costs
// time only where a test fails.
constexpr int kPatienceMs = 60000;
// Indexes of the scenes in the order in which the fixture adds them. They hold until a scene is
// removed: without Red, index 1 is Blue.
enum Scene { Red, Green, Blue };

/// The main window, as far as the time lines need it.
class CTimeLineMapper : public CMainWnd, public UserLock, public CMapperWindow {
public:
    CTimeLineMapper() { Windows().Add(*this); }

    UserLock &Lock() override { return *this; }
    bool IsLocked(int feature) const override { return feature == locked; }
    bool CheckLock(int feature) override { return feature != locked; }
    void ExternalBeat(int) override { beats++; }

    // The tests use -1 for "nothing is locked". Both lock questions compare with this field, so a
    // change counts from the next question on, and OptionsChanged makes the dock ask again.
    int locked = -1, beats = 0;

private:
    // CNotices finds its windows through GetMainWnd(), while Open adds the dock to this object's
    // list. Both have to be the same list, or the dock would hear nothing of scenes and
    // transitions that go.
    CPublishedMainWnd published{*this};
};

/// Hands on what the project tells.
struct CNotices : CMapper {
    void SceneState(CMatrixScene &scene, bool on) override { Windows().ForEach(&CMapperWindow::SceneState, scene, on); }
    void SceneGone(CMatrixScene &scene) override { Windows().ForEach(&CMapperWindow::SceneGone, scene); }
    void TransitionGone(CTransition &gone) override { Windows().ForEach(&CMapperWindow::TransitionGone, gone); }
    void ForEachSelection(const std::function<void(CMatrixSelection &)> &act) override {
        Windows().ForEach(&CMapperWindow::ForEachSelection, act);
    }
    void StoreViews() override { Windows().ForEach(&CMapperWindow::StoreView); }
    static CMapperWindows &Windows() { return GetMainWnd().Windows(); }
};

/// A matrix of four pixels, the scenes Red, Green and Blue, a fade, and time lines of a minute whose records are filled
/// before Open.
class TimeLineDock : public testing::Test, public CTestProject {
protected:
    TimeLineDock() {
        LoadTranslations(QStringLiteral(":/Grelmo/Resources/"));
        CSkinManager::Load();
        // One row of four pixels from channel 0. A pixel takes three channels, which is why Light
        // reads pixel n at 3 * n.
        AddMatrix({4, 1}, 0);
        AddScene("Red", Qt::red);
        AddScene("Green", Qt::green);
        AddScene("Blue", Qt::blue);
        Set().timeLines.assign(2, {});
        for (CTimeLineData &timeLine : Set().timeLines) {
            timeLine.length = 60000;
            // With this off, a start begins at 0 and not where the last play ended. The tests that
            // record and then play the same stretch count on it.
            timeLine.playFrom = false;
            timeLine.tracks.resize(2);
        }
    }

    CTimeLineSet &Set() { return project.content.timeLines; }
    // The reference points into the vector of the track, so it holds only until the next block is
    // added to that track. Callers finish the record at once.
    CTimeBlockRecord &Add(CTimeBlock::Kind kind, int start, int length, int line, int tab) {
        CTimeBlockRecord &block = Set().timeLines[size_t(tab)].tracks[size_t(line)].blocks.emplace_back(kind);
        block.start = start;
        block.length = length;
        return block;
    }
    // The block takes the areas of the selection that is chosen at this moment. A test that wants
    // a block elsewhere calls Choose first, or copies other areas into the record that comes back.
    CTimeBlockRecord &AddBlock(int scene, int start, int length, int line = 0, int tab = 0) {
        CTimeBlockRecord &block = Add(CTimeBlock::Scene, start, length, line, tab);
        block.scene = &Scene(scene);
        block.selection.CopyAreas(project.choices.Selection());
        return block;
    }
    void AddFade(int start, int length) { Add(CTimeBlock::Transition, start, length, 0, 0).transition = &fade; }
    // Turns the second line of the tab into a media track. The length of -1 is filled in once the
    // file is known: a sound of ten seconds then shows as 0-10000.
    void AddMedia(int kind, const QString &file, int tab = 0) {
        Set().timeLines[size_t(tab)].tracks[1].kind = kind;
        Set().timeLines[size_t(tab)].tracks[1].sound = true;
        Add(CTimeBlock::Media, 0, -1, 1, tab).media.file = file;
    }

    // The dock has to be in the window's list before it loads, and the records have to be
    // complete, since ProjectLoaded builds the tabs from them. Later changes go through the editor
    // or need another ProjectLoaded.
    void Open() {
        dock = std::make_unique<CDockTimeLineWnd>(nullptr);
        window.Windows().Add(*dock);
        dock->resize(1400, 450);
        dock->show();
        dock->ProjectLoaded(false);
        EXPECT_TRUE(QTest::qWaitForWindowExposed(dock.get(), kPatienceMs));
    }
    // Belongs to the tab that is shown, so it changes with SelectTab. Transport goes by the number
    // of the tab instead and means the first one by default, whichever is shown.
    TimeLineParts &Parts() { return dock->CurrentTab()->Pane().parts; }
    CTransport &Transport(int tab = 0) { return dock->Tab(tab)->Transport(); }

    // The time line moves before the project does, so a block that starts in this tick is already
    // in the light that the project works out for it.
    void Tick(int ms = 25) {
        dock->AdvanceTime(ms);
        project.Tick(ms);
    }
    // Ends with the first tick at or past the given time, or when the transport stops by itself.
    // If the position is already past it nothing happens, so a test of a loop first crosses the
    // end with one long Tick.
    void RunTo(int ms, int tab = 0) {
        while (Transport(tab).IsRunning() && Transport(tab).Position() < ms) {
            Tick();
        }
    }
    /// Saves the project and opens it again.
    void Restart() {
        const QTemporaryDir folder;
        const QString file = folder.filePath("project.ol4");
        ASSERT_TRUE(project.files.SaveNow(file).ok);
        // The dock gets ProjectClosing from within Open, while it may still hold on to blocks of
        // the project that is being replaced. ProjectLoaded then builds its tabs anew, so
        // references to editors or blocks from before don't survive a restart.
        ASSERT_TRUE(project.files.Open(file, [this] { dock->ProjectClosing(); }).ok);
        dock->ProjectLoaded(false);
    }
    /// Of a pixel, in quarters: "400" is red, "202" half way to blue.
    std::string Light(int pixel = 0) {
        const QRgb sent = Sent(3 * pixel);
        // Rounds a level of 0 to 255 to the nearest quarter: 255 gives (255 + 32) / 64 = 4, 128
        // gives 2, 64 gives 1 and anything below 32 gives 0. The rounding leaves room for a fade
        // that is a tick early or late.
        const auto quarters = [](int level) { return char('0' + (level + 32) / 64); };
        return {quarters(qRed(sent)), quarters(qGreen(sent)), quarters(qBlue(sent))};
    }
    /// "Red 0-2000, Blue 4000-5000", of the shown tab.
    std::string Blocks(int line = 0) {
        QStringList blocks;
        for (const auto &block : Parts().editor.Lines().at(size_t(line))->blocks) {
            blocks << QString("%1 %2-%3").arg(block->label).arg(block->start).arg(block->stop);
        }
        return blocks.join(", ").toStdString();
    }

    void Click(int ms, int line = 0, Qt::MouseButton button = Qt::LeftButton) {
        QApplication::processEvents();
        QTest::mouseClick(dock->CurrentTab()->Pane().lines, button, {}, {Parts().scale.View().ToX(ms), line * 32 + 16});
    }
    /// In the menu that has just opened.
    static void Pick(const QString &entry) {
        // The menu has to be open already, and the entry must match to the letter. A failed
        // assertion leaves only this function; the test that called it goes on.
        auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (QAction *action : menu->actions()) {
            if (action->text() == entry) {
                return QTest::mouseClick(menu, Qt::LeftButton, {}, menu->actionGeometry(action).center());
            }
        }
        FAIL() << "no entry " << entry.toStdString();
    }

    CUser user;
    CTimeLineMapper window;
    CNotices notices;
    CPublished published{project, notices};
    COptionsStore options;
    CPublishedOptions publishedOptions{options};
    // Made while the members are set up, thus before the body of the constructor adds the scenes.
    // It is the project's first transition, index 0, and lasts two seconds unless a block gives it
    // another length.
    CTransition &fade = AddTransition(2000);
    // Declared last so that it is destroyed first: the window, the notices and the options that it
    // works with outlive it.
    std::unique_ptr<CDockTimeLineWnd> dock;
};

}  // namespace

// The same eleven moments are checked three ways: by playing up to them, by jumping between each
// pair of them in a pause, and for one fade by pausing and stopping within it. The fade from 2000
// to 6000 is a quarter done at 3000, which gives "301", and three quarters done at 5000, which
// gives "103". From 11000 on Red covers Green, as it started later.
TEST_F(TimeLineDock, TheLightFollowsFromTheTimeHoweverThatWasReached) {
    AddFade(0, 1000);
    AddBlock(Red, 1000, 1000);
    AddFade(2000, 4000);
    AddBlock(Blue, 6000, 1000);
    AddFade(7000, 2000);
    AddBlock(Green, 10000, 2000);
    AddBlock(Red, 11000, 3000, 1);
    Open();
    const std::pair<int, const char *> lights[] = {{500, "200"},   {1500, "400"},  {3000, "301"}, {5000, "103"},
                                                   {6500, "004"},  {7500, "003"},  {9500, "000"}, {10500, "040"},
                                                   {11500, "400"}, {13000, "400"}, {15000, "000"}};
    Transport().StartPlaying();
    for (const auto &[ms, light] : lights) {
        RunTo(ms);
        EXPECT_EQ(Light(), light) << "playing to " << ms;
    }
    Transport().SetPaused(true);
    for (const auto &from : lights) {
        for (const auto &[ms, light] : lights) {
            Parts().scale.SetPos(from.first, true);
            Tick();
            Parts().scale.SetPos(ms, true);
            // Half a second passes in the pause after the jump. A fade that ran by the clock and
            // not by the position would be off by an eighth here.
            Tick(500);
            EXPECT_EQ(Light(), light) << "jumping from " << from.first << " to " << ms;
        }
    }

    // Starts shortly before 3000 so that the fade is under way when it is paused. Of its four
    // seconds three are left, just what the last Tick after the stop gives it, so it ends in full
    // blue.
    Transport().SetPosition(2900);
    RunTo(3000);
    Transport().SetPaused(true);
    Tick(2000);
    EXPECT_EQ(Light(), "301") << "a fade waits with the music";
    Parts().editor.options.keepPlaying = true;
    Transport().StopPlaying();
    Tick(3000);
    EXPECT_EQ(Light(), "004") << "and ends by itself when the time line has stopped";
}

// With keepPlaying the scene outlives the stop and belongs to the user from then on. The press
// finds it playing and so releases it, with the chosen transition of 2000 ms: after 1000 ms half
// of the red is left.
TEST_F(TimeLineDock, ASceneThatItLeavesOnGoesWithTheChosenTransition) {
    AddBlock(Red, 0, 5000);
    Open();
    project.choices.SetCurrentTransition(&fade);
    Parts().editor.options.keepPlaying = true;
    Transport().StartPlaying();
    Tick();
    Transport().StopPlaying();
    EXPECT_TRUE(project.playback.PressScene(Red));
    Tick(1000);
    EXPECT_EQ(Light(), "200");
}

TEST_F(TimeLineDock, WhatPlaysInAPauseGoesOnAfterAnUndoUnlessItsBlockIsGone) {
    AddBlock(Red, 0, 5000);
    Choose(AddSelection({QRect(2, 0, 2, 1)}));
    Open();
    // This block is added through the editor and committed, unlike the one in the records, so
    // there is an undo step that removes it. Its areas are the right half, chosen above.
    auto block = std::make_unique<CSceneTimeBlock>(&Scene(Blue), project.choices.Selection());
    block->length = 5000;
    Parts().editor.AddBlock(*Parts().editor.Lines()[1], std::move(block));
    Parts().editor.Commit();
    Transport().StartPlaying();
    RunTo(2000);
    EXPECT_EQ(Light(0) + Light(3), "400004");
    // The id tells an item that went on from a new one with the same scene, which the light alone
    // can't show.
    const PlayItemId red = project.playSlots.At(0)->Top()->id;
    Transport().SetPaused(true);
    Parts().editor.Undo();
    Tick();
    EXPECT_EQ(Playing(), "Red");
    EXPECT_EQ(project.playSlots.At(0)->Top()->id, red) << "it isn't started anew";
    // Nothing lies at 20000, so Red has to end as soon as the time line runs again.
    Parts().scale.SetPos(20000, true);
    Transport().SetPaused(false);
    Tick();
    EXPECT_EQ(Playing(), "");
}

// Two blocks of Red that touch count as one: the item keeps its id across 1000. A stop and a start
// between two ticks must not lose the scene either.
TEST_F(TimeLineDock, NoBlockIsSkippedOrStartedTwice) {
    AddBlock(Red, 0, 1000);
    AddBlock(Red, 1000, 1000);
    AddBlock(Green, 2000, 40);
    AddBlock(Blue, 2040, 960);
    Set().timeLines[0].playLength = true;
    Open();
    Transport().StartPlaying();
    Tick();
    // Between two ticks, as a remote control may do it.
    Transport().StopPlaying();
    Transport().StartPlaying();
    Tick();
    ASSERT_EQ(Light(), "400");
    const PlayItemId first = project.playSlots.At(0)->Top()->id;
    RunTo(1975);
    EXPECT_EQ(project.playSlots.At(0)->Top()->id, first);
    // Goes from about 1975 to 2275 in one step, over the whole of Green, which lasts only 40 ms.
    // It still gets one tick, together with Blue, and is gone in the next.
    Tick(300);
    EXPECT_EQ(Playing(), "Green Blue");
    Tick();
    EXPECT_EQ(Playing(), "Blue");
    // With playLength the loop ends with the last block, at 3000, and not with the length of
    // 60000. About 3300 thus becomes 300, which is in the first Red.
    Tick(1000);
    EXPECT_EQ(Playing(), "Red") << "it loops";
}

TEST_F(TimeLineDock, TimeCodeMovesAllThatPlayAndTheOneThatStartedFirstSendsIts) {
    AddBlock(Red, 0, 2000);
    AddFade(2000, 4000);
    AddBlock(Blue, 6000, 1000);
    Open();
    Transport(1).StartPlaying();
    // The second tab gets a lead of five seconds, so the position that is sent shows which of the
    // two it comes from.
    Tick(5000);
    Transport(0).StartPlaying();
    Tick();
    EXPECT_GE(dock->LeadingPosition(), 5025);
    Transport(1).SetPaused(true);
    // A leader in a pause keeps the lead, and no position is sent at all. Only when it stops does
    // the lead pass to the other one, which has run for just a moment.
    EXPECT_FALSE(dock->LeadingPosition());
    Transport(1).StopPlaying();
    EXPECT_LT(dock->LeadingPosition().value(), 200);

    options.midiTimeCode.in = true;
    Transport(1).StartPlaying();
    // Both transports take the position that came in. The tick of a second that follows must not
    // move them, since time code sets the pace: they stay at exactly 5000, three quarters into the
    // fade.
    dock->OnTimeCode(5000);
    Tick(1000);
    EXPECT_EQ(Light(), "103");
    EXPECT_EQ(Transport(0).Position(), 5000);
    EXPECT_EQ(Transport(1).Position(), 5000);
}

// Tab 0 has Red everywhere. Tab 1 has a short Red and a long Blue on the right half, and tab 2 is
// a copy of tab 1. The Red of tab 1 ends at 1000, yet the left half has to stay red because tab 0
// still plays it.
TEST_F(TimeLineDock, EditingStoppingOrClosingOneTabLeavesTheOtherAsItWas) {
    AddBlock(Red, 0, 50000);
    AddBlock(Red, 0, 1000, 0, 1);
    Choose(AddSelection({QRect(2, 0, 2, 1)}));
    AddBlock(Blue, 0, 50000, 1, 1);
    Set().timeLines.push_back(Set().timeLines[1]);
    Set().timeLines[2].name = "Third";
    Open();
    for (const int tab : {0, 1}) {
        Transport(tab).StartPlaying();
    }
    RunTo(2000);
    EXPECT_EQ(Light(0) + Light(3), "400004") << "the block of the second has ended";

    dock->SelectTab(2);
    Click(20000, 1);
    const std::string before = Blocks(1);
    dock->activateWindow();
    // The keys act as shortcuts, which Qt gives only to a window that is active.
    ASSERT_TRUE(QTest::qWaitForWindowActive(dock.get()));
    QTest::keyClick(dock.get(), Qt::Key_Delete);
    EXPECT_EQ(Blocks(1), "");
    QTest::keyClick(dock.get(), Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(Blocks(1), before);
    QTest::keyClick(dock.get(), Qt::Key_Y, Qt::ControlModifier);
    EXPECT_EQ(Blocks(1), "");
    // Closing the tab ends its Blue, so Red of the first tab shows on the right half too. The tab
    // shown now has nothing to undo, while "Third", which had the deletion, has moved up to index
    // 1.
    dock->TabBar().CloseTab(1, false);
    Tick();
    EXPECT_EQ(Light(0) + Light(3), "400400");
    EXPECT_TRUE(Transport(0).IsRunning());
    EXPECT_FALSE(Parts().editor.CanUndo());

    dock->SelectTab(1);
    // Moves "Third" to the front. StoreView writes the tabs back to the records in their new
    // order, and the undo step made before the move still works on the same tab.
    emit dock->TabBar().tabDropped(1, 0);
    dock->StoreView();
    EXPECT_EQ(Set().timeLines[0].name, "Third");
    EXPECT_TRUE(Set().timeLines[0].tracks[1].blocks.empty());
    EXPECT_EQ(Set().timeLines[1].tracks[0].blocks.at(0).length, 50000);
    Parts().editor.Undo();
    EXPECT_EQ(Blocks(1), "Blue 0-50000");

    window.locked = kLockEditTimeLine;
    dock->OptionsChanged();
    // With editing locked the tab must not close, so it is still there to be asked for.
    dock->TabBar().CloseTab(1, true);
    EXPECT_TRUE(dock->Tab(1) && Parts().editor.options.lock);
    window.locked = -1;
    dock->OptionsChanged();
    EXPECT_FALSE(Parts().editor.options.lock);
}

TEST_F(TimeLineDock, ARecordingPlaysWhatTheUserSaw) {
    CMatrixSelection &right = AddSelection({QRect(2, 0, 2, 1)});
    CPlayback &playback = project.playback;
    Open();
    dock->SelectTab(1);
    // What the user does, by time. The first four act without a transition or leave one chosen for
    // those that follow: from 4000 to 16000 the fade of two seconds is used for coming in and for
    // going out.
    const std::map<int, std::function<void()>> presses{
        {1000, [&] { playback.PlayScene(Red); }},
        {2000, [&] { playback.PlaySceneOn(Green, right, nullptr), project.choices.RefreshPlaySelection(); }},
        {3000, [&] { playback.StopItem(*project.playSlots.FindItem(Scene(Green), right), nullptr); }},
        {4000, [&] { project.choices.SetCurrentTransition(&fade), playback.PlayScene(Blue); }},
        {7000, [&] { playback.StopScene(Blue); }},
        {10000, [&] { playback.StopScene(Red); }},
        {13000, [&] { playback.PlayScene(Green); }},
        {14000, [&] { playback.PlaySceneOn(Green, right, &fade); }},
        {16000, [&] { project.choices.SetCurrentTransition(nullptr), playback.QueueReleaseAll(); }},
    };
    // Runs through 18.5 seconds and notes the light of both halves every 500 ms. Times with a
    // press are left out, in the replay as well, because what is pressed there shows only with the
    // next tick; both lists then have the same entries and can be compared as a whole.
    const auto watch = [&](bool withPresses) {
        std::vector<std::string> seen;
        for (int ms = 500; ms < 19000; ms += 500) {
            RunTo(ms, 1);
            if (!presses.count(ms)) {
                seen.push_back(Light(0) + Light(3));
            } else if (withPresses) {
                presses.at(ms)();
            }
        }
        Transport(1).StopPlaying();
        Tick();
        return seen;
    };
    Transport(1).Record();
    const std::vector<std::string> live = watch(true);
    // A scene that comes in by a fade is stored as the fade and then the scene: Green, pressed at
    // 13000, gives a fade up to 15000 and Green from there on. The release of all at 16000 is
    // queued and takes effect one tick later, hence 16025. What overlaps goes to the second line,
    // and four and six blocks make the ten rows below.
    EXPECT_EQ(Blocks(0), "Red 1000-10000, Way 10000-12000, Way 13000-15000, Green 15000-16025");
    EXPECT_EQ(Blocks(1),
              "Green 2000-3000, Way 4000-6000, Blue 6000-7000, Way 7000-9000, Way 14000-16000, Green 16000-16025");
    EXPECT_EQ(Parts().editor.events.rowCount(), 10);
    EXPECT_EQ(dock->Tab(0)->Pane().parts.editor.events.rowCount(), 0);
    Transport(1).StartPlaying();
    EXPECT_EQ(watch(false), live);

    // Stopped before it had come in.
    dock->SelectTab(0);
    project.choices.SetCurrentTransition(&fade);
    Transport().Record();
    RunTo(1000);
    playback.PlayScene(Red);
    RunTo(1500);
    playback.StopScene(Red);
    // The fade needed 2000 ms but Red was stopped after 500. The fade is cut at 1499, Red gets a
    // single millisecond, and the fade out follows with its full length.
    EXPECT_EQ(Blocks(0), "Way 1000-1499, Red 1499-1500, Way 1500-3500");
}

// At 5000 Red starts again on the right half only, while Green lies over the first Red everywhere.
// The replay has to show the same light on both halves as the live run, although Red is on the
// time line twice.
TEST_F(TimeLineDock, ARecordingKeepsWhatLiesOverTheSceneThatStartsElsewhere) {
    CMatrixSelection &right = AddSelection({QRect(2, 0, 2, 1)});
    Open();
    Transport().Record();
    for (const int scene : {Red, Green}) {
        RunTo(1000 * (scene + 1));
        project.playback.PlayScene(scene);
    }
    RunTo(5000);
    project.playback.PlaySceneOn(Red, right, nullptr);
    RunTo(6000);
    const std::string live = Light(0) + Light(3);
    Transport().StopPlaying();
    Tick();
    Transport().StartPlaying();
    RunTo(5500);
    EXPECT_EQ(Light(0) + Light(3), live);
}

TEST_F(TimeLineDock, BlocksAndTheirUndoPointsFollowTheProject) {
    // Each matrix takes 12 channels, so pixels 4 to 7 belong to the second and 8 to 11 to the
    // third. The blocks lie on the first two pixels of the third.
    AddMatrix({4, 1}, 12);
    AddMatrix({4, 1}, 24);
    Choose(AddSelection({QRect(0, 0, 2, 1)}, 2));
    AddBlock(Red, 0, 1000);
    AddFade(1000, 1000);
    AddBlock(Green, 2000, 1000);
    Open();
    // Three deletions make three undo steps, each holding a block whose scene, transition or
    // matrix changes before it comes back.
    for (const int ms : {500, 1500, 2500}) {
        Click(ms);
        dock->CurrentTab()->Pane().DeleteSelection();
    }
    ASSERT_TRUE(project.editing.RemoveMatrix(0));
    ASSERT_TRUE(project.editing.RemoveScene(Green));
    project.editing.RemoveTransition(0);
    Scene(Red).name = "Fire";
    while (Parts().editor.CanUndo()) {
        Parts().editor.Undo();
    }
    // Red comes back with its new name. The blocks of the removed scene and transition keep their
    // times but have nothing to play.
    EXPECT_EQ(Blocks(), "Fire 0-1000, EMPTY 1000-2000, EMPTY 2000-3000");
    Transport().StartPlaying();
    RunTo(500);
    // The third matrix is now the second, and the block has followed it: pixel 8 is lit, while
    // pixel 4 of the matrix before it and pixel 10 outside the areas stay dark.
    EXPECT_EQ(Light(4) + Light(8) + Light(10), "000400000");
    RunTo(2500);
    EXPECT_TRUE(IsDark());

    Scene(Red).name = "Ember";
    // Here no undo refreshes the labels. SetModified does, but not at once, so the test waits for
    // the new name.
    window.SetModified();
    EXPECT_TRUE(QTest::qWaitFor([this] { return Blocks().rfind("Ember", 0) == 0; }, kPatienceMs));
}

TEST_F(TimeLineDock, MenusGiveBlocksAreasAndColoursAndAllOfItIsSaved) {
    CMatrixSelection &right = AddSelection({QRect(2, 0, 2, 1)});
    AddBlock(Red, 0, 10000);
    Open();
    Choose(right);
    // A right click selects the block and opens its menu. "Update" gives the block the areas that
    // are chosen now, and a plain click does the reverse and chooses the areas of the block, which
    // is how the test reads them.
    Click(5000, 0, Qt::RightButton);
    Pick("Update");
    Choose(project.choices.WholeSelection());
    Click(5000);
    EXPECT_TRUE(project.choices.Selection().IsSame(right));
    Parts().editor.Undo();
    Click(5000);
    EXPECT_TRUE(project.choices.Selection().IsSame(project.choices.WholeSelection()));
    Parts().editor.Redo();

    Click(5000);
    // The answer is set up before the click, since the code after the click already counts on the
    // dialog having closed.
    user.Will({[](QDialog &dialog) {
        dynamic_cast<CColorDlg &>(dialog).picker->SetColor(Qt::yellow);
        dialog.accept();
    }});
    Button(*dock, "Color").click();
    EXPECT_EQ(Scene(Red).look.color.rgb(), QColor(Qt::yellow).rgb());
    Click(5000);
    dock->CurrentTab()->Pane().commands.Copy();
    Click(20000, 1);
    dock->CurrentTab()->Pane().lines->Paste();

    for (int twice = 0; twice < 2; ++twice) {
        QWidget *const header = dock->CurrentTab()->Pane().header;
        const QPoint name = LineRows(Parts().editor.Lines(), header->width()).front().rect.center();
        QTest::mouseClick(header, Qt::RightButton, {}, name);
        Pick("Add Stand Alone Line");
    }
    Click(30000, 0, Qt::RightButton);
    Pick("Add SA Block");
    // Only the start of the text is compared, because the rest of the time depends on the pixel
    // that was hit. After loading, the label reads "SA Block 1", without the sign.
    EXPECT_EQ(Blocks(0).substr(0, 14), "SA Block #1 30");
    const std::string pasted = Blocks(2);

    Transport().StartPlaying();
    const QTemporaryDir folder;
    ASSERT_TRUE(project.files.SaveNow(folder.filePath("show.ol4")).ok);
    dock->ProjectClosing();
    ASSERT_TRUE(project.files.Open(folder.filePath("show.ol4")).ok);
    // Playing is locked only while the project loads. The time line was running when it was saved
    // and has to go on all the same, which the red at 25000 shows. That light also shows that the
    // yellow given above is the scene's colour in the program and not its light.
    window.locked = kLockPlayTimeLine;
    dock->ProjectLoaded(false);
    window.locked = -1;
    EXPECT_EQ(Blocks(0).substr(0, 13), "SA Block 1 30");
    EXPECT_EQ(Blocks(2), pasted);
    RunTo(25000);
    EXPECT_EQ(Light(0) + Light(3), "000400") << "it was playing when it was saved";

    // The import adds the two tabs of the file to the two that are open, and the running one keeps
    // its position.
    ASSERT_TRUE(project.files.ImportTimeLines(folder.filePath("show.ol4"), false).ok);
    dock->ProjectLoaded(false);
    EXPECT_EQ(dock->TabBar().Count(), 4);
    EXPECT_EQ(Transport().Position(), 25000);
}

TEST_F(TimeLineDock, TheBeatDialogActsAtOnceAndCancelTakesItBack) {
    AddMedia(kSoundTrack, MakeMedia("beats.wav", Clicks(10)));
    Open();
    // The block gets its length only when the file has been read, so the test waits before it
    // clicks on it.
    ASSERT_TRUE(QTest::qWaitFor([this] { return Blocks(1) == "beats.wav 0-10000"; }, kPatienceMs));
    // A reference into the live block, so band reads what the dialog changes while it is still
    // open.
    const TimeMedia &media = Parts().editor.Lines()[1]->blocks[0]->AsMedia()->media;
    const auto band = [&media] { return std::tuple(media.beats, media.filter, media.filterWidth, media.filterShift); };
    const auto before = band();
    Click(5000, 1);
    user.Will({[&](QDialog &dialog) {
        // The widths and shifts are expected right after each click, without OK. Escape has to
        // bring back the values from before and must not leave an undo step.
        for (const char *words : {"BPM", "Filter", "Band-Pass"}) {
            Button(dialog, words).click();
        }
        EXPECT_EQ(band(), std::tuple(true, true, 6000, 10000));
        Control<QSpinBox>(dialog).setValue(1000);
        EXPECT_EQ(band(), std::tuple(true, true, 1500, 2500));
        Button(dialog, "High-Pass").click();
        EXPECT_EQ(band(), std::tuple(true, true, 4000, 20000));
        QTest::keyClick(&dialog, Qt::Key_Escape);
    }});
    Button(*dock, "BPM").click();
    EXPECT_EQ(band(), before);
    EXPECT_FALSE(Parts().editor.CanUndo());

    user.Will({[](QDialog &dialog) {
        Button(dialog, "BPM").click();
        dialog.accept();
    }});
    Button(*dock, "BPM").click();
    Button(*dock, "Loops").click();
    EXPECT_FALSE(media.loop);
    // Beats are found in the decoded sound, so playing starts only when that is there.
    ASSERT_TRUE(QTest::qWaitFor([&] { return Parts().library.Wave(media) != nullptr; }, kPatienceMs));
    Transport().StartPlaying();
    RunTo(7000);
    // About two beats a second over seven seconds; 11 to 15 of them pass.
    EXPECT_NEAR(window.beats, 13, 2);
}

TEST_F(TimeLineDock, ABoxThatWaitsForAnAnswerTellsOfMissingFilesAlone) {
    AddMedia(kSoundTrack, "/gone/song.mp3");
    // Counts only message boxes that are visible, since closed ones may still be among the
    // top-level widgets.
    const auto boxes = [] {
        const QWidgetList windows = QApplication::topLevelWidgets();
        return std::count_if(windows.begin(), windows.end(), [](const QWidget *window) {
            return window->isVisible() && qobject_cast<const QMessageBox *>(window);
        });
    };
    QMessageBox opening(QMessageBox::Warning, "Warning", "These files were not found:\n/gone/song.mp3");
    opening.setModal(true);
    // An answer that does nothing leaves the box open, so it is still waiting while the dock
    // loads.
    user.Will({[](QDialog &) {}});
    opening.show();
    Open();
    // A failed wait is what is wanted, so this takes the full two seconds, and the one below
    // another second. The missing file must not be told a second time, neither beside the open box
    // nor after it has closed.
    EXPECT_FALSE(QTest::qWaitFor([&] { return boxes() > 1; }, 2000));
    opening.close();
    EXPECT_FALSE(QTest::qWaitFor([&] { return boxes() > 0; }, 1000));
}

TEST_F(TimeLineDock, EachHasItsOwnVideoWindow) {
    const QString film = MakeMedia("greys.mp4", Greys(4));
    AddMedia(kVideoTrack, film, 0);
    AddMedia(kVideoTrack, film, 1);
    Set().visible = true;
    Open();
    const auto shown = [] {
        QWidgetList windows = QApplication::topLevelWidgets();
        return std::count_if(windows.begin(), windows.end(),
                             [](QWidget *one) { return qobject_cast<CVideoDlg *>(one) && one->isVisible(); });
    };
    EXPECT_EQ(shown(), 2);
    // Hides the window of the shown tab only. The new line in the other tab pushes its video track
    // down by one, and its window has to stay open. One window that is still visible is enough for
    // the set to be stored as visible.
    Parts().media.SetVideoVisible(false, false);
    dock->Tab(1)->Pane().parts.editor.InsertSceneLine(0);
    EXPECT_EQ(shown(), 1);
    dock->StoreView();
    EXPECT_TRUE(Set().visible);
    dock->ProjectClosing();
    EXPECT_EQ(shown(), 0);
}

/// Docks pass through other widths when the layout changes.
TEST_F(TimeLineDock, ItsButtonsAreInSightAgainAfterAnotherWidth) {
    Open();
    const CTimeLinePane &pane = dock->CurrentTab()->Pane();
    for (const int width : {700, 528}) {
        dock->resize(width, 450);
        QApplication::processEvents();
    }
    for (const QWidget *bar : std::initializer_list<const QWidget *>{pane.transportBar, pane.markerBar}) {
        for (const QToolButton *button : bar->findChildren<QToolButton *>()) {
            // The bottom right corner is the first part to be cut off or covered. childAt gives
            // the button only if that point lies within the bar and nothing else is on top.
            const QPoint end = button->mapTo(bar, button->rect().bottomRight());
            EXPECT_TRUE(bar->childAt(end) == button) << button->toolTip().toStdString();
        }
    }
}

TEST_F(TimeLineDock, RandomRecordingsReplayAsTheyWereSeen) {
    // Sixteen presses at 100 ms make 1.6 seconds a run. The light is read after three of the four
    // ticks in between, at 75 ms, when the quick transition of 50 ms is over.
    constexpr int kPresses = 16, kPressEveryMs = 100;
    CTransition &quick = AddTransition(50);
    // The areas overlap on purpose: pixel 1 is in all three and pixel 3 only in the whole, so the
    // order of what lies over what shows in the light.
    const std::vector<CMatrixSelection *> places{&project.choices.WholeSelection(), &AddSelection({QRect(0, 0, 2, 1)}),
                                                 &AddSelection({QRect(1, 0, 2, 1)})};
    Open();
    // Stops and releases everything at its end, so each run begins in the dark. It is used for all
    // three runs of a seed, which keeps their ticks in step.
    const auto run = [&](const std::function<void()> &press) {
        std::string seen;
        for (int i = 1; i <= kPresses; ++i) {
            press();
            for (int ms = 25; ms < kPressEveryMs; ms += 25) {
                Tick();
            }
            seen += Light(0) + Light(1) + Light(2) + Light(3) + " ";
            Tick();  // a block starts within the tick after which its scene was pressed
        }
        Transport().StopPlaying();
        project.playback.QueueReleaseAll();
        Tick();
        return seen;
    };
    for (quint32 seed = 1; seed <= 40; ++seed) {
        QRandomGenerator random(seed);
        // Draws from the generator in a fixed order, so the same seed gives the same presses.
        // Three of four press a scene; of the rest three quarters stop a scene everywhere, and one
        // of sixteen in all stops what is on the selection.
        const auto press = [&] {
            Choose(*places[random.bounded(quint32(places.size()))]);
            const int scene = int(random.bounded(3));
            if (random.bounded(4) > 0) {
                project.playback.PressScene(scene);
            } else if (random.bounded(4) > 0) {
                project.playback.StopEverywhere(Scene(scene));
            } else {
                project.playback.StopAllOnSelection();
            }
        };
        project.choices.SetCurrentTransition(seed % 2 ? &quick : nullptr);
        Parts().editor.RemoveBlocks([](const CTimeBlock &) { return true; });
        const std::string unrecorded = run(press);
        // Back to the start of the sequence, so the recorded run gets the presses of the
        // unrecorded one. The first comparison shows that recording changes nothing, the second
        // that the replay matches.
        random.seed(seed);
        Transport().Record();
        const std::string seen = run(press);
        ASSERT_EQ(seen, unrecorded) << "disturbed by the recording, seed " << seed;
        Transport().StartPlaying();
        ASSERT_EQ(run([] {}), seen) << "seed " << seed;
    }
}

// Blue covers everything and Green then covers the right half. When Blue goes, Red on the left is
// there again if a running block holds it, and is lost if the time line was stopped, even though
// keepPlaying had left it on until then.
TEST_F(TimeLineDock, OnlyTheBlocksThatPlayKeepTheirScenesUnderAnother) {
    CMatrixSelection &left = AddSelection({QRect(0, 0, 2, 1)}), &right = AddSelection({QRect(2, 0, 2, 1)});
    Choose(left);
    AddBlock(Red, 0, 20000);
    Open();
    Parts().editor.options.keepPlaying = true;
    const auto afterCover = [&] {
        for (const auto &[scene, place] : {std::pair(Blue, &project.choices.WholeSelection()), {Green, &right}}) {
            Choose(*place);
            project.playback.PlayScene(scene);
            Tick();
        }
        project.playback.StopEverywhere(Scene(Blue));
        Tick();
        const std::string light = Light(0) + Light(3);
        project.playback.StopEverywhere(Scene(Green));
        Tick();
        return light;
    };
    Transport().StartPlaying();
    RunTo(1000);
    EXPECT_EQ(afterCover(), "400040");
    Transport().StopPlaying();
    EXPECT_EQ(Light(), "400");
    EXPECT_EQ(afterCover(), "000040");
}

// Green has no layers and gives no light, but its block of 20 seconds is on the first line. The
// recording must neither cut nor replace it, so Red goes to the second line.
TEST_F(TimeLineDock, ARecordingLeavesABlockAloneWhoseSceneIsStillEmpty) {
    CMatrixSelection &left = AddSelection({QRect(0, 0, 2, 1)}), &right = AddSelection({QRect(2, 0, 2, 1)});
    Choose(right);
    AddBlock(Green, 0, 20000);
    Scene(Green).layers.clear();
    Choose(left);
    Open();
    Transport().Record();
    RunTo(1000);
    project.playback.PlayScene(Red);
    RunTo(2000);
    project.playback.StopScene(Red);
    EXPECT_EQ(Blocks(0), "Green 0-20000");
    EXPECT_EQ(Blocks(1), "Red 1000-2000");
}

TEST_F(TimeLineDock, ABlockKeepsItsPlaceForAnotherSceneAndItsLightOnANewPlaceInAPause) {
    CMatrixSelection &right = AddSelection({QRect(2, 0, 2, 1)});
    Choose(right);
    AddBlock(Red, 0, 20000);
    Choose(project.choices.WholeSelection());
    Open();
    ASSERT_TRUE(project.editing.RemoveScene(Red));
    ASSERT_EQ(Blocks(), "EMPTY 0-20000");
    CScenesWnd panel;
    panel.Select(1);  // Blue, now that Red is gone
    // exec blocks until the drag ends, so the events are sent by a timer that fires inside it.
    // Only while that drag runs does a drop event name the panel as its source. The enter event
    // has to come before the drop, and cancel lets exec return.
    QTimer::singleShot(0, &panel, [this] {
        QMimeData data;
        data.setData(CScenesWnd::kDragFormat, {});
        const QPoint point(Parts().scale.View().ToX(10000), 16);
        QDropEvent drop(point, Qt::MoveAction, &data, Qt::LeftButton, {});
        QDragEnterEvent enter(point, Qt::MoveAction, &data, Qt::LeftButton, {});
        QCoreApplication::sendEvent(dock->CurrentTab()->Pane().lines, &enter);
        QCoreApplication::sendEvent(dock->CurrentTab()->Pane().lines, &drop);
        QDrag::cancel();
    });
    auto *drag = new QDrag(&panel);
    drag->setMimeData(new QMimeData);
    drag->exec(Qt::MoveAction);
    // The block takes the scene selected in the panel but keeps its times and its right half,
    // although the whole is chosen.
    EXPECT_EQ(Blocks(), "Blue 0-20000");
    Transport().StartPlaying();
    RunTo(1000);
    EXPECT_EQ(Light(0) + Light(3), "000004");

    Transport().SetPaused(true);
    // In the pause the block moves to the left half, and the light has to follow in the next tick
    // without the time line running.
    Choose(AddSelection({QRect(0, 0, 2, 1)}));
    Click(10000, 0, Qt::RightButton);
    Pick("Update");
    Tick();
    EXPECT_EQ(Light(0) + Light(3), "004000");
}

// The second Red is cut down to the left half. It started at 10000, after Green at 5000, so it
// lies over Green at 12000. At 7000 the first Red lies below Green. The jump back to 12000 has to
// give the first result again.
TEST_F(TimeLineDock, ABlockThatWasGivenAnotherPlaceComesOverWhatStartedBeforeIt) {
    AddBlock(Red, 0, 10000);
    AddBlock(Red, 10000, 10000);
    AddBlock(Green, 5000, 15000, 1);
    Open();
    Choose(AddSelection({QRect(0, 0, 2, 1)}));
    Click(15000, 0, Qt::RightButton);
    Pick("Update");
    Transport().StartPlaying();
    for (const int ms : {12000, 7000, 12000}) {
        Transport().SetPosition(ms);
        Tick();
        EXPECT_EQ(Light(0) + Light(3), ms == 7000 ? "040040" : "400040");
    }
}

// A block that begins comes to the top even where its scene already plays under Blue. The second
// block at 5000 has the same scene and place and merely goes on, so it must not rise above the
// Green that a hand has played since.
TEST_F(TimeLineDock, ABlockThatBeginsIsSeenAndOneThatGoesOnStaysBelowWhatAHandPlaysOverIt) {
    CMatrixSelection &left = AddSelection({QRect(0, 0, 2, 1)});
    AddBlock(Red, 0, 5000).selection.CopyAreas(left);
    AddBlock(Red, 5000, 5000).selection.CopyAreas(left);
    Open();
    PlayOn(left, Red);
    PlayOn(project.choices.WholeSelection(), Blue);
    Tick();
    Transport().StartPlaying();
    RunTo(1000);
    EXPECT_EQ(Light(0) + Light(3), "400004");
    project.playback.PlayScene(Green);
    RunTo(6000);
    EXPECT_EQ(Light(0) + Light(3), "040040");
}

// With raisePlayedSlot off, the block takes over the Red that is already there and leaves it below
// Blue.
TEST_F(TimeLineDock, ABlockTakesOverASceneAtItsPlaceWhereNothingIsRaised) {
    project.playback.raisePlayedSlot = false;
    CMatrixSelection &left = AddSelection({QRect(0, 0, 2, 1)});
    AddBlock(Red, 0, 5000).selection.CopyAreas(left);
    Open();
    PlayOn(left, Red);
    PlayOn(project.choices.WholeSelection(), Blue);
    Transport().StartPlaying();
    RunTo(1000);
    EXPECT_EQ(Light(), "004");
}

// At the end of the loop the block follows itself, so Red goes on and stays below the Blue of the
// hand. A stop and a new start count as a beginning, and Red comes to the top, even though
// keepPlaying had left it on.
TEST_F(TimeLineDock, ABlockThatFillsALoopLeavesWhatAHandPlaysOverItUntilItIsStartedAnew) {
    AddBlock(Red, 0, 5000);
    Set().timeLines[0].playLength = true;
    Open();
    Parts().editor.options.keepPlaying = true;
    Transport().StartPlaying();
    RunTo(4000);
    PlayOn(AddSelection({QRect(0, 0, 2, 1)}), Blue);
    // From 4000 over the end of the loop at 5000 to about 500 of the next round.
    Tick(1500);
    RunTo(1000);
    EXPECT_EQ(Light(0) + Light(3), "004400");
    Transport().StopPlaying();
    Transport().StartPlaying();
    RunTo(1000);
    EXPECT_EQ(Light(0) + Light(3), "400400");
}

// Here the loop joins two different blocks. They have the same scene and areas, so the step from
// the second to the first counts as going on, just like the one at 2500.
TEST_F(TimeLineDock, ALoopThatBeginsWithTheSceneOfItsEndLeavesWhatAHandPlaysOverIt) {
    AddBlock(Red, 0, 2500);
    AddBlock(Red, 2500, 2500);
    Set().timeLines[0].playLength = true;
    Open();
    Transport().StartPlaying();
    RunTo(4000);
    PlayOn(AddSelection({QRect(0, 0, 2, 1)}), Blue);
    for (int round = 0; round < 2; ++round) {
        Tick(1500);
        RunTo(4000);
        EXPECT_EQ(Light(0) + Light(3), "004400");
    }
}

// Pixel 0 has one Blue for the whole loop and pixel 1 has two that touch. Both started before
// Green at 2500 and so are covered at 4000. In the next round they have to be over Red again,
// although nothing about them has stopped in between.
TEST_F(TimeLineDock, EachRoundOfALoopShowsTheSame) {
    AddBlock(Red, 0, 2500);
    AddBlock(Green, 2500, 2500);
    AddBlock(Blue, 0, 5000, 1).selection.CopyAreas(AddSelection({QRect(0, 0, 1, 1)}));
    Set().timeLines[0].tracks.emplace_back();
    const CMatrixSelection &second = AddSelection({QRect(1, 0, 1, 1)});
    AddBlock(Blue, 0, 2000, 2).selection.CopyAreas(second);
    AddBlock(Blue, 2000, 3000, 2).selection.CopyAreas(second);
    Set().timeLines[0].playLength = true;
    Open();
    Transport().StartPlaying();
    for (int round = 0; round < 3; ++round) {
        RunTo(1000);
        EXPECT_EQ(Light(0) + Light(1) + Light(3), "004004400");
        RunTo(4000);
        EXPECT_EQ(Light(0) + Light(1) + Light(3), "040040040");
        Tick(1500);
    }
}

// The jump goes from the second Red to the first, with the same scene and areas. That counts as
// going on, so the Blue on the left half stays on top.
TEST_F(TimeLineDock, AJumpToABlockThatGoesOnLeavesWhatAHandPlaysOverIt) {
    AddBlock(Green, 0, 20000);
    AddBlock(Red, 1000, 9000, 1);
    AddBlock(Red, 10000, 10000, 1);
    Open();
    Transport().StartPlaying();
    RunTo(11000);
    Choose(AddSelection({QRect(0, 0, 2, 1)}));
    project.playback.PlayScene(Blue);
    Transport().SetPosition(2000);
    Tick();
    EXPECT_EQ(Light(0) + Light(3), "004400");
}

// At 12000 only Green plays. At 7000 Red is there too, but it started before Green and belongs
// below it, so there is no reason to raise anything over Blue.
TEST_F(TimeLineDock, AJumpToAnEarlierBlockLeavesWhatAHandPlaysOverALaterOne) {
    AddBlock(Red, 0, 10000).selection.CopyAreas(AddSelection({QRect(0, 0, 2, 1)}));
    AddBlock(Green, 5000, 15000, 1);
    Open();
    Transport().StartPlaying();
    RunTo(12000);
    project.playback.PlayScene(Blue);
    Transport().SetPosition(7000);
    Tick();
    EXPECT_EQ(Light(0) + Light(3), "004004");
}

// The second Red started at 6000, after Green at 3000, but they share no pixel. Their order can't
// be seen, so the jump must not lift either of them over Blue.
TEST_F(TimeLineDock, AJumpLeavesWhatAHandPlaysOverBlocksThatLieBesideEachOther) {
    const CMatrixSelection &left = AddSelection({QRect(0, 0, 2, 1)});
    AddBlock(Red, 0, 5000).selection.CopyAreas(left);
    AddBlock(Red, 6000, 14000).selection.CopyAreas(left);
    AddBlock(Green, 3000, 17000, 1).selection.CopyAreas(AddSelection({QRect(2, 0, 2, 1)}));
    Open();
    Transport().StartPlaying();
    RunTo(4000);
    project.playback.PlayScene(Blue);
    Transport().SetPosition(8000);
    Tick();
    EXPECT_EQ(Light(0) + Light(3), "004004");
}

// The jump brings Red back on the right half. Only pixel 0 is read, where the Blue of the hand has
// to stay over Green.
TEST_F(TimeLineDock, AJumpRaisesNothingWhereThatIsSwitchedOff) {
    project.playback.raisePlayedSlot = false;
    AddBlock(Red, 0, 10000).selection.CopyAreas(AddSelection({QRect(2, 0, 2, 1)}));
    AddBlock(Green, 5000, 15000, 1);
    Open();
    Transport().StartPlaying();
    RunTo(12000);
    Choose(AddSelection({QRect(0, 0, 2, 1)}));
    project.playback.PlayScene(Blue);
    Transport().SetPosition(7000);
    Tick();
    EXPECT_EQ(Light(0), "004");
}

TEST_F(TimeLineDock, StandsStillAfterARestartWhereItWasPausedAndGoesOnFromThere) {
    AddBlock(Red, 0, 5000);
    AddBlock(Green, 5000, 5000);
    AddBlock(Blue, 10000, 10000);
    AddBlock(Red, 21000, 1000);
    AddFade(22000, 4000);
    AddBlock(Blue, 26000, 1000);
    AddBlock(Green, 30000, 5000).selection.CopyAreas(AddSelection({QRect(0, 0, 1, 1)}));
    CTimeLineData &timeLine = Set().timeLines[0];
    timeLine.playFrom = true;
    timeLine.markers.emplace_back();
    timeLine.markers[0].time = 10000;
    timeLine.markers[0].pause = true;
    Open();
    const auto restart = [this] {
        Restart();
        // Ten seconds, longer than what is left of any block or fade that a pause is tested in.
        // Whatever runs on in spite of the pause would have ended by then.
        for (int tick = 0; tick < 400; ++tick) {
            Tick();
        }
    };
    Transport().StartPlaying();
    RunTo(2000);
    Transport().SetPaused(true);
    restart();
    EXPECT_EQ(Light(), "400");
    EXPECT_EQ(Parts().scale.Pos(), 2000);

    Transport().SetPaused(false);
    RunTo(6000);
    EXPECT_EQ(Light(), "040");
    // It was running when it was saved, so it goes on after loading and stops at the marker at
    // 10000, though the ticks would reach 16000. Green ends just there, and after another restart
    // it is still the light of the pause.
    restart();
    EXPECT_TRUE(Transport().IsPaused()) << "it went on up to its marker";
    restart();
    EXPECT_EQ(Light(), "040");
    Transport().GoMarker();
    RunTo(11000);
    EXPECT_EQ(Light(), "004");

    Transport().SetPosition(22000);
    RunTo(23000);
    Transport().SetPaused(true);
    restart();
    EXPECT_EQ(Light(), "301") << "a fade stands where it stood";
    Transport().SetPosition(31000);
    RunTo(32000);
    // Green covers pixel 0 only, so a dark pixel 3 shows that nothing of the fade is left.
    EXPECT_EQ(Light(0) + Light(3), "040000") << "a jump takes the scenes of the pause along";
    Transport().SetPaused(true);
    restart();
    Transport().StopPlaying();
    // The scenes that came back with the restart still belong to the time line, so its stop takes
    // them off.
    Tick();
    EXPECT_EQ(Light(), "000");
}

// In the pause a hand covers Red with Blue and stops Green. Neither may be undone by the restart
// or by going on, although both blocks last until 5000. After that only Blue is left, as Red below
// it ends with its block.
TEST_F(TimeLineDock, TheLightThatAHandHasLeftInAPauseIsThereAfterARestart) {
    CMatrixSelection &left = AddSelection({QRect(0, 0, 2, 1)}), &right = AddSelection({QRect(2, 0, 2, 1)});
    AddBlock(Red, 0, 5000).selection.CopyAreas(left);
    AddBlock(Green, 0, 5000, 1).selection.CopyAreas(right);
    Open();
    Transport().StartPlaying();
    RunTo(2000);
    Transport().SetPaused(true);
    PlayOn(left, Blue);
    project.playback.StopEverywhere(Scene(Green));
    Restart();
    Tick();
    EXPECT_EQ(Light(0) + Light(3), "004000");
    Transport().SetPaused(false);
    RunTo(4000);
    EXPECT_EQ(Light(0) + Light(3), "004000");
    RunTo(6000);
    EXPECT_EQ(Playing(), "Blue") << "the time line has taken its own along";
}

// The fade out of Red is half done at 6000. The hundred ticks after the restart make 2500 ms, more
// than the 2000 it has left, so a fade that went on unseen below Blue would be dark when Blue is
// taken away.
TEST_F(TimeLineDock, ATransitionThatAHandHasCoveredInAPauseStandsStillAfterARestart) {
    AddBlock(Red, 0, 4000);
    AddFade(4000, 4000);
    Open();
    Transport().StartPlaying();
    RunTo(6000);
    Transport().SetPaused(true);
    PlayOn(AddSelection({QRect(0, 0, 4, 1)}), Blue);
    Restart();
    for (int tick = 0; tick < 100; ++tick) {
        Tick();
    }
    EXPECT_EQ(Light(), "004");
    project.playback.StopEverywhere(Scene(Blue));
    Tick();
    EXPECT_EQ(Light(), "200");
}

// The key is set for both actions. If the stop won or came last, the time line would stand still;
// it has to run on from the marker at 5000.
TEST_F(TimeLineDock, OneKeyThatStopsAndGoesStartsAgainAtTheNextMarker) {
    Set().timeLines[0].markers.emplace_back();
    Set().timeLines[0].markers[0].time = 5000;
    options.timeLineTriggers.stop.SetShortCut("G");
    options.timeLineTriggers.go.SetShortCut("G");
    Open();
    Transport().StartPlaying();
    TriggerEvent key;
    key.key = Qt::Key_G;
    key.keyText = "G";
    dock->ProcessTrigger(key);
    EXPECT_TRUE(Transport().IsRunning());
    EXPECT_EQ(Transport().Position(), 5000);
}

TEST_F(TimeLineDock, ItIsRenderedWithoutPlaying) {
    AddBlock(Red, 0, 1000);
    AddFade(1000, 2000);
    AddBlock(Blue, 3000, 1000);
    options.timeLineTriggers.play.SetShortCut("P");
    Open();
    TriggerEvent key;
    key.key = Qt::Key_P;
    key.keyText = "P";
    dock->ProcessTrigger(key);
    EXPECT_TRUE(dock->IsPlaying());

    CTimeLineTab &tab = *dock->CurrentTab();
    // From here on the play key must not start anything, and what was playing has ended. The
    // blocks are set by SeekBlocks alone.
    tab.SuspendEditing();
    dock->ProcessTrigger(key);
    EXPECT_FALSE(dock->IsPlaying());
    tab.SeekBlocks(2000);
    // Ticks only the project, so the dock's own time doesn't move. At 2000 the fade from 1000 to
    // 3000 is half way, which gives "202". After ResumeEditing nothing of it may be left.
    project.Tick(40);
    EXPECT_EQ(Light(), "202");
    tab.ResumeEditing();
    project.Tick(40);
    EXPECT_TRUE(IsDark());
}
