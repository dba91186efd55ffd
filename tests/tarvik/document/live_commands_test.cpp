/*
 * Checks how live commands such as dimmer, colour, black-out, speed and pause act on the output
 * while scenes and effects play. A test patches lamps, adds scenes with fixed levels, starts them,
 * changes the live commands and lets time pass in ticks of 25 ms; the output of universe 0 is then
 * compared with exact or near values. Output is computed over time, so a command has to be
 * followed by a tick before its effect is read. The last tests look at the stored colour, live
 * levels and marks directly and need no ticks.
 */
#include "tarvik/document/live_commands.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>

#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/document/effect_fixtures.h"

namespace {

struct LiveTest : testing::Test {
    using Levels8 = std::vector<int>;

    CScene &AddScene(CFixture &fixture, const std::vector<quint8> &levels) {
        CScene &scene = desk.AddScene();
        // No fade and a very long wait, so the levels stand still and changes in the output come
        // from the commands.
        desk.AddStep(scene, 0, 100000, {{fixture, levels}});
        return scene;
    }
    void Stop(CScene &scene) { desk.Page().StopScene(scene, StopFlag::Fade); }
    /// The output of the first universe after some time.
    Levels8 After(int ms, int count) {
        // The division drops what is less than a tick, and 0 ms reads the output without letting
        // time pass.
        desk.Tick(25, ms / 25);
        return Levels8(desk.show.layers.outputLevels[0].begin(), desk.show.layers.outputLevels[0].begin() + count);
    }

    ShowBuilder desk;
    // Refers into the desk, which therefore has to be declared before it.
    CLiveCommands &live = desk.show.live;
};

}  // namespace

TEST_F(LiveTest, BlackOutHoldsForWhateverPlaysAndLeavesNothingBehind) {
    CFixture &first = desk.AddFixture(GenericProfile::Rgb, 0, 0), &second = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    CFixture &lamp = desk.AddFixture(GenericProfile::Rgb, 0, 6);
    CScene &leaving = AddScene(first, {200, 0, 0}), &stopped = AddScene(second, {0, 200, 0});
    CEffectScene &effect = AddEffectScene(desk, MakeStillColor({0, 0, 200, 0}, 100000));
    // Sets address 9, which belongs to none of the lamps, to 99, so the black-out is tested on a
    // mask too.
    Mask mask{"Mask", {{0, 9, 99}}};
    leaving.AddMask(&mask);
    leaving.fadeOut = 1000;
    desk.Start(leaving);
    desk.Start(stopped);
    EXPECT_EQ(After(50, 10), Levels8({200, 0, 0, 0, 200, 0, 0, 0, 0, 99}));

    live.SetBlackOut(true);
    EXPECT_EQ(After(25, 10), Levels8(10, 0));
    desk.Select({&lamp});
    ASSERT_TRUE(desk.show.effectPlayback.StartEffectScene(&effect));
    // The fade-out goes on unseen during the black-out.
    Stop(leaving);
    Stop(stopped);
    EXPECT_EQ(After(500, 10), Levels8(10, 0));
    desk.Start(stopped);
    EXPECT_EQ(After(25, 10), Levels8(10, 0));

    live.SetBlackOut(false);
    // The leaving scene has now faded for 500 + 25 + 25 = 550 of its 1000 ms, which leaves 200 *
    // 0.45 = 90. The stopped scene was started again and the effect began in the dark, so both are
    // at their full 200.
    const Levels8 light = After(25, 9);
    EXPECT_NEAR(light[0], 90, 10) << "half of the way out is over";
    EXPECT_EQ(light[4], 200);
    EXPECT_EQ(light[8], 200);
    EXPECT_FALSE(live.HasLiveSettings()) << "or the file would store them";
}

TEST_F(LiveTest, ACommandLiesOverWhatASceneHasForItself) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CScene &scene = AddScene(par, {200, 0, 0});
    scene.dimmer = 25;
    live.SetDimmer(25);
    desk.Start(scene);
    // 50 is the neutral dimmer value and both dimmers multiply: 200 * 25/50 * 25/50 = 50.
    EXPECT_EQ(After(25, 1), Levels8({50}));
    live.SetBeamOn(true);
    // The beam gives full white, regardless of both dimmers and of the scene's red.
    EXPECT_EQ(After(25, 3), Levels8({255, 255, 255}));
    live.SetBlackOut(true);
    EXPECT_EQ(After(25, 3), Levels8({0, 0, 0}));
    live.SetBlackOut(false);  // and white is off too
    EXPECT_EQ(After(25, 3), Levels8({50, 0, 0}));
    live.SetDimmer(50);
    EXPECT_EQ(After(25, 3), Levels8({100, 0, 0}));
    scene.blackOut = true;
    live.SetLiveColor(0, 0, 255);
    // The scene's own black-out also wins over the live colour.
    EXPECT_EQ(After(25, 3), Levels8({0, 0, 0}));
    scene.blackOut = false;
    // The live colour passes through the scene's dimmer: 255 * 25/50 = 127.5, rounded to 128.
    EXPECT_EQ(After(25, 3), Levels8({0, 0, 128}));

    live.ResetLiveCommands();
    // 200 and not 100, so the reset brings the scene's own dimmer back to 50 as well.
    EXPECT_EQ(After(25, 3), Levels8({200, 0, 0}));
}

