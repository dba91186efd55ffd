/*
 * Ends the program in many states and checks its exit code and what it leaves on disk. Close
 * stands for the user, Terminate for the system, and LoseScreen takes the display away. Changes
 * that nobody saved are expected in a file beside the show, named with a tilde, while the show
 * itself keeps its content. Most tests write a show, start the desk, bring it into a state, end it
 * and load the result into a ShowBuilder of their own.
 */
#include <gtest/gtest.h>

#include <QThread>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

const char kTitle[] = "Evening", kRescued[] = "These files hold changes that weren't saved when the program ended:";

QByteArray ContentOf(const QString &path) {
    QFile file(path);
    // A file that can't be opened reads as empty.
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}

/// A show that takes a moment to be written.
void WriteLongShow(CDeskProgram &desk) {
    desk.WriteShow("Evening.ol3", [](ShowBuilder &show) {
        const std::vector<CFixture *> pars = show.AddFixtures(GenericProfile::Rgb, 100);
        std::vector<FixtureLevels> levels;
        for (CFixture *par : pars) {
            levels.push_back({*par, {CDeskProgram::kRed, 1, 2}});
        }
        // 60 scenes with 10 steps of 100 fixtures make 60,000 sets of levels to write.
        for (int i = 0; i < 60; ++i) {
            CScene &scene = show.AddScene(QStringLiteral("Scene %1").arg(i));
            for (int step = 0; step < 10; ++step) {
                show.AddStep(scene, 500, 500, levels);
            }
        }
    });
}

QRect WindowPlace(CDeskProgram &desk) {
    const QByteArray window = QByteArray::number(desk.WaitForWindow(kTitle));
    QMap<QByteArray, int> values;
    for (const QByteArray &line : desk.Display().Tool({"getwindowgeometry", "--shell", window}).split('\n')) {
        // The tool prints lines like X=210. A name that is missing from its answer reads as 0.
        values[line.split('=').first()] = line.split('=').last().toInt();
    }
    return {values["X"], values["Y"], values["WIDTH"], values["HEIGHT"]};
}

}  // namespace

TEST(ClosingProgram, EndsInOrderWhateverItDoes) {
    CDeskProgram desk;
    WriteLongShow(desk);
    desk.StartDesk({"Evening.ol3"}, kTitle);
    const struct {
        const char *state;
        std::function<void()> reach;
    } states[] = {
        {"a scene plays", [&desk] { desk.Press("CPageWnd/Scene 0"); }},
        {"a dialog is open", [&desk] { desk.Display().Key("ctrl+o"); }},
        {"a menu is open", [&desk] { desk.Press("CPageWnd/Scene 0", 3); }},
        {"the show is being saved",
         [&desk] {
             // Both shortcuts go out in one call, so the request to close arrives while the long
             // show is still being written.
             desk.Display().Tool({"key", "ctrl+s", "alt+F4"});
         }},
    };
    for (const auto &[state, reach] : states) {
        SCOPED_TRACE(state);
        reach();
        ASSERT_EQ(desk.Close(), 0);
        // Each state needs a running desk, and the last turn leaves one for the close after the
        // loop.
        desk.StartDesk({}, kTitle);  // the last show opens again
    }
    EXPECT_EQ(desk.Close(), 0);
}

TEST(ClosingProgram, ItsPasswordHoldsUpUsersButNotTheSystem) {
    CDeskProgram desk;
    desk.Configure([](COptionsStore &options) {
        options.LockFlag(1) = true;  // closing
        options.SetLockPassword("sesame");
    });
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    desk.Display().Key("alt+F4");
    ASSERT_NE(desk.WaitForWindow("^Lock$"), 0u);
    // Nobody enters the password, yet the program has to end with 0 when the system asks.
    EXPECT_EQ(desk.Terminate(), 0);
}

