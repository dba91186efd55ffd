/*
 * Sets up a pages window on a desk whose show can be played, for tests that click on it and look
 * at the light. The desk records notices and passes them to the windows, and the main window
 * answers for editing, locks and saving. A test adds scenes and buttons, calls Open and then
 * clicks on cells; Tick moves the playback on and tells the windows. Press and Release do not
 * tick, which lets a test put several of them before one tick.
 */
#pragma once

#include <gtest/gtest.h>

#include <QtTest>

#include "common/base/texts.h"
#include "common/widgets/theme.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/page_wnd.h"
#include "tarvik/windows/pages/pages_wnd.h"
#include "tests/tarvik/support/show_builder.h"

/// Does `act`, and `answer` in the dialog that it opens.
template <class Dialog>
void InDialog(const std::function<void()> &act, const std::function<void(Dialog &)> &answer) {
    // The call of act blocks in the dialog's own event loop, so the answer has to come from a
    // timer that runs inside that loop. It is started before act for this reason.
    bool came = false;
    QTimer timer;
    QObject::connect(&timer, &QTimer::timeout, [&] {
        // A modal widget of another type is left alone and the timer asks again.
        if (auto *dialog = dynamic_cast<Dialog *>(QApplication::activeModalWidget())) {
            // Stopped before the answer, which may itself run an event loop and would otherwise be
            // called again from there.
            timer.stop();
            came = true;
            answer(*dialog);
        }
    });
    timer.start(1);
    act();
    EXPECT_TRUE(came);
}

/// Hands the show's notices to the windows, as the main window does.
class CWiredDesk : public CRecordingDesk {
public:
    void SceneStarted(CPage &page, CScene &scene) override {
        // Recorded first, then passed on. SceneGone, ViewsOutdated and StepsEdited go to the
        // windows without a record, so a test does not find them in Take.
        CRecordingDesk::SceneStarted(page, scene);
        windows.ForEach(&CDeskWindow::SceneStarted, page, scene);
    }
    void SceneEnded(CPage &page, CScene &scene) override {
        CRecordingDesk::SceneEnded(page, scene);
        windows.ForEach(&CDeskWindow::SceneEnded, page, scene);
    }
    void SceneGone(CScene &scene) override { windows.ForEach(&CDeskWindow::SceneGone, scene); }
    void ViewsOutdated(Views views) override { windows.ForEach(&CDeskWindow::ViewsOutdated, views); }
    void StepsEdited(int kind, const QString &name) override { windows.ForEach(&CDeskWindow::StepsEdited, kind, name); }
    void RunButton(CPage &page, CTriggerButtonData &button, bool on) override {
        // Needs windows.pages, which Open sets.
        windows.pages->RunButton(page, button, on, false);
    }

    CDeskWindows windows;
};

/// The main window, as far as pages need it.
class CTestMainWnd : public CMainWnd, public UserLock, public DeskEditing {
public:
    explicit CTestMainWnd(CDeskWindows &windows) : windows(windows) {}

    CDeskWindows &Windows() override { return windows; }
    DeskEditing &Editing() override { return *this; }
    void SetEditMode(bool on, bool) override {
        // The mode is changed before the windows hear of it, so they find the new one when they
        // ask the desk. Leaving the mode also drops the effect edit and the edited scene.
        GetDesk().state.editMode = on;
        windows.ForEach(&CDeskWindow::EditModeChanged, on);
        if (!on) {
            GetShow()->effectMarks.ResetEffectEdit();
            GetShow()->Content().editScene = nullptr;
        }
    }
    void RefreshPresetControls() override { GetShow()->layers.ClearEffectMask(); }
    void AutoSave() override { ++autoSaves; }
    UserLock &Lock() override { return *this; }
    // True means allowed. Nothing is locked until a test puts a feature into locked.
    bool CheckLock(int feature) override { return !locked.contains(feature); }

    QVector<int> locked;
    int autoSaves = 0;

private:
    CDeskWindows &windows;
    CPublishedMainWnd published{*this};
};

