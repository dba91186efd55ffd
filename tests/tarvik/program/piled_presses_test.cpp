/*
 * Sends presses in pairs while the desk is busy, so that the second arrives before the first has
 * taken effect, and checks that it does nothing more. The fixture opens dialogs and counts
 * windows; the tests then compare the saved fixtures, or the scenes left on the page, with what
 * single presses would give.
 */
#include <gtest/gtest.h>

#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

struct PiledPressesOfDesk : testing::Test {
    /// Opens it and presses something twice.
    void TryDialog(const char *button, const QString &title, const QStringList &presses) {
        SCOPED_TRACE(title.toStdString());
        desk.Press(button);
        ASSERT_NE(desk.WaitForWindow(title), 0u);
        desk.WhileItIsBusy(presses);
        ASSERT_TRUE(Until([&] { return !desk.Display().IsShown(title); }));
    }
    /// What a menu or dialog opens comes once, and stays for the next press.
    void ExpectOne(const QString &title) {
        ASSERT_NE(desk.WaitForWindow(title), 0u);
        // A second window would come a little after the first, so counting at once could miss it.
        QTest::qWait(500);
        ASSERT_EQ(desk.Display().Windows(title).size(), 1);
    }

    CDeskProgram desk;
};

}  // namespace

TEST_F(PiledPressesOfDesk, CloseADialogOnce) {
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, "Evening");
    TryDialog("CCustomToolBar/Add", "^Add profile", {"key", "Escape", "Escape"});
    desk.Patch("RGB", 4);
    desk.PressTwiceWhileItIsBusy("CAddFixturesDlg/Ok");
    desk.CloseDialog("^Effects$", "Escape");
    desk.Press("CCustomToolBar/Select All");
    TryDialog("CCustomToolBar/Assign IDs", "^Assign IDs", {"key", "Escape", "Escape"});
    TryDialog("CCustomToolBar/Positions", "^Positions", {"key", "Escape", "Escape"});

    desk.Display().Key("ctrl+o");
    ASSERT_NO_FATAL_FAILURE(ExpectOne("^Tarvik$"));  // whether to save
    // Escape answers the question and Return follows at once. It must not be taken for a consent
    // to save.
    desk.WhileItIsBusy({"key", "Escape", "Return"});
    ASSERT_TRUE(Until([this] { return !desk.Display().IsShown("^Tarvik$"); }));
    ShowBuilder before;
    ASSERT_TRUE(before.show.LoadFromFile(desk.Home() + "/Evening.ol3").ok);
    // The desk already holds the four new fixtures, but the file must still have just its own one.
    EXPECT_EQ(before.show.Content().allFixturesGroup->fixtures.size(), 1) << "Escape saves nothing";

    desk.Display().Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);
    ShowBuilder saved;
    ASSERT_TRUE(saved.show.LoadFromFile(desk.Home() + "/Evening.ol3").ok);
    // One fixture from the file and four patched make 5. Had the second Ok patched again, there
    // would be 9.
    EXPECT_EQ(saved.show.Content().allFixturesGroup->fixtures.size(), 5);
}

TEST_F(PiledPressesOfDesk, ChooseFromAMenuOnce) {
    desk.WriteShow("Evening.ol3", [](ShowBuilder &show) {
        for (const char *name : {"First", "Second", "Third"}) {
            show.AddScene(name);
        }
    });
    desk.StartDesk({"Evening.ol3"}, "Evening");
    // Mouse button 3 brings up the menu of the scene.
    desk.Press("CPageWnd/First", 3);
    desk.PressTwiceWhileItIsBusy("QMenu/Remove");
    ASSERT_NO_FATAL_FAILURE(ExpectOne("^Warning$"));
    desk.PressTwiceWhileItIsBusy("QMessageBox/Yes");
    ASSERT_TRUE(Until([this] { return !desk.IsFound("CPageWnd/First"); }));
    desk.Press("CPageWnd/Second", 3);
    desk.PressTwiceWhileItIsBusy("QMenu/Duplicate");
    ASSERT_NO_FATAL_FAILURE(ExpectOne("^Add a new scene$"));
    desk.Enter("CAddSceneDlg/QLineEdit", "Fourth");
    desk.WhileItIsBusy({"key", "Return", "Return"});
    ASSERT_FALSE(desk.Find("CPageWnd/Fourth").isNull());
    // A second Remove or Yes that got through could have taken one of these scenes as well.
    EXPECT_TRUE(desk.IsFound("CPageWnd/Second") && desk.IsFound("CPageWnd/Third"));
    EXPECT_EQ(desk.Display().Windows().size(), 1);
    desk.Kill();
}