TEST(ClosingProgram, EndsWithTheSystemThoughNobodyAnswersAndLosesNothing) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    const QString show = desk.Home() + "/Evening.ol3", beside = desk.Home() + "/Evening~.ol3";
    const QByteArray before = ContentOf(show), another = "of another evening";
    QFile earlier(beside);
    // The file stays open, so without the flush its bytes could still be in the buffer when the
    // desk starts.
    ASSERT_TRUE(earlier.open(QFile::WriteOnly) && earlier.write(another) && earlier.flush());
    desk.StartDesk({"Evening.ol3"}, kTitle);
    EXPECT_FALSE(desk.Find(kRescued).isNull());
    desk.Patch("RGB", 4);
    EXPECT_EQ(desk.Terminate(), 0);
    EXPECT_EQ(ContentOf(show), before) << "nobody wanted it saved";
    EXPECT_EQ(ContentOf(beside), another);
    ShowBuilder rescued;
    // The name with the plain tilde is taken by the earlier file, which must not be overwritten,
    // so the rescued show gets a 2.
    ASSERT_TRUE(rescued.show.LoadFromFile(desk.Home() + "/Evening~2.ol3").ok);
    // The show has 1 fixture, and the 4 of the dialog were never confirmed with Ok.
    EXPECT_EQ(rescued.show.Content().allFixturesGroup->fixtures.size(), 5) << "what the open dialog held";
    // The brackets make the dot a literal one, so a title with Evening~2.ol3 wouldn't match: the
    // show itself opens again.
    desk.StartDesk({}, "Evening[.]ol3");
    EXPECT_EQ(desk.Close(), 0);
}

TEST(ClosingProgram, APatchInWhoseWayAScenePlaysLiesBesideTheShowThatIsSavedByItself) {
    CDeskProgram desk;
    desk.Configure([](COptionsStore &options) { options.autoSave = true; });
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    desk.Press("CPageWnd/Red");
    desk.Patch("RGB", 4);
    desk.Display().Click(desk.Find("CPatchWnd").topLeft() + QPoint(20, 20));
    desk.Press("CPatchTab/Remove");
    EXPECT_EQ(desk.Terminate(), 0);
    const auto fixtures = [&desk](const char *file) {
        ShowBuilder opened;
        EXPECT_TRUE(opened.show.LoadFromFile(desk.Home() + file).ok) << file;
        return opened.show.Content().allFixturesGroup->fixtures.size();
    };
    // The playing scene keeps the patch from being taken over, so the show that saves itself still
    // has its 1 fixture. The file beside it has 1 + 4 - 1 = 4.
    EXPECT_EQ(fixtures("/Evening.ol3"), 1);
    EXPECT_EQ(fixtures("/Evening~.ol3"), 4);
}

TEST(ClosingProgram, APatchInWhoseWayAnEffectIsEditedLiesBesideTheShow) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    desk.Patch("RGB", 4);
    for (const char *button : {"CAddFixturesDlg/Ok", "CAddEffectsDlg/Ok", "CHTabsWnd/Effects"}) {
        desk.Press(button);
    }
    // The key is held down around the press, which opens the effect for editing. It has to be let
    // go again, or the presses that follow would count as ctrl, too.
    desk.Display().Tool({"keydown", "ctrl"});
    desk.Press("CPageWnd/RGB");
    desk.Display().Tool({"keyup", "ctrl"});
    // Without an effect in editing nothing would stand in the way of the patch, and the test would
    // prove nothing.
    ASSERT_FALSE(desk.Find("CEffectButtons/Ok").isNull());
    desk.Patch("RGB", 2);
    desk.Display().Click(desk.Find("CPatchWnd").topLeft() + QPoint(20, 20));
    desk.Press("CPatchTab/Remove");
    EXPECT_EQ(desk.Terminate(), 0);
    ShowBuilder rescued;
    ASSERT_TRUE(rescued.show.LoadFromFile(desk.Home() + "/Evening~.ol3").ok);
    // The first patch was confirmed and the second wasn't: 1 + 4 + 2 makes 7, less the one
    // removed.
    EXPECT_EQ(rescued.show.Content().allFixturesGroup->fixtures.size(), 6);
}

