/*
 * Opens, saves, autosaves and imports shows on a whole desk, with real files in a temporary
 * folder. Files wires up one desk, while MakeShow writes a show from a second, short-lived one, so
 * that what a test reads back has come through the disk. Answers to dialogs are queued in boxes
 * before the call that opens them, in the order in which the dialogs come. A save ends with Wait,
 * and its outcome and its file are read only after that. Tests change the show directly, so they
 * count the change themselves with showChanges.Add() or triggerChanges.Add().
 */
#include "tarvik/shell/files/filed_show.h"

#include <gtest/gtest.h>

#include <QCheckBox>
#include <QCloseEvent>
#include <QMainWindow>
#include <QMenu>
#include <QSignalSpy>
#include <QTest>

#include "common/base/texts.h"
#include "common/devices/device_manager.h"
#include "common/windows/files/open_file.h"
#include "common/windows/shell/shell_faces.h"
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
#include "tarvik/windows/main_wnd.h"
#include "tests/common/support/form_user.h"
#include "tests/harness/folder.h"
#include "tests/tarvik/shell/box_answers.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// Counts the requests to close and refuses each of them, so a test can see that the desk wanted to
// end and still look at its show afterwards.
struct Window : QMainWindow {
    void closeEvent(QCloseEvent *event) override {
        closings++;
        event->ignore();
    }
    int closings = 0;
};

/// The desk's files with as many universes as wanted.
struct Files {
    explicit Files(int universes = 4) : desk(universes) { state.started = true; }

    // The order of these members matters: later ones take references to earlier ones, and C++
    // builds them in the order of declaration and destroys them in reverse.
    ShowBuilder desk;
    DeskState &state = desk.desk.state;
    Window window;
    CDeskWindows windows;
    CDeviceManager devices{DeviceManagerOptions::ForDesk(), TestDeviceKeys(), SystemUsbBus(), nullptr};
    CMainActions actions{window};
    CTicker ticker{windows};
    UserLock lock;
    CTriggerFiles triggers{window};
    CFiledShow show{window, windows, devices, ticker, lock, triggers};
    // Has to stand before file, whose initialiser reads it; a reference that is bound later would
    // be used before it refers to anything.
    COptionsStore &options = desk.options;
    // Works on the options themselves: a test that sets autoSave later changes how this object
    // behaves, and the recent list is read back from the options. A name chosen without a suffix
    // is saved as ol3, so "second" becomes second.ol3.
    COpenFile file{window,
                   show,
                   actions.RecentFiles(),
                   {"ol3", {"ol1", "ol2", "ol3"}, {}},
                   {options.autoSave, options.lastShow.path, options.lastShow.recent}};
    CShowImports imports{window, windows, show, file};

    // The comma drops what Save returns and hands on the result of Wait, so true means that the
    // writing has ended well and not just begun.
    bool SaveNow() { return file.Save(), file.Wait(); }
};

struct FiledShow : testing::Test {
    // Runs before the body of each test, so the texts are loaded before a Files builds its windows
    // and menus.
    FiledShow() { LoadTranslations(":/Tarvik/Resources/"); }

    QString Path(const char *name) const { return folder.filePath(name); }
    /// A file with one scene of this name, on a desk that has gone again.
    void MakeShow(const QString &path, const QString &scene, int universe = 0) {
        // Universes count from 0, so the builder needs one more than the index: a fixture in
        // universe 8 takes a desk with 9.
        ShowBuilder other(universe + 1);
        CFixture &par = other.AddFixture(GenericProfile::Rgb, universe, 0);
        other.AddStep(other.AddScene(scene), 0, 1000, {{par, {255, 0, 0}}});
        // Waits for the writing to end, because the desk that is being saved is destroyed when
        // this function returns.
        Write(other, path);
    }
    // Returns void because ASSERT_TRUE needs that. A failed assertion leaves only this function,
    // and the calling test goes on.
    static void Write(ShowBuilder &made, const QString &path) {
        made.show.saver.Save(path, {}, {});
        ASSERT_TRUE(made.show.saver.Wait().ok);
    }
    // Saves under a name in the test's folder and waits for the file. Just one answer is queued,
    // for the show's own dialog; a test that expects a dialog for the triggers as well queues its
    // answers itself.
    void SaveAs(Files &desk, const char *name) {
        boxes.Choose(Path(name));
        desk.file.SaveAs();
        ASSERT_TRUE(desk.file.Wait());
    }