/// The pages window on a screen, with a show that plays. Scenes and buttons are added before Open.
class PagesWindow : public testing::Test {
protected:
    PagesWindow() {
        LoadTranslations(QStringLiteral(":/Tarvik/Resources/"));
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
        red = &desk.AddFixture(GenericProfile::Rgb, 0, 0);
    }
    ~PagesWindow() override {
        // The window goes before the theme is taken away, so that it does not outlive what it is
        // drawn with. The members would only be destroyed after this body.
        window.reset();
        SetTheme(nullptr);
    }

    CPagesWnd &Open() {
        window = std::make_unique<CPagesWnd>();
        // The window must be in the list to get the desk's notices, and in pages as well for
        // RunButton. Open returns once the window is exposed, so clicks and pictures find it on
        // the screen. Grid can be used only from then on.
        wired.windows.Add(*window);
        wired.windows.pages = window.get();
        window->resize(900, 600);
        window->show();
        EXPECT_TRUE(QTest::qWaitForWindowExposed(window.get()));
        return *window;
    }
    CPageWnd &Grid() { return *window->findChild<CPageWnd *>(); }

    CScene &AddRed(const QString &name, int page = 0) {
        CScene &scene = desk.AddScene(name, page);
        desk.AddStep(scene, 0, 1000, {{*red, {255, 0, 0}}});
        return scene;
    }
    // Buttons lie behind the scenes of the page: with two scenes in cells 0 and 1, the first
    // button is in cell 2. The last value of an entry says whether the button starts the scene;
    // tests push entries with false for scenes it stops.
    CTriggerButtonData &AddButton(const QString &name, int mode, const QVector<CScene *> &scenes) {
        CTriggerButtonData &button = desk.Page().AddTriggerButton(name);
        button.mode = mode;
        for (CScene *scene : scenes) {
            button.scenes.push_back({0, 0, &desk.Page(), scene, true});
        }
        return button;
    }

    void Tick(int count = 1) {
        for (int i = 0; i < count; ++i) {
            // The windows get the result of each desk tick and then their own timer tick of 25,
            // one pair after the other, so they miss no step even when count is large.
            wired.windows.ForEach(&CDeskWindow::PlaybackChanged, desk.Tick());
            wired.windows.ForEach(&CDeskWindow::TimerTick, 25);
        }
    }
    bool Plays(const CScene &scene) { return desk.show.playback.IsScenePlaying(&scene); }

    /// As a button of one cell lies there.
    static PageButton ButtonOn(int column, int row = 0) {
        constexpr int kWidth = CPageButtons::kCellWidth, kHeight = CPageButtons::kCellHeight;
        PageButton button;
        // Only the rectangle is filled in. The tests get the stop corner, the title and the slider
        // range from it.
        button.rect = {column * kWidth, row * kHeight, kWidth, kHeight};
        return button;
    }
    /// The middle of a cell of the grid.
    static QPoint Cell(int column, int row = 0) { return ButtonOn(column, row).rect.center(); }
    void Press(const QPoint &point) { QTest::mousePress(&Grid(), Qt::LeftButton, {}, point); }
    void Release(const QPoint &point) { QTest::mouseRelease(&Grid(), Qt::LeftButton, {}, point); }
    void Click(const QPoint &point, Qt::KeyboardModifiers keys = {}) {
        QTest::mouseClick(&Grid(), Qt::LeftButton, keys, point);
        // A click brings one tick with it. Tests that need presses within one tick use Press and
        // Release instead.
        Tick();
    }

    // The order matters: published and mainWnd refer to desk and wired, which must exist before
    // them and outlive them. The fixture behind red belongs to desk.
    ShowBuilder desk;
    CWiredDesk wired;
    CPublished published{desk.show, desk.options, wired};
    CTestMainWnd mainWnd{wired.windows};
    CFixture *red;
    std::unique_ptr<CPagesWnd> window;
};
