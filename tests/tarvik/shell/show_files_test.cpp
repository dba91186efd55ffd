/*
 * Checks opening, saving and importing shows together with their trigger files, on a desk built
 * from the real parts but with its message boxes and file dialogs answered by the test. Answers
 * are queued in boxes before the call that will ask, and Said hands over the messages shown since
 * it was last called. Files is one run of the desk: tests make a second one to read what an
 * earlier one wrote. Some saving runs in the background, so tests wait for the path, the change
 * flags or the saver before they look at the result.
 */
#include "tarvik/shell/files/show_files.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QCloseEvent>
#include <QMainWindow>
#include <QMenu>
#include <QSignalSpy>
#include <QTest>

#include "common/devices/device_manager.h"
#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/shell/files/show_imports.h"
#include "tarvik/shell/files/trigger_files.h"
#include "tarvik/shell/frame/main_actions.h"
#include "tarvik/shell/ticker.h"
#include "tarvik/windows/desk_windows.h"
#include "tests/common/support/form_user.h"
#include "tests/harness/folder.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// Stands for the main window when the desk wants to close: it notes which show was current at that
// moment and can refuse to close.
struct Window : QMainWindow {
    void closeEvent(QCloseEvent *event) override {
        pathAtClose = GetDesk().state.showPath;
        event->setAccepted(mayClose);
    }
    QString pathAtClose;
    bool mayClose = true;
};

/// The desk's files with as many universes as wanted.
struct Files {
    explicit Files(int universes = 4) : desk(universes) { state.started = true; }

    // The members below refer to this desk, so it is declared first and destroyed last.
    ShowBuilder desk;
    DeskState &state = desk.desk.state;
    Window window;
    CDeskWindows windows;
    CDeviceManager devices{DeviceManagerOptions::ForDesk(), TestDeviceKeys(), SystemUsbBus(), nullptr};
    CMainActions actions{window};
    CTicker ticker{windows};
    CTriggerFiles triggers{window};
    CShowFiles files{window, windows, devices, actions, ticker, triggers};
    CShowImports imports{window, windows, files};
};

struct ShowFiles : testing::Test {
    QString Path(const char *name) const { return folder.filePath(name); }
    /// A file with one scene of this name, on a desk that has gone again.
    void MakeShow(const QString &path, const QString &scene, int universe = 0) {
        // Universes count from 0, so a fixture in universe 8 needs a desk with 9.
        Files other(universe + 1);
        CFixture &par = other.desk.AddFixture(GenericProfile::Rgb, universe, 0);
        other.desk.AddStep(other.desk.AddScene(scene), 0, 1000, {{par, {255, 0, 0}}});
        other.state.showPath = path;
        ASSERT_TRUE(other.files.SaveShow());
    }

    CTestFolder folder;
    CBoxAnswers boxes;
};

// Gives empty content for a file that can't be opened.
QByteArray ContentOf(const QString &path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// A page without scenes gives an empty name.
QString FirstScene(Files &desk) {
    const CScene *scene = desk.desk.Page().scenes.At(0);
    return scene ? scene->name : QString();
}

}  // namespace

