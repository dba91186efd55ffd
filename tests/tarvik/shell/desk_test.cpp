/*
 * Runs the whole desk inside the test process, from the wizard to the closing of its window. Most
 * tests switch off the wizard's start and devices pages, call ShowWizard and wait for the window
 * before they touch anything. Boxes are answered by CBoxAnswers, which looks for them from a
 * timer, so an answer has to be queued before the call that opens its box. The fixture resets the
 * playground before a test and puts back skin 1 after it, because the skin outlives the desk.
 */
#include <gtest/gtest.h>

#include <QApplication>
#include <QDir>
#include <QMenuBar>
#include <QPushButton>
#include <QSignalSpy>
#include <QTest>
#include <QToolBar>

#include "common/base/texts.h"
#include "common/widgets/numbers/on_off_button.h"
#include "common/windows/devices/wizard_frame.h"
#include "tarvik/engine/dmx_thread.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/branding.h"
#include "tarvik/shell/tarvik.h"
#include "tarvik/widgets/panels/vn_split_bar.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tarvik/windows/options/options_dlg.h"
#include "tarvik/windows/pages/calendar_triggers.h"
#include "tarvik/windows/pages/pages_wnd.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/time_line_window.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/playground.h"
#include "tests/harness/folder.h"
#include "tests/tarvik/shell/box_answers.h"

namespace {

/// The whole desk in this process.
struct Desk : testing::Test {
    Desk() { playground.Reset(); }
    ~Desk() override { CSkinManager::Load(1); }
};

}  // namespace

TEST_F(Desk, StartsNothingBeforeTheUserHasChosenInterfaces) {
    Tarvik desk;
    // The thread is made only on the way through the wizard, so closing here also has to work
    // without one.
    EXPECT_FALSE(desk.dmxThread);
    desk.close();
    EXPECT_TRUE(QFile::exists(ProductName() + ".ini")) << "the language may have changed";
}

TEST_F(Desk, ComesUpAndClosesInOrderInEverySkin) {
    for (int skin = 1; skin <= 4; ++skin) {
        Tarvik desk;
        CSkinManager::Load(skin);
        desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
        desk.startRoad.ShowWizard();
        ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.isVisible(); }));
        ASSERT_TRUE(QTest::qWaitForWindowExposed(&desk));
        EXPECT_TRUE(desk.dmxThread->isRunning());
        // The window is visible before the start is complete, hence the second wait. The thread
        // already runs by then.
        ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.state.started; }, 60000));
        const QPixmap picture = desk.grab();
        const QString folder = qEnvironmentVariable("SHOTS");
        // Pictures are kept only when the environment names a folder for them.
        if (!folder.isEmpty()) {
            picture.save(QStringLiteral("%1/skin%2.png").arg(folder).arg(skin));
        }
        EXPECT_TRUE(desk.close());
        // Closing itself must stop the thread and release the devices; the desk object still
        // exists here, so its destructor can't have done it.
        EXPECT_FALSE(desk.dmxThread->isRunning());
        EXPECT_TRUE(desk.devices.OpenList().isEmpty());
    }
}

TEST_F(Desk, KeysThatWaitedWhileItStartsDontStartItAgainOrEndIt) {
    Tarvik desk;
    desk.startRoad.ShowWizard();
    auto *wizard = desk.findChild<CWizardFrame *>();
    // The spies have to listen before the first key, since the wizard may answer at once.
    QSignalSpy started(wizard, &CWizardFrame::ok), ended(wizard, &CWizardFrame::cancel);
    for (const Qt::Key key : {Qt::Key_Return, Qt::Key_Return, Qt::Key_Escape}) {
        QTest::keyClick(wizard, key);
    }
    // Three keys, one result: the first Return starts the desk, and neither the second nor the
    // Escape counts any more.
    EXPECT_EQ(std::pair(started.size(), ended.size()), std::pair(1, 0));
    EXPECT_TRUE(desk.state.started);
    desk.close();
}

TEST_F(Desk, KeepsSomeButtonsInSightOnASmallScreen) {
    Tarvik desk;
    desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
    desk.startRoad.ShowWizard();
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.isVisible(); }, 60000));
    // Leaves a maximised or full screen state first, in which the new size might not be taken.
    desk.showNormal();
    desk.resize(1366, 749);
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.width() == 1366; }, 60000));
    for (const char *panes : {"side by side", "one below the other"}) {
        const QSize pages = desk.findChild<CPagesWnd *>()->size();
        EXPECT_TRUE(pages.width() >= 380 && pages.height() >= 160) << panes;
        auto *bar = desk.findChild<CVNSplitBar *>();
        // A click on the split bar changes the arrangement of the panes, so the second round
        // measures the other one.
        QTest::mouseClick(bar, Qt::LeftButton, {}, bar->rect().center());
        QCoreApplication::processEvents();
    }
    desk.close();
}

