/*
 * Runs the whole main window inside gtest: commands, messages, clicks and key presses go in, and
 * the tests check the DMX frame, the project, the options, the docks and the files that come out.
 * The fixture owns the window, a listener added to its windows, and a queue of answers for the
 * dialogs. Those answers have to be queued with user.Will before the step that opens the dialogs,
 * and they are used up in order. Effects that arrive later, such as a frame of the DMX thread or a
 * file on disk, are awaited with qWaitFor, which keeps the event loop running. A second Start
 * within one test acts as a restart, with the files of the first run still in the folder.
 */
#include <gtest/gtest.h>

#include <QDir>
#include <QFileDialog>
#include <QLineEdit>
#include <QListWidget>
#include <QMenu>
#include <QMenuBar>
#include <QMessageBox>
#include <QScreen>
#include <QTabWidget>
#include <QTest>

#include "common/base/universe.h"
#include "common/widgets/entries/address_edit.h"
#include "common/widgets/numbers/on_off_button.h"
#include "common/widgets/program/window_places.h"
#include "common/widgets/working_copy.h"
#include "common/windows/devices/interface_combo.h"
#include "common/windows/levels/dmx_levels_wnd.h"
#include "grelmo/effects/basic/color_effect.h"
#include "grelmo/engine/dmx_thread.h"
#include "grelmo/shell/grelmo.h"
#include "grelmo/widgets/dock_widget.h"
#include "grelmo/windows/options/sacn_page.h"
#include "grelmo/windows/timeline/dock_time_line_wnd.h"
#include "grelmo/windows/timeline/time_line_tab.h"
#include "grelmo/windows/views/matrix_view.h"
#include "grelmo/windows/wizard/wizard_start_wnd.h"
#include "tests/common/support/dialog_user.h"
#include "tests/common/support/form_user.h"
#include "tests/common/support/playground.h"
#include "tests/grelmo/shell/wait_for_docks.h"

namespace {

// Counts the time steps and collects the key texts that the program passes to its windows, so a
// test can prove that none came through.
struct Listener : CMapperWindow {
    void AdvanceTime(int) override { ticks++; }
    void ProcessTrigger(const TriggerEvent &event) override { keys << event.keyText; }
    int ticks = 0;
    QStringList keys;
};

/// The running program, without interfaces and networks.
struct Shell : testing::Test {
    void SetUp() override { playground.Reset(); }
    // The window goes here, while the listener and the user still exist; mapper is also the last
    // member, so it would be destroyed before them in any case.
    void TearDown() override { mapper.reset(); }

    // Makes a fresh program, with the given project file or with none named, and returns once it
    // reports that it has started.
    void Start(const QString &file = {}) {
        // Assigning the new pointer would destroy the old window only after the new one was built,
        // so two would exist for a moment; this ends the first before the second begins.
        mapper.reset();
        mapper = std::make_unique<Grelmo>(file);
        // These options have to be set between the constructor and ShowWizard, because the start
        // goes on from there.
        mapper->options.wizard = {false, false};
        mapper->options.dmx.artNet = false;
        mapper->Windows().Add(listener);
        mapper->startRoad.ShowWizard();
        ASSERT_TRUE(QTest::qWaitFor([this] { return mapper->isStarted; }, 30000));
    }

    // Appends a scene with a red layer and plays it. The new scene is last, so its index is
    // Count() - 1: in a new project, which holds only Blackout at 0, that is 1. Afterwards the
    // first channel carries 255 and the second 0.
    void PlayRed() {
        auto effect = std::make_unique<CColorEffect>();
        effect->color = Qt::red;
        OwnedList<CMatrixScene> &scenes = Content().scenes;
        scenes.Append(std::make_unique<CMatrixScene>("Red"))->layers.push_back(std::move(effect));
        mapper->project.playback.PlayScene(scenes.Count() - 1);
        mapper->SetModified();
    }

    /// Whether the first channel leaves the DMX thread with the level.
    bool Sends(quint8 level) {
        return QTest::qWaitFor(
            [&] {
                quint8 levels[kUniverseChannels];
                mapper->dmxThread->Frame().Get(0, levels);
                return levels[0] == level;
            },
            20000);
    }

    // Saves under a name relative to the test folder. The extension may be left out: "Evening"
    // ends up as Evening.ol4. Waiting for the file at the end lets the caller read it or remove it
    // at once.
    void SaveAs(const QString &name) {
        user.Will({TypeAndAccept(folder.filePath(name))});
        Run(Command::SaveAs);
        ASSERT_TRUE(mapper->file.Wait());
    }

    void Run(Command command) { mapper->commands[command].trigger(); }
    ProjectContent &Content() { return mapper->project.content; }
    QString SceneNames() {
        QStringList names;
        for (const auto &scene : Content().scenes) {
            names << scene->name;
        }
        return names.join(' ');
    }