    CTestFolder folder;
    CBoxAnswers boxes;
};

// A file that can't be opened gives the same empty array as an empty file.
QByteArray ContentOf(const QString &path) {
    QFile file(path);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// An empty name stands for a page without scenes, so a test fails with a readable comparison
// instead of following a null pointer.
QString FirstScene(Files &desk) {
    const CScene *scene = desk.desk.Page().scenes.At(0);
    return scene ? scene->name : QString();
}

}  // namespace

TEST_F(FiledShow, APauseEndsWithItsShow) {
    // Takes the place of the main window: a pause that is set through its live controls goes
    // straight to the show's live state, which is where the test looks for it.
    struct : CMainWnd, LiveControls {
        LiveControls &Live() override { return *this; }
        void SetPause(bool on, bool) override { GetShow()->live.SetPause(on); }
        CPublishedMainWnd published{*this};
    } mainWindow;
    MakeShow(Path("next.ol3"), "Red");
    Files desk;
    desk.file.OpenFirst({});
    // Set after the first show is there, so the pause belongs to the show that is about to be
    // replaced.
    desk.desk.show.live.SetPause(true);
    boxes.Choose(Path("next.ol3"));
    desk.file.Open();
    EXPECT_EQ(FirstScene(desk), "Red");
    EXPECT_FALSE(desk.desk.show.live.paused);
}

TEST_F(FiledShow, IsSavedNamedAndFoundAgain) {
    MakeShow(Path("first.ol3"), "Red");
    Files desk;
    // Without a name to open, the desk begins with a new show, which the title calls project1.ol3.
    desk.file.OpenFirst({});
    EXPECT_TRUE(desk.window.windowTitle().contains("project1.ol3"));
    boxes.Choose(Path("first.ol3"));
    desk.file.Open();
    EXPECT_EQ(FirstScene(desk), "Red");
    EXPECT_EQ(desk.state.showPath, Path("first.ol3"));
    EXPECT_FALSE(desk.state.showChanges.HasUnsaved());
    EXPECT_TRUE(desk.window.windowTitle().contains("first.ol3"));

    desk.desk.AddScene("Blue");
    desk.state.showChanges.Add();
    SaveAs(desk, "second");
    EXPECT_EQ(desk.state.showPath, Path("second.ol3"));
    EXPECT_FALSE(desk.state.showChanges.HasUnsaved());
    // The newest comes first, and saving under a new name counts just as opening does.
    EXPECT_EQ(desk.options.lastShow.recent, QStringList({Path("second.ol3"), Path("first.ol3")}));

    // The menu opens them; one that has gone leaves it.
    ASSERT_TRUE(QFile::remove(Path("first.ol3")));
    // Fetching the messages also clears them, so the count of 1 below is about the missing file
    // alone.
    boxes.Said();
    // Entry 1 is the older of the two, first.ol3, which has just been removed. The menu may shrink
    // only after trigger() has returned, so the test runs the event loop until one entry is left.
    desk.actions.RecentFiles().actions().at(1)->trigger();
    ASSERT_TRUE(QTest::qWaitFor([&] { return desk.actions.RecentFiles().actions().size() == 1; }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return boxes.Said().size() == 1; }));
    EXPECT_EQ(desk.state.showPath, Path("second.ol3"));
}