TEST(ClosingProgram, HalfTypedPasswordsAreNoPasswords) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    desk.Display().Tool({"keydown", "ctrl"});
    desk.Press("CPageWnd/Red");
    desk.Display().Tool({"keyup", "ctrl"});
    desk.Enter("CSceneProperties/Name / Color :/QLineEdit", "Dusk");
    desk.Enter("CSceneProperties/Password :/QLineEdit", "se");
    desk.Press("QMenuBar/Options");
    desk.Press("QMenu/Options");
    desk.Press("COptionsDlg/QListWidget/Lock");
    desk.Press("CLockPage/Edition locked");
    desk.Enter("CLockPage/Password :/QLineEdit", "ba");
    // Scene properties and options are both still open here, each with a password that was only
    // begun.
    EXPECT_EQ(desk.Terminate(), 0);
    ShowBuilder rescued;
    ASSERT_TRUE(rescued.show.LoadFromFile(desk.Home() + "/Evening~.ol3").ok);
    // The new name is kept while the password beside it is dropped. A password that was cut short
    // would lock the scene with something its user never chose.
    EXPECT_EQ(rescued.Page().scenes.At(0)->name, "Dusk");
    EXPECT_EQ(rescued.Page().scenes.At(0)->password, "");
    // Configure serves to read here: it shows the options that the ended program has stored. The
    // lock is kept, but without a password.
    desk.Configure([](COptionsStore &options) {
        EXPECT_TRUE(options.lockFlags[8]);
        EXPECT_TRUE(options.CheckLockPassword(""));
    });
}

TEST(ClosingProgram, LosesNothingThoughTheScreenEndsToo) {
    const std::pair<const char *, std::function<void(CDeskProgram &)>> ends[] = {
        {"at the same moment", [](CDeskProgram &desk) { desk.TerminateWithScreen(0); }},
        {"later", [](CDeskProgram &desk) { desk.TerminateWithScreen(500); }},
        {"alone", [](CDeskProgram &desk) { desk.LoseScreen(); }}};
    for (const auto &[when, end] : ends) {
        SCOPED_TRACE(when);
        // Each end gets a program of its own. A rescued file from the turn before would push the
        // next one to another name.
        CDeskProgram desk;
        desk.WriteFadingShow("Evening.ol3");
        desk.StartDesk({"Evening.ol3"}, kTitle);
        desk.Patch("RGB", 4);  // an open dialog holds them
        end(desk);
        ShowBuilder rescued;
        ASSERT_TRUE(rescued.show.LoadFromFile(desk.Home() + "/Evening~.ol3").ok);
        EXPECT_EQ(rescued.show.Content().allFixturesGroup->fixtures.size(), 5);
    }
}

TEST(ClosingProgram, LosesNoTriggerOfAButtonThatIsEditedThoughTheScreenGoes) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    desk.Press("Add Trigger Button");
    desk.Press("CPageWnd/Trigger 1", 3);
    desk.Press("QMenu/Edit");
    desk.Press("CButtonProperties/Triggers :");
    desk.Press("CTriggerDlg/Shortcuts");
    desk.Display().Key("F7");
    // The press is handled after the key, so once it's done the dialog holds F7.
    desk.Press("CTriggerDlg/Shortcuts");  // the key has arrived
    desk.LoseScreen();
    ShowBuilder rescued;
    ASSERT_TRUE(rescued.show.LoadFromFile(desk.Home() + "/Evening~.ol3").ok);
    // Neither the trigger dialog nor the button's properties were confirmed, so the shortcut had
    // to come through both.
    EXPECT_EQ(rescued.Page().buttons.At(0)->triggers.shortCut, "F7");
}

TEST(ClosingProgram, LosesNoPresetOfAChannelThatIsEditedThoughTheScreenGoes) {
    CDeskProgram desk;
    desk.StartDesk();
    desk.Press("CCustomToolBar/Add");
    desk.Press("CAddFixturesDlg/Profile");
    desk.Press("CChannelsList/Gobo wheel");
    desk.Press("CChannelsPanel/Add");
    QThread::msleep(500);  // a new card takes no press for so long
    desk.Press("CProfileChannelsWnd/Gobo wheel/Edit");
    desk.Press("CPresetsList[0,0]");
    desk.Press("CEditChannelDlg/Add");
    desk.LoseScreen();
    CProfile rescued;
    // The profile was never saved and has no file to lie beside, so it's expected under the name
    // Untitled among the profiles.
    ASSERT_TRUE(rescued.Load(desk.Folder() + "/Profiles/Untitled.op1", kMapperProfiles));
    EXPECT_EQ(rescued.GetChannel(0)->presets.Count(), 1);
}

