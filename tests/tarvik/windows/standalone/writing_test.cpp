#include <sys/resource.h>
#include <csignal>

#include <QFileDialog>
#include <QMessageBox>
#include <QProgressBar>
#include <QtEndian>

#include "tests/common/support/dialog_user.h"
#include "tests/tarvik/windows/standalone/stand_alone_desk.h"

namespace {

// The first argument of Block. For a step there follow the output and the scene, both counted from
// 1, and the step, counted from 0. Scene heads and triggers take 0 and the number of the scene.
enum Block { kOptions = 0x20, kSceneHead = 0x50, kTrigger = 0x60, kStep = 0x70, kModes = 0xE0 };

struct Writing : StandAloneDesk {
    QByteArray Live(int universe, int count) const {
        // Copies the levels, so a frame that a test keeps stays as it was while the show plays on.
        // The universe counts from 0.
        return QByteArray(reinterpret_cast<const char *>(desk.show.layers.outputLevels[size_t(universe)].data()),
                          count);
    }
    /// Two universes, 16-bit channels, and a head that hangs upside down.
    CScene &AddTour() {
        CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 130);
        CFixture &wash = desk.AddFixture(GenericProfile::Rgbw, 1, 500);
        desk.show.patch.SetInversion(head, true, false);
        CScene &scene = desk.AddScene("Tour");
        // The two numbers are fade and hold in milliseconds. One round lasts 1600 ms: 400 for the
        // first step, then 800 of fade and 400 of hold for the second.
        desk.AddStep(scene, 0, 400, {{par, {10, 20, 30}}, {head, {40, 1, 50, 2, 9}}, {wash, {255, 3, 1, 2, 3, 4}}});
        desk.AddStep(scene, 800, 400, {{par, {200, 0, 90}}, {head, {90, 7, 10, 8, 9}}, {wash, {80, 3, 9, 8, 7, 6}}});
        scene.memory = true;
        return scene;
    }
    QStringList Files() const { return QDir(card.path()).entryList(QDir::Files | QDir::Hidden); }
};

}  // namespace

TEST_F(Writing, StepsOnACardAreTheLevelsThatPlayLiveAndTheShowStaysAsItIs) {
    CScene &tour = AddTour();
    tour.fadeIn = 200;
    tour.loops = 300;
    tour.jumpMode = Jump::Target;
    tour.jumpTarget = &AddScene("Target", true);
    desk.desk.state.showPath = "/shows/Club.ol3";
    Open();
    ASSERT_EQ(WriteCard(), "");
    const ShowImage image = Image();
    ASSERT_EQ(image.scenes.size(), 2u);
    const ShowImage::Scene &stored = image.scenes[0];
    // Times are stored in ticks of 40 ms, so the fade-in of 200 ms becomes 5. Scenes are numbered
    // from 1, which makes the jump target 2.
    EXPECT_EQ(std::tuple(stored.name, stored.fadeIn, stored.loops, stored.jumpTarget), std::tuple("Tour", 5, 300, 2));
    EXPECT_EQ(image.channels, (std::array{150, 512}));
    EXPECT_EQ(std::pair(image.coarse[0][1], image.fine[0][1]), std::pair(133, 134));
    EXPECT_EQ(image.channelKinds[0].left(3).toHex(), "828384") << "without a dimmer its colours are dimmed";
    EXPECT_EQ(image.channelKinds[1].mid(500, 6).toHex(), "810002030408");

    // The image is already decoded, so this changes only the live playback: a scene fading in
    // would not yet show the full levels of its first step.
    tour.fadeIn = 0;
    desk.Start(tour);
    ASSERT_EQ(stored.steps.size(), 2u);
    // Both moments lie in the hold of a step. 8 ticks of 25 ms reach 200 ms, within the first 400.
    // 48 more reach 1400 ms, after the second step's fade ends at 1200 and before the round ends
    // at 1600.
    for (const auto &[step, ticks] : {std::pair(0, 8), std::pair(1, 48)}) {
        desk.Tick(25, ticks);
        EXPECT_EQ(stored.steps[size_t(step)].levels, (std::vector{Live(0, 150), Live(1, 512)})) << step;
    }
    // 800 ms and 400 ms in ticks of 40 ms.
    EXPECT_EQ(std::pair(stored.steps[1].fade, stored.steps[1].wait), std::pair(20, 10));
    // The copy of the show goes next to the image under a name with the date, while the show
    // itself must keep its own path.
    EXPECT_EQ(Files(),
              QStringList({"Club_backup_" + QDate::currentDate().toString("yyyy_MM_dd") + ".ol3", "sdcardshowv2.sdq"}));
    EXPECT_EQ(desk.desk.state.showPath, "/shows/Club.ol3");
    EXPECT_FALSE(desk.desk.state.showChanges.HasUnsaved());
}

