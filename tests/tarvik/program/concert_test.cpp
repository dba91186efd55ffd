/*
 * Plays two shows on the running desk by keys and mouse and judges it by the Art-Net levels that a
 * wire records. Each test writes settings and a show before the start that reads them, and records
 * once a first level has come. One presses random keys and compares the light with what its
 * operator remembers; rules between neighbouring frames are checked over the whole record at the
 * end. The other goes through a fixed order of fades, edits and releases and looks at the range of
 * a level while they happen.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

#include "tests/harness/operator.h"
#include "tests/harness/wire.h"
#include "tests/tarvik/program/desk_program.h"

namespace {

constexpr quint8 kLight = 200;
constexpr int kStepsOfChase = 8;
const QString kKeys = "asdfgh";  // each switches a scene; their channels lie ten apart
// The first channels of what plays beside them.
constexpr int kChase = 100, kFlash = 110, kOut = 120, kIn = 130, kFirstBlock = 140, kSecondBlock = 150;

// Each scene gets an RGB fixture of its own, so a level on the wire tells about one scene alone.
// The fade-in grows by 100 ms with each of kKeys: A is there at once, H after 500 ms. CheckStep
// relies on A being the one without a fade.
void FillShow(ShowBuilder &desk) {
    const auto add = [&desk](const QString &key, int address) -> CScene & {
        CScene &scene = desk.AddScene(key);
        desk.AddStep(scene, 0, 1000, {{desk.AddFixture(GenericProfile::Rgb, 0, address), {kLight, 0, 0}}});
        scene.triggers[CScene::StartTrigger].SetShortCut(key);
        return scene;
    };
    for (int i = 0; i < kKeys.size(); ++i) {
        add(kKeys.mid(i, 1).toUpper(), i * 10).fadeIn = i * 100;
    }
    CScene &chase = add("J", kChase);
    for (int step = 1; step < kStepsOfChase; ++step) {
        // Six key scenes came before the chase, so its fixture has index 6, the number of keys; a
        // fixture added earlier would break this. Steps 1 to 7 have levels 10 to 70 and step 0 has
        // kLight, so CheckChase can read the step from the level.
        desk.AddStep(chase, 0, 1000, {{*desk.show.Content().fixtures.At(kKeys.size()), {quint8(step * 10), 0, 0}}});
    }
    chase.beatMode = BeatMode::NextStep;
    add("K", kFlash).triggers[CScene::StartTrigger].autoRelease = true;
    CScene &out = add("X", kOut), &in = add("Y", kIn);
    out.inFadeOutList = out.checkedOut = in.inFadeInList = in.checkedIn = true;
    out.fadeOutId = in.fadeInId = 0;
    out.customFadeOut = in.customFadeIn = 1000;

    CTimeLineData timeLine;
    timeLine.length = 4000;
    timeLine.tracks.resize(1);
    for (const auto &[key, address, start] : {std::tuple("V", kFirstBlock, 0), {"W", kSecondBlock, 2000}}) {
        CTimeBlockData &block = timeLine.tracks[0].blocks.emplace_back();
        block.scene = &add(key, address);
        block.page = &desk.Page();
        block.start = start;
        block.length = 2000;
    }
    desk.show.Content().timeLineSet.timeLines = {timeLine};
}

void SetKeys(COptionsStore &options) {
    for (const auto &[command, key] : {std::pair(COptionsStore::BlackOut, "B"),
                                       {COptionsStore::CommonBlackOut, "N"},
                                       {COptionsStore::PlayFading, "P"},
                                       {COptionsStore::PlayTimeLine, "T"},
                                       {COptionsStore::StopTimeLine, "U"}}) {
        options.commandTriggers[command].SetShortCut(key);
    }
    options.beatTriggers.manual.SetShortCut("M");
    options.beat.enabled = true;
    options.beat.mode = CAppSettings::ManualBeats;
    options.beat.bpm = 120;
}

/// He knows which scenes he has switched on.
class CDeskOperator : public COperator {
public:
    CDeskOperator(CDisplay &keyboard, const CWire &theWire) : COperator(keyboard), wire(theWire) {}

    /// The end of the time line releases all scenes.
    void StopTimeLine() {
        display.Key("u");
        isOn = {};
    }
    bool SeesHisScenes() const {
        bool isRight = true;
        for (int i = 0; i < kKeys.size(); ++i) {
            // This has no short circuit, so one wrong scene doesn't keep the others from being
            // looked at.
            isRight &= wire.WaitForLevel(i * 10, isOn[size_t(i)] ? kLight : 0);
        }
        return isRight;
    }

private:
    // Notes the switch before the key is pressed, so each key handed out here has to be pressed
    // exactly once. Three presses of S leave its scene on, a fourth puts it off.
    QString Next() override {
        const int scene = Dice(kKeys.size());
        isOn[size_t(scene)] ^= true;
        return kKeys.mid(scene, 1);
    }

    const CWire &wire;
    std::array<bool, 6> isOn{};
};

/// What holds from one frame to the next, whatever is pressed.
void CheckStep(const CWire::Frame &before, const CWire::Frame &frame) {
    for (int i = 0; i < kKeys.size(); ++i) {
        const int was = before.Level(i * 10), is = frame.Level(i * 10);
        // A has no fade and knows 0 and kLight alone. The others may rise or go out at once, but
        // not sink part of the way: for H, 80 to 120 and 80 to 0 are right, 120 to 80 is not.
        EXPECT_TRUE(is == 0 || (i == 0 ? is == kLight : is >= was && is <= kLight))
            << kKeys[i].toLatin1() << " goes from " << was << " to " << is;
    }
    for (const int channel : {kFlash, kFirstBlock, kSecondBlock}) {
        const int is = frame.Level(channel);
        EXPECT_TRUE(is == 0 || is == kLight) << "channel " << channel << " has no fade, but " << is;
    }
    EXPECT_FALSE(frame.Level(kFirstBlock) && frame.Level(kSecondBlock)) << "one block ends where the next begins";
}

/// A beat takes the chase on by one step. After a moment in which the desk had no time, it catches up.
void CheckChase(const std::vector<CWire::Frame> &frames) {
    constexpr std::chrono::milliseconds shortestBeat(200), late(100);
    const auto step = [](int level) { return level == kLight ? 0 : level / 10; };
    auto changed = frames.front().time;
    for (size_t i = 1; i < frames.size(); ++i) {
        const int was = frames[i - 1].Level(kChase), is = frames[i].Level(kChase);
        if (was == is) {
            continue;
        }
        const auto passed = frames[i].time - std::exchange(changed, frames[i].time);
        // Adding the eight steps keeps the difference positive where the chase starts over: from
        // 70 to 10 is (1 - 7 + 8) % 8 = 2 steps. After 450 ms, (450 + 100) / 200 gives 2, so up to
        // 3 steps are accepted. Changes from or to 0 are left out, since a dark level tells no
        // step.
        const int steps = (step(is) - step(was) + kStepsOfChase) % kStepsOfChase;
        EXPECT_TRUE(is == 0 || was == 0 || steps <= 1 + (passed + late) / shortestBeat)
            << "from " << was << " to " << is << " in " << passed / std::chrono::milliseconds(1) << " ms";
    }
}

}  // namespace

TEST(Concert, EachPressCountsAndABlackOutHoldsWhateverElsePlays) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        SetKeys(options);
    });
    desk.WriteShow("Evening.ol3", FillShow);
    CWire wire;
    desk.StartDesk({"Evening.ol3"}, "Evening");
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << desk.Output().toStdString();
    wire.Record();
    CDeskOperator user(display, wire);

    for (int song = 0; song < COperator::Songs(); ++song) {
        SCOPED_TRACE(song);
        display.Key("t");
        display.Key("j");
        user.Press(10 + user.Dice(20));
        EXPECT_TRUE(user.SeesHisScenes());
        // K has autoRelease, so its scene is lit as long as the key is held, and the presses in
        // between must not end it.
        display.Tool({"keydown", "k"});
        EXPECT_TRUE(wire.WaitForLevel(kFlash, kLight));
        user.Press(3);
        display.Tool({"keyup", "k"});
        EXPECT_TRUE(wire.WaitForLevel(kFlash, 0));
        user.Hold();
        EXPECT_TRUE(user.SeesHisScenes());

        display.Key("x");
        EXPECT_TRUE(wire.WaitForLevel(kOut, kLight));
        display.Key("p");
        user.Press(8);
        user.Tap("m");
        EXPECT_TRUE(wire.WaitForLevel(kIn, kLight) && wire.WaitForLevel(kOut, 0));
        display.Key("y");
        EXPECT_TRUE(wire.WaitForLevel(kIn, 0));

        // The songs alternate between the two black outs, so it takes two songs to try both. The
        // same key lifts it again below.
        const QString blackOut = song % 2 ? "n" : "b";
        display.Key(blackOut);
        EXPECT_TRUE(wire.StaysDark([&] {
            user.Press(1 + user.Dice(10));
            // The second J of this song puts the chase out in the dark. What the user presses here
            // counts too, as SeesHisScenes finds once the light is back.
            display.Key("j");
            QThread::msleep(1000);
        }));
        display.Key(blackOut);
        EXPECT_TRUE(user.SeesHisScenes());
        user.StopTimeLine();
        EXPECT_TRUE(user.SeesHisScenes());
    }
    const std::vector<CWire::Frame> frames = wire.Recorded();
    CheckChase(frames);
    for (size_t i = 1; i < frames.size(); ++i) {
        CheckStep(frames[i - 1], frames[i]);
    }
    EXPECT_EQ(desk.Close(), 0);
}

namespace {

// Channels of the play.
constexpr int kChain = 0, kLongFade = 1, kBothCues = 2, kFirstCue = 3, kSecondCue = 4, kSong = 5, kBeside = 6,
              kNext = 7, kFlashing = 8, kHead = 20, kTilt = 22;
constexpr int kCueLevel = 90, kPanOfScene = 100, kTiltOfScene = 60;

void FillPlay(ShowBuilder &desk) {
    const std::vector<CFixture *> lamps = desk.AddFixtures(GenericProfile::Dimmer, 9);
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, kHead);
    const auto add = [&desk](const QString &name, const QString &key, const std::vector<FixtureLevels> &levels,
                             int wait = 1000) -> CScene & {
        CScene &scene = desk.AddScene(name);
        desk.AddStep(scene, 0, wait, levels);
        scene.triggers[CScene::StartTrigger].SetShortCut(key);
        return scene;
    };
    const auto lamp = [&lamps](int channel, int level) {
        return FixtureLevels{*lamps[size_t(channel)], {quint8(level)}};
    };

    // One key starts an even movement in ten steps, and the same one in a single step.
    CScene &chain = add("Chain", "C", {lamp(kChain, 0)}, 0), &fade = add("Fade", "C", {lamp(kLongFade, 0)}, 0);
    // Ten steps of 110 ms and 20 levels reach 200 after 1100 ms, as the single fade does; at 550
    // ms both should stand at 100.
    for (int i = 1; i <= 10; ++i) {
        desk.AddStep(chain, 110, 0, {lamp(kChain, 20 * i)});
    }
    desk.AddStep(fade, 1100, 0, {lamp(kLongFade, 200)});

    // The first fades into the second by time; back by hand, since it has no time then.
    CScene &first = add("First", "X", {lamp(kBothCues, kCueLevel), lamp(kFirstCue, kLight)});
    CScene &second = add("Second", "Y", {lamp(kBothCues, kCueLevel), lamp(kSecondCue, kLight)});
    // Both scenes stand in both lists, at the same place in each, so that the direction can be
    // turned round later.
    for (CScene *scene : {&first, &second}) {
        scene->inFadeOutList = scene->inFadeInList = true;
        scene->fadeOutId = scene->fadeInId = scene == &first ? 0 : 1;
    }
    first.checkedOut = second.checkedIn = true;
    first.customFadeOut = second.customFadeIn = 1500;

    add("Song", "S", {lamp(kSong, kLight), {head, {kPanOfScene, 0, kTiltOfScene, 0}}}).release = Release::All;
    add("Next", "", {lamp(kNext, kLight)});
    add("Beside", "", {lamp(kBeside, kLight)});
    add("Flashing", "F", {lamp(kFlashing, kLight)}).beatMode = BeatMode::Toggle;
    for (int i = 0; i < desk.Page().scenes.Count(); ++i) {
        desk.Page().scenes.At(i)->button.column = i % 3;
        desk.Page().scenes.At(i)->button.row = i / 3;
    }
    // Next is scene 5, at column 2 of row 1, and Beside is scene 6, at column 0 of row 2. After
    // the swap Beside lies right behind Song on the page, while Next still follows Song in the
    // list, so the two orders can be told apart.
    std::swap(desk.Page().scenes.At(5)->button.column, desk.Page().scenes.At(6)->button.column);
    std::swap(desk.Page().scenes.At(5)->button.row, desk.Page().scenes.At(6)->button.row);
}

/// The lowest and the highest level of a channel in the frames that come during the deeds.
std::pair<int, int> RangeDuring(const CWire &wire, int channel, const std::function<void()> &deeds) {
    const size_t before = wire.Recorded().size();
    deeds();
    const std::vector<CWire::Frame> frames = wire.Recorded();
    // It starts inside out, so the first frame sets both ends: a level of 90 gives (90, 90).
    // Without a frame it stays (255, 0), which equals no steady level.
    std::pair range(255, 0);
    for (size_t i = before; i < frames.size(); ++i) {
        const int level = frames[i].Level(channel);
        range = {std::min(range.first, level), std::max(range.second, level)};
    }
    return range;
}

}  // namespace

TEST(Concert, APlayGoesOnEvenlyByTimeAndByHandAndWhileItIsCorrected) {
    CDeskProgram desk;
    CDisplay &display = desk.Display();
    desk.Configure([&desk](COptionsStore &options) {
        options.dmxMode = CAppSettings::ArtNet;
        options.localAddresses.artNet = desk.Address();
        options.commandTriggers[COptionsStore::PlayFading].SetShortCut("P");
        options.commandTriggers[COptionsStore::CommonNext].SetShortCut("N");
        options.beat.enabled = true;
        options.beat.mode = CAppSettings::ManualBeats;
        options.beat.bpm = 60;
    });
    desk.WriteShow("Play.ol3", FillPlay);
    CWire wire;
    desk.StartDesk({"Play.ol3"}, "Play");
    ASSERT_TRUE(wire.WaitForLevel(0, 0)) << desk.Output().toStdString();
    wire.Record();

    display.Key("c");
    QTest::qWait(4000);
    display.Key("c");
    // The fade climbs about 2 levels in 11 ms, so even a short halt between the ten steps would
    // exceed the one level allowed.
    for (const CWire::Frame &frame : wire.Recorded()) {
        ASSERT_NEAR(frame.Level(kChain), frame.Level(kLongFade), 1);
    }

    display.Key("x");
    ASSERT_TRUE(wire.WaitForLevel(kFirstCue, kLight));
    const std::pair steady(kCueLevel, kCueLevel);
    EXPECT_EQ(RangeDuring(wire, kBothCues,
                          [&] {
                              display.Key("p");
                              EXPECT_TRUE(wire.WaitForLevel(kSecondCue, kLight) && wire.WaitForLevel(kFirstCue, 0));
                          }),
              steady);

    desk.Press("CVTabsWnd/Fade");
    desk.Press("Invert Selection");
    const QRect slider = desk.Find("CHWideSlider");
    const QPoint start = slider.topLeft() + QPoint(26, slider.height() / 2), middle = slider.center(),
                 end = QPoint(slider.right(), middle.y());
    EXPECT_EQ(RangeDuring(wire, kBothCues,
                          [&] {
                              display.Drag(start, middle);
                              // A fade that ran on by itself would show within this second. The
                              // level has to lie between 50 and 150 afterwards.
                              QTest::qWait(1000);
                              const int level = wire.Recorded().back().Level(kFirstCue);
                              EXPECT_NEAR(level, kLight / 2, kLight / 4) << "it stays where the hand has left it";
                              display.Drag(middle, end);
                              EXPECT_TRUE(wire.WaitForLevel(kFirstCue, kLight) && wire.WaitForLevel(kSecondCue, 0));
                          }),
              steady);
    desk.Press("Invert Selection");
    display.Drag(start, middle);
    EXPECT_TRUE(wire.WaitForLevel(kSecondCue, kLight) && wire.WaitForLevel(kFirstCue, 0)) << "it has times now";

    // A song that releases all finds a halted cross-fade, and the dark half of a scene that flashes on the beat.
    desk.Press("Invert Selection");
    display.Drag(start, middle);
    display.Key("f");
    // At 60 beats a minute each half lasts a second, so S comes while Flashing is on but dark. The
    // release has to reach it although it gives no light just then.
    ASSERT_TRUE(wire.WaitForLevel(kFlashing, kLight) && wire.WaitForLevel(kFlashing, 0));
    display.Key("s");
    ASSERT_TRUE(wire.WaitForLevel(kSong, kLight));
    // Counted once Song is lit; from here to the end of the record the two cues and Flashing must
    // be dark.
    const size_t song = wire.Recorded().size();
    const std::pair<int, int> lit(kLight, kLight);
    EXPECT_EQ(RangeDuring(wire, kSong,
                          [&] {
                              // Ctrl is let go before Stop, or that press would be a ctrl click
                              // too. Song has to keep its level while its editor opens, stops and
                              // closes.
                              display.Tool({"keydown", "ctrl"});
                              desk.Press("CPageWnd/Song");
                              display.Tool({"keyup", "ctrl"});
                              desk.Press("CSceneToolBar/Stop");
                              QTest::qWait(500);
                              desk.Press("CEditSceneWnd/Ok");
                              QTest::qWait(500);
                          }),
              lit);

    desk.Press("CFixturesView/9");
    desk.Press("CVTabsWnd/Presets");
    const QPoint field = desk.Find("CPanTiltGridCtrl").center();
    const auto [lowest, highest] = RangeDuring(wire, kHead, [&] {
        // Were the drag to start from the field's own middle, pan could jump away from 100. The
        // range catches such a jump even if it lasts for a single frame.
        display.Drag(field, field + QPoint(4, -4));
        EXPECT_TRUE(QTest::qWaitFor([&] { return wire.Recorded().back().Level(kHead) != kPanOfScene; }, 20000));
    });
    EXPECT_GE(lowest, kPanOfScene);
    EXPECT_LE(highest, kPanOfScene + 10) << "a nudge starts where the scene holds the head";
    EXPECT_NEAR(wire.Recorded().back().Level(kTilt), kTiltOfScene, 10);

    display.Key("n");
    EXPECT_TRUE(wire.WaitForLevel(kNext, kLight)) << "it follows the song in the list, wherever its button lies";
    EXPECT_TRUE(wire.WaitForLevel(kSong, 0));
    const std::vector<CWire::Frame> frames = wire.Recorded();
    for (const int released : {kFirstCue, kSecondCue, kFlashing}) {
        EXPECT_TRUE(std::all_of(frames.begin() + long(song), frames.end(), [released](const CWire::Frame &frame) {
            return frame.Level(released) == 0;
        })) << released;
    }
    EXPECT_EQ(desk.Close(), 0);
}
