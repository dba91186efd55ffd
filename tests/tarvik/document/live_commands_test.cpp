#include "tarvik/document/live_commands.h"

#include <gtest/gtest.h>

#include "tarvik/document/show.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct LiveTest : testing::Test {
    LiveTest() {
        desk.AddStep(playing, 0, 1000);
        desk.Page(1).AddEntry(playing);
    }

    ShowBuilder desk;
    CScene &playing = desk.AddScene("Playing", 1);
    CScene &idle = desk.AddScene("Idle");
    CLiveCommands &live = desk.show.live;
};

}  // namespace

TEST_F(LiveTest, CommandsReachThePlayingScenesAlone) {
    live.SetSpeed(70);
    live.SetDimmer(20);
    live.SetPhasing(30);
    live.SetPause(true);
    EXPECT_EQ(playing.speed, 70);
    EXPECT_EQ(playing.dimmer, 20);
    EXPECT_EQ(playing.phasing, 30);
    EXPECT_TRUE(playing.paused);
    EXPECT_EQ(idle.speed, 50);
    EXPECT_FALSE(idle.paused);
    EXPECT_TRUE(live.HasLiveSettings());

    live.ResetLiveCommands();
    EXPECT_EQ(playing.speed, 50);
    EXPECT_EQ(playing.phasing, 0);
    EXPECT_FALSE(playing.paused);
    EXPECT_EQ(live.phasing, 30);  // stays for the next scene
    EXPECT_FALSE(live.HasLiveSettings());
}

TEST_F(LiveTest, BlackOutAndBeamOnEndEachOther) {
    live.SetBeamOn(true);
    live.SetBlackOut(true);
    EXPECT_TRUE(live.blackOut && playing.blackOut);
    EXPECT_FALSE(live.beamOn || playing.beamOn);
    live.SetBeamOn(true);
    EXPECT_FALSE(live.blackOut || playing.blackOut);
    live.SetBlackOut(false);
    EXPECT_TRUE(live.beamOn && playing.beamOn);
}

TEST_F(LiveTest, TheLiveColourIsSetInPartsAndCanBePutAside) {
    live.SetLiveColor(10, 20, 30);
    live.SetLiveWhite(80);
    EXPECT_EQ(playing.color, (Rgbw{10, 20, 30, 80}));
    EXPECT_TRUE(playing.liveColor);
    live.SetLiveColorOn(false);
    EXPECT_FALSE(playing.liveColor);

    live.StoreLiveColor(true);
    EXPECT_TRUE(live.liveColorOn);
    live.SetSaColor({255, 0, 0, 0});
    EXPECT_EQ(playing.color.red, 255);
    live.StoreLiveColor(false);
    EXPECT_EQ(live.liveColor, (Rgbw{10, 20, 30, 80}));
    EXPECT_FALSE(live.liveColorOn || playing.liveColor);
    EXPECT_EQ(playing.color.red, 10);
}

TEST_F(LiveTest, ARunOfColoursEndsBeforeTheUniverseDoes) {
    struct Case {
        int start, count;
        bool withWhite;
        std::vector<int> marked;
    };
    const Case cases[] = {
        {500, 10, true, {500, 501, 502, 503, 504, 505, 506, 507}},
        {505, 1, false, {505, 506, 507}},
        {508, 5, false, {508, 509, 510}},
        {509, 1, false, {}},
        {20, 0, true, {}},
        {512, 1, false, {}},
        {-3, 2, false, {}},
    };
    for (const Case &c : cases) {
        SCOPED_TRACE(c.start);
        desk.show.layers.ClearLiveLevels();
        live.SetRgbRun(3, c.start, c.count, {1, 2, 3, 4}, c.withWhite);
        std::vector<int> marked;
        for (int i = 0; i < kUniverseChannels; ++i) {
            if (desk.show.layers.liveMarks[3][size_t(i)]) {
                marked.push_back(i);
            }
        }
        EXPECT_EQ(marked, c.marked);
    }
    EXPECT_EQ(desk.show.Content().universeUsed[3], 1);
    live.SetRgbRun(4, 0, 1, {}, false);
    live.SetRgbRun(-1, 0, 1, {}, false);
}

TEST_F(LiveTest, RemoteLevelsComeAndGo) {
    Levels &levels = desk.show.layers.liveLevels[2];
    Levels &marks = desk.show.layers.liveMarks[2];
    live.SetPhoneLiveLevel(2, 20, 200, true);
    EXPECT_EQ(levels[20], 200);
    EXPECT_EQ(marks[20], 1);
    EXPECT_TRUE(desk.desk.state.levelsChanged);
    live.SetPhoneLiveLevel(2, 20, 0, false);
    EXPECT_EQ(marks[20], 0);
    for (const auto &[universe, address] : {std::pair(4, 0), {-1, 0}, {0, 512}, {0, -1}}) {
        live.SetPhoneLiveLevel(universe, address, 200, true);
    }
}
