/*
 * Sends the desk what can start a scene from outside, namely keys, a second start with an
 * argument, DMX input, a remote and MIDI pads, and checks the light on the wire. FillShow gives
 * its two scenes neighbouring levels on one channel, so the level tells which of them plays. A
 * test waits for the effect of one input before it sends the next, since a scene that is still on
 * would hide what follows.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <atomic>
#include <thread>

#include "tests/standin/midi/controller.h"
#include "tests/tarvik/program/desk_program.h"
#include "tests/tarvik/program/remote.h"

namespace {

constexpr quint8 kRed = CDeskProgram::kRed;

/// A scene that is held by the key Q and a channel of the DMX input, and one that is switched by F5.
void FillShow(ShowBuilder &desk) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    for (const char *key : {"Q", "F5"}) {
        CScene &scene = desk.AddScene(key);
        // Q gives kRed and F5 gives kRed + 1.
        desk.AddStep(scene, 0, 1000, {{par, {quint8(key[0] == 'Q' ? kRed : kRed + 1), 0, 0}}});
        CTriggerSet &set = scene.triggers[CScene::StartTrigger];
        set.SetShortCut(key);
        // Q lights its scene only while held; F5 switches its scene on with one press and off with
        // the next.
        set.autoRelease = key[0] == 'Q';
        if (set.autoRelease) {
            set.dmxIn.kind = CDmxTrigger::Level;
            set.dmxIn.universe = 1;
            set.dmxIn.channel = 7;
        }
    }
}

}  // namespace

TEST(TriggersOfTheProgram, AllThatComesFromOutsideReachesTheWire) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.Configure([](COptionsStore &options) {
        options.artNetIn.enabled = true;
        options.artNetIn.portCount = 2;
    });
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(3, 0)) << desk.Output().toStdString();

    // Pressing and letting go are sent apart, so that the light can be checked while the key is
    // down.
    desk.Display().Tool({"keydown", "q"});
    EXPECT_TRUE(wire.WaitForLevel(3, kRed));
    desk.Display().Tool({"keyup", "q"});
    EXPECT_TRUE(wire.WaitForLevel(3, 0));

    EXPECT_EQ(desk.StartAgain({"-F5"}), 0);
    EXPECT_TRUE(wire.WaitForLevel(3, kRed + 1));
    // The scene was switched on by the argument of the second start and goes off by the key, so
    // both act on the same state.
    desk.Display().Key("F5");
    EXPECT_TRUE(wire.WaitForLevel(3, 0));

    CWire::Send(desk.Address(), 1, 7, 255);
    EXPECT_TRUE(wire.WaitForLevel(3, kRed));
    CWire::Send(desk.Address(), 1, 7, 0);
    EXPECT_TRUE(wire.WaitForLevel(3, 0));

    CRemote remote(desk.Address());
    // The level kRed shows that id 1 reaches the first scene, the one of the key Q.
    remote.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":true}})");
    EXPECT_TRUE(wire.WaitForLevel(3, kRed));
    remote.Say(R"({"typ":8,"content":{"id":1,"a":0,"s":false}})");
    EXPECT_TRUE(wire.WaitForLevel(3, 0));
    EXPECT_EQ(desk.Close(), 0);
}

TEST(TriggersOfTheProgram, AScenePlaysAsThePadAndTheMouseSayLast) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Pads.ol3", [](ShowBuilder &show) {
        CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 3);
        for (const quint8 i : {0, 1}) {
            CScene &scene = show.AddScene(i == 0 ? "First" : "Second");
            // The first scene lights channel 3 and the second channel 4, so the two can be told
            // apart.
            show.AddStep(scene, 0, 1000, {{par, {quint8(i == 0 ? kRed : 0), quint8(i == 1 ? kRed : 0), 0}}});
            scene.triggers[CScene::StartTrigger].midiIn = {0,     quint8(kFirstPad + i),   quint8(i == 0 ? 64 : 0), 127,
                                                           false, CMidiTrigger::Controller};
        }
    });
    const CMidiController controller;
    const CWire wire;
    controller.Start(desk, "Pads.ol3");
    ASSERT_TRUE(wire.WaitForLevel(3, 0));
    PlayWithPadsAndMouse(desk, controller, wire, "CPageWnd", 3, kRed);
    EXPECT_EQ(desk.Close(), 0);
}

TEST(TriggersOfTheProgram, ATriggerTaughtInRussianWorksInTheLatinLayoutToo) {
    CDeskProgram desk;
    desk.JoinNetwork();
    desk.WriteShow("Keys.ol3", [](ShowBuilder &show) {
        CFixture &par = show.AddFixture(GenericProfile::Rgb, 0, 3);
        CScene &scene = show.AddScene("Red");
        show.AddStep(scene, 0, 1000, {{par, {kRed, 0, 0}}});
        scene.triggers[CScene::StartTrigger].SetShortCut(QStringLiteral("ф"));
    });
    const CWire wire;
    CChild layouts;
    // Both layouts are loaded before the desk starts, with the Latin one first and therefore
    // active.
    layouts.start("setxkbmap", {"-display", desk.Display().Name(), "us,ru"});
    ASSERT_TRUE(layouts.waitForFinished());
    desk.StartDesk({"Keys.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(3, 0));
    // In the Russian layout the letter ф sits on the key that gives "a" in the Latin one, so this
    // is the same key as the one taught.
    desk.Display().Key("a");
    EXPECT_TRUE(wire.WaitForLevel(3, kRed));
    EXPECT_EQ(desk.Close(), 0);
}

TEST(TriggersOfTheProgram, AHeldKeyIsOnePressHoweverBusyTheMachine) {
    CDeskProgram desk;
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
    });
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"});
    ASSERT_TRUE(wire.WaitForLevel(3, 0)) << desk.Output().toStdString();

    std::atomic<bool> isBusy{true};
    std::vector<std::thread> loops;
    // One spinning thread per core takes the computing time from the desk; if the count is unknown
    // it is 0 and no load is made.
    for (unsigned core = 0; core < std::thread::hardware_concurrency(); ++core) {
        loops.emplace_back([&isBusy] {
            while (isBusy) {
            }
        });
    }
    // F5 switches a scene on and off in turn; the repeats begin after two thirds of a second.
    const int holds = std::max(qEnvironmentVariableIntValue("HOLDS"), 4);
    for (int hold = 1; hold <= holds; ++hold) {
        desk.Display().Tool({"keydown", "F5"});
        // Mustn't be a fatal assertion: leaving the test with threads that aren't joined would end
        // the whole process.
        EXPECT_TRUE(wire.WaitForLevel(3, quint8(hold % 2 == 1 ? kRed + 1 : 0))) << hold;
        // Long enough for almost a second of repeats, and a repeat taken for a press would switch
        // the scene again.
        std::this_thread::sleep_for(std::chrono::milliseconds(1600));
        desk.Display().Tool({"keyup", "F5"});
    }
    // Has to come before the joins, which would otherwise wait for loops that don't end.
    isBusy = false;
    for (std::thread &loop : loops) {
        loop.join();
    }
    // The initial 0 and one change per hold: four holds give five entries. A repeat that switched
    // the scene would add more, even if the last level came out right.
    EXPECT_EQ(wire.History(3).size(), size_t(holds) + 1);
    EXPECT_EQ(desk.Close(), 0);
}
