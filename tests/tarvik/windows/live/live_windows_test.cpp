/*
 * Tests the small windows used during a show: scene options, command rows, the volume popup and
 * the sound help. The fixture stands in for the main window and its services, so a click in a
 * window ends in an override that changes the scene or records the trigger set. News travels the
 * other way through CDeskWindows, whose ForEach() tells the open windows of started scenes,
 * changed values and scenes that are gone. Lock and Alt key are plain members that a test sets
 * before it clicks.
 */
#include <gtest/gtest.h>
#include <QBoxLayout>
#include <QMenu>
#include <QPushButton>
#include <QSignalSpy>
#include <QSlider>
#include <QTest>
#include <QTimer>

#include "common/base/texts.h"
#include "common/widgets/sliders/jump_slider.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/live/input_help_dlgs.h"
#include "tarvik/windows/live/live_cmd_wnd.h"
#include "tarvik/windows/live/live_opt_wnd.h"
#include "tarvik/windows/live/sound_menu_wnd.h"
#include "tarvik/windows/main_wnd.h"
#include "tests/common/support/form_user.h"
#include "tests/harness/pointer.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

class LiveWindows : public testing::Test, public CMainWnd, public LiveControls, public TriggerEditing, public UserLock {
protected:
    LiveWindows() { LoadTranslations(":/Tarvik/Resources/"); }

    LiveControls &Live() override { return *this; }
    TriggerEditing &Triggers() override { return *this; }
    UserLock &Lock() override { return *this; }
    CDeskWindows &Windows() override { return windows; }

    void SetScenePause(CScene &scene, bool on) override { scene.paused = on; }
    void SetSceneBlackOut(CScene &scene, bool on) override { scene.blackOut = on; }
    void SetSceneSpeed(CScene &scene, int percent) override { scene.speed = percent; }
    void SetScenePhasing(CScene &scene, int percent) override { scene.phasing = percent; }
    // The set is recorded even without Alt, so `edited` only tells which control asked last. The
    // return value decides whether the click is used up by editing.
    bool EditTriggerOnAlt(CTriggerSet &set) override {
        edited = &set;
        return isAltHeld;
    }
    bool EditTrigger(CTriggerSet &set, QWidget *) override {
        edited = &set;
        return true;
    }
    // True means that the feature may be used, and `locked` names the one that is refused.
    bool CheckLock(int feature) override { return feature != locked; }

    ShowBuilder desk;
    CDeskWindows windows;
    CPublishedMainWnd published{*this};
    CTriggerSet *edited = nullptr;
    bool isAltHeld = false;
    int locked = 0;
};

class CRow : public CLiveCmdWnd {
public:
    // The row passed here comes back as the argument of the minimize signal.
    CRow() : CLiveCmdWnd(SpeedRow) { CreateColumn(); }
};

}  // namespace

TEST_F(LiveWindows, OptionsActOnTheirScene) {
    CSkinManager::Load(4);
    CScene &scene = desk.AddScene("Red");
    desk.AddStep(scene, 0, 1000, {{desk.AddFixture(GenericProfile::Dimmer, 0, 0), {255}}});
    scene.speed = 70;
    CLiveOptWnd window(scene);
    window.show();
    EXPECT_EQ(window.windowTitle(), "Red");
    EXPECT_EQ(Called<CProSlider>(window, "Speed").Value(), 70);

    const auto pressPause = [&] { QTest::mouseClick(&Button(window, "Pause"), Qt::LeftButton); };
    pressPause();
    EXPECT_TRUE(scene.paused);
    isAltHeld = true;
    // If this second click still reached the scene, it would toggle the pause off again.
    pressPause();
    EXPECT_TRUE(scene.paused);
    EXPECT_EQ(edited, &scene.triggers[CScene::PauseTrigger]);

    const auto pauseButton = [&window] { return Button(window, "Pause").grab().toImage(); };
    const QImage paused = pauseButton();
    desk.Start(scene);
    // The pause has no text to read, so pictures of the button are compared before and after the
    // start.
    windows.ForEach(&CDeskWindow::SceneStarted, desk.Page(), scene);
    EXPECT_NE(pauseButton(), paused) << "it has started anew";

    scene.phasing = 30;
    // The phasing was changed in the scene directly, so the slider shows 30 only once the windows
    // are told.
    windows.ForEach(&CDeskWindow::LiveValuesChanged);
    EXPECT_EQ(Called<CProSlider>(window, "Phasing").Value(), 30);
    // With everything marked as saved, the unsaved work found below can only come from the clicks
    // that put speed to 50 and phasing to 0. Alt still counts as held here, and these buttons act
    // all the same.
    desk.desk.state.showChanges.SetSaved();
    for (CProSlider *slider : window.findChildren<CProSlider *>()) {
        QTest::mouseClick(slider->parentWidget()->findChild<QPushButton *>(), Qt::LeftButton);
    }
    EXPECT_EQ(scene.speed, 50);
    EXPECT_EQ(scene.phasing, 0);
    EXPECT_TRUE(desk.desk.state.showChanges.HasUnsavedWork()) << "set by hand, it doesn't only play";
}

