/*
 * Teaches a trigger button a scene, a password and the key F5 by mouse and keyboard, saves the
 * show, and starts the desk again. There the desk generates a script for the shortcut, which is
 * run from outside and has to wait for the password before the scene plays.
 */
#include <gtest/gtest.h>

#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"

TEST(TriggerButtonOfTheProgram, AScriptPlaysItsSceneOnceThePasswordIsTyped) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
    });
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, "Evening");

    desk.Press("Add Trigger Button");
    desk.Press("CPageWnd/Trigger 1", 3);
    desk.Press("QMenu/Edit");
    desk.Press("CButtonTargets/QTableView[0,0]");
    desk.Enter("CButtonProperties/Password :/QLineEdit", "sesame");
    desk.Press("CButtonProperties/Triggers :");
    desk.Press("CTriggerDlg/Shortcuts");
    display.Key("F5");
    desk.Press("CTriggerDlg/Ok");
    desk.Press("CEditTriggerWnd/Ok");
    display.Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);

    // Made after the first run, so its history holds levels of the second one only.
    CWire wire;
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    for (const char *control : {"QMenuBar/Options", "QMenu/Shortcuts", "Generate shortcuts", "QMessageBox/OK"}) {
        desk.Press(control);
    }
    desk.CloseDialog("^Shortcuts", "Escape");

    const auto type = [&](const char *password) {
        // One entry means that only the initial 0 has been sent. On the second call this also
        // proves that the wrong password played nothing.
        EXPECT_EQ(wire.History(0).size(), 1u);
        ASSERT_EQ(desk.Run("Shortcuts/F5.sh"), 0);
        ASSERT_NE(desk.WaitForWindow("^Lock", 20000), 0u);
        display.Type(password);
        desk.CloseDialog("^Lock", "Return");
    };
    type("barley");
    desk.CloseDialog("^Lock", "Return");  // says that it is wrong
    type("sesame");
    EXPECT_TRUE(wire.WaitForLevel(0, CDeskProgram::kRed));
    EXPECT_EQ(desk.Close(), 0);
}