TEST_F(LiveTest, ADimmerAtZeroLeavesNoFineHalfAlight) {
    CFixtureProfileData &profile =
        desk.AddProfile16Bit({ChannelType::Dimmer, ChannelType::Red, ChannelType::Green, ChannelType::Blue});
    // The levels are pairs of a coarse and a fine half, in the order of the channel types above.
    CScene &scene = AddScene(desk.AddFixture(profile, 0, 0), {255, 255, 200, 99, 100, 50, 1, 255});
    desk.Start(scene);
    for (int *dimmer : {&live.dimmer, &scene.dimmer}) {
        EXPECT_EQ(After(25, 8), Levels8({255, 255, 200, 99, 100, 50, 1, 255}));
        *dimmer = 0;
        // The fine halves have to go to 0 too: 99, 50 and 255 would otherwise still give a little
        // light.
        EXPECT_EQ(After(25, 8), Levels8(8, 0));
        *dimmer = 50;
    }
    live.SetLiveColor(0, 0, 255);
    // A colour of 255 fills the fine half as well, while the dimmer pair keeps the scene's levels.
    EXPECT_EQ(After(25, 8), Levels8({255, 255, 0, 0, 0, 0, 255, 255}));
}

TEST_F(LiveTest, ADimmerThatAlsoStrobesIsRaisedToTheEndOfItsRange) {
    CFixtureProfileData &profile = desk.AddProfile16Bit({ChannelType::Dimmer});
    CProfilePreset &range = *profile.GetChannel(0)->FindPresetOfType(PresetType::Dimmer);
    CScene &scene = AddScene(desk.AddFixture(profile, 0, 0), {100, 100});
    CScene &strobe = AddScene(desk.AddFixture(profile, 0, 2), {200, 0});
    desk.Start(scene);
    desk.Start(strobe);
    // The range may run either way, and its larger end is the limit; a range from 0 to 0 sets
    // none.
    for (const auto &[start, end, highest] : {std::tuple(0, 134, 134), {134, 0, 134}, {0, 0, 255}}) {
        range.dmxStart = quint8(start);
        range.dmxEnd = quint8(end);
        for (int *dimmer : {&live.dimmer, &scene.dimmer}) {
            EXPECT_EQ(After(25, 4), Levels8({100, 100, 200, 0}));
            *dimmer = 60;
            // Above 50 a dimmer raises the level towards the top instead of multiplying it. 60 is
            // a fifth of the way from 50 to 100, so 100 becomes 100 + 155 / 5 = 131, still below
            // the limit of 134.
            EXPECT_EQ(After(25, 2), Levels8({131, 131}));
            *dimmer = 100;
            EXPECT_EQ(After(25, 2), Levels8({highest, 255}));
            // The strobe scene's 200 lies above the range and must not be pulled down to 134.
            EXPECT_GE(After(25, 3)[2], 200) << "a scene that wants it to strobe";
            *dimmer = 50;
        }
    }
}

TEST_F(LiveTest, TimeCommandsHoldForScenesThatStartLater) {
    const auto dimmers = desk.AddFixtures(GenericProfile::Dimmer, 2);
    CScene &scene = desk.AddScene();
    // Forty steps of 100 ms, each with its number as the level, so the output tells which step a
    // lamp is in.
    for (quint8 level = 1; level <= 40; ++level) {
        desk.AddStep(scene, 0, 100, {{*dimmers[0], {level}}, {*dimmers[1], {level}}});
    }
    live.SetSpeed(0);
    desk.Start(scene);
    EXPECT_EQ(After(1000, 1), Levels8({1}));
    live.SetSpeed(50);
    // Speed 0 has held the first step; at the neutral 50, ten steps pass in 1000 ms.
    EXPECT_EQ(After(1000, 1), Levels8({11}));

    live.SetPhasing(25);
    // 25 percent of forty steps are 10, so the second lamp is at 11 - 10 = 1.
    EXPECT_EQ(After(25, 2), Levels8({11, 1}));
    scene.phasing = 5;
    // The scene's phasing is added: 30 percent are 12 steps, and 12 back from step 11 wraps around
    // to 39.
    EXPECT_EQ(After(25, 2), Levels8({11, 39}));
    live.SetPhasing(0);
    // With the scene's 5 percent alone the second lamp is 2 steps behind.
    EXPECT_EQ(After(25, 2), Levels8({12, 10}));

    live.SetPause(true);
    EXPECT_EQ(After(1000, 1), Levels8({12}));
    Stop(scene);
    desk.Tick();
    desk.Start(scene);
    // The pause also holds a scene that starts during it, here at its first step.
    EXPECT_EQ(After(1000, 1), Levels8({1}));
    scene.fadeOut = 1000;
    Stop(scene);  // somebody wants it to go
    EXPECT_EQ(After(1100, 1), Levels8({0}));
    // The live pause isn't written into the scene's own flag.
    EXPECT_FALSE(scene.paused);
}