TEST(ClosingProgram, LeavesNoFileBehindWhenAShowWasOnlyPlayed) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    desk.Press("CPageWnd/Red");
    EXPECT_EQ(desk.Terminate(), 0);
    // The pattern would also find Evening~.ol3, so this proves that playing alone doesn't count as
    // a change.
    EXPECT_EQ(QDir(desk.Home()).entryList({"*.ol3"}), QStringList("Evening.ol3"));
}

TEST(ClosingProgram, EndsInOrderWhileItSearchesInterfaces) {
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.wizard.showStartPage = options.wizard.useEthernet = true;
        options.localAddresses.devices = desk.Address();
    });
    desk.StartDesk({}, "^Tarvik");
    // Return starts the search, and the request to close follows in the same call, before the
    // search can be over.
    desk.Display().Tool({"key", "Return", "alt+F4"});
    EXPECT_EQ(desk.Close(), 0);

    desk.StartDesk({}, "^Tarvik");
    // The same state once more, but now the system ends the program.
    desk.Display().Tool({"key", "Return"});
    EXPECT_EQ(desk.Terminate(), 0);
}

TEST(ClosingProgram, WindowsComeBackWhereTheyWere) {
    CDeskProgram desk;
    desk.Display().slip = {};  // the window manager takes the least move for a drag
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, kTitle);
    const auto restore = [&desk] {
        constexpr QPoint kTitleBar(900, -11);  // above the window's own area
        desk.Display().DoubleClick(desk.Find("Tarvik").topLeft() + kTitleBar);
    };
    const QRect full = WindowPlace(desk);
    restore();
    const QString window = QString::number(desk.WaitForWindow(kTitle));
    // The call returns only when the window has its new size, so the place read below is the final
    // one.
    desk.Display().Tool({"windowsize", "--sync", window, "1100", "700"});
    desk.Display().Tool({"windowmove", "--sync", window, "210", "120"});
    const QRect place = WindowPlace(desk);
    // If the double click hadn't restored the window, both places would be the same and the checks
    // below would say nothing.
    ASSERT_NE(place.size(), full.size());
    ASSERT_EQ(desk.Close(), 0);

    desk.StartDesk({}, kTitle);
    EXPECT_EQ(WindowPlace(desk), full) << "it starts over the whole screen";
    restore();
    // The window manager needs a moment to restore the window, so the place is asked for
    // repeatedly.
    EXPECT_TRUE(Until([&] { return WindowPlace(desk) == place; }));
    EXPECT_EQ(desk.Close(), 0);
}

TEST(ClosingProgram, AfterAPowerCutItStartsAsItWas) {
    CDeskProgram desk;
    desk.WriteFadingShow("Evening.ol3");
    desk.WriteFadingShow("Matinee.ol3");
    desk.StartDesk({"Matinee.ol3"}, "Matinee");
    desk.Display().Tool({"getactivewindow", "windowminimize", "--sync"});
    // The second start ends with 0 at once, and the desk that is already running opens the show.
    ASSERT_EQ(desk.StartAgain({"Evening.ol3"}), 0);
    ASSERT_NE(desk.WaitForWindow(kTitle), 0u) << "it comes to the front";
    const auto stored = [&desk] {
        // The options are read from disk on each call, as only what is stored there outlives a
        // kill.
        COptionsStore options(desk.Folder());
        options.Load();
        return options.lastShow;
    };
    // A killed program can't store anything, so the last show has to be on disk while it still
    // runs. Without this wait the kill could come too early.
    ASSERT_TRUE(Until([&] { return stored().path.endsWith("Evening.ol3"); }));
    desk.Kill();
    EXPECT_EQ(stored().recent.size(), 2);
    // No file is given, so the title shows that the stored last show was opened: Evening, not
    // Matinee.
    desk.StartDesk({}, kTitle);
    EXPECT_EQ(desk.Close(), 0);
}
