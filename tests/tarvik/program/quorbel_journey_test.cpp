/*
 * Runs the desk together with two remote programs, Sorvane and Quorbel, and follows each tap to
 * the DMX levels and back to what the other remote shows. FillShow gives the scenes distinct
 * levels, so a channel tells which of them plays. The first test puts all three programs on one
 * computer and counts on every tap; the second walks through the panel's scenes, trigger button,
 * sliders, black-out and colour wheel.
 */
#include "tests/harness/wire.h"
#include "tests/quorbel/program/quorbel_program.h"
#include "tests/sorvane/program/sorvane_program.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

constexpr int kDimmer = 0, kBlue = 4, kHouse = 8, kChase = 16;

/// "Warm" gives way to "Cold". A trigger button starts the house light, which chases slowly.
void FillShow(ShowBuilder &desk) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgbw, 0, kDimmer);
    CFixture &house = desk.AddFixture(GenericProfile::Rgb, 0, kHouse);
    CFixture &chase = desk.AddFixture(GenericProfile::Rgb, 0, kChase);
    CScene &warm = desk.AddScene("Warm"), &cold = desk.AddScene("Cold"), &light = desk.AddScene("House light");
    desk.AddStep(warm, 0, 1000, {{par, {200, 0, 0, 0, 1, 0}}});
    desk.AddStep(cold, 0, 1000, {{par, {100, 0, 0, 0, 1, 0}}});
    // The house light has 50 in both steps, so its channel tells whether the scene is on,
    // whichever step plays. The chase is 0 in the first and 255 in the second, which is far off at
    // normal speed.
    desk.AddStep(light, 0, 20000, {{house, {50, 0, 0}}, {chase, {0, 0, 0}}});
    desk.AddStep(light, 0, 400000, {{house, {50, 0, 0}}, {chase, {255, 0, 0}}});
    warm.triggers[CScene::StartTrigger].SetShortCut("F5");
    // Starting "Cold" ends the others, so "Warm" goes off without a tap of its own.
    cold.release = Release::All;
    CPage &page = *desk.show.Content().currentPage;
    CTriggerButtonData &button = page.AddTriggerButton("Doors open");
    button.mode = CTriggerButtonData::OnOff;
    // The 2 is the index of "House light", the third scene added.
    button.scenes.push_back({0, 2, &page, &light, true});
}

}  // namespace

TEST(QuorbelWithTheDesk, LosesNoTapWhereAllRunOnOneComputer) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    CSorvaneProgram sorvane;
    CQuorbelProgram panel;
    sorvane.MoveTo(desk);
    panel.MoveTo(desk);
    sorvane.StartSorvane();
    panel.StartPanel();
    // The second round repeats the taps with Sorvane started last instead of first.
    for (const bool isLast : {false, true}) {
        ASSERT_TRUE(sorvane.Shows("Warm", false) && panel.Shows("House light", false));
        // Odd taps switch on and even ones off: tap 1 gives 200 and 50, tap 2 gives 0 and 0. A
        // lost tap would turn this round and fail at once. Ten taps leave both scenes off, as the
        // next round expects.
        for (int tap = 1; tap <= 10; ++tap) {
            sorvane.Press("Warm");
            panel.Press("House light");
            ASSERT_TRUE(wire.WaitForLevel(kDimmer, tap % 2 == 0 ? 0 : 200, 5000)) << tap;
            ASSERT_TRUE(wire.WaitForLevel(kHouse, tap % 2 == 0 ? 0 : 50, 5000)) << tap;
        }
        if (!isLast) {  // now it comes after the panel
            EXPECT_EQ(sorvane.Close(), 0);
            sorvane.StartSorvane();
        }
    }
    EXPECT_EQ(panel.Close(), 0);
    EXPECT_EQ(sorvane.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);
}

TEST(QuorbelWithTheDesk, PlaysItBesideSorvane) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(kDimmer, 0)) << desk.Output().toStdString();
    // "Warm" is already playing when the remotes join, so they have to learn its state from the
    // desk.
    desk.Display().Key("F5");
    ASSERT_TRUE(wire.WaitForLevel(kDimmer, 200));
    CSorvaneProgram sorvane;
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows("Warm", true));

    CQuorbelProgram panel;
    panel.StartPanel();
    ASSERT_TRUE(panel.Shows("Warm", true));
    panel.Press("Cold");
    ASSERT_TRUE(wire.WaitForLevel(kDimmer, 100)) << panel.SavedPicture();
    EXPECT_EQ(wire.History(kDimmer), (std::vector<quint8>{0, 200, 100})) << "connecting changes nothing";
    EXPECT_TRUE(panel.Shows("Warm", false));
    EXPECT_TRUE(sorvane.Shows("Cold", true));
    sorvane.Press("Warm");
    EXPECT_TRUE(panel.Shows("Warm", true));

    panel.Press("Doors open");
    EXPECT_TRUE(wire.WaitForLevel(kHouse, 50));
    // At full speed the second step of the chase comes within the time of the wait.
    panel.PressAt("speed/CWideSlider", panel.kTop);
    EXPECT_TRUE(wire.WaitForLevel(kChase, 255));
    // The first press darkens the house light, the second brings its 50 back.
    for (const quint8 level : {0, 50}) {
        panel.Press("Blackout");
        EXPECT_TRUE(wire.WaitForLevel(kHouse, level));
    }
    panel.Display().Click(panel.PointIn("CColorWheelCtrl", 0.2, 0.8));
    EXPECT_TRUE(wire.WaitForLevel(kBlue, 255));
    panel.PressAt("dimmer/CWideSlider", panel.kBottom);
    EXPECT_TRUE(wire.WaitForLevel(kDimmer, 0));
    EXPECT_EQ(panel.Close(), 0);
    EXPECT_EQ(sorvane.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);
}
