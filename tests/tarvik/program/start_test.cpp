/*
 * Checks how the desk starts and ends: with a show as argument, beside a desk that already runs,
 * and from the wizard. Closing has to give exit code 0 in each case.
 */
#include <gtest/gtest.h>

#include <QFile>

#include "tests/tarvik/program/desk_program.h"

TEST(Program, RemembersTheShowThatItWasStartedWith) {
    CDeskProgram desk;
    const QString show = desk.Home() + "/Evening.ol3";
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"});
    EXPECT_EQ(desk.Close(), 0);
    // Configure serves for reading here: the path was stored by the run that has just ended.
    desk.Configure([&show](COptionsStore &options) { EXPECT_EQ(options.lastShow.path, show); });

    QFile::remove(show);
    desk.StartDesk();  // one that is gone doesn't keep the desk from starting
    EXPECT_EQ(desk.Close(), 0);
}

TEST(Program, ASecondStartHandsOverItsArgumentAndEnds) {
    CDeskProgram desk;
    desk.StartDesk();
    // The 0 is the exit code of the second process; the first one keeps running.
    EXPECT_EQ(desk.StartAgain({"-F5"}), 0);
    EXPECT_EQ(desk.StartAgain({}), 0);
    EXPECT_TRUE(desk.Runs());
    EXPECT_EQ(desk.Close(), 0);
}

TEST(Program, TheWizardLeadsToTheDeskOrOut) {
    CProgramUnderTest desk("Tarvik");
    // Wizard and desk both match "^Tarvik", so the width tells them apart.
    const auto isWizard = [&desk](qulonglong window) {
        return desk.Display().Tool({"getwindowgeometry", "--shell", QString::number(window)}).contains("WIDTH=720");
    };
    desk.Start();
    ASSERT_TRUE(isWizard(desk.WaitForWindow("^Tarvik")));
    desk.Display().Key("Escape");
    EXPECT_EQ(desk.Close(), 0);

    desk.Start();
    desk.WaitForWindow("^Tarvik");
    desk.Display().Key("Return");
    EXPECT_TRUE(Until([&] {
        // Looked up anew each time, since the wizard's window gives way to another.
        const qulonglong window = desk.WaitForWindow("^Tarvik");
        return window != 0 && !isWizard(window);
    }));
    EXPECT_EQ(desk.Close(), 0);
}