TEST_F(FiledShow, ADamagedFileChangesNothing) {
    QFile damaged(Path("damaged.ol3"));
    ASSERT_TRUE(damaged.open(QIODevice::WriteOnly));
    damaged.write("This is no show.");
    damaged.close();

    Files desk;
    desk.file.OpenFirst({});
    desk.desk.AddScene("Mine");
    SaveAs(desk, "mine.ol3");
    // Only the stored path is compared, so mine.olt doesn't have to exist. With the scene, the
    // show's path and the unsaved change it shows whether a failed opening left anything half
    // replaced.
    desk.desk.show.Content().triggerPath = Path("mine.olt");
    desk.state.showChanges.Add();
    const QSignalSpy opened(&desk.show, &CFiledShow::showOpened);  // then Art-Net takes the nodes of the file
    boxes.Said();
    // The unsaved change brings a question before the file is read, and No goes on without saving.
    // That is why the test looks at the last message and not at the first.
    boxes.Press(QMessageBox::No);
    desk.file.OpenNamed(Path("damaged.ol3"));
    EXPECT_TRUE(boxes.Said().last().startsWith("Cannot open 'damaged.ol3'."));
    EXPECT_EQ(FirstScene(desk), "Mine");
    EXPECT_EQ(desk.state.showPath, Path("mine.ol3"));
    EXPECT_EQ(desk.desk.show.Content().triggerPath, Path("mine.olt"));
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved());
    EXPECT_FALSE(desk.state.busy);
    EXPECT_TRUE(opened.isEmpty());
}

TEST_F(FiledShow, ComesBackWholeWhateverItIsCalled) {
    MakeShow(Path("evening.ol3"), "Red");
    for (const char *name : {"St. Pauli", "Konzert 31.12.2026", "evening.ol2", "evening.vns"}) {
        // All four are copies of the same bytes, so only the name differs. What follows the last
        // dot is " Pauli" in one and "2026" in another, and neither may keep the show from
        // opening.
        ASSERT_TRUE(QFile::copy(Path("evening.ol3"), Path(name)));
        // A new desk for each name, so "Red" can't be left over from the round before.
        Files desk;
        desk.file.OpenNamed(Path(name));
        EXPECT_EQ(FirstScene(desk), "Red") << name;
    }
}