TEST_F(ShowFiles, AShowIsSavedNamedAndFoundAgain) {
    MakeShow(Path("first.ol3"), "Red");
    Files desk;
    desk.files.NewShow();
    EXPECT_TRUE(desk.window.windowTitle().contains("project1.ol3"));
    boxes.Choose(Path("first.ol3"));
    desk.files.OnOpen();
    EXPECT_EQ(FirstScene(desk), "Red");
    EXPECT_EQ(desk.state.showPath, Path("first.ol3"));
    EXPECT_FALSE(desk.state.showChanges.HasUnsaved());
    EXPECT_TRUE(desk.window.windowTitle().contains("first.ol3"));

    desk.desk.AddScene("Blue");
    desk.state.showChanges.Add();
    // Chosen without an extension; the show must still end up as second.ol3.
    boxes.Choose(Path("second"));
    desk.files.OnSaveAs();
    // OnSaveAs returns before the file is finished, so this change comes too late for it and has
    // to stay marked as unsaved.
    desk.state.showChanges.Add();
    ASSERT_TRUE(QTest::qWaitFor([&] { return desk.state.showPath == Path("second.ol3"); }));
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved()) << "what is edited while the file is written isn't in it";
    ASSERT_TRUE(desk.files.SaveShow());
    EXPECT_FALSE(desk.state.showChanges.HasUnsaved());
    // The newest comes first, and saving the same file again doesn't list it twice.
    EXPECT_EQ(desk.desk.options.lastShow.recent, QStringList({Path("second.ol3"), Path("first.ol3")}));

    // The menu opens them; one that has gone leaves it.
    ASSERT_TRUE(QFile::remove(Path("first.ol3")));
    // Empties the messages so far, so that the one counted below is about the missing file.
    boxes.Said();
    // Entry 1 is first.ol3, the older of the two.
    desk.actions.RecentFiles().actions().at(1)->trigger();
    ASSERT_TRUE(QTest::qWaitFor([&] { return desk.actions.RecentFiles().actions().size() == 1; }));
    EXPECT_EQ(boxes.Said().size(), 1);
    EXPECT_EQ(desk.state.showPath, Path("second.ol3"));
}

TEST_F(ShowFiles, ADamagedFileChangesNothing) {
    QFile damaged(Path("damaged.ol3"));
    ASSERT_TRUE(damaged.open(QIODevice::WriteOnly));
    damaged.write("This is no show.");
    damaged.close();

    Files desk;
    desk.files.NewShow();
    desk.desk.AddScene("Mine");
    desk.state.showPath = Path("mine.ol3");
    desk.state.triggerPath = Path("mine.olt");
    desk.state.showChanges.Add();
    const QSignalSpy opened(&desk.files, &CShowFiles::showOpened);  // then Art-Net takes the nodes of the file
    // One file can be read but makes no sense, the other doesn't exist. Either way the scenes,
    // both paths and the unsaved mark must be as before, and the desk must not stay busy.
    for (const char *name : {"damaged.ol3", "missing.ol3"}) {
        desk.files.OpenShow(Path(name));
        const QStringList said = boxes.Said();
        ASSERT_EQ(said.size(), 1);
        EXPECT_TRUE(said[0].startsWith(QString("Cannot open '%1'.").arg(name)));
        EXPECT_EQ(FirstScene(desk), "Mine");
        EXPECT_EQ(desk.state.showPath, Path("mine.ol3"));
        EXPECT_EQ(desk.state.triggerPath, Path("mine.olt"));
        EXPECT_TRUE(desk.state.showChanges.HasUnsaved());
        EXPECT_FALSE(desk.state.busy);
    }
    EXPECT_TRUE(opened.isEmpty());
}

TEST_F(ShowFiles, AnOlderFormatIsNeverSavedOverAnotherShow) {
    MakeShow(Path("old.ol3"), "Old");
    ASSERT_TRUE(QFile::rename(Path("old.ol3"), Path("old.ol2")));
    Files desk;
    desk.files.OpenShow(Path("old.ol2"));
    // The old format is read, but saving goes to the new extension as long as no file has that
    // name.
    EXPECT_EQ(desk.state.showPath, Path("old.ol3"));

    // Now old.ol3 exists and may be a different show, so the path stays empty rather than pointing
    // at it.
    ASSERT_TRUE(QFile::copy(Path("old.ol2"), Path("old.ol3")));
    desk.files.OpenShow(Path("old.ol2"));
    EXPECT_EQ(desk.state.showPath, "") << "saving asks for a name";
    EXPECT_EQ(boxes.Said(), QStringList());
}