TEST_F(Desk, NoButtonKeepsTheSpaceBarFromTheShow) {
    Tarvik desk;
    desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
    desk.startRoad.ShowWizard();
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.isVisible(); }, 60000));
    for (const QAbstractButton *button : desk.findChildren<QAbstractButton *>()) {
        // Strong and wheel focus contain the bit for click focus, so they are caught too. Such a
        // button would take the space bar after a click; focus by Tab alone is allowed. Buttons in
        // windows of their own don't count.
        if (button->window() == &desk && button->focusPolicy() & Qt::ClickFocus) {
            ADD_FAILURE() << button->parent()->metaObject()->className() << " / " << button->metaObject()->className()
                          << " " << button->text().toStdString() << button->toolTip().toStdString();
        }
    }
    desk.close();
}

TEST_F(Desk, AltOnAFaderOrButtonEditsItsTriggers) {
    Tarvik desk;
    desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
    desk.startRoad.ShowWizard();
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.isVisible(); }, 60000));
    CBoxAnswers boxes;
    auto *fader = desk.findChild<CHWideSlider *>();
    // The dialog runs inside this press. The call comes back only after the box has been answered,
    // so what it said can be read directly afterwards.
    QTest::mousePress(fader, Qt::LeftButton, Qt::AltModifier);
    EXPECT_EQ(boxes.Said().size(), 1);
    const auto buttons = desk.findChildren<QPushButton *>();
    const auto blackOut = std::find_if(buttons.begin(), buttons.end(), [](const QPushButton *button) {
        return button->toolTip() == Translate(Text::Blackout);
    });
    ASSERT_NE(blackOut, buttons.end());
    QTest::mousePress(*blackOut, Qt::LeftButton, Qt::AltModifier);
    EXPECT_EQ(boxes.Said().size(), 1);
    // No release is sent to the button itself, so it has to come up without one; nor may the press
    // have switched the blackout on.
    EXPECT_FALSE((*blackOut)->isDown()) << "the dialog has heard the release";
    EXPECT_FALSE(desk.document.live.blackOut);
    desk.close();
}

TEST_F(Desk, PlaysOnWhileALongEffectIsComputed) {
    Tarvik desk;
    desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
    desk.startRoad.ShowWizard();
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.isVisible() && desk.state.started; }));
    int ticks = 0;
    // Replaces the step that reads the inputs, so that every tick is counted and tries to start
    // another from within.
    desk.ticker.steps.inputs = [&] {
        ticks++;
        // After these 30 ms the next tick is due again. Only a guard against nesting can then keep
        // the count at 1.
        QTest::qSleep(30);
        desk.document.effectSteps.breathe();  // an effect that a tick starts can't run another one
    };
    // Makes a tick due while no events are handled, as during a long computation; only breathe can
    // let it run.
    QTest::qSleep(30);
    desk.document.effectSteps.breathe();
    EXPECT_EQ(ticks, 1);
    desk.close();
}

TEST_F(Desk, AnUnreadableFileLeavesTheTimeLineAndTheLightAsTheyAre) {
    Tarvik desk;
    desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
    desk.startRoad.ShowWizard();
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.isVisible(); }, 60000));
    ShowContent &content = desk.document.Content();
    CPage &page = *content.currentPage;
    CFixture &lamp = *desk.document.patch.GetChannelFixture(0, 0);
    CScene &scene = page.AddScene("Song", false);
    CStepRenderer &step = *scene.steps.Append(std::make_unique<CStepRenderer>(scene));
    step.AddWriter(lamp).SetLevel(0, 200);
    scene.ComputeDuration();
    desk.windows.timeLine->AddSceneBlock(page, scene, 0);
    desk.windows.timeLine->GoTo(0);
    // 200 is the level that the step writes, seen at the output of the first channel of the first
    // universe.
    const auto isLit = [&desk] { return desk.document.layers.outputLevels[0][0] == 200; };
    ASSERT_TRUE(QTest::qWaitFor(isLit, 60000));

    CBoxAnswers boxes;
    desk.file.OpenNamed("/nowhere/gone.ol3");
    EXPECT_EQ(boxes.Said().size(), 1);
    EXPECT_TRUE(desk.windows.timeLine->IsPlaying());
    // A stop that comes a little later than the failed opening would slip past the check before
    // this one.
    QTest::qWait(200);
    EXPECT_TRUE(desk.windows.timeLine->IsPlaying());
    EXPECT_TRUE(isLit());
    // Without unsaved changes, closing asks only about what still plays, and the single answer
    // below is enough.
    desk.state.showChanges.SetSaved();
    boxes.Press(QMessageBox::Yes);  // it still plays
    EXPECT_TRUE(desk.close());
}