TEST_F(FiledShow, EachChangeReachesTheFileByItself) {
    MakeShow(Path("show.ol3"), "First");
    Files desk;
    desk.file.OpenNamed(Path("show.ol3"));
    auto *timer = desk.file.findChild<QTimer *>();
    EXPECT_LT(timer->interval(), 60'000);
    // Shortened from the real interval so that the test needn't wait for it; the line above has
    // checked that a change is at risk for less than a minute.
    timer->setInterval(10);
    desk.desk.AddScene("Second");
    desk.state.showChanges.Add();
    // Leaves room for several rounds of the 10 ms timer, so an unsaved change that is still there
    // means that the option held it back, not that the timer had no time.
    QTest::qWait(100);
    EXPECT_TRUE(desk.state.showChanges.HasUnsaved()) << "the user didn't ask for it";
    desk.options.autoSave = true;
    ASSERT_TRUE(QTest::qWaitFor([&] { return !desk.state.showChanges.HasUnsaved(); }));
    desk.desk.show.triggers.AddChannelTrigger(1, 20).SetShortCut("F3");
    desk.state.triggerChanges.Add();
    // Triggers live in a file of their own with their own count of changes, so both counts have to
    // fall before both files can be taken as written.
    desk.state.showChanges.Add();
    ASSERT_TRUE(QTest::qWaitFor(
        [&] { return !desk.state.triggerChanges.HasUnsaved() && !desk.state.showChanges.HasUnsaved(); }));
    // An autosave comes while the user is working and may not open a dialog, not even when
    // triggers are saved for the first time.
    EXPECT_EQ(boxes.Said(), QStringList());
    desk.file.OpenNamed(Path("show.ol3"));
    EXPECT_EQ(desk.desk.Page().scenes.Count(), 2);
    EXPECT_TRUE(desk.desk.show.triggers.FindChannelTrigger(1, 20));
}

TEST_F(FiledShow, OneWithMoreUniversesOpensAtTheNextStart) {
    // Universe 8 makes this a show of 9 universes, while the desk below has 4.
    MakeShow(Path("large.ol3"), "Large", 8);
    MakeShow(Path("mine.ol3"), "Mine");
    Files desk;
    desk.file.OpenNamed(Path("mine.ol3"));
    // Escape and Return are the keys that get pressed without reading. Each is tried on its own
    // box, and the large show may close the window with neither.
    for (const Qt::Key key : {Qt::Key_Escape, Qt::Key_Return}) {
        boxes.Then([key](QDialog &box) { QTest::keyClick(&box, key); });
        desk.file.OpenNamed(Path("large.ol3"));
        EXPECT_EQ(desk.window.closings, 0) << "neither Escape nor Return ends the evening";
    }
    boxes.Press(QMessageBox::Ok);
    desk.file.OpenNamed(Path("large.ol3"));
    EXPECT_EQ(desk.window.closings, 1);
    // The number that the show needs, 8 + 1, is stored for the next start, since the running desk
    // keeps its 4.
    EXPECT_EQ(desk.options.nbUniverses, 9);
    // The user keeps the desk open: his own show is there as before.
    EXPECT_EQ(FirstScene(desk), "Mine");
    EXPECT_EQ(desk.state.showPath, Path("mine.ol3"));
}

TEST_F(FiledShow, AnEditorKeepsIt) {
    MakeShow(Path("other.ol3"), "Other");
    Files desk;
    desk.desk.AddScene("Edited");
    // The open editor alone must stop the opening. The message is compared as a whole list, so a
    // second box would fail the test too.
    desk.state.pagesMode = PagesMode::SceneEditor;
    desk.file.OpenNamed(Path("other.ol3"));
    EXPECT_EQ(boxes.Said(), QStringList("Close the editor first."));
    EXPECT_EQ(FirstScene(desk), "Edited");
}

TEST_F(FiledShow, ItsTriggersAreSavedWithIt) {
    Files desk;
    desk.desk.show.triggers.AddChannelTrigger(1, 20).SetShortCut("F3");
    desk.state.triggerChanges.Add();
    // The dialog is given a path inside this folder, so the folder has to be there first.
    ASSERT_TRUE(QDir().mkpath(Path("stick")));
    const auto &folderOf = [](QDialog &dialog) { return static_cast<QFileDialog &>(dialog).directory().path(); };
    // Two dialogs follow each other: the first names the show, the second the triggers. Accepting
    // the second as it stands takes the suggested name, which becomes stick/show.olt.
    boxes.Choose(Path("stick/show.ol3")).Then([&](QDialog &dialog) {
        EXPECT_EQ(folderOf(dialog), Path("stick")) << "beside the show";
        dialog.accept();
    });
    desk.file.SaveAs();
    ASSERT_TRUE(desk.file.Wait());
    EXPECT_TRUE(boxes.IsDone());
    EXPECT_FALSE(desk.state.triggerChanges.HasUnsaved());
    EXPECT_EQ(desk.desk.show.Content().triggerPath, Path("stick/show.olt"));

    // Another trigger file doesn't quietly take the place of what was changed since.
    const auto find = [&](int address) { return desk.desk.show.triggers.FindChannelTrigger(1, address); };
    desk.desk.show.triggers.AddChannelTrigger(1, 21).SetShortCut("F4");
    desk.state.triggerChanges.Add();
    // Cancel answers the first OpenTriggers, which then leaves everything alone. Yes and the file
    // answer the second: the changes are saved to show.olt first and the same file is read after
    // that, so trigger 21 is found both times.
    boxes.Cancel().Press(QMessageBox::Yes).Choose(Path("stick/show.olt"));
    desk.triggers.OpenTriggers();
    EXPECT_TRUE(find(21));
    desk.triggers.OpenTriggers();
    EXPECT_TRUE(QTest::qWaitFor([this] { return boxes.IsDone(); }));
    EXPECT_TRUE(find(21));

    // Return takes the default button, which must not reset anything, so trigger 20 is still there
    // after the first call. Yes belongs to the second call, which removes it.
    boxes.Then([](QDialog &box) { QTest::keyClick(&box, Qt::Key_Return); }).Press(QMessageBox::Yes);
    desk.triggers.ResetTriggers();
    EXPECT_TRUE(find(20));
    desk.triggers.ResetTriggers();
    EXPECT_FALSE(find(20));
    // Declines to save the reset, so show.olt still holds trigger 20 and opening the show brings
    // it back.
    boxes.Press(QMessageBox::No);
    desk.file.OpenNamed(Path("stick/show.ol3"));
    EXPECT_TRUE(find(20));

    ASSERT_TRUE(QFile::remove(Path("stick/show.olt")));
    boxes.Said();
    desk.file.OpenNamed(Path("stick/show.ol3"));
    EXPECT_EQ(boxes.Said().size(), 1) << "the show opens without them, and the user knows";
    EXPECT_EQ(desk.state.showPath, Path("stick/show.ol3"));
}

TEST_F(FiledShow, WithAnotherNameItHasTriggersOfItsOwn) {
    Files desk;
    CControlTriggers &triggers = desk.desk.show.triggers;
    // This trigger is there from the start and only its key changes, so F3 or F4 tells which
    // trigger file has been loaded.
    triggers.GetPresetTrigger(ChannelType::Dimmer, 0, 0)->SetShortCut("F3");
    desk.state.triggerChanges.Add();
    boxes.Choose(Path("a.ol3")).Choose(Path("a.olt"));
    desk.file.SaveAs();
    ASSERT_TRUE(desk.file.Wait());
    const QByteArray first = ContentOf(Path("a.olt"));

    // No answer is queued for a trigger dialog: the new name alone has to part the two shows'
    // triggers.
    SaveAs(desk, "b.ol3");
    triggers.GetPresetTrigger(ChannelType::Dimmer, 0, 0)->SetShortCut("F4");
    desk.state.triggerChanges.Add();
    ASSERT_TRUE(desk.SaveNow());
    // Byte for byte as before, although F4 was saved since: the second show no longer writes to
    // the first one's trigger file.
    EXPECT_EQ(ContentOf(Path("a.olt")), first);

    for (const auto &[show, key] : {std::pair("a.ol3", "F3"), {"b.ol3", "F4"}}) {
        desk.file.OpenNamed(Path(show));
        EXPECT_EQ(triggers.GetPresetTrigger(ChannelType::Dimmer, 0, 0)->shortCut, key);
    }
}

TEST_F(FiledShow, AMissingPictureKeepsItsEffectAndIsFoundBesideTheShow) {
    const QString home = Path("away");
    ASSERT_TRUE(QDir().mkpath(home + "/Media"));
    const QString names[] = {"still.png", "moving.gif", "film.avi"};
    {
        ShowBuilder other;
        CMatrix &matrix = other.AddMatrix(other.AddFixtures(GenericProfile::Rgb, 2), 2);
        // Generic because the three effects are different classes. Each covers every cell of the
        // matrix, and ComputeEffect takes it over and makes it a step of a scene that bears the
        // file's name.
        const auto add = [&](auto effect, const QString &name) {
            effect->SetMatrix(&matrix);
            for (const CMatrix::Entry &cell : matrix.fixtures) {
                effect->fixtures.push_back({cell.fixture, true});
                effect->cells.push_back({cell.fixture, 0, true});
            }
            effect->frameTime = 40;
            // A folder from another computer, so the file isn't found where the show says and has
            // to be looked for by its bare name.
            effect->file = "C:\\Shows\\" + name;
            other.show.effectSteps.ComputeEffect(std::move(effect), other.AddScene(name), 0);
        };
        add(std::make_unique<CMatrixMediaEffect>(), names[0]);
        add(std::make_unique<CMatrixGifEffect>(), names[1]);
        add(std::make_unique<CMatrixVideoEffect>(), names[2]);
        other.Page().drawPicture = true;
        other.Page().picture = "/gone/ground.png";
        Write(other, home + "/show.ol3");
    }
    {
        Files desk;
        desk.file.OpenNamed(home + "/show.ol3");
        const QStringList said = boxes.Said();
        // One box names all three files, instead of one box for each.
        ASSERT_EQ(said.size(), 1);
        for (const QString &name : names) {
            EXPECT_TRUE(said[0].contains(name)) << qPrintable(said[0]);
        }
        // Saves the show while its pictures are missing. The second desk below reads this very
        // file, so an effect that was dropped here would be gone for good.
        ASSERT_TRUE(desk.SaveNow());
    }
    QImage red(2, 1, QImage::Format_RGB32);
    red.fill(Qt::red);
    // The two places where a picture is looked for: beside the show, and in its Media folder. The
    // format is given because Qt can't write GIF, and the suffix would otherwise choose it.
    ASSERT_TRUE(red.save(home + "/still.png") && red.save(home + "/Media/moving.gif", "PNG"));
    ASSERT_TRUE(red.save(home + "/ground.png") && red.save(home + "/film.avi", "PNG"));
    Files desk;
    desk.file.OpenNamed(home + "/show.ol3");
    EXPECT_EQ(boxes.Said(), QStringList());
    for (int i = 0; i < 3; ++i) {
        CScene *scene = desk.desk.Page().scenes.At(i);
        ASSERT_EQ(scene->steps.Count(), 1) << qPrintable(names[i]);
        ASSERT_TRUE(scene->steps.At(0)->effect);
        // The pictures are plain red, so the first channel of scenes 0 and 1 is at 255. Scene 2
        // has the video, whose level is still 0.
        EXPECT_EQ(scene->steps.At(0)->Writers()[0].Level(0), i < 2 ? 255 : 0) << "a video comes while it plays";
    }
    EXPECT_TRUE(desk.desk.Page().drawPicture);
    // The page's background was stored as /gone/ground.png and follows the same rule as the
    // effects.
    EXPECT_EQ(desk.desk.Page().picture, home + "/ground.png");
}

TEST_F(FiledShow, TheUserChoosesWhichScenesAreImported) {
    {
        ShowBuilder other;
        CFixture &par = other.AddFixture(GenericProfile::Rgb, 0, 0);
        for (const char *name : {"One", "Two", "Three"}) {
            other.AddStep(other.AddScene(name), 0, 1000, {{par, {255, 0, 0}}});
        }
        Write(other, Path("other.ol3"));
    }
    Files desk;
    desk.desk.AddScene("Mine");
    // An import adds to the show that is open, so it may not announce a newly opened one.
    const QSignalSpy opened(&desk.show, &CFiledShow::showOpened);
    boxes.Choose(Path("other.ol3")).Then([](QDialog &dialog) {
        TickOf(dialog, "Two").setChecked(false);
        dialog.accept();
    });
    desk.imports.ImportScenes();
    const auto &pages = desk.desk.show.Content().pages;
    // The chosen scenes come on a page of their own, and page 0 with "Mine" stays as it was.
    ASSERT_EQ(pages.Count(), 2);
    ASSERT_EQ(pages.At(1)->scenes.Count(), 2);
    EXPECT_EQ(pages.At(1)->scenes.At(0)->name, "One");
    EXPECT_EQ(pages.At(1)->scenes.At(1)->name, "Three");

    // The file is chosen but the choice of scenes is cancelled, so no empty page may be left
    // behind.
    boxes.Choose(Path("other.ol3")).Cancel();
    desk.imports.ImportScenes();
    EXPECT_EQ(pages.Count(), 2);
    EXPECT_EQ(pages.At(0)->scenes.Count(), 1);
    EXPECT_TRUE(opened.isEmpty());
}

TEST_F(FiledShow, ImportedFixturesKeepTheirArrangementAndCoverNoOthers) {
    const auto place = [](CFixture &fixture, int x, int y) { fixture.groupLayouts[0].position = {x, y}; };
    {
        ShowBuilder other;
        place(other.AddFixture(GenericProfile::Rgb, 1, 0), 100, 60);
        // Lies 60 to the right of the first and 70 below it. This distance has to survive the
        // import wherever the pair ends up.
        place(other.AddFixture(GenericProfile::Rgb, 1, 10), 160, 130);
        Write(other, Path("other.ol3"));
    }
    for (const bool isInTheWay : {true, false}) {
        SCOPED_TRACE(isInTheWay);
        Files desk;
        CFixture &own = desk.desk.AddFixture(GenericProfile::Rgb, 0, 0);
        // At 105 the desk's own fixture is only 5 away from the imported one at 100, so the pair
        // has to move; at 300 it is clear and the pair stays.
        place(own, isInTheWay ? 105 : 300, 60);
        boxes.Choose(Path("other.ol3"));
        desk.imports.ImportPatch();

        const auto &fixtures = desk.desk.show.Content().allFixturesGroup->fixtures;
        ASSERT_EQ(fixtures.size(), 3);
        // Entry 0 is the desk's own fixture; the imported ones follow in the order of their file.
        const QPoint first = fixtures[1]->groupLayouts[0].position, second = fixtures[2]->groupLayouts[0].position;
        EXPECT_EQ(second - first, QPoint(60, 70));
        EXPECT_EQ(first == QPoint(100, 60), !isInTheWay);
        // Adds the distances in x and y. In the clear case that is 0 + 200; in the other, staying
        // put would give 0 + 5 and fail.
        EXPECT_GE(std::abs(first.y() - 60) + std::abs(first.x() - own.groupLayouts[0].position.x()), 30);
    }
}

TEST_F(FiledShow, TriggersOfADiskThatIsAwayAreSavedBesideTheShowWithItsNewName) {
    Files desk;
    const auto hasTriggers = [&] { return desk.desk.show.triggers.FindChannelTrigger(1, 20) != nullptr; };
    desk.desk.show.triggers.AddChannelTrigger(1, 20).SetShortCut("F3");
    desk.state.triggerChanges.Add();
    ASSERT_TRUE(QDir().mkpath(Path("stick")));
    boxes.Choose(Path("stick/show.ol3")).Then([](QDialog &dialog) { dialog.accept(); });
    desk.file.SaveAs();
    ASSERT_TRUE(desk.file.Wait());
    // The show still names stick/show.olt, which can't be reached now, while the triggers
    // themselves are only in memory.
    ASSERT_TRUE(QDir().rename(Path("stick"), Path("pocket")));
    ASSERT_TRUE(desk.show.SaveAside(Path("show~.ol3")).ok);
    SaveAs(desk, "disk");
    desk.file.OpenNamed(Path("disk.ol3"));
    // The new name gives the triggers a new file beside it, without a question.
    EXPECT_EQ(desk.desk.show.Content().triggerPath, Path("disk.olt"));
    EXPECT_TRUE(hasTriggers());
    desk.file.OpenNamed(Path("show~.ol3"));
    EXPECT_TRUE(hasTriggers()) << "nor does the system's end lose them";

    // One that was opened without them goes on naming their file.
    ASSERT_TRUE(QDir().rename(Path("pocket"), Path("stick")));
    // Puts the trigger file out of reach before the show is opened, so this time there is nothing
    // in memory to save.
    ASSERT_TRUE(QFile::rename(Path("stick/show.olt"), Path("stick/away")));
    desk.file.OpenNamed(Path("stick/show.ol3"));
    ASSERT_FALSE(hasTriggers());
    // The copy has to keep the path of the absent file. If it named an empty file of its own
    // instead, the triggers would not come back once show.olt is there again.
    SaveAs(desk, "copy");
    ASSERT_TRUE(QFile::rename(Path("stick/away"), Path("stick/show.olt")));
    desk.file.OpenNamed(Path("copy.ol3"));
    EXPECT_TRUE(hasTriggers());
}