TEST_F(Writing, FramesAreThoseThatPlayLiveAndAPlayingSceneDoesNotNotice) {
    CScene &tour = AddTour();
    desk.Start(tour);
    std::vector<std::vector<QByteArray>> live;
    // 40 frames of 40 ms are exactly one round of 1600 ms, and the ArtNet image holds one step for
    // each frame.
    for (int frame = 0; frame < 40; ++frame) {
        desk.Tick(40);
        live.push_back({Live(0, 512), Live(1, 512)});
    }
    // Leaves the scene in the middle of its course. Working out the frames must not move it, which
    // the comparison of its time shows after the write.
    desk.Tick(40, 15);
    const int time = tour.currentTime;
    Open();
    ASSERT_EQ(WriteCard(SaTarget::ArtNet), "");
    EXPECT_EQ(tour.currentTime, time);
    const ShowImage image = Image("artnetshowv2.sdq");
    ASSERT_EQ(image.scenes.at(0).steps.size(), live.size());
    for (size_t frame = 0; frame < live.size(); ++frame) {
        EXPECT_EQ(image.scenes[0].steps[frame].levels, live[frame]) << frame;
    }
}

TEST_F(Writing, EmptyAreasAreLeftOutAndASlaveGetsAllScenesOfItsMaster) {
    UseAreas();
    AddScene("A1", true, 0);
    AddScene("B outside", false, 1);
    AddScene("C1", true, 2).timeTrigger.button = 79;
    desk.show.Content().saDefaultScenes[2] = &AddScene("C2", true, 2);
    // The second area has no scene in the memory. Its channels 100 to 400 therefore fall to the
    // next area, which then reaches from 100 to 1023 and moves up to second place.
    desk.show.Content().saAreaBounds = {99, 400, 1023, 0, 0};
    Open();
    ASSERT_EQ(WriteCard(), "");
    ShowImage image = Image();
    EXPECT_EQ(image.areaChannels, (std::array<ShowImage::Range, 5>{{{0, 99}, {100, 1023}}}));
    EXPECT_EQ(image.areaSlots, (std::array<ShowImage::Range, 5>{{{1, 1}, {2, 3}}}));
    // Areas and scenes are numbered as they are written: the second area that is left starts with
    // scene 3, "C2". Button 79 counts from 0, so its entry is number 80, and it starts scene 2,
    // "C1".
    EXPECT_EQ(image.defaultScenes, (std::array{0, 3, 0, 0, 0}));
    EXPECT_EQ(image.buttons[1][80], 2);
    EXPECT_EQ(image.modes.left(8).toHex(), "000102030405ff00");

    Choose(Control<QComboBox>(ShowTab(kRolesTab)), "Slave");
    // The second write shows that the first one left the show as it was. For a slave the areas are
    // merged, so the button of "C1" is now found in the first table and still starts scene 2.
    for (int write = 0; write < 2; ++write) {
        ASSERT_EQ(WriteCard(), "");
        image = Image();
        EXPECT_EQ(std::tuple(image.slaveNumber, image.scenes.size(), image.buttons[0][80]), std::tuple(1, 3u, 2));
    }
}

TEST_F(Writing, ACardForAnInterfaceElsewhereIsWholeWhicheverOneIsHere) {
    UseAreas();
    AddScene("A", true, 0);
    AddScene("B", true, 1);
    // The same modes are expected as without any interface connected, so the abilities of the
    // connected one must not cut down the card.
    desk.show.Content().saAreaBounds = {99, 1023, 0, 0, 0};
    Connect({"MARVO-E 1024"});  // which takes no card
    Open();
    ASSERT_EQ(WriteCard(), "");
    EXPECT_EQ(Image().modes.left(8).toHex(), "000102030405ff00");
}