TEST_F(ShowFiles, AnUnwritableFolderIsToldOnceAndNothingIsLost) {
    MakeShow(Path("kept.ol3"), "Kept");
    const QByteArray kept = ContentOf(Path("kept.ol3"));
    Files desk;
    desk.desk.options.autoSave = true;
    // The folder "gone" doesn't exist, so each attempt to write fails.
    desk.state.showPath = Path("gone/show.ol3");
    for (int i = 0; i < 3; ++i) {
        desk.state.showChanges.Add();
        desk.files.AutoSave();
        // Each round ends its write before the next begins, so three separate failures give a
        // single message.
        desk.desk.show.saver.Wait();
    }
    const QStringList said = boxes.Said();
    EXPECT_EQ(said.size(), 1);
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved());

    EXPECT_FALSE(desk.files.SaveShow()) << "a wish of the user is tried again";
    EXPECT_EQ(boxes.Said().size(), 1);
    // Yes means save first. As that fails, the answer to the caller is false and the changes are
    // kept.
    boxes.Press(QMessageBox::Yes);
    EXPECT_FALSE(desk.files.AskSaveChanges()) << "whoever wants to close must stop";
    EXPECT_EQ(ContentOf(Path("kept.ol3")), kept);

    desk.state.showPath.clear();
    // Without a path, Yes leads on to the question for a name, and cancelling that also stops the
    // closing.
    boxes.Press(QMessageBox::Yes).Cancel();
    EXPECT_FALSE(desk.files.AskSaveChanges());
    boxes.Press(QMessageBox::No);
    // No gives the changes up on purpose, so closing may go on.
    EXPECT_TRUE(desk.files.AskSaveChanges());
}

TEST_F(ShowFiles, EachChangeReachesTheFileByItself) {
    MakeShow(Path("show.ol3"), "First");
    Files desk;
    desk.files.OpenShow(Path("show.ol3"));
    auto *timer = desk.files.findChild<QTimer *>();
    EXPECT_LT(timer->interval(), 60'000);
    // Shortened so that the test needn't wait for the real interval.
    timer->setInterval(10);
    desk.desk.AddScene("Second");
    desk.state.showChanges.Add();
    // Time for several rounds of the timer, none of which may save while autoSave is off.
    QTest::qWait(100);
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved()) << "the user didn't ask for it";
    desk.desk.options.autoSave = true;
    ASSERT_TRUE(QTest::qWaitFor([&] { return !desk.state.showChanges.HasUnsaved(); }));
    // The flags alone don't prove that the file was written, so the saver's result is checked too.
    ASSERT_TRUE(desk.desk.show.saver.Wait().ok);
    // The triggers have no file yet and no answer is queued: saving by itself must find a place
    // for them without asking, and the show must lead back to it.
    desk.desk.show.triggers.AddChannelTrigger(1, 20).SetShortCut("F3");
    desk.state.triggerChanges.Add();
    ASSERT_TRUE(QTest::qWaitFor(
        [&] { return !desk.state.triggerChanges.HasUnsaved() && !desk.state.showChanges.HasUnsaved(); }));
    ASSERT_TRUE(desk.desk.show.saver.Wait().ok);
    EXPECT_EQ(boxes.Said(), QStringList());
    desk.files.OpenShow(Path("show.ol3"));
    EXPECT_EQ(desk.desk.Page().scenes.Count(), 2);
    EXPECT_TRUE(desk.desk.show.triggers.FindChannelTrigger(1, 20));
}

TEST_F(ShowFiles, AShowWithMoreUniversesOpensAtTheNextStart) {
    // Needs 9 universes, while the desk below runs with 4.
    MakeShow(Path("large.ol3"), "Large", 8);
    MakeShow(Path("mine.ol3"), "Mine");
    const QByteArray large = ContentOf(Path("large.ol3"));
    Files desk;
    desk.files.OpenShow(Path("mine.ol3"));
    desk.state.showChanges.Add();
    // The user agrees to the restart but the window then refuses to close, so all that was
    // prepared for it has to be undone.
    desk.window.mayClose = false;
    boxes.Press(QMessageBox::Ok);
    desk.files.OpenShow(Path("large.ol3"));
    EXPECT_EQ(boxes.Said().size(), 1);
    EXPECT_EQ(desk.desk.options.nbUniverses, 9);
    // While closing, the state already names the large show; the checks below see that the path
    // goes back to the user's own.
    EXPECT_EQ(desk.window.pathAtClose, Path("large.ol3"));
    // The user keeps the desk open: his own show is there as before.
    EXPECT_EQ(FirstScene(desk), "Mine");
    // A mark that closeEvent would overwrite, so any attempt to close shows up.
    desk.window.pathAtClose = "not closed";
    for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Return}) {
        boxes.Then([key](QDialog &box) { QTest::keyClick(&box, key); });
        desk.files.OpenShow(Path("large.ol3"));
        EXPECT_EQ(desk.window.pathAtClose, "not closed") << "neither Escape nor Return ends the evening";
    }
    EXPECT_EQ(FirstScene(desk), "Mine");
    EXPECT_EQ(desk.state.showPath, Path("mine.ol3"));
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved());
    // For a moment the large file was the current path, and the smaller show must not have been
    // saved over it.
    EXPECT_EQ(ContentOf(Path("large.ol3")), large);
}