    const QDir folder{playground.Path()};
    Listener listener;
    CUser user;
    std::unique_ptr<Grelmo> mapper;
};

// Takes the place of the real networks and adds both kinds of sACN restart, the direct one and the
// one by a switch, to a single count.
struct Networks : NetworkOutputs {
    CArtNetManager *ArtNet() override { return nullptr; }
    void RestartArtNet(bool) override {}
    void RestartSacn() override { restarts++; }
    void Switched(Connection, bool) override { restarts++; }
    int restarts = 0;
};

}  // namespace

TEST_F(Shell, TheShowGoesOnDuringAFileDialogAndRestsUnderNestedGuards) {
    Start();
    PlayRed();
    ASSERT_TRUE(Sends(255));
    // This handler runs while the file dialog is open, so the dimmer can only reach the output if
    // the program keeps working inside the dialog's own event loop.
    user.Will({[this](QDialog &dialog) {
        mapper->project.masterDimmer = 0;
        EXPECT_TRUE(Sends(0));
        dialog.reject();
    }});
    Run(Command::Save);
    EXPECT_TRUE(mapper->state.changes.HasUnsaved());

    const CBusyGuard outer;
    { const CBusyGuard inner; }
    // Taken before the wait in Sends, which gives the event loop time to deliver a step that
    // should not come.
    const int ticks = listener.ticks;
    mapper->project.universes.SetLevel(0, 0, 77);  // as a patch dialog tests its fixtures
    EXPECT_TRUE(Sends(77));
    mapper->HandleMessage("-A");
    EXPECT_EQ(listener.ticks, ticks);
    EXPECT_TRUE(listener.keys.isEmpty());
}

TEST_F(Shell, NoButtonKeepsTheSpaceBarFromTheShow) {
    Start();
    for (const QAbstractButton *button : mapper->findChildren<QAbstractButton *>()) {
        // Buttons in floating or separate windows are left out, since window() differs there. The
        // test for ClickFocus also catches StrongFocus, which contains that bit, but not TabFocus.
        // A button that took the focus on a click would get the next space bar as a press.
        if (button->window() == mapper.get() && button->focusPolicy() & Qt::ClickFocus) {
            ADD_FAILURE() << button->parent()->metaObject()->className() << " / " << button->metaObject()->className()
                          << " " << button->text().toStdString() << button->toolTip().toStdString();
        }
    }
}

TEST_F(Shell, AProjectComesBackAfterARestartUnlessAnotherIsNamed) {
    Start();
    EXPECT_EQ(mapper->windowTitle(), "Grelmo - project1 - Version 1.2.0");
    SaveAs("Empty");
    PlayRed();
    SaveAs("Evening");
    EXPECT_EQ(mapper->commands.RecentFiles().actions().size(), 2);
    user.Will({Press(QMessageBox::Yes)});  // it plays
    ASSERT_TRUE(mapper->close());

    // No file is named here, so the last project has to return by itself, and with it the scene
    // that was playing when the window closed.
    Start();
    EXPECT_EQ(mapper->windowTitle(), "Grelmo - Evening - Version 1.2.0");
    EXPECT_TRUE(Sends(255));
    Start(folder.filePath("Empty.ol4"));
    EXPECT_EQ(SceneNames(), "Blackout");
}

TEST_F(Shell, TheButtonOfTheDimmerSaysWhyTheStageIsDarkAndTheNextProjectIsBright) {
    Start();
    SaveAs("Evening");
    // Icons can't be compared with each other, so both states are drawn at 32 by 32 and compared
    // pixel by pixel.
    const auto face = [this] { return mapper->commands[Command::Dimmer].icon().pixmap(32, 32).toImage(); };
    const QImage bright = face();
    mapper->project.masterDimmer = 40;
    EXPECT_TRUE(QTest::qWaitFor([&] { return face() != bright; }));
    // A path as a message opens that project. The dimmer is back at 100 when the call returns,
    // while the icon may follow later, hence the wait.
    mapper->HandleMessage(folder.filePath("Evening.ol4"));
    EXPECT_EQ(mapper->project.masterDimmer, 100);
    EXPECT_TRUE(QTest::qWaitFor([&] { return face() == bright; }));
}