TEST_F(Writing, EachInterfaceGetsItsOwnPartAndPlaysOnAfterwards) {
    AddTour().timeTrigger.button = 3;
    AddScene("Second", true);
    Connect({"OLSA E PRO", "KELDA-E 1024", "MARVO-E 1024", "OLSA 512", "VNSA TRIG"});
    QWidget &window = Open();
    // The first interface gets both universes on its two outputs; each of the others plays only
    // the second universe on its first output.
    for (int row = 1; row < rack.Count(); ++row) {
        ChooseDevice(row);
        Choose(Beside<QComboBox>(window, "DMX Universe 1"), "U2");
    }
    ChooseDevice(0);
    Choose(Beside<QComboBox>(window, "In / Out Config"), "DMX 1 Out / DMX 2 Out");
    Choose(Beside<QComboBox>(window, "DMX Universe 2"), "U2");
    EXPECT_EQ(Control<QProgressBar>(window).value(), 1);
    ASSERT_EQ(Outcome([&](CSaWriter &) {
                  InDialog([&] { Button(window, "Save in Memory").click(); }, [](QDialog &box) { box.accept(); });
              }),
              "");

    // The second step of the tour: fade 0014 is 20 ticks, hold 000a is 10 ticks, then the levels
    // c8, 00, 5a are 200, 0, 90.
    EXPECT_EQ(Memory().Block(kStep, 1, 1, 1).left(7).toHex(), "0014000ac8005a");
    EXPECT_EQ(Memory().Block(kStep, 1, 1, 1).size(), 4 + 192);
    EXPECT_TRUE(Memory().Block(kSceneHead, 0, 2).contains("Second"));
    // Button 3 is stored as 4, since buttons count from 0 in the show and from 1 in the memory.
    EXPECT_EQ(Memory().Block(kTrigger, 0, 1)[1], char(4));
    EXPECT_EQ(Memory(1).Block(kOptions).mid(6, 2).toHex(), "1001") << "the first slave";
    for (int number = 0; number < rack.Count(); ++number) {
        // Four bytes of times precede the levels, and the wash sits at channel 500. Its first step
        // is 255, 3, 1, 2, 3, 4, found at output 2 of the first interface and at output 1 of the
        // others.
        EXPECT_EQ(Memory(number).Block(kStep, number == 0 ? 2 : 1, 1, 0).mid(4 + 500, 6).toHex(), "ff0301020304");
        EXPECT_EQ(rack.With(number, [](CWiredInterface &it) { return it.complaints.join(", "); }), "") << number;
    }
    EXPECT_EQ(desk.options.saModes[5], 5) << "an interface without areas hides that mode, and no more";

    dialog->reject();
    // Spoils the setting on the desk's side, so the text shown after reopening can only be right
    // if it came from the interface.
    Config().ioMode = 0;
    Open();
    EXPECT_EQ(Beside<QComboBox>(window, "In / Out Config").currentText(), "DMX 1 Out / DMX 2 Out") << "read back";
    const auto reset = [&](QMessageBox::StandardButton answer) {
        InDialog([&] { Button(window, "Reset memory").click(); },
                 [&](QDialog &box) {
                     // The cast to a reference throws if another kind of dialog appears, so the
                     // test can't go on with the wrong one.
                     auto &question = dynamic_cast<QMessageBox &>(box);
                     EXPECT_TRUE(question.text().contains("Device #1 : OLSA E PRO\nDevice #2 : KELDA-E 1024"));
                     question.button(answer)->click();
                 });
    };
    reset(QMessageBox::No);
    EXPECT_GT(Memory().BlockCount(), 0);
    EXPECT_EQ(Outcome([&](CSaWriter &) { reset(QMessageBox::Yes); }), "");
    EXPECT_EQ(Memory().BlockCount(), 0);
}