TEST_F(ShowFiles, AnEditorKeepsItsShow) {
    MakeShow(Path("other.ol3"), "Other");
    Files desk;
    desk.desk.AddScene("Edited");
    desk.state.pagesMode = PagesMode::SceneEditor;
    // A file handed in from outside meets the open editor and is refused, with a message and the
    // show left alone.
    desk.files.OpenFromOutside(Path("other.ol3"));
    EXPECT_EQ(boxes.Said(), QStringList("Close the editor first."));
    EXPECT_EQ(FirstScene(desk), "Edited");
}

TEST_F(ShowFiles, ChangedTriggersAreSavedWithTheShow) {
    Files desk;
    desk.desk.show.triggers.AddChannelTrigger(1, 20).SetShortCut("F3");
    desk.state.triggerChanges.Add();
    desk.state.showChanges.Add();
    desk.state.showPath = Path("show.ol3");
    // The only question is the name for the triggers, as the show has its path already.
    boxes.Choose(Path("keys.olt"));
    ASSERT_TRUE(desk.files.SaveShow());
    EXPECT_TRUE(boxes.IsDone());
    EXPECT_FALSE(desk.state.triggerChanges.HasUnsaved());

    // Another trigger file doesn't quietly take the place of what was changed since.
    desk.desk.show.triggers.AddChannelTrigger(1, 21).SetShortCut("F4");
    desk.state.triggerChanges.Add();
    // The first OpenTriggers takes the Cancel and stops. The second takes the Yes and the file:
    // channel 21 is still there afterwards because it was saved to keys.olt before that file was
    // read.
    boxes.Cancel().Press(QMessageBox::Yes).Choose(Path("keys.olt"));
    desk.triggers.OpenTriggers();
    EXPECT_NE(desk.desk.show.triggers.FindChannelTrigger(1, 21), nullptr);
    desk.triggers.OpenTriggers();
    EXPECT_TRUE(boxes.IsDone());
    EXPECT_NE(desk.desk.show.triggers.FindChannelTrigger(1, 21), nullptr);

    // Return alone must not confirm the reset, so the first call keeps the triggers and only the
    // pressed Yes in the second clears them.
    boxes.Then([](QDialog &box) { QTest::keyClick(&box, Qt::Key_Return); }).Press(QMessageBox::Yes);
    desk.triggers.ResetTriggers();
    EXPECT_NE(desk.desk.show.triggers.FindChannelTrigger(1, 20), nullptr);
    desk.triggers.ResetTriggers();
    EXPECT_EQ(desk.desk.show.triggers.FindChannelTrigger(1, 20), nullptr);
    // The show remembers its trigger file, so opening it brings back the triggers that the reset
    // has cleared.
    desk.files.OpenShow(Path("show.ol3"));
    EXPECT_EQ(desk.state.triggerPath, Path("keys.olt"));
    EXPECT_NE(desk.desk.show.triggers.FindChannelTrigger(1, 20), nullptr);

    ASSERT_TRUE(QFile::remove(Path("keys.olt")));
    boxes.Said();
    desk.files.OpenShow(Path("show.ol3"));
    EXPECT_EQ(boxes.Said().size(), 1) << "the show opens without them, and the user knows";
    EXPECT_EQ(desk.state.showPath, Path("show.ol3"));
}