TEST_F(Desk, AShowThatComesLatePlaysWhatItsCalendarHasBegun) {
    const CTestFolder folder;
    const QString path = folder.filePath("House.ol3");
    Tarvik desk;
    desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
    desk.startRoad.ShowWizard();
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return bool(desk.state.started); }, 60000));
    CPage &page = *desk.document.Content().currentPage;
    CScene &scene = page.AddScene("Evening", false);
    scene.steps.Append(std::make_unique<CStepRenderer>(scene))
        ->AddWriter(*desk.document.patch.GetChannelFixture(0, 0))
        .SetLevel(0, 200);
    CTriggerButtonData &button = page.AddTriggerButton("From an hour ago, for two");
    button.scenes.push_back({0, 0, &page, &scene, true});
    CTimeTrigger &times = button.timeTrigger;
    // The time began an hour ago and ends an hour from now: minus 3600 seconds, then plus 7200.
    // Dates are stored with the times, so a run around midnight works as well.
    const QDateTime start = QDateTime::currentDateTime().addSecs(-3600), end = start.addSecs(7200);
    times.hasStart = times.hasEnd = true;
    std::tie(times.startDate, times.startTime) = std::pair(start.date(), start.time());
    std::tie(times.endDate, times.endTime) = std::pair(end.date(), end.time());
    desk.document.saver.Save(path, {}, {});
    ASSERT_TRUE(desk.document.saver.Wait().ok);
    const auto isLit = [&desk] { return desk.document.layers.outputLevels[0][0] == 200; };

    desk.file.OpenFirst({});
    // The calendar has now been checked up to this moment with no such button in the show. What
    // began an hour ago must still be found when the file comes.
    desk.findChild<CCalendarTriggers *>()->Check(QDateTime::currentDateTime());
    desk.file.OpenWhenItComes(path);
    // Shortens the wait between two looks for the file to 10 ms.
    desk.file.findChild<QTimer *>()->setInterval(10);
    EXPECT_TRUE(QTest::qWaitFor(isLit, 60000));
    EXPECT_FALSE(desk.state.showChanges.HasUnsaved()) << "nobody has changed anything";
    CBoxAnswers boxes;
    boxes.Press(QMessageBox::Yes);  // it still plays
    desk.file.OpenNamed(path);
    // Leaves time for the calendar to be looked at again, so that darkness afterwards means it has
    // started nothing.
    QTest::qWait(1500);
    EXPECT_FALSE(isLit()) << "who opens it himself is there to start it";
    EXPECT_TRUE(desk.close());
}

TEST_F(Desk, ThePasswordFreesTheTimeLineAndItsStopPutsOutTheButtonThatStartedIt) {
    Tarvik desk;
    desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
    desk.options.SetLockPassword("secret");
    desk.options.lockFlags[kLockEditTimeLine] = true;
    desk.startRoad.ShowWizard();
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.isVisible(); }, 60000));
    const auto isLocked = [&desk] {
        // The lock is read from the document, which has to be brought up to date from the windows
        // first.
        desk.StoreViews();
        return desk.document.Content().timeLineSet.timeLines[0].lock;
    };
    EXPECT_TRUE(isLocked());
    CBoxAnswers boxes;
    boxes.Type("secret");
    // The call opens the box for the password, and the answer queued above types it in.
    ASSERT_TRUE(desk.lock.CheckLock(kLockEditTimeLine));
    EXPECT_FALSE(isLocked());

    CPage &page = *desk.document.Content().currentPage;
    CTriggerButtonData &button = page.AddTriggerButton("Show");
    button.mode = CTriggerButtonData::OnOff;
    button.go = true;
    button.scenes.push_back({0, 0, &page, &page.AddScene("House light", false), false});
    desk.windows.pages->PressButton(page, button, true);
    ASSERT_TRUE(desk.windows.timeLine->IsPlaying());
    // The stop comes from the time line, not from the button, yet the button has to leave the list
    // of those that are on.
    desk.windows.timeLine->StopPlaying();
    EXPECT_TRUE(page.buttonsOn.isEmpty());
    desk.state.showChanges.SetSaved();
    EXPECT_TRUE(desk.close());
}

TEST_F(Desk, TheOptionsShowWhetherATriggerHasSwitchedTheBeatOn) {
    Tarvik desk;
    desk.options.wizard.showStartPage = desk.options.wizard.showDevicesPage = false;
    desk.startRoad.ShowWizard();
    ASSERT_TRUE(QTest::qWaitFor([&desk] { return desk.isVisible(); }, 60000));
    CBoxAnswers boxes;
    // Runs while the options are open, so that the command and the button in the dialog can be
    // tried against each other.
    boxes.Then([&desk](QDialog &dialog) {
        static_cast<COptionsDlg &>(dialog).ShowPage(COptionsDlg::AudioMidi);
        auto &button = Part<COnOffButton>(dialog);
        // A round switches the beat twice, once by the command and once by the button, and ends
        // where it began. The second round shows that both are still in step.
        for (int i = 0; i < 2; ++i) {
            desk.commands[Command::BeatOnOff].trigger();
            EXPECT_EQ(button.isChecked(), desk.options.beat.enabled);
            button.click();
            EXPECT_EQ(button.isChecked(), desk.options.beat.enabled);
            EXPECT_EQ(desk.commands[Command::BeatOnOff].isChecked(), desk.options.beat.enabled);
        }
        dialog.reject();
    });
    desk.commands[Command::Options].trigger();
    // An answer left over would mean that the dialog hadn't opened and that none of the checks
    // inside it had run.
    EXPECT_TRUE(boxes.IsDone());
    EXPECT_TRUE(desk.close());
}