TEST_F(Writing, InterfacesPlayWhatTheDeskPlays) {
    CScene &tour = AddTour(), &quick = AddScene("Quick", true, 0, 0), &slow = AddScene("Slow", true, 0, 0);
    // Dimmer and speed of the scene have no place of their own in these checks: the stored levels
    // and times must already include them.
    tour.dimmer = 20;
    tour.speed = 30;
    // Each step lasts 50 ms, which is 1.25 ticks of 40 ms. Rounding each step by itself would give
    // 80 ticks for 80 steps; carrying the remainder on gives the 100 that are checked below.
    for (int i = 0; i < 80; ++i) {
        desk.AddStep(quick, 20, 30, {{par, {quint8(i), 1, 2}}});
        desk.AddStep(slow, 20, 30, {{par, {quint8(i), 1, 2}}});
    }
    slow.speed = 37;
    // A start by the calendar needs a clock in the interface, which is why the message names the
    // clocks as set.
    quick.timeTrigger.hasStart = true;
    quick.timeTrigger.startDate = QDate::currentDate().addDays(1);
    quick.timeTrigger.startTime = QTime(20, 0);
    Connect({"OLSA E PRO", "OLSA E PRO"});
    QWidget &window = Open();
    ChooseDevice(1);
    Choose(Beside<QComboBox>(window, "DMX Universe 1"), "U2");
    ASSERT_EQ(WriteMemory(), "");
    EXPECT_EQ(ReadBoxes(),
              "The show has been written to:\nDevice #1 : OLSA E PRO\nDevice #1 : Its clock was set.\n"
              "Device #2 : OLSA E PRO\nDevice #2 : Its clock was set.");
    const QDateTime clock = Memory().Clock(CInterfaceRack::NowUs() / 1000);
    // Building the value anew from date and time drops its time zone, so the clock is compared as
    // local time. A minute of difference is allowed.
    EXPECT_LE(std::abs(QDateTime(clock.date(), clock.time()).secsTo(QDateTime::currentDateTime())), 60);

    const auto ticksOf = [this](int scene, int steps) {
        int ticks = 0;
        for (int step = 0; step < steps; ++step) {
            const QByteArray times = Memory().Block(kStep, 1, scene, step).left(4);
            ticks += qFromBigEndian<quint16>(times.constData()) + qFromBigEndian<quint16>(times.constData() + 2);
        }
        return ticks;
    };
    EXPECT_EQ(ticksOf(2, 80), 100) << "4 s";
    // 4000 ms at three quarters of the speed are about 5333 ms, or 133 ticks.
    EXPECT_EQ(ticksOf(3, 80), 133) << "the same at three quarters of the speed";
    desk.Start(tour);
    int played = 0;
    // Plays until the time of the scene no longer grows, that is, until its round is over, and
    // counts the ticks on the way.
    for (int step = 0, before = -1; tour.currentTime > before; ++played) {
        before = tour.currentTime;
        desk.Tick(40);
        // Levels are compared only once the fade is over by more than one tick. During the fade
        // the desk plays values in between, while the memory holds the goal of the step.
        const bool isHeld = tour.timeInStep > tour.currentStep->fade + 40;
        step = tour.stepIndex;
        for (int number = 0; isHeld && number < rack.Count(); ++number) {
            const QByteArray levels = Memory(number).Block(kStep, 1, 1, step).mid(4);
            EXPECT_EQ(levels, Live(number, levels.size())) << step;
        }
    }
    EXPECT_NEAR(played, ticksOf(1, 2), 1);
}

TEST_F(Writing, ASlaveHoldsTheScenesOfAllAreasAndLampsThatNobodyPlaysAreNamed) {
    UseAreas();
    AddTour();
    AddScene("Bar", true, 1);
    Connect({"OLSA E PRO", "OLSA E PRO"});
    QWidget &window = Open();
    ChooseDevice(1);
    // With both interfaces on the first universe nobody plays the second one, where the wash is
    // patched, and each interface is named with it.
    Choose(Beside<QComboBox>(window, "DMX Universe 1"), "U1");
    EXPECT_EQ(WriteMemory(),
              "The show has been written to:\nDevice #1 : OLSA E PRO\nDevice #2 : OLSA E PRO\n\n"
              "Device #1 : DMX universes that it does not play: 2\n\n"
              "Device #2 : DMX universes that it does not play: 2");
    // The scenes are in different areas, yet the slave numbers them 1 and 2 just as its master
    // does.
    for (const int scene : {1, 2}) {
        EXPECT_EQ(Memory(1).Block(kStep, 1, scene, 0), Memory(0).Block(kStep, 1, scene, 0));
    }
}