TEST_F(ShowFiles, AShowWithAnotherNameHasTriggersOfItsOwn) {
    Files desk;
    // Taken once and used after other shows are opened: their triggers are loaded into this same
    // object.
    CControlTriggers &triggers = desk.desk.show.triggers;
    triggers.GetPresetTrigger(ChannelType::Dimmer, 0, 0)->SetShortCut("F3");
    desk.state.triggerChanges.Add();
    desk.state.showPath = Path("a.ol3");
    boxes.Choose(Path("a.olt"));
    ASSERT_TRUE(desk.files.SaveShow());
    const QByteArray first = ContentOf(Path("a.olt"));

    boxes.Choose(Path("b.ol3"));
    desk.files.OnSaveAs();
    ASSERT_TRUE(QTest::qWaitFor([&] { return desk.state.showPath == Path("b.ol3"); }));
    triggers.GetPresetTrigger(ChannelType::Dimmer, 0, 0)->SetShortCut("F4");
    desk.state.triggerChanges.Add();
    // After the change of name the triggers must go to a file of their own, or the F4 would
    // replace the F3 that the first show still uses.
    ASSERT_TRUE(desk.files.SaveShow());
    EXPECT_EQ(ContentOf(Path("a.olt")), first);

    for (const auto &[show, key] : {std::pair("a.ol3", "F3"), {"b.ol3", "F4"}}) {
        desk.files.OpenShow(Path(show));
        EXPECT_EQ(triggers.GetPresetTrigger(ChannelType::Dimmer, 0, 0)->shortCut, key);
    }
}

TEST_F(ShowFiles, AMissingPictureKeepsItsEffectAndIsFoundBesideTheShow) {
    const QString home = Path("away");
    ASSERT_TRUE(QDir().mkpath(home + "/Media"));
    const QString names[] = {"still.png", "moving.gif", "film.avi"};
    {
        Files other;
        CMatrix &matrix = other.desk.AddMatrix(other.desk.AddFixtures(GenericProfile::Rgb, 2), 2);
        const auto add = [&](auto effect, const QString &name) {
            effect->SetMatrix(&matrix);
            for (const CMatrix::Entry &cell : matrix.fixtures) {
                effect->fixtures.push_back({cell.fixture, true});
                effect->cells.push_back({cell.fixture, 0, true});
            }
            effect->frameTime = 40;
            // A folder of another computer; only the file name at its end can help to find the
            // file here.
            effect->file = "C:\\Shows\\" + name;
            other.desk.show.effectSteps.ComputeEffect(std::move(effect), other.desk.AddScene(name), 0);
        };
        add(std::make_unique<CMatrixMediaEffect>(), names[0]);
        add(std::make_unique<CMatrixGifEffect>(), names[1]);
        add(std::make_unique<CMatrixVideoEffect>(), names[2]);
        other.desk.Page().drawPicture = true;
        other.desk.Page().picture = "/gone/ground.png";
        other.state.showPath = home + "/show.ol3";
        ASSERT_TRUE(other.files.SaveShow());
    }
    {
        Files desk;
        desk.files.OpenShow(home + "/show.ol3");
        // The missing files are gathered into one message instead of one box for each.
        const QStringList said = boxes.Said();
        ASSERT_EQ(said.size(), 1);
        for (const QString &name : names) {
            EXPECT_TRUE(said[0].contains(name)) << qPrintable(said[0]);
        }
        // Saved while the files are missing: the effects must carry their file names through this,
        // or the last part could not find them again.
        ASSERT_TRUE(desk.files.SaveShow());
    }
    QImage red(2, 1, QImage::Format_RGB32);
    red.fill(Qt::red);
    // Media may lie beside the show or in its Media folder. Both files hold PNG data, whatever
    // their extension says.
    ASSERT_TRUE(red.save(home + "/still.png") && red.save(home + "/Media/moving.gif", "PNG"));
    ASSERT_TRUE(red.save(home + "/ground.png") && red.save(home + "/film.avi", "PNG"));
    Files desk;
    desk.files.OpenShow(home + "/show.ol3");
    EXPECT_EQ(boxes.Said(), QStringList());
    for (int i = 0; i < 3; ++i) {
        CScene *scene = desk.desk.Page().scenes.At(i);
        ASSERT_EQ(scene->steps.Count(), 1) << qPrintable(names[i]);
        ASSERT_TRUE(scene->steps.At(0)->effect);
        // The two pictures are computed on opening, so the first red channel is at 255.
        EXPECT_EQ(scene->steps.At(0)->Writers()[0].Level(0), i < 2 ? 255 : 0) << "a video comes while it plays";
    }
    EXPECT_TRUE(desk.desk.Page().drawPicture);
    // The page's background is found beside the show in the same way, and its path now names the
    // new place.
    EXPECT_EQ(desk.desk.Page().picture, home + "/ground.png");
}

