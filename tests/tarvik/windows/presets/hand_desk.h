/*
 * Gives tests of preset windows a desk to run on: a main window that answers the desk's interfaces
 * from plain fields, and a GoogleTest fixture around it. A test fills those fields, opens a window
 * with Open(), selects fixtures and reads levels with Output(). Calls from the windows come back
 * to the main window, which passes preset changes on and records trigger feedback. Time moves on
 * through Tick(), which Select() and Output() call themselves.
 */
#pragma once

#include <gtest/gtest.h>

#include <QtTest>

#include "common/base/texts.h"
#include "common/triggers/trigger_followers.h"
#include "common/widgets/theme.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/presets_window.h"
#include "tests/tarvik/support/show_builder.h"

/// The main window, as far as windows that set levels by hand need it.
class CHandMainWnd : public CDesk, public CMainWnd, public UserLock, public TriggerEditing, public TriggerOutput {
public:
    void ViewsOutdated(Views views) override { windows.ForEach(&CDeskWindow::ViewsOutdated, views); }
    void TurnPreset(int set, int channelType, int index, int value, bool toggles) override {
        windows.presets->TurnPreset(set != 0, channelType, index, value, toggles);
    }

    UserLock &Lock() override { return *this; }
    TriggerEditing &Triggers() override { return *this; }
    TriggerOutput &Feedback() override { return *this; }
    CDeskWindows &Windows() override { return windows; }

    bool CheckLock(int) override { return !isLocked; }
    bool EditTrigger(CTriggerSet &set, QWidget *) override { return editTrigger(set); }
    TriggerFollowers Followers() const override { return followers; }
    // Keyed by the address of the set, so a test must ask with the very object that its
    // editTrigger was given; a copy finds nothing.
    void SendTriggerValue(const CTriggerSet &set, int value, int, int) override { sent[&set] = value; }

    CDeskWindows windows;
    bool isLocked = false;
    std::function<bool(CTriggerSet &)> editTrigger;  ///< what the user does in the trigger dialog
    TriggerFollowers followers;
    QHash<const CTriggerSet *, int> sent;  ///< the last feedback of each set
};

/// A show with such a main window, whose ticks the test gives.
class HandDesk : public testing::Test {
protected:
    using Bytes = std::vector<int>;

    HandDesk() {
        LoadTranslations(":/Tarvik/Resources/");
        CSkinManager::Load(4);
        SetTheme(&GetSkinTheme());
    }
    ~HandDesk() override { SetTheme(nullptr); }

    void Open(QWidget &widget, CDeskWindow &window, const QSize &size) {
        main.windows.Add(window);
        widget.resize(size);
        widget.show();
        EXPECT_TRUE(QTest::qWaitForWindowExposed(&widget));
    }
    void Tick() {
        // The show goes first, so that the windows' timer already meets the levels of this tick;
        // posted events run last.
        desk.Tick();
        main.windows.ForEach(&CDeskWindow::TimerTick, 25);
        QCoreApplication::processEvents();
    }
    void Select(const QVector<CFixture *> &fixtures) {
        desk.Select(fixtures);
        desk.show.selection.OnSelectionChanged();
        Tick();
    }
    /// After a tick.
    Bytes Output(int address, int count) {
        Tick();
        const Levels &levels = desk.show.layers.outputLevels[0];
        return Bytes(levels.begin() + address, levels.begin() + address + count);
    }

    ShowBuilder desk;
    CHandMainWnd main;

private:
    // Declared after desk and main because it is built from both: members are built in this order
    // and destroyed in the reverse one.
    CPublished published{desk.show, desk.options, main};
    CPublishedMainWnd publishedWindow{main};
};