TEST_F(Writing, TheConfigurationAloneLeavesTheScenesAndAsksBeforeItTouchesAnotherShow) {
    desk.show.Content().saDefaultScenes[0] = &AddScene("One", true);
    AddScene("Two", true);
    Connect({"OLSA 1024"});
    QWidget &window = Open();
    ASSERT_EQ(WriteMemory(), "");
    Button(ShowTab(kOptionsTab), "Turn off LED display after 4s").click();
    const auto write = [&] { Button(window, "Save in Memory").click(); };
    ASSERT_EQ(Outcome([&](CSaWriter &) {
                  InDialog(write, [](QDialog &box) {
                      Button(box, "Update SA Config").click();
                      box.accept();
                  });
              }),
              "");
    EXPECT_TRUE(ReadBoxes().contains("The settings have been updated in:\nDevice #1 : OLSA 1024"));
    // A single erasure comes from the full write before; updating the settings must not add
    // another. Byte 8 is the display option that was just switched on.
    EXPECT_EQ(std::tuple(Memory().erasures, Memory().Block(kOptions)[8]), std::tuple(1, char(1)));

    const QByteArray before = Memory().Block(kOptions);
    // 0002 is the number of scenes, 01 at byte 8 the display option, and 0001 at the end the scene
    // that starts by itself.
    EXPECT_EQ(before.mid(4, 7).toHex(), "00020000010001") << "two scenes, the first one by itself";
    Select(kMemory, 1);
    Button(window, "Up").click();
    EXPECT_EQ(Names(kMemory), "One");
    AddScene("Not inside", true);
    // Scenes are now waiting for the memory but not written to it. If the update counted them, or
    // numbered the starting scene anew, the settings would no longer match the steps inside.
    AddScene("Not inside either", true).standAloneIndex = 0;
    EXPECT_EQ(Outcome([](CSaWriter &writer) { writer.WriteDevices(false); }), "");
    EXPECT_EQ(Memory().Block(kOptions), before) << "what is inside plays on";

    dialog->ShowClosing();
    EXPECT_EQ(Outcome([&](CSaWriter &writer) {
                  writer.WriteDevices(false);
                  // The question comes only after WriteDevices has returned, so the action is
                  // empty and the timer waits for the box. It is closed without choosing a button,
                  // and nothing may be written then.
                  EXPECT_TRUE(BoxAfter([] {}).contains("OLSA 1024\n\nThe show inside"));
              }),
              "Device #1 : Nothing was written.");
    EXPECT_EQ(Memory().Block(kOptions), before);

    Choose(Beside<QComboBox>(ShowTab(kConfigTab), "Channels"), "0");
    InDialog(write, [](QDialog &box) {
        EXPECT_FALSE(Button(box, "Update SA Config").isEnabled() ||
                     Button(box, "Save on internal SD Card").isEnabled());
        box.reject();
    });
    EXPECT_EQ(BoxAfter([this] { Find<CSaWriteBar>().writer->WriteDevices(true); }), "No output channels selected.");
    EXPECT_EQ(WriteCard(), "Device #1 : No output channels on DMX Universe #1 !!!");
    // Not even a copy of the show may be left on the card by a write that was refused.
    EXPECT_EQ(Files(), QStringList());
}

TEST_F(Writing, TheWindowKnowsWhatAnInterfaceHoldsWhenItOpensAgainAndAfterAReset) {
    AddScene("One", true);
    desk.AddFixture(GenericProfile::Rgb, 1, 0);
    Connect({"OLSA 1024"});
    QWidget &window = Open();
    Choose(Beside<QComboBox>(window, "In / Out Config"), "DMX 1 Out / DMX 2 Out");
    Choose(Beside<QComboBox>(window, "DMX Universe 2"), "U2");
    ASSERT_EQ(WriteMemory(), "");
    const int count = Config().channelCounts[1];
    Choose(Beside<QComboBox>(window, "In / Out Config"), "DMX 1 Out / DMX 2 In");
    // The change to an input is left unwritten. After reopening, the mode and the channel count of
    // the second output must again be those that were written.
    QTest::keyClick(&window, Qt::Key_Escape);
    Open();
    EXPECT_EQ(std::pair(Config().ioMode, Config().channelCounts[1]), std::pair(1, count));

    const auto offersConfig = [&] {
        bool isOffered = false;
        InDialog([&] { Button(window, "Save in Memory").click(); },
                 [&](QDialog &box) {
                     isOffered = Button(box, "Update SA Config").isEnabled();
                     box.reject();
                 });
        return isOffered;
    };
    ASSERT_EQ(WriteMemory(), "");
    EXPECT_TRUE(offersConfig());
    ASSERT_EQ(Outcome([](CSaWriter &writer) { writer.ResetMemory(); }), "");
    EXPECT_FALSE(offersConfig()) << "it would tell of scenes that are gone";
}