TEST_F(ShowFiles, TheUserChoosesWhichScenesAreImported) {
    {
        Files other;
        CFixture &par = other.desk.AddFixture(GenericProfile::Rgb, 0, 0);
        for (const char *name : {"One", "Two", "Three"}) {
            other.desk.AddStep(other.desk.AddScene(name), 0, 1000, {{par, {255, 0, 0}}});
        }
        other.state.showPath = Path("other.ol3");
        ASSERT_TRUE(other.files.SaveShow());
    }
    Files desk;
    desk.desk.AddScene("Mine");
    const QSignalSpy opened(&desk.files, &CShowFiles::showOpened);
    // The file dialog is answered first, then the list of scenes, where everything but "Two" stays
    // ticked.
    boxes.Choose(Path("other.ol3")).Then([](QDialog &dialog) {
        TickOf(dialog, "Two").setChecked(false);
        dialog.accept();
    });
    desk.imports.ImportScenes();
    const auto &pages = desk.desk.show.Content().pages;
    // The import makes a page of its own and leaves the page with "Mine" alone.
    ASSERT_EQ(pages.Count(), 2);
    ASSERT_EQ(pages.At(1)->scenes.Count(), 2);
    EXPECT_EQ(pages.At(1)->scenes.At(0)->name, "One");
    EXPECT_EQ(pages.At(1)->scenes.At(1)->name, "Three");

    boxes.Choose(Path("other.ol3")).Cancel();
    desk.imports.ImportScenes();
    EXPECT_EQ(pages.Count(), 2);
    EXPECT_EQ(pages.At(0)->scenes.Count(), 1);
    // An import must not pass for opening a show, not even when it succeeds.
    EXPECT_TRUE(opened.isEmpty());
}

TEST_F(ShowFiles, ImportedFixturesKeepTheirArrangementAndCoverNoOthers) {
    const auto place = [](CFixture &fixture, int x, int y) { fixture.groupLayouts[0].position = {x, y}; };
    {
        Files other;
        place(other.desk.AddFixture(GenericProfile::Rgb, 1, 0), 100, 60);
        place(other.desk.AddFixture(GenericProfile::Rgb, 1, 10), 160, 130);
        other.state.showPath = Path("other.ol3");
        ASSERT_TRUE(other.files.SaveShow());
    }
    for (const bool isInTheWay : {true, false}) {
        SCOPED_TRACE(isInTheWay);
        Files desk;
        CFixture &own = desk.desk.AddFixture(GenericProfile::Rgb, 0, 0);
        // Own fixture at 105 lies 5 beside the imported 100 and would be covered; at 300 it is
        // well clear.
        place(own, isInTheWay ? 105 : 300, 60);
        boxes.Choose(Path("other.ol3"));
        desk.imports.ImportPatch();

        const auto &fixtures = desk.desk.show.Content().allFixturesGroup->fixtures;
        ASSERT_EQ(fixtures.size(), 3);
        const QPoint first = fixtures[1]->groupLayouts[0].position, second = fixtures[2]->groupLayouts[0].position;
        // From (100, 60) to (160, 130): moved or not, the imported fixtures keep their distance
        // from each other.
        EXPECT_EQ(second - first, QPoint(60, 70));
        EXPECT_EQ(first == QPoint(100, 60), !isInTheWay);
        // Steps across plus steps down between the first imported fixture and the own one. At 300
        // that is 200 without moving; at 105 it would be 5, so the imported ones must give way.
        EXPECT_GE(std::abs(first.y() - 60) + std::abs(first.x() - own.groupLayouts[0].position.x()), 30);
    }
}