TEST_F(LiveWindows, OptionsOfferTheEditorOnlyWhereThereIsOne) {
    CLiveOptWnd window(desk.AddScene());
    const auto countButtons = [&window] {
        const auto buttons = window.findChildren<QPushButton *>();
        return std::count_if(buttons.begin(), buttons.end(), [](QPushButton *button) { return button->isVisible(); });
    };
    window.show();
    const auto withoutEditor = countButtons();
    window.close();
    // A spy is a connected receiver of edit(), and that is what brings the extra button. The
    // window is closed and shown again because the choice is made on showing. Buttons of a closed
    // window wouldn't count as visible either.
    const QSignalSpy editor(&window, &CLiveOptWnd::edit);
    window.show();
    EXPECT_EQ(countButtons(), withoutEditor + 1);
}

TEST_F(LiveWindows, OptionsOfferTheTriggersOfAllSix) {
    CScene &scene = desk.AddScene();
    CLiveOptWnd window(scene);
    window.show();
    QStringList entries;
    QAbstractButton &triggers = Button(window, "Triggers");
    // The click below doesn't return while the menu is open, so the keys are queued before it and
    // run in the menu's own event loop. With nothing selected, Key_Up goes to the last of the six
    // entries, which is phasing.
    QTimer::singleShot(0, &window, [&] {
        auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
        ASSERT_TRUE(menu);
        for (const QAction *action : menu->actions()) {
            entries += action->text();
        }
        QTest::keyClick(menu, Qt::Key_Up);
        QTest::keyClick(menu, Qt::Key_Return);
    });
    QTest::mouseClick(&triggers, Qt::LeftButton);
    EXPECT_EQ(entries.size(), 6);
    EXPECT_EQ(edited, &scene.triggers[CScene::PhasingTrigger]);
}

TEST_F(LiveWindows, OptionsCloseWithTheirScene) {
    CScene &first = desk.AddScene("First");
    CScene &second = desk.AddScene("Second");
    {
        CLiveOptWnd window(first);
        window.resize(140, 333);
        window.show();
        // The end of a scene that the window doesn't show must leave it open. The same call closes
        // it once SetScene() has switched to that scene.
        windows.ForEach(&CDeskWindow::SceneGone, second);
        EXPECT_EQ(window.windowTitle(), "First");
        window.SetScene(second);
        EXPECT_EQ(window.windowTitle(), "Second");
        windows.ForEach(&CDeskWindow::SceneGone, second);
        EXPECT_FALSE(window.isVisible());
        EXPECT_EQ(window.Scene(), nullptr);
        EXPECT_EQ(desk.options.liveOptionsWindow.height, 333);
    }
    // The destroyed window must have left the list, or the next ForEach() would call into a dead
    // object.
    EXPECT_TRUE(windows.All().isEmpty());
}

TEST_F(LiveWindows, ARowHidesUnlessItIsLocked) {
    CRow row;
    row.show();
    QSignalSpy hidden(&row, &CLiveCmdWnd::minimize);
    QAbstractButton &hide = Button(row, "Minimize");
    locked = kLockCommandPlaces;
    QTest::mouseClick(&hide, Qt::LeftButton);
    EXPECT_TRUE(row.isVisible());
    locked = 0;
    QTest::mouseClick(&hide, Qt::LeftButton);
    EXPECT_FALSE(row.isVisible());
    // Exactly one signal means that the press under lock sent none.
    ASSERT_EQ(hidden.size(), 1);
    EXPECT_EQ(hidden[0][0].toInt(), CLiveCmdWnd::SpeedRow);
}

TEST_F(LiveWindows, TheVolumeClosesWithAPressOutside) {
    desk.show.live.volume = 40;
    CSoundMenuWnd window;
    window.ShowAt({300, 300});
    // The pointer works in screen coordinates, so the window has to be in place before the
    // slider's position is mapped.
    ASSERT_TRUE(QTest::qWaitForWindowExposed(&window));
    auto *slider = window.findChild<CVNSlider *>();
    EXPECT_EQ(slider->value(), 40);
    QSignalSpy volumes(&window, &CSoundMenuWnd::volumeChanged);
    // Two pixels from the top is close to full volume, so a single press takes the slider from 40
    // to above 90. Being inside the window, it doesn't close it.
    CPointer::MoveTo(slider->mapToGlobal({slider->width() / 2, 2}));
    CPointer::Press();
    CPointer::Release();
    ASSERT_FALSE(volumes.isEmpty());
    EXPECT_GT(volumes.last()[0].toInt(), 90);
    EXPECT_TRUE(window.isVisible());
    CPointer::MoveTo({600, 300});
    CPointer::Press();
    CPointer::Release();
    EXPECT_TRUE(QTest::qWaitFor([&window] { return !window.isVisible(); }));
}

TEST_F(LiveWindows, SoundHelpTurnsItsPages) {
    CSoundHelpDlg help;
    help.show();
    QAbstractButton *next = &Button(help, "Next");
    QTest::mouseClick(next, Qt::LeftButton);
    // This button is hidden on the first page, so it is looked up one page on. The click after
    // that goes back to the start.
    QAbstractButton *previous = &Button(help, "Previous");
    QTest::mouseClick(previous, Qt::LeftButton);
    QString visible;
    for (QAbstractButton *button : {next, next, next, next, previous, previous, previous, previous}) {
        visible += previous->isVisible() ? '<' : '-';
        visible += next->isVisible() ? '>' : '-';
        QTest::mouseClick(button, Qt::LeftButton);
    }
    // Each pair is noted before its click. The first page offers only Next, three pages offer both
    // and the fifth only Previous; then the way back repeats the middle three.
    EXPECT_EQ(visible, "-><><><><-<><><>");
    EXPECT_FALSE(previous->isVisible());
}