TEST_F(LiveTest, ALiveColourIsDimmedAndFadesWithItsScene) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CFixture &spot = desk.AddFixture(GenericProfile::Rgbw, 0, 3);  // with a dimmer
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 100000, {{par, {255, 0, 0}}, {spot, {200, 0, 255}}});
    scene.fadeIn = scene.fadeOut = 1000;
    live.SetLiveColor(0, 0, 200);
    desk.Start(scene);
    Levels8 light = After(500, 8);
    // The scene's red is replaced at once. The lamp without a dimmer fades in its colour channel,
    // while the other fades in its dimmer channel at address 3 and has its colour at the full 200.
    EXPECT_EQ(light[0], 0);
    EXPECT_NEAR(light[2], 100, 10);
    EXPECT_NEAR(light[3], 100, 10);
    EXPECT_EQ(light[7], 200) << "its dimmer brings the light";
    EXPECT_EQ(After(600, 3), Levels8({0, 0, 200}));
    live.SetDimmer(25);
    EXPECT_EQ(After(25, 3), Levels8({0, 0, 100}));
    live.SetDimmer(50);
    Stop(scene);
    EXPECT_NEAR(After(500, 3)[2], 100, 10);
    live.SetLiveColorOn(false);
    // 525 of 1000 ms have passed, so the scene's own red is at about 255 * 0.475 = 121.
    EXPECT_NEAR(After(25, 3)[0], 120, 10) << "it leaves no colour behind";
}

TEST_F(LiveTest, ACueThatFadesInIsNeverBrighterThanBothCues) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0), &other = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    CScene &before = AddScene(par, {200, 200, 200}), &after = desk.AddScene();
    desk.AddStep(after, 0, 100000, {{par, {100, 100, 100}}, {other, {200, 200, 200}}});
    CEffectScene &everywhere = AddEffectScene(desk, MakeStillColor({200, 200, 200, 0}, 100000));
    CEffectScene &onSome = AddEffectScene(desk, MakeStillColor({100, 100, 100, 0}, 100000));
    after.fadeIn = onSome.fadeIn = 1000;
    for (CScene *scene : {&before, &after}) {
        // Each scene plays once and then jumps to the second one, which in this way also follows
        // itself.
        scene->release = Release::All;
        scene->loops = 1;
        scene->jumpMode = Jump::Target;
        scene->jumpTarget = &after;
    }
    // The limits come from the brightest level of 200: a dimmer of 5 leaves a tenth of it, and a
    // live colour replaces it with its own 10.
    const struct {
        const char *name;
        std::function<void()> set;
        int brightest;
    } lights[] = {
        {"a tenth", [this] { live.SetDimmer(5); }, 20},
        {"dark", [this] { live.SetDimmer(0); }, 0},
        {"a dark blue", [this] { live.SetLiveColor(0, 0, 10); }, 10},
    };
    for (const auto &light : lights) {
        for (const int dimmer : {50, 0}) {
            SCOPED_TRACE(light.name + std::to_string(dimmer));
            const auto expectNoFlash = [&](int firstMs) {
                // The first tick and 44 of 25 ms outlast the fade of 1000 ms. The variable hides
                // the scene of the same name and holds the last level of the other lamp. A failed
                // ASSERT leaves the lambda but not the test.
                for (int i = 0, before = 0; i < 45; ++i) {
                    desk.Tick(i ? 25 : firstMs);
                    const Levels8 levels = After(0, 6);
                    ASSERT_LE(*std::max_element(levels.begin(), levels.end()), light.brightest) << i;
                    ASSERT_GE(levels[5], before) << i << ": the other lamp only gets brighter";
                    before = levels[5];
                }
            };
            // Without the reset the dimmer of one case would darken the next. The scenes' own
            // dimmers are set afterwards, as the reset may change those too.
            live.ResetLiveCommands();
            light.set();
            after.dimmer = onSome.dimmer = dimmer;
            desk.Start(before);
            expectNoFlash(25);
            desk.Start(after);
            expectNoFlash(25);
            Stop(after);

            desk.Start(before);
            desk.Tick();
            // The first tick is as long as the step's wait, so the scene ends within it and the
            // jump to the next one falls into the checked time.
            expectNoFlash(100000);
            EXPECT_FALSE(desk.show.playback.IsScenePlaying(&before)) << "the other one follows it";
            expectNoFlash(100000);  // and then itself
            Stop(after);

            desk.Select({&par, &other});
            ASSERT_TRUE(desk.show.effectPlayback.StartEffectScene(&everywhere));
            expectNoFlash(25);
            desk.Select({&par});
            ASSERT_TRUE(desk.show.effectPlayback.StartEffectScene(&onSome));
            expectNoFlash(25);
            desk.show.effectPlayback.ReleaseEffects();
        }
    }
}