TEST_F(Writing, AnInterfaceThatPlaysNothingIsLeftOutAndNamed) {
    AddScene("One", true);
    Connect({"OLSA 1024", "OLSA 1024"});  // nothing is patched in the universe of the second
    Open();
    EXPECT_EQ(WriteMemory(),
              "The show has been written to:\nDevice #1 : OLSA 1024\n\nDevice #2 : No output channels selected.");
    // The interface without channels isn't erased either, so it keeps what it held.
    EXPECT_EQ(std::pair(Memory(0).erasures, Memory(1).erasures), std::pair(1, 0));
    Choose(Beside<QComboBox>(ShowTab(kConfigTab), "Channels"), "0");
    EXPECT_EQ(BoxAfter([this] { Find<CSaWriteBar>().writer->WriteDevices(true); }),
              "Device #1 : No output channels selected.\nDevice #2 : No output channels selected.");
}

TEST_F(Writing, TheMemoryPlaysTheUniversesThatAreChosenForTheLevels) {
    AddScene("One", true);
    Connect({"OLSA 1024", "OLSA 1024"});
    // Set at the port itself, not in the window: the memory must follow the universe that the port
    // plays live. Both interfaces then hold the same step.
    devices.OpenList()[1]->ports[0].universe = 0;
    Open();
    WriteMemory();
    EXPECT_EQ(Memory(1).Block(kStep, 1, 1, 0), Memory(0).Block(kStep, 1, 1, 0));
    EXPECT_EQ(Memory(1).erasures, 1);
}

TEST_F(Writing, ASuccessSaysWhereTheShowIsNow) {
    AddScene("One", true);
    Connect({"OLSA 1024"});
    Open();
    const auto told = [] {
        QString text;
        for (QWidget *window : QApplication::topLevelWidgets()) {
            // Closed boxes can still be among the top-level widgets, so only visible ones count.
            // Closing each one keeps its text out of the next reading.
            if (auto *box = qobject_cast<QMessageBox *>(window); box && box->isVisible()) {
                text += box->text();
                box->close();
            }
        }
        return text;
    };
    ASSERT_EQ(WriteMemory(), "");
    EXPECT_EQ(told(), "The show has been written to:\nDevice #1 : OLSA 1024");
    ASSERT_EQ(WriteCard(), "");
    EXPECT_EQ(told(), "The show has been written to:\n" + card.filePath("sdcardshowv2.sdq"));
}