TEST_F(Shell, WhatCannotBeReadOrWrittenCostsNoWork) {
    QFile broken(folder.filePath("Broken.ol4"));
    // The file object stays open for the whole test, so without flush the text could still sit in
    // its buffer when the program reads the file.
    ASSERT_TRUE(broken.open(QIODevice::WriteOnly) && broken.write("<no project") && broken.flush());
    user.Will({[this](QDialog &box) {
        EXPECT_TRUE(mapper->isStarted) << "the splash would hide it, and the stage stay dark";
        box.accept();
    }});
    Start(broken.fileName());
    ASSERT_TRUE(user.WaitUntilDone());
    EXPECT_EQ(SceneNames(), "Blackout");
    EXPECT_TRUE(mapper->file.Path().isEmpty());

    PlayRed();
    // A looping timeline doesn't run out while the three boxes are answered, so a stop seen
    // afterwards could only come from the failed opening.
    Content().timeLines.timeLines[0].loop = true;
    auto &timeLine = *mapper->findChild<CDockTimeLineWnd *>();
    timeLine.CurrentTab()->Transport().StartPlaying();
    // Three boxes come in turn before the file fails to open. After the last one the timeline, the
    // unsaved changes, the empty path and the output all have to be as they were.
    user.Will({Press(QMessageBox::Yes), Press(QMessageBox::No), Press(QMessageBox::Ok)});
    mapper->HandleMessage(broken.fileName());
    EXPECT_TRUE(timeLine.IsPlaying());
    EXPECT_TRUE(mapper->state.changes.HasUnsaved());
    EXPECT_TRUE(mapper->file.Path().isEmpty());
    EXPECT_TRUE(Sends(255));

    QDir(folder.path()).mkdir("Stick");
    SaveAs("Stick/Evening");
    // With its folder gone the project can't be written any more, so the save that is agreed to
    // while closing fails, and the window has to stay open.
    QDir(folder.filePath("Stick")).removeRecursively();
    mapper->SetModified();
    user.Will({Press(QMessageBox::Yes), Press(QMessageBox::Yes), Press(QMessageBox::Ok)});
    EXPECT_FALSE(mapper->close());
    user.Will({Press(QMessageBox::Yes), Press(QMessageBox::Cancel)});
    EXPECT_FALSE(mapper->close()) << "it asks again";
    mapper->project.masterDimmer = 0;
    EXPECT_TRUE(Sends(0));
}

TEST_F(Shell, ShapesReachTheDiskBeforeTheProgramEnds) {
    Start();
    QImage red(4, 4, QImage::Format_RGB32);
    red.fill(Qt::red);
    ASSERT_TRUE(red.save("red.png") && mapper->project.editing.AddCustomShape("red.png", {}, 0));
    const QString stored = QString(CShapes::kFolder) + "/CustomShape#1.png";
    // QImage gives a width of 0 for a file that is missing or unreadable, so the wait covers the
    // time until the shape is written; 4 is the width of the red square.
    EXPECT_TRUE(QTest::qWaitFor([&] { return QImage(stored).width() == 4; }));
    // Custom shapes follow the built-in ones, so the first of them has the index kBuiltIn.
    // Removing it leaves a file with an image one pixel wide, not an empty place, which would read
    // as 0.
    ASSERT_TRUE(mapper->project.editing.RemoveCustomShape(CShapes::kBuiltIn));
    EXPECT_TRUE(QTest::qWaitFor([&] { return QImage(stored).width() == 1; })) << "only its number stays";
}

TEST_F(Shell, NewKeepsTheScenesWithOneBlackoutAndImportAddsTheTickedOnes) {
    Start();
    PlayRed();
    SaveAs("Evening");
    const int transitions = Content().transitions.Count();
    // The second answer cancels New after the first box was accepted. Red must still be on stage
    // then, so nothing may be cleared before the last chance to cancel.
    user.Will({Press(QMessageBox::Yes), kCancel});
    Run(Command::New);
    EXPECT_TRUE(Sends(255));

    Content().view.background.file = "hall.png";
    // The dialogs come in this order: the box that needs a Yes, the choice of what to keep, and
    // the patch. Only the scenes are ticked, so the background file set above has to be gone
    // afterwards.
    user.Will({Press(QMessageBox::Yes),
               [](QDialog &dialog) {
                   Button(dialog, "Scenes").click();
                   dialog.accept();
               },
               [](QDialog &patch) { patch.accept(); }});
    Run(Command::New);
    // The kept scenes already include a Blackout, and the new project must not add a second one.
    EXPECT_EQ(SceneNames(), "Blackout Red");
    EXPECT_EQ(Content().transitions.Count(), transitions);
    EXPECT_EQ(Content().view.background.file, "");
    EXPECT_TRUE(mapper->file.Path().isEmpty());
    EXPECT_TRUE(mapper->state.changes.HasUnsaved()) << "its patch";
    EXPECT_TRUE(Sends(0));

    // The first row of the import list stands for Red, although the file begins with Blackout.
    // Ticking it adds a second Red and leaves the transitions alone.
    user.Will({TypeAndAccept(folder.filePath("Evening.ol4")), [](QDialog &dialog) {
                   Control<QListWidget>(dialog).item(0)->setCheckState(Qt::Checked);
                   dialog.accept();
               }});
    Run(Command::Import);
    EXPECT_EQ(SceneNames(), "Blackout Red Red");
    EXPECT_EQ(Content().transitions.Count(), transitions);
    EXPECT_TRUE(mapper->state.changes.HasUnsaved());
}