TEST_F(LiveTest, ACueThatStandsAtTheBeginningOfItsFadeLightsNothing) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0), &other = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    CScene &before = AddScene(par, {200, 200, 200}), &after = desk.AddScene();
    desk.AddStep(after, 0, 100000, {{par, {100, 100, 100}}, {other, {200, 200, 200}}});
    after.customFadeIn = 1000;
    for (const int delay : {0, 1000}) {
        SCOPED_TRACE(delay);
        after.fadeInDelay = delay;
        desk.Start(before);
        After(25, 6);
        desk.Start(after, StartFlag::CustomFade);
        // Keeps the fade at its very beginning during the checks below.
        after.paused = true;  // as by a hand on the cross-fader
        Stop(before);
        live.SetDimmer(5);
        // Without a delay the fade begins from the light it found, 200 at a tenth; during a delay
        // nothing is left of it once the first scene has stopped.
        const int found = delay ? 0 : 20;
        for (int i = 0; i < 3; ++i) {
            EXPECT_EQ(After(25, 6), Levels8({found, found, found, 0, 0, 0}));
        }
        live.SetDimmer(50);
        live.SetLiveColor(255, 255, 255);
        // The live colour comes in with the cue, which is still at zero, so even the first lamp is
        // dark.
        EXPECT_EQ(After(25, 6), Levels8(6, 0));
        live.SetLiveColorOn(false);
        live.SetBeamOn(true);
        // The beam whitens just the lamp that shows found light; the other one stays dark.
        const int white = delay ? 0 : 255;
        EXPECT_EQ(After(25, 6), Levels8({white, white, white, 0, 0, 0}));
        live.SetBeamOn(false);
        desk.Page().StopScene(after, StopFlag::Disarm);
        After(25, 6);
    }
}

TEST_F(LiveTest, TheLiveColourIsSetInPartsAndCanBePutAside) {
    live.SetLiveColor(10, 20, 30);
    live.SetLiveWhite(80);
    EXPECT_EQ(live.liveColor, (Rgbw{10, 20, 30, 80}));
    live.SetLiveColorOn(false);

    live.StoreLiveColor(true);
    EXPECT_TRUE(live.liveColorOn);
    live.SetSaColor({255, 0, 0, 0});
    // Brings back both the colour and whether it was on, and so drops the one set in between.
    live.StoreLiveColor(false);
    EXPECT_EQ(live.liveColor, (Rgbw{10, 20, 30, 80}));
    EXPECT_FALSE(live.liveColorOn);
}

TEST_F(LiveTest, ARunOfColoursEndsBeforeTheUniverseDoes) {
    struct Case {
        int start, count;
        bool withWhite;
        std::vector<int> marked;
    };
    // A cell takes three channels, or four with white, and is set whole or not at all. Address 511
    // stays free: 508 to 510 is set, 509 to 511 isn't, and from 500 with white two cells fit. A
    // negative start drops the whole run, even the cell that would begin at 0.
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
        // Marks of the case before would otherwise be counted again.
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
    // Universes out of range have to be ignored; the calls need only return.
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
    // Switching off takes the mark away, so the channel no longer counts as set live.
    live.SetPhoneLiveLevel(2, 20, 0, false);
    EXPECT_EQ(marks[20], 0);
    // Just outside the valid range on either side, for the universe and for the address; the calls
    // need only return.
    for (const auto &[universe, address] : {std::pair(4, 0), {-1, 0}, {0, 512}, {0, -1}}) {
        live.SetPhoneLiveLevel(universe, address, 200, true);
    }
}
