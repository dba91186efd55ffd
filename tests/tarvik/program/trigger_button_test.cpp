#include <gtest/gtest.h>

#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/wire.h"

namespace {

// In the maximised desk.
constexpr QPoint kAddTrigger{195, 60}, kSecondButton = CDeskProgram::kFirstButton + QPoint(140, 0);
constexpr QPoint kTriggers{1000, 132}, kPassword{1000, 229}, kFirstScene{742, 395}, kOptionsMenu{165, 28};
// In their dialogs.
constexpr QPoint kKeysTab{41, 15}, kAcceptTriggers{456, 555}, kGenerate{780, 478};

void ChooseInMenu(CDisplay &display, int entry) {
    for (int i = 0; i <= entry; ++i) {
        display.Key("Down");
    }
    display.Key("Return");
}

}  // namespace

TEST(TriggerButtonOfTheProgram, AScriptPlaysItsSceneOnceThePasswordIsTyped) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
    });
    desk.WriteFadingShow("Evening.ol3");
    desk.StartDesk({"Evening.ol3"}, "Evening");

    display.Click(kAddTrigger);
    display.Click(kSecondButton, 3);
    ChooseInMenu(display, 0);
    display.Click(kFirstScene);
    display.Click(kPassword);
    display.Type("sesame");
    display.Click(kTriggers);
    desk.ClickIn("^Triggers", kKeysTab);
    display.Key("F5");
    desk.ClickIn("^Triggers", kAcceptTriggers);
    desk.WaitForWindow("Evening");
    display.Click(kPassword);
    display.Key("Return");
    display.Key("ctrl+s");
    ASSERT_EQ(desk.Close(), 0);

    CWire wire;
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire.WaitForLevel(0, 0));
    display.Click(kOptionsMenu);
    ChooseInMenu(display, 1);
    desk.ClickIn("^Shortcuts", kGenerate);
    desk.CloseDialog("^Warning", "Return");
    desk.CloseDialog("^Shortcuts", "Escape");

    const auto type = [&](const char *password) {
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
