/*
 * Runs the desk and a second program side by side on one test network and lets each of them work
 * the other's scenes. Light is judged by the levels that reach the CWire, the second program by
 * its buttons and pictures. The desk is then closed and started with another show while the second
 * program keeps running, so the last part works only if that program finds the desk again by
 * itself.
 */
#include "tests/harness/wire.h"
#include "tests/sorvane/program/sorvane_program.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

// NameOf(200) gives "Lumière {200": the accent and the unpaired brace have to survive the way
// between the programs.
QString NameOf(quint8 level) {
    return QString::fromUtf8("Lumi\u00e8re {%1").arg(level);
}

/// Each scene gives the first channel one of the levels; the second is also switched by F5.
std::function<void(ShowBuilder &)> ShowWith(const std::vector<quint8> &levels) {
    // The levels are copied into the function, so it may outlive the argument.
    return [levels](ShowBuilder &desk) {
        CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
        desk.AddFixture(GenericProfile::Rgb, 0, 8);
        for (const quint8 level : levels) {
            CScene &scene = desk.AddScene(NameOf(level));
            desk.AddStep(scene, 0, 1000, {{par, {level, 0, 1}}});  // a live colour takes the scene's channels alone
            // Needs at least two levels; F5 falls to 100 in the first show and to 20 in the
            // second.
            if (level == levels[1]) {
                scene.triggers[CScene::StartTrigger].SetShortCut("F5");
            }
        }
    };
}

}  // namespace

TEST(SorvaneWithTheDesk, PlaysItAndComesBackAfterItsRestart) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Evening.ol3", ShowWith({200, 100}));
    desk.WriteShow("Night.ol3", ShowWith({10, 20, 30}));
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << desk.Output().toStdString();

    CSorvaneProgram sorvane;
    sorvane.StartSorvane();
    ASSERT_TRUE(sorvane.Shows(NameOf(200), false));
    sorvane.Press(NameOf(200));
    EXPECT_TRUE(wire.WaitForLevel(0, 200));
    desk.Display().Key("F5");
    EXPECT_TRUE(sorvane.Shows(NameOf(100), true));

    sorvane.PressMenu("Colours and commands");
    // The scenes set channel 2 to 1 at most, so 255 can come only from the colour picked here.
    sorvane.Display().Click(sorvane.PointIn("CColorCircle", 0.3, 0.7));
    EXPECT_TRUE(wire.WaitForLevel(2, 255));
    const size_t before = wire.History(2).size();
    sorvane.DragToTheLeft("Brightness");
    EXPECT_GE(wire.History(2).size() - before, 40u) << "the light follows twenty times a second";
    sorvane.PressMenu("Channels");
    const QImage released = sorvane.PictureOf("#9");
    // Labels count from 1, the wire from 0: "#9" is channel 8, the first of the second fixture.
    sorvane.Press("#9");
    sorvane.Display().Click(sorvane.PointIn("Level", 0.5, 0));
    EXPECT_TRUE(wire.WaitForLevel(8, 255));
    sorvane.Press("OK");
    // A null picture would differ from a later one and let this pass for nothing.
    EXPECT_TRUE(Until([&] { return !released.isNull() && sorvane.PictureOf("#9") != released; }));
    desk.Display().Key("ctrl+l");
    EXPECT_TRUE(Until([&] { return sorvane.PictureOf("#9") == released; })) << sorvane.SavedPicture();
    sorvane.PressMenu("Scenes");

    EXPECT_EQ(desk.Close(), 0);
    desk.StartDesk({"Night.ol3"});
    ASSERT_TRUE(sorvane.Shows(NameOf(30), false));
    sorvane.Press(NameOf(30));
    EXPECT_TRUE(wire.WaitForLevel(0, 30));
    EXPECT_EQ(sorvane.Close(), 0);
    EXPECT_EQ(desk.Close(), 0);
}