TEST_F(Shell, UnderAnEditorTheProjectIsSavedButNotReplaced) {
    Start();
    SaveAs("Empty");
    mapper->options.autoSave = true;
    PlayRed();
    mapper->EnableFileActions(false);
    {
        QWidget editor;
        editor.show();
        // Declared after the editor, the working copy is destroyed before it, and both are gone
        // before the message below arrives. The save has to succeed while the copy is open.
        const CWorkingCopy triedOut(
            editor, [] { return true; }, [] { return true; });
        mapper->AutoSave();
        ASSERT_TRUE(mapper->file.Wait());
        EXPECT_FALSE(mapper->state.changes.HasUnsaved());
    }
    // With file actions off, the message to open a project ends in a box with Ok, and the scenes
    // stay as they are.
    user.Will({Press(QMessageBox::Ok)});
    mapper->HandleMessage(folder.filePath("Empty.ol4"));
    EXPECT_FALSE(mapper->commands.RecentFiles().menuAction()->isEnabled());
    EXPECT_EQ(SceneNames(), "Blackout Red");

    mapper->EnableFileActions(true);
    user.Will({Press(QMessageBox::Yes)});
    mapper->HandleMessage(folder.filePath("Empty.ol4"));
    EXPECT_EQ(SceneNames(), "Blackout Red") << "the file has it now";
}