TEST_F(Writing, WhatDoesNotFitIsTold) {
    AddScene("Long", true, 0, 257);
    // 2,700,000 ms are 67,500 ticks of 40 ms, but two bytes hold 65,535 at most, which is a little
    // over 43 minutes.
    desk.AddStep(AddScene("Hours", true), 0, 2700000, {{par, {1, 2, 3}}});
    Connect({"MARVO-E 1024", "OLSA E PRO"});
    rack.With(1, [](CWiredInterface &it) { return it.memory.memoryBytes = 4000; });
    QWidget &window = Open();
    ChooseDevice(1);
    Choose(Beside<QComboBox>(window, "DMX Universe 1"), "U1");
    EXPECT_EQ(Control<QProgressBar>(window).value(), 100);
    EXPECT_EQ(WriteMemory(),
              "The show has been written to:\nDevice #1 : MARVO-E 1024\n\n"
              "Not enough memory to write the entire show in Device #2...\n\n"
              "Device #1 : 'Long' : The number of steps per scene is limited to 256 steps for this interface\n\n"
              "Device #1 : 'Hours' : Its steps last 43 min at most.");
    // The size is checked before anything is erased, so the interface that is too small keeps its
    // old show.
    EXPECT_EQ(Memory(1).erasures, 0);

    Choose(Beside<QComboBox>(window, "ArtNet"), "U3");
    EXPECT_EQ(WriteCard(SaTarget::ArtNet), "Device #2 : The last ArtNet universe lies before the first one.");
    Choose(Beside<QComboBox>(window, "ArtNet"), "U1");
    Choose(Beside<QComboBox>(window, "ArtNet", 1), "U10");
    EXPECT_EQ(Outcome([&](CSaWriter &) {
                  Find<CSaWriteBar>().writeToFolder(card.path(), SaTarget::ArtNet);
                  // Writing goes on after writeToFolder has returned, so the progress window can
                  // be cancelled at once. No unfinished file may stay in the folder.
                  Button(Find<CSaProgressDlg>(), "Cancel").click();
              }),
              "Writing was cancelled.");
    EXPECT_EQ(Files(), QStringList());

    // Together with "Hours" these are 17 scenes of 67,500 frames. With 8 universes of 512 channels
    // that comes to about 4.7 GB of levels.
    for (int i = 0; i < 16; ++i) {
        desk.AddStep(AddScene("More hours", true), 0, 2700000, {{par, {1, 2, 3}}});
    }
    EXPECT_TRUE(WriteCard(SaTarget::ArtNet).contains("too large"));
    Select(kMemory, 0);
    InDialog([&] { Button(window, "Clear").click(); }, Press(QMessageBox::Yes));
    Select(kOutside, 0);
    EXPECT_TRUE(BoxAfter([&] { Button(window, "Down").click(); }).contains("256 steps"));
    // U1 to U10 are ten universes, of which the image takes eight. The write still succeeds, and
    // the rest is told to the user.
    EXPECT_TRUE(WriteCard(SaTarget::ArtNet).endsWith("\n\nOnly the first 8 universes were written."));
    EXPECT_EQ(Image("artnetshowv2.sdq").universeCount, 8);
}

TEST_F(Writing, WhatAnInterfaceCannotHoldTakesTheNearestAndIsTold) {
    CScene &scene = AddScene("A", true);
    scene.loops = 300;
    scene.jumpMode = Jump::Target;
    scene.jumpTarget = &AddScene("Outside");
    scene.timeTrigger.hasStart = scene.timeTrigger.hasEnd = true;
    scene.timeTrigger.startDate = QDate::currentDate();
    scene.timeTrigger.endDate = QDate(2040, 1, 1);
    scene.timeTrigger.startTime = scene.timeTrigger.endTime = QTime(20, 0);
    // Two models with different limits get the same scene, so the messages differ: only the second
    // one cuts the 300 loops and can't hold the start date, while both lose the jump to a scene
    // outside the memory.
    Connect({"KELDA-E 1024", "OLSA 512"});
    QWidget &window = Open();
    ChooseDevice(1);
    Choose(Beside<QComboBox>(window, "DMX Universe 1"), "U1");
    EXPECT_EQ(WriteMemory(),
              "The show has been written to:\nDevice #1 : KELDA-E 1024\nDevice #1 : Its clock was set.\n"
              "Device #2 : OLSA 512\n\n"
              "Device #1 : 'A' : Its next scene isn't in the memory.\n\n"
              "Device #1 : 'A' : The calendar of this interface can't hold its end date.\n\n"
              "Device #2 : 'A' : It plays 255 loops at most.\n\n"
              "Device #2 : 'A' : Its next scene isn't in the memory.\n\n"
              "Device #2 : 'A' : The calendar of this interface can't hold its start date.\n\n"
              "Device #2 : Its clock could not be set.");
    EXPECT_EQ(Memory().Block(kTrigger, 0, 1).mid(9, 2).toHex(), "fb1e") << "the last day of 2035";
    EXPECT_EQ(Memory(1).Block(kSceneHead, 0, 1).left(5).toHex(), "010000ff00") << "255 loops";
}