TEST_F(Shell, EachChangeReachesTheFileByItself) {
    Start();
    SaveAs("Evening");
    auto *timer = mapper->file.findChild<QTimer *>();
    EXPECT_LT(timer->interval(), 60'000);
    // Shortened from its normal interval so that the wait of 100 ms below spans several runs of
    // the timer: with autoSave off none of them may save.
    timer->setInterval(10);
    PlayRed();
    QTest::qWait(100);
    EXPECT_TRUE(mapper->state.changes.HasUnsaved()) << "the user didn't ask for it";
    mapper->options.autoSave = true;
    EXPECT_TRUE(QTest::qWaitFor([this] { return !mapper->state.changes.HasUnsaved(); }));
}

TEST_F(Shell, WhatPlaysIsThereAfterAPowerCutThoughNobodyHasSavedIt) {
    Start();
    mapper->options.autoSave = true;
    // Nothing has been saved yet, so the project has no path. Playing a scene then must not count
    // as an unsaved change.
    mapper->project.playback.PlayScene(0);
    EXPECT_FALSE(mapper->state.changes.HasUnsaved()) << "no file could keep it";
    PlayRed();
    mapper->project.playback.Clear();
    SaveAs("Evening.ol4");
    mapper->file.findChild<QTimer *>()->setInterval(10);
    // Scene 1 is Red, after Blackout at 0. Playing it is no work that the user would have to be
    // asked about, but it still has to get into the file.
    mapper->project.playback.PlayScene(1);
    EXPECT_FALSE(mapper->state.changes.HasUnsavedWork());
    EXPECT_TRUE(QTest::qWaitFor([this] { return !mapper->state.changes.HasUnsaved(); }));
    // Start destroys the window without calling close(), as a power cut would, so the scene has to
    // come from what the timer has already written.
    Start(folder.filePath("Evening.ol4"));
    EXPECT_TRUE(Sends(255));
}

TEST_F(Shell, ThePasswordIsAskedOnceForEachFeature) {
    Start();
    mapper->options.LockFlag(kLockClose) = mapper->options.LockFlag(kLockOptions) = true;
    mapper->options.LockFlag(kLockLayout) = true;
    EXPECT_TRUE(mapper->Lock().CheckLock(kLockClose)) << "without a password";
    mapper->options.SetLockPassword("backstage");
    EXPECT_TRUE(mapper->Lock().CheckLock(kLockLayout));
    // The first Options ends after the wrong password and its box. The second takes the right one
    // and has its dialog cancelled, and the third opens without asking. The last Cancel refuses
    // the password for closing, which is a feature of its own and asks again.
    user.Will({TypeAndAccept("guess"), Press(QMessageBox::Ok), TypeAndAccept("backstage"), kCancel, kCancel, kCancel});
    Run(Command::Options);
    Run(Command::Options);
    Run(Command::Options);
    EXPECT_FALSE(mapper->close());
}

TEST_F(Shell, WhoeverTakesALockOffHasToKnowThePassword) {
    Start();
    mapper->options.LockFlag(kLockClose) = true;
    mapper->options.SetLockPassword("backstage");
    const auto unlock = [](QDialog &dialog) {
        static_cast<COptionsDlg &>(dialog).ShowPage(COptionsDlg::Lock);
        Button(dialog, Translate(Text::LockClosing)).click();
        dialog.accept();
    };
    // The options themselves aren't locked, so the dialog opens freely and the password is asked
    // only when the changed page is accepted. The first round fails and leaves the lock on; the
    // second takes it off.
    user.Will({unlock, TypeAndAccept("guess"), Press(QMessageBox::Ok), unlock, TypeAndAccept("backstage")});
    Run(Command::Options);
    EXPECT_TRUE(mapper->options.LockFlag(kLockClose));
    Run(Command::Options);
    EXPECT_FALSE(mapper->options.LockFlag(kLockClose));
}

TEST_F(Shell, OkOnEveryUntouchedPageChangesNoSetting) {
    Start();
    const auto lines = [this] {
        SettingsLines written;
        mapper->options.Write(written);
        return written;
    };
    const SettingsLines before = lines();
    // Every page is shown before Ok, so a page that displays a value differently from how it is
    // stored would write the difference back. Comparing all the written settings catches this for
    // any option. The loop needs the page numbers from General to Lock to be without gaps.
    user.Will({[](QDialog &dialog) {
        for (int row = COptionsDlg::General; row <= COptionsDlg::Lock; ++row) {
            dynamic_cast<COptionsDlg &>(dialog).ShowPage(row);
        }
        dialog.accept();
    }});
    Run(Command::Options);
    EXPECT_TRUE(lines() == before);
    EXPECT_FALSE(mapper->state.changes.HasUnsaved());
}

TEST_F(Shell, EscapeAsksBeforeItDropsOptions) {
    Start();
    const auto change = [](QDialog &dialog) {
        Button(dialog, Translate(Text::AutoSave)).click();
        QTest::keyClick(&dialog, Qt::Key_Escape);
    };
    // Each run starts with a click that flips the box. With No the option stays false, with Yes it
    // becomes true, and in the third run Apply has already made it false again, so Escape must
    // close without a question.
    user.Will({change, Press(QMessageBox::No), change, Press(QMessageBox::Yes), [](QDialog &dialog) {
                   Button(dialog, Translate(Text::AutoSave)).click();
                   Button(dialog, "Apply").click();
                   QTest::keyClick(&dialog, Qt::Key_Escape);
               }});
    Run(Command::Options);
    EXPECT_FALSE(mapper->options.autoSave);
    Run(Command::Options);
    EXPECT_TRUE(mapper->options.autoSave);
    Run(Command::Options);
    EXPECT_FALSE(mapper->options.autoSave) << "nothing is left to ask for";
}

TEST_F(Shell, TheMenuOfOutputsKeepsItsPlaceInTheMenuBarWhenItOpens) {
    Start();
    QMenu &outputs = mapper->commands.MenuAt(CMainActions::OutputMenu);
    // Making the entry active also opens its menu, as moving there with the keys would.
    mapper->menuBar()->setActiveAction(outputs.menuAction());
    ASSERT_TRUE(outputs.isVisible());
    EXPECT_EQ(mapper->menuBar()->activeAction(), outputs.menuAction()) << "or the arrow keys lead no further";
    outputs.close();
}

TEST_F(Shell, TheMonitorShowsWhatGoesOutAndEscapeClosesIt) {
    Start();
    Run(Command::DmxLevels);
    PlayRed();
    auto &grid = *mapper->findChild<CDMXLevelsWnd *>();
    EXPECT_TRUE(QTest::qWaitFor([&] { return grid.Level(0) == 255 && grid.Level(1) == 0; }, 20000));
    QTest::keyClick(grid.window(), Qt::Key_Escape);
    EXPECT_FALSE(mapper->commands[Command::DmxLevels].isChecked());
}

TEST_F(Shell, DocksGoBeforeTheBarsOfTheirTabs) {
    Start();
    QList<QPointer<QDockWidget>> docks;
    // A QPointer turns null when its dock is destroyed, so the list shows later which docks are
    // already gone.
    for (QDockWidget *dock : mapper->findChildren<QDockWidget *>()) {
        docks << dock;
    }
    mapper->tabifyDockWidget(docks[0], docks[1]);
    // Raising moves the dock to the end of the window's children, and Qt deletes children in the
    // order of that list. The bar would therefore go first unless the window removes its docks
    // beforehand.
    docks[0]->raise();  // behind the bar in the list of children
    int bars = 0;
    for (const QTabBar *bar : mapper->findChildren<QTabBar *>(QString(), Qt::FindDirectChildrenOnly)) {
        QObject::connect(bar, &QObject::destroyed, [&] {
            bars++;
            EXPECT_EQ(docks.count(nullptr), docks.size());
        });
    }
    mapper.reset();
    // Without a single bar the check in the handler would never have run, and the test would pass
    // for nothing.
    EXPECT_GT(bars, 0);
}

TEST_F(Shell, ALayoutComesBackAndAForeignFileGivesTheDefault) {
    Start();
    auto *dock = mapper->findChild<QDockWidget *>("BPM");
    const QList<QAction *> entries = mapper->commands.MenuAt(CMainActions::ViewMenu).actions();
    QAction *entry = *std::find_if(entries.begin(), entries.end(), [](QAction *one) { return one->text() == "BPM"; });
    mapper->layouts.LoadLayout(CLayoutStore::kLiveLayout);
    ASSERT_TRUE(dock->isVisible());
    entry->trigger();
    ASSERT_FALSE(dock->isVisible());
    mapper->layouts.SaveLayout();
    // The dock is shown again after the hidden state was saved, so if loading hides it, that can
    // only come from the stored layout.
    entry->trigger();
    mapper->options.LockFlag(kLockLayout) = true;
    mapper->layouts.LoadLayout(CLayoutStore::kLiveLayout);
    EXPECT_FALSE(dock->isVisible());
    EXPECT_FALSE(entry->isVisible());

    QFile file(QCoreApplication::applicationDirPath() + "/Live.lay3");
    ASSERT_TRUE(file.open(QIODevice::WriteOnly) && file.write("[General]\nstate=other\n") && file.flush());
    mapper->options.LockFlag(kLockLayout) = false;
    mapper->layouts.LoadLayout(CLayoutStore::kLiveLayout);
    EXPECT_TRUE(dock->isVisible());
    EXPECT_TRUE(dock->features().testFlag(QDockWidget::DockWidgetMovable));
}

TEST_F(Shell, ALayoutMayChangeWhileTheMouseIsBetweenDocks) {
    Start();
    // Moves the mouse over the window by a hover event and tells from the split cursor whether Qt
    // sees a border between docks there.
    const auto hover = [this](const QPoint &place) {
        QHoverEvent event(QEvent::HoverMove, place, {});
        QCoreApplication::sendEvent(mapper.get(), &event);
        return mapper->cursor().shape() == Qt::SplitVCursor || mapper->cursor().shape() == Qt::SplitHCursor;
    };
    int borders = 0;
    for (const QDockWidget *dock : mapper->findChildren<QDockWidget *>()) {
        for (const bool isDragged : {false, true}) {
            mapper->layouts.LoadLayout(CLayoutStore::kLiveLayout);
            QCoreApplication::processEvents();
            // bottomLeft() is the last row inside the dock, so 2 more lands just beyond it: a dock
            // from 0 with height 100 ends at row 99, and the point is in row 101. Docks without a
            // border there are skipped.
            const QPoint border = dock->geometry().bottomLeft() + QPoint(10, 2);
            if (!hover(border)) {
                continue;
            }
            borders++;
            if (isDragged) {
                QTest::mousePress(mapper.get(), Qt::LeftButton, {}, border);
            }
            // Changes the layout while Qt still remembers the border under the mouse, in the
            // second round even with the button held. The moves after it must not use the old
            // border, and at (1, 1) the split cursor has to be gone.
            mapper->layouts.LoadLayout(CLayoutStore::kStandAloneLayout);
            QTest::mouseMove(mapper.get(), border + QPoint(0, 30));
            QCoreApplication::processEvents();
            EXPECT_FALSE(hover({1, 1}));
        }
    }
    EXPECT_GT(borders, 0);
}

TEST_F(Shell, ABorderCanBeDraggedAtOnceAfterADockWasDropped) {
    Start();
    auto &dropped = *mapper->findChild<QDockWidget *>("BPM"), &view = *mapper->findChild<QDockWidget *>("View");
    ASSERT_TRUE(WaitForDocks(view));
    // Sends the mouse event straight to the widget, with the local place worked out from the
    // global one, so the same target works for a dock that has begun to float.
    const auto send = [](QWidget &widget, QEvent::Type type, const QPoint &place) {
        QMouseEvent event(type, widget.mapFromGlobal(place), place, Qt::LeftButton, Qt::LeftButton, {});
        QCoreApplication::sendEvent(&widget, &event);
    };
    const QPoint target = view.mapToGlobal(view.rect().center());
    send(dropped, QEvent::MouseButtonPress, dropped.mapToGlobal({dropped.width() / 2, 10}));
    send(dropped, QEvent::MouseMove, target);
    send(dropped, QEvent::MouseMove, target + QPoint(1, 1));
    ASSERT_TRUE(dropped.isFloating());
    send(dropped, QEvent::MouseButtonRelease, target);

    const QPoint border = mapper->mapToGlobal(view.geometry().topLeft() + QPoint(-2, 100));
    send(*mapper, QEvent::MouseButtonPress, border);
    // The drag of the border begins right after the drop and lasts about 300 ms in five steps, so
    // whatever the drop still has to finish happens in the middle of it.
    for (int x = 10; x <= 50; x += 10) {
        send(*mapper, QEvent::MouseMove, border + QPoint(x, 0));
        QTest::qWait(60);
    }
    send(*mapper, QEvent::MouseButtonRelease, border);
    EXPECT_FALSE(dropped.isFloating());
    // For a dock that is no longer in its layout Qt would return NoDockWidgetArea here.
    EXPECT_EQ(mapper->dockWidgetArea(&view), Qt::LeftDockWidgetArea) << "Qt has lost the docks";
}

TEST_F(Shell, AFloatingDockIsStoredWhereItBelongsWhileItsScreenIsMissing) {
    CWindowPlaces places(qApp);
    Start();
    auto *dock = mapper->findChild<QDockWidget *>("BPM");
    dock->setFloating(true);
    // Chosen far to the right, where no screen of the test is expected, so the place can only be
    // kept as a number and not read from the window.
    const QRect home(5000, 60, 420, 300);
    CWindowPlaces::Keep(*dock, home);
    mapper->layouts.SaveLayout();
    dock->setFloating(false);
    // Replaces the remembered place, so that finding home again proves that it came from the
    // stored layout.
    CWindowPlaces::Keep(*dock, {10, 10, 400, 300});
    mapper->layouts.LoadLayout(CLayoutStore::kLiveLayout);
    EXPECT_TRUE(dock->isFloating());
    EXPECT_EQ(CWindowPlaces::PlaceOf(*dock), home);
}

TEST_F(Shell, StandAloneModeHasItsOwnLayoutAndOutlastsTheProject) {
    Start();
    // Looks the dock up at each call, so the lambdas built on it still work after Start has made a
    // new window.
    const auto dock = [this](const char *name) -> QDockWidget & { return *mapper->findChild<QDockWidget *>(name); };
    const auto deviceCount = [&] { return Control<QListWidget>(dock("Stand Alone")).count(); };
    dock("Transitions").hide();
    mapper->EnableFileActions(false);
    // While file actions are off, as under an editor, this command must do nothing.
    Run(Command::StandAlone);
    EXPECT_FALSE(dock("Stand Alone").isVisible());
    mapper->EnableFileActions(true);
    SaveAs("None.ol4");

    Run(Command::StandAlone);
    EXPECT_FALSE(dock("Effects").isVisible());
    Button(dock("Stand Alone"), "Add").click();
    SaveAs("One.ol4");
    mapper->file.OpenNamed(folder.filePath("None.ol4"));
    EXPECT_EQ(deviceCount(), 0);
    mapper->file.OpenNamed(folder.filePath("One.ol4"));
    EXPECT_EQ(deviceCount(), 1);
    // Shown only in the stand-alone layout; it was hidden in the live one at the start. Each mode
    // has to bring back its own state, which isLive and the check after the next switch compare.
    dock("Transitions").show();
    Button(dock("Stand Alone"), "Close").click();
    const auto isLive = [&] {
        return dock("Effects").isVisible() && dock("Timeline").widget()->isEnabled() &&
               !dock("Transitions").isVisible() && !dock("Stand Alone").isVisible();
    };
    EXPECT_TRUE(isLive());

    Run(Command::StandAlone);
    EXPECT_TRUE(dock("Transitions").isVisible() && dock("Stand Alone").isVisible());
    ASSERT_TRUE(mapper->close());
    Start();
    EXPECT_TRUE(isLive());
}

TEST_F(Shell, DialogsOfTheViewOpenBesideIt) {
    Start();
    ASSERT_TRUE(QTest::qWaitFor([this] { return mapper->width() == mapper->screen()->size().width(); }, 20000));
    QWidget &view = *mapper->matrixView;
    ASSERT_TRUE(WaitForDocks(view));
    // Compares in screen coordinates and asks for the view's place anew each time, so it holds
    // even if the view has moved.
    const auto isBeside = [&view](const QWidget &dialog) {
        return !dialog.geometry().intersects({view.mapToGlobal(QPoint()), view.size()});
    };
    user.Will({[&](QDialog &dialog) {
        EXPECT_TRUE(isBeside(dialog));
        dialog.reject();
    }});
    QTest::mouseClick(&view, Qt::RightButton);
    auto *menu = qobject_cast<QMenu *>(QApplication::activePopupWidget());
    ASSERT_TRUE(menu);
    for (QAction *action : menu->actions()) {
        if (action->text() == "Background") {
            // From within the event loop, or the dialog's own would delete the menu under the click.
            QTimer::singleShot(0, menu, [menu, place = menu->actionGeometry(action).center()] {
                QTest::mouseClick(menu, Qt::LeftButton, {}, place);
            });
        }
    }
    ASSERT_TRUE(user.WaitUntilDone());
    // This window isn't answered through the queue, so the test waits for it to become the active
    // one.
    Button(*mapper->findChild<QDockWidget *>("View"), "Options").click();
    ASSERT_TRUE(QTest::qWaitFor(
        [this] { return QApplication::activeWindow() && QApplication::activeWindow() != mapper.get(); }, 20000));
    EXPECT_TRUE(isBeside(*QApplication::activeWindow()));
}

TEST_F(Shell, SacnRestartsOnlyWhenItHasToListenElsewhere) {
    // The page is given only the networks and writes to the options of this program, so the
    // program has to exist first. It needs no start.
    mapper = std::make_unique<Grelmo>();
    DmxSettings &dmx = mapper->options.dmx;
    Networks networks;
    CsACNPage page(networks);
    page.show();
    Button(page, "Preview").click();
    Choose(Beside<QComboBox>(page, "Priority"), "200");
    Button(page, "Unicast").click();
    // No part of an address may exceed 255, so Apply shows a box and the old address stays. The
    // next try is accepted and loses its leading zero.
    Control<CAddressEdit>(page).setText("10.0.0.299");
    user.Will({Press(QMessageBox::Ok)});
    page.Apply();
    EXPECT_EQ(dmx.sacnOut.unicastAddress, "2.0.0.11");
    Control<CAddressEdit>(page).setText("10.0.0.020");
    page.Apply();
    EXPECT_EQ(dmx.sacnOut.unicastAddress, "10.0.0.20");
    EXPECT_TRUE(dmx.sacnOut.preview && !dmx.sacnOut.multicast && dmx.sacnOut.priority == 200);

    OpenTab(page, "Input");
    auto &received = Beside<QComboBox>(page, "sACN DMX Universe");
    Choose(received, "DMX Universe 3");
    EXPECT_EQ(networks.restarts, 0);
    // Switching the input on, changing the universe under multicast and changing to unicast make
    // the three restarts. Under unicast the universe no longer decides where to listen, so the
    // last two choices add none. The stored universes count from 0: 5 becomes 4 and 255 becomes
    // 254.
    Part<COnOffButton>(page).click();
    Choose(received, "DMX Universe 4");
    Button(page, "Unicast").click();
    EXPECT_EQ(networks.restarts, 3);
    Choose(received, "DMX Universe 5");
    Choose(Beside<QComboBox>(page, "Software Universe"), "DMX Universe 255");
    EXPECT_EQ(networks.restarts, 3);
    EXPECT_TRUE(dmx.sacnIn.enabled && dmx.sacnIn.sacnUniverse == 4 && dmx.sacnIn.universe == 254);
}

TEST_F(Shell, SwitchingANetworkOffAsksForNoOther) {
    Start();
    DmxSettings &dmx = mapper->options.dmx;
    auto &addresses = mapper->options.localAddresses;
    addresses.artNet = addresses.sacn = "127.0.0.1";
    for (const auto &[protocol, isOn] : {std::pair(Connection::ArtNet, &dmx.artNet), {Connection::Sacn, &dmx.sacn}}) {
        *isOn = true;
        mapper->networks.Switched(protocol, true);
    }
    addresses.artNet = addresses.sacn = "192.0.2.1";  // its cable was pulled out; a question would fail the test
    // Both are off before the first call, so switching one off can't find a reason to ask about
    // the other.
    dmx.artNet = dmx.sacn = false;
    mapper->networks.Switched(Connection::ArtNet, false);
    mapper->networks.Switched(Connection::Sacn, false);
    EXPECT_FALSE(mapper->options.errorFlags.Any());
}

TEST_F(Shell, TheWizardTakesEachUnicastAddressOnceAndOnlyWithEthernet) {
    mapper = std::make_unique<Grelmo>();
    mapper->options.localAddresses.devices = "192.0.2.1";
    CWizardStartWnd page;
    page.show();
    // The first entry of the combo replaces the stored address, which no device has, unless that
    // entry is only the loopback address.
    const QString first = page.findChild<CInterfaceCombo *>()->itemData(0).toString();
    EXPECT_EQ(mapper->options.localAddresses.devices, QHostAddress(first).isLoopback() ? "192.0.2.1" : first)
        << "in place of one that has gone";
    Button(page, "Unicast").click();
    EXPECT_FALSE(mapper->options.unicast.on);
    Button(page, "Ethernet").click();
    Button(page, "Unicast").click();
    // The third address repeats the first and must not be added, so the list holds .7 and .8. One
    // Remove then leaves .7 alone; with a duplicate two entries would remain.
    for (const char *address : {"10.0.0.7", "10.0.0.8", "10.0.0.7"}) {
        user.Will({TypeAndAccept(address)});
        Button(page, "Add").click();
    }
    Button(page, "Remove").click();
    EXPECT_EQ(mapper->options.unicast.addresses, QStringList{"10.0.0.7"});
}