TEST_F(Writing, ACardThatIsGoneOrFullIsToldAndKeepsItsOldShow) {
    AddScene("First", true);
    Open();
    EXPECT_TRUE(WriteCard(SaTarget::Card, card.filePath("pulled")).contains("!! Error while writing SD file !!"));
    ASSERT_EQ(WriteCard(), "");

    AddScene("Second", true);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // Only the soft limit is lowered to 30,000 bytes, so it can be raised again afterwards. It
    // makes a write fail in the middle, as on a full card.
    const rlimit full{30000, before.rlim_max};
    // Going over the limit raises this signal, which would end the whole process. When it is
    // ignored, the write just returns an error.
    signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const QString told = WriteCard();
    // The limit holds for the whole process, so it is lifted before anything else is checked.
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_TRUE(told.contains("!! Error while writing SD file !!"));
    // The image still has one scene, the one from the write before "Second" was added.
    EXPECT_EQ(Image().scenes.size(), 1u);
    EXPECT_EQ(Files().size(), 2);
}

TEST_F(Writing, TheCardInAnInterfaceGetsItsImageOrTheUserHearsWhyNot) {
    AddScene("Inside", true);
    Connect({"KELDA-E 1024"});
    QWidget &window = Open();
    ASSERT_EQ(Outcome([&](CSaWriter &) {
                  InDialog([&] { Button(window, "Save in Memory").click(); },
                           [](QDialog &box) {
                               QAbstractButton &choice = Button(box, "Save on internal SD Card");
                               // The choice may become available only after the box has opened, so
                               // it is waited for before the click.
                               EXPECT_TRUE(Soon([&] { return choice.isEnabled(); }));
                               choice.click();
                               box.accept();
                           });
              }),
              "");
    const ShowImage image = ShowImage::Read(Memory().card, false, 2020);
    EXPECT_EQ(image.fault, "");
    // The first step that AddScene makes has the levels 1, 0, 255.
    EXPECT_EQ(image.scenes.at(0).steps.at(0).levels.at(0).left(3).toHex(), "0100ff");

    const auto write = [](CSaWriter &writer) { writer.WriteInternalCards(); };
    // The card is too small for the image, and that shows only during the write, after the old
    // show is gone. The message has to say so.
    rack.With(0, [](CWiredInterface &it) { return it.memory.cardBytes = 2000; });
    EXPECT_EQ(Outcome(write),
              "Device #1 : !! Error while writing SD file !!\n"
              "The old show is erased, and the new one is incomplete. Write it again.");
    rack.With(0, [](CWiredInterface &it) { return it.memory.hasCard = false; });
    EXPECT_EQ(Outcome(write), "Device #1 : No SD card.");
}

TEST_F(Writing, APulledCableIsNoSuccessWhileTheOthersKeepTheirLevels) {
    // 4000 steps over a cable with a delay of 20 ms keep the write busy long enough to be
    // interrupted halfway.
    AddScene("Long", true, 0, 4000);
    Connect({"OLSA E PRO", "OLSA E PRO"});
    QWidget &window = Open();
    ChooseDevice(1);
    Choose(Beside<QComboBox>(window, "DMX Universe 1"), "U1");
    CableFaults slow, pulled;
    slow.delayMs = 20;
    pulled.isDead = true;
    rack.SetFaults(0, slow);
    EXPECT_EQ(Outcome([&](CSaWriter &writer) {
                  writer.WriteDevices(true);
                  auto &label = *Find<CSaProgressDlg>().findChild<QLabel *>("message");
                  EXPECT_TRUE(Soon([&] { return label.text().startsWith("Writing Scene 'Long' in Device #1\n"); }));
                  // While the first interface is being written, the second one must not be paused,
                  // so its lamps keep their levels.
                  EXPECT_EQ(int(devices.OpenList()[1]->pauses), 0);
                  Find<CSaProgressDlg>().reject();
                  // The cable goes dead after the user has asked to stop. The broken write must
                  // still be told as an error, and the second interface stays untouched.
                  rack.SetFaults(0, pulled);
              }),
              "Device #1 : !! Error while writing memory !!\n"
              "The old show is erased, and the new one is incomplete. Write it again.\n\n"
              "Device #2 : Nothing was written.");
    EXPECT_TRUE(Soon([&] { return Find<QListWidget>().item(0)->text() == "Device #1 : Disconnected"; }));
    EXPECT_EQ(Outcome([](CSaWriter &writer) { writer.ResetMemory(); }), "Device #1 : Disconnected");
    // The failed write never reached this interface, so its only erasure comes from the reset,
    // which went on although the first one was disconnected.
    EXPECT_EQ(Memory(1).erasures, 1);
}
