/*
 * Checks how effect scenes start, stop, fade and follow edits while the desk is running. A start
 * makes an instance of the source scene for the selected fixtures; it is queued and taken up by
 * the next tick, after which the tests read the DMX output and the number of running instances.
 * Several instances of one source can play side by side, and the selection decides which of them a
 * stop reaches. The later tests edit, save or delete things while instances play, and expect these
 * to keep their own fixtures and cells.
 */
#include <gtest/gtest.h>

#include <QTemporaryDir>

#include "common/triggers/fader_memory.h"
#include "common/triggers/trigger_match.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tests/tarvik/document/effect_fixtures.h"

namespace {

// Members are initialised in the order of their declaration: desk has to stay first, since the
// references and the patched fixtures come out of it. The four fixtures lie one behind the other
// in universe 0, three channels each, so the first level of b is at address 3 and that of c at 6.
struct EffectPlaybackTest : testing::Test {
    // The length of 100000 ms keeps the effect from ending by itself during a test.
    CEffectScene &AddColor(quint8 red) { return AddEffectScene(desk, MakeStillColor({red, 0, 0, 0}, 100000)); }
    void Start(CEffectScene &source, const QVector<CFixture *> &fixtures) {
        desk.Select(fixtures);
        // A failed ASSERT leaves only this helper, not the test that called it.
        ASSERT_TRUE(playback.StartEffectScene(&source));
        desk.Tick();
    }
    /// The first level of each fixture after some ticks.
    std::vector<int> Output() {
        // Three ticks of 25 ms, so queued starts and stops have taken effect before the levels are
        // read.
        desk.Tick(25, 3);
        std::vector<int> levels;
        for (const CFixture *fixture : fixtures) {
            levels.push_back(desk.Output(fixture->Universe(), fixture->Address()));
        }
        return levels;
    }
    int Running() { return content.runningEffectScenes.Count(); }

    ShowBuilder desk;
    CShow &show = desk.show;
    ShowContent &content = show.Content();
    CEffectPlayback &playback = show.effectPlayback;
    std::vector<CFixture *> fixtures = desk.AddFixtures(GenericProfile::Rgb, 4);
    CFixture *const a = fixtures[0], *const b = fixtures[1], *const c = fixtures[2], *const d = fixtures[3];
};

using Levels8 = std::vector<int>;

}  // namespace

TEST_F(EffectPlaybackTest, EffectScenesAreNumberedAndPlacedOnTheGrid) {
    EXPECT_EQ(playback.NextEffectSceneRow(), 0);
    int column = 1, row = 0;
    // Column and row are passed by reference and move on after each scene: from (1, 0) to (2, 0),
    // then past the last of three columns to (0, 1).
    EXPECT_EQ(playback.AddEffectScene(column, row, 3).name, "Effect 1");
    playback.AddEffectScene(column, row, 3);
    EXPECT_EQ(std::pair(column, row), std::pair(0, 1));
    EXPECT_EQ(playback.NextEffectSceneRow(), 1);
    int unplaced = -1;
    // A negative column means that the scene gets no place, and it stays negative.
    playback.AddEffectScene(unplaced, row, 3);
    EXPECT_EQ(unplaced, -1);
    CEffectScene &moved = *content.effectScenes.At(2);
    moved.button.column = 1;
    moved.button.row = 0;
    playback.PlaceEffectScene(2, 3, false);  // both cells of the row are taken: below, in its own column
    EXPECT_EQ(std::pair(moved.button.column, moved.button.row), std::pair(1, 1));
    // With the last argument true the search may also go back to an earlier cell, and (0, 0) is
    // still free.
    playback.PlaceEffectScene(2, 3, true);
    EXPECT_EQ(std::pair(moved.button.column, moved.button.row), std::pair(0, 0));

    EXPECT_FALSE(playback.HasEffectWithSId(-1));
    moved.effects.Append(MakeStillColor({}))->sceneId = 7;
    EXPECT_EQ(playback.FindEffectSceneBySId(7), &moved);
    // There are three scenes, so -1 and 3 lie just outside the valid indices on either side.
    for (const int index : {-1, 3}) {
        EXPECT_FALSE(playback.StartEffectSceneAt(index));
        EXPECT_FALSE(playback.StopEffectSceneAt(index));
        EXPECT_FALSE(playback.RemoveEffectScene(index));
    }
}

TEST_F(EffectPlaybackTest, EachStartPlaysOnTheFixturesThatAreSelected) {
    CEffectScene &source = AddColor(100);
    EXPECT_FALSE(playback.StartEffectScene(nullptr));
    EXPECT_FALSE(playback.StartEffectScene(&source));  // nothing is selected
    // A refused start must not leave anything in the queue for the next tick.
    EXPECT_TRUE(desk.Page().QueuedEffects().isEmpty());
    Start(source, {a});
    Start(source, {b, c});
    EXPECT_EQ(desk.desk.Take(), QStringList({"started Effect 1", "started Effect 1"}));
    // The second start doesn't replace the first: one instance holds a, the other b and c.
    EXPECT_EQ(Running(), 2);
    EXPECT_EQ(Output(), Levels8({100, 100, 100, 0}));
    EXPECT_EQ(playback.GetRunningEffectStep(source), 0);
    EXPECT_EQ(playback.FindPlayingEffectScene(source), content.runningEffectScenes.At(1));

    // A stop means the instance with a selected fixture, and only those of its fixtures.
    desk.Select({c, d});
    // The instance plays on b and c, but only c is selected. That overlap is too small to count as
    // playing here, though it is enough for the stop below to take c out.
    EXPECT_EQ(playback.GetRunningEffectStep(source), -1);
    EXPECT_EQ(playback.FindPlayingEffectScene(source), nullptr);
    EXPECT_TRUE(playback.StopEffectScene(source, false));
    EXPECT_EQ(Output(), Levels8({100, 100, 0, 0}));
    // c has already left its instance and d was never in one, so there is nothing to stop.
    EXPECT_FALSE(playback.StopEffectScene(source, false));
    desk.Select({b});
    EXPECT_TRUE(playback.StopEffectScene(source, false));
    EXPECT_EQ(Output(), Levels8({100, 0, 0, 0}));
    // Without b the second instance has no fixture left and ends; the one on a isn't touched.
    EXPECT_EQ(Running(), 1);
    playback.ReleaseEffects();
    EXPECT_EQ(Output(), Levels8({0, 0, 0, 0}));
    EXPECT_EQ(Running(), 0);
    EXPECT_TRUE(content.playingEntries.isEmpty());
}

TEST_F(EffectPlaybackTest, ANewerEffectTakesFixturesWithTheSameChannels) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 1, 0);
    CEffectScene &red = AddColor(100), &dark = AddColor(50);
    auto path = std::make_unique<CPanTiltEffect>();
    path->shape.controls = {{0, 0}, {60000, 60000}};
    CEffectScene &movement = AddEffectScene(desk, std::move(path));
    Start(red, {a, b});
    Start(movement, {&head});
    Start(dark, {b, c});
    // The later start takes b away from red, which goes on with a alone.
    EXPECT_EQ(Output(), Levels8({100, 50, 50, 0}));
    EXPECT_EQ(Running(), 3);
    // Taking a as well leaves red without fixtures. Left are the movement and two instances of
    // dark.
    Start(dark, {a, &head});
    EXPECT_EQ(Output(), Levels8({50, 50, 50, 0}));
    EXPECT_EQ(Running(), 3);  // red has no fixture any more; the movement drives other channels
}

TEST_F(EffectPlaybackTest, TheSelectedFixturesFadeOutOnTheirOwn) {
    CEffectScene &red = AddColor(200), &dark = AddColor(50);
    red.fadeOut = 1000;
    Start(red, {a, b});
    Output();
    desk.Select({b});
    EXPECT_TRUE(playback.StopEffectScene(red, false));
    // The instance lives on with a while b fades.
    EXPECT_EQ(Running(), 1);
    for (int i = 0; i < 20; ++i) {
        desk.Tick();
        // Repeated stops must not begin the fade anew, or b would stay near 200 for as long as the
        // calls go on.
        playback.SwitchEffectScene(red, false, true);  // as a fader that goes on moving below its range
    }
    EXPECT_EQ(desk.Output(0, 0), 200);
    // 20 ticks of 25 ms are half of the 1000 ms fade, so about half of 200 is left.
    EXPECT_NEAR(desk.Output(0, 3), 100, 12);

    // What starts there meanwhile outlives the fade.
    Start(dark, {b});
    // Another 1000 ms carries the clock beyond the end of the old fade. Its end must not take b
    // away from the newer effect.
    desk.Tick(25, 40);
    EXPECT_EQ(Output(), Levels8({200, 50, 0, 0}));
    EXPECT_EQ(Running(), 2);
}

TEST_F(EffectPlaybackTest, FadesInFromTheLightThatIsThere) {
    CScene &scene = desk.AddScene();
    // Fixture a gets its 200 from a scene and b from an effect, so the fade has to start from both
    // kinds of source.
    desk.AddStep(scene, 0, 1000, {{*a, {200}}});
    desk.Start(scene);
    Start(AddColor(200), {b});
    Output();
    CEffectScene &next = AddColor(200);
    next.fadeIn = 1000;
    desk.Select({a, b});
    ASSERT_TRUE(playback.StartEffectScene(&next));
    // 50 ticks make 1250 ms, longer than the fade. Source and target are both 200, so a fade that
    // began at 0, or lost the old light when the fixture changes hands, would show as a dip.
    for (int i = 0; i < 50; ++i) {
        desk.Tick();
        ASSERT_EQ(std::pair(desk.Output(0, 0), desk.Output(0, 3)), std::pair(quint8(200), quint8(200))) << i;
    }
}

TEST_F(EffectPlaybackTest, OfTwoStartsInOneTickTheLaterOneIsSeen) {
    desk.Select({a});
    for (const quint8 red : {50, 100}) {
        // No tick runs between the two calls, so both starts wait in the queue together.
        playback.StartEffectScene(&AddColor(red));
    }
    EXPECT_EQ(Output()[0], 100);
}

TEST_F(EffectPlaybackTest, AnInstanceThatLostSomeFixturesStillEndsByItself) {
    CEffectScene &source = AddEffectScene(desk, MakeStillColor({100, 0, 0, 0}, 1000));
    source.loops = 1;
    // A level of the scene's own, in universe 3, that belongs to none of the fixtures. It has to
    // stay when b leaves the instance.
    source.SetDmxLevel(3, 7, 70);
    Start(source, {a, b});
    desk.Select({b});
    playback.StopEffectScene(source, false);
    EXPECT_EQ(Output(), Levels8({100, 0, 0, 0}));
    EXPECT_EQ(desk.Output(3, 7), 70);
    // 60 ticks are 1500 ms, more than the single loop of 1000 ms.
    desk.Tick(25, 60);
    EXPECT_EQ(Running(), 0);
}

TEST_F(EffectPlaybackTest, MidiStartsAndStops) {
    enum { Nothing, Starts, Stops };
    // Each row gives a message, the trigger's settings and what the message may do while the
    // effect is off and while it is on. Controllers start inside the range from 10 to 100, both
    // ends included, and stop outside it. Notes and program changes with onOff start and stop in
    // turn; with autoRelease a note starts at a value above 0 and stops at 0.
    const struct {
        int kind, value;
        bool onOff, autoRelease;
        int whenOff, whenOn;
    } cases[] = {
        {CMidiTrigger::Controller, 9, true, false, Nothing, Stops},
        {CMidiTrigger::Controller, 10, true, false, Starts, Nothing},
        {CMidiTrigger::Controller, 100, true, false, Starts, Nothing},
        {CMidiTrigger::Controller, 101, true, false, Nothing, Stops},
        {CMidiTrigger::ProgramChange, 0, true, false, Starts, Stops},
        {CMidiTrigger::ProgramChange, 0, false, false, Starts, Nothing},
        {CMidiTrigger::Note, 1, true, false, Starts, Stops},
        {CMidiTrigger::Note, 0, true, false, Nothing, Nothing},
        {CMidiTrigger::Note, 1, true, true, Starts, Nothing},
        {CMidiTrigger::Note, 0, true, true, Nothing, Stops},
    };
    CEffectScene &source = AddColor(100);
    CTriggerSet &set = source.triggers[CScene::StartTrigger];
    set.midiIn.low = 10;
    set.midiIn.high = 100;
    for (const auto &row : cases) {
        set.onOff = row.onOff;
        set.autoRelease = row.autoRelease;
        desk.Select({a});
        set.midiIn.kind = row.kind;
        for (const bool on : {false, true}) {
            // A new memory for each pass, so that no controller value from an earlier row counts
            // as the previous position.
            CFaderMemory faders;
            const auto message = [&](int value) {
                return row.kind == CMidiTrigger::Controller ? faders.Controller(0, 68, value)
                                                            : MidiEvent(row.kind, 0, 68, value);
            };
            if (on) {
                Start(source, {a});
                // 64 lies within the controller range and is also a valid value for a note that is
                // pressed.
                GetPlayChange(set, message(64), true);  // it was this trigger that started it
            }
            const PlayChange change = GetPlayChange(set, message(row.value), on);
            playback.SwitchEffectScene(source, change.mayStart, change.mayStop);
            const int expected = on ? row.whenOn : row.whenOff;
            // Nothing keeps the former state: a note of value 0 without autoRelease leaves 100 if
            // the effect was on and 0 if it was off.
            EXPECT_EQ(Output()[0], expected == Starts || (on && expected != Stops) ? 100 : 0)
                << row.kind << " " << row.value << " " << on;
            playback.ReleaseEffects();
            desk.Tick();
            // A leftover instance would falsify the rows that follow, so the test ends here.
            ASSERT_EQ(Running(), 0);
        }
    }
}

TEST_F(EffectPlaybackTest, AnEditedEffectGoesOnWhereItPlays) {
    CEffectScene &source = AddColor(100);
    Start(source, {a});
    Start(source, {b});
    desk.Select({c});
    // Replaces the source's effect by a still colour and returns the output. The selection remains
    // on c, where nothing plays at first, so a change on a or b can only come from the instances
    // already running.
    const auto apply = [&](quint8 red, CEffectSteps::Refresh refresh) {
        show.effectRuntime.SetEffect(MakeStillColor({red, 0, 0, 0}, 100000));
        show.effectSteps.ApplyEffectToScene(&source, true, refresh, -1, -1);
        return Output();
    };
    // Without a refresh the running instances keep what they were started with.
    EXPECT_EQ(apply(60, CEffectSteps::Refresh::None), Levels8({100, 100, 0, 0}));
    EXPECT_EQ(apply(70, CEffectSteps::Refresh::Restart), Levels8({70, 70, 0, 0}));
    // Restart reaches both running instances but not c. Start leaves those two at 70 and adds an
    // instance on the selected fixture.
    EXPECT_EQ(apply(80, CEffectSteps::Refresh::Start), Levels8({70, 70, 80, 0}));
    EXPECT_EQ(source.effects.Count(), 1);
    EXPECT_EQ(Running(), 3);
}

TEST_F(EffectPlaybackTest, WhatWasStoppedStaysOutWhenTheEffectIsEdited) {
    CFixtureProfileData &bar = desk.AddProfile({ChannelType::Dimmer, ChannelType::Dimmer}, 2);
    bar.GetChannel(0)->beams = {0};
    bar.GetChannel(1)->beams = {1};
    // The beams were assigned after the profile was added, so it is refreshed before a fixture is
    // patched with it.
    bar.Refresh();
    CFixture &cells = desk.AddFixture(bar, 1, 0);
    CEffectScene &source = AddColor(100), &dimmers = AddEffectScene(desk, [] {
        auto effect = MakeStillColor({90, 90, 90, 0}, 100000);
        effect->channel = CColorEffect::Dimmers;
        return effect;
    }());
    Start(source, {a, b});
    desk.Select({&cells});
    cells.selectedCells = {false, true};
    ASSERT_TRUE(playback.StartEffectScene(&dimmers));
    desk.Tick();
    desk.Select({b});
    playback.StopEffectScene(source, false);
    EXPECT_EQ(Output(), Levels8({100, 0, 0, 0}));

    source.SetProfileLevel(*a->profile, 1, 44);  // beside the effect, since it plays
    // The instance was started on cell 1; selecting cell 0 now shows whether the restart goes by
    // the instance or by the selection.
    cells.selectedCells = {true, false};
    for (CEffectScene *edited : {&source, &dimmers}) {
        // SetEffect takes ownership, so the runtime gets a clone and the scene keeps its own
        // effect until it is replaced.
        show.effectRuntime.SetEffect(CloneEffect(edited->FirstEffect()));
        show.effectSteps.ApplyEffectToScene(edited, true, CEffectSteps::Refresh::Restart, -1, -1);
    }
    EXPECT_EQ(Output(), Levels8({100, 0, 0, 0}));
    EXPECT_EQ(desk.Output(0, 1), 44);
    EXPECT_EQ(Levels8({desk.Output(1, 0), desk.Output(1, 1)}), Levels8({0, 90}));
    // The restart has to leave the user's selection of cells as it was.
    EXPECT_EQ(cells.selectedCells, QVector<bool>({true, false}));
}

TEST_F(EffectPlaybackTest, ScenesThatAreMadeOfItAreTheSameAfterOpening) {
    Start(AddEffectScene(desk, std::make_unique<CTrichroEffect>(100)), {a, b, c, d});
    const auto makeScene = [this] {
        show.pages.AddSceneFromTemplate(desk.Page(), *content.runningEffectScenes.At(0), "Kept", false);
    };
    makeScene();
    // The new effect takes a away from the first instance, so the second scene is made from an
    // instance with three of its four fixtures.
    Start(AddColor(50), {a});
    makeScene();
    // Renders each step into an empty layer of its own. It asks the show for its content on each
    // call, as it runs again after the show has been loaded.
    const auto light = [this] {
        std::vector<Layer> steps;
        for (const auto &scene : show.Content().pages.At(0)->scenes) {
            for (const auto &step : scene->steps) {
                step->Render(steps.emplace_back(size_t(show.UniverseCount())), false);
            }
        }
        return steps;
    };
    const std::vector<Layer> before = light();
    const QTemporaryDir folder;
    show.saver.Save(folder.filePath("kept.ol3"), {}, {});
    // The file may be read only once the saver reports that it is done.
    ASSERT_TRUE(show.saver.Wait().ok);
    ASSERT_TRUE(show.LoadFromFile(folder.filePath("kept.ol3")).ok);
    EXPECT_TRUE(before == light());
    const auto &scenes = show.Content().pages.At(0)->scenes;
    EXPECT_EQ(scenes.At(0)->effects.Count(), 1);
    EXPECT_EQ(scenes.At(1)->effects.Count(), 0) << "without the lost fixture it would make other steps";
}

TEST_F(EffectPlaybackTest, AFadeOutTakesNothingFromOtherEffects) {
    CEffectScene &fading = AddColor(100), &other = AddColor(50);
    fading.fadeOut = 500;
    Start(fading, {a});
    Start(other, {b});
    desk.Select({a, b});
    // Both fixtures are selected, but the stop names one source, and only a plays that one.
    EXPECT_TRUE(playback.StopEffectScene(fading, false));
    EXPECT_EQ(Output()[1], 50);
    // 1000 ms, twice the fade of 500 ms.
    desk.Tick(25, 40);
    EXPECT_EQ(Output(), Levels8({0, 50, 0, 0}));
}

TEST_F(EffectPlaybackTest, AMatrixEffectKeepsToItsCellsWhenItIsEdited) {
    CMatrix &matrix = AddMatrix(desk, fixtures, 4);
    const auto make = [](int frameTime) {
        auto effect = std::make_unique<CMatrixAnimEffect>();
        effect->frameTime = frameTime;
        effect->colors = {{90, 90, 90, 0}, {90, 90, 90, 0}};
        effect->appliesToSelection = true;
        return effect;
    };
    CEffectScene &source = AddEffectScene(desk, make(100));
    desk.Select({b, c});
    EXPECT_FALSE(playback.StartEffectScene(&source));  // no matrix is selected
    content.currentGroup->selectedMatrices = {&matrix};
    Start(source, {b, c});
    ASSERT_EQ(Running(), 1);
    // Columns, rows, steps and cells of the first running instance, to be compared before and
    // after the edit.
    const auto describe = [this] {
        const CEffectScene &instance = *content.runningEffectScenes.At(0);
        const auto &effect = static_cast<const CMatrixAnimEffect &>(*instance.FirstEffect());
        return std::vector<int>{effect.columns, effect.rows, instance.steps.Count(), int(effect.cells.size())};
    };
    const std::vector<int> before = describe();
    EXPECT_EQ(before[0], 2);
    show.effectRuntime.SetEffect(make(200));
    // The edited effect brings the whole matrix of four columns, while the instance was started on
    // a part of two.
    show.effectRuntime.Effect()->SetMatrix(&matrix);
    show.effectSteps.ApplyEffectToScene(&source, true, CEffectSteps::Refresh::Restart, -1, -1);
    EXPECT_EQ(describe(), before);
    const CStepRenderer &step = *content.runningEffectScenes.At(0)->steps.At(0);
    // The new frame time shows that the edit did arrive, so the unchanged grid isn't just an
    // instance that was left alone.
    EXPECT_EQ(step.Duration(), 200);
    EXPECT_TRUE(step.FindWriter(b));
    EXPECT_FALSE(step.FindWriter(a));
}

TEST_F(EffectPlaybackTest, AColorEffectStaysOnItsMatrixWhenItIsEdited) {
    CMatrix &matrix = AddMatrix(desk, fixtures, 4);
    CEffectScene &source = AddColor(90);
    desk.Select({b, c});
    content.currentGroup->selectedMatrices = {&matrix};
    ASSERT_TRUE(playback.StartEffectScene(&source));
    desk.Tick();
    show.effectRuntime.SetEffect(MakeStillColor({60, 0, 0, 0}, 100000));
    // The new colour effect has no matrix set, so the instance has to hand on its own.
    show.effectSteps.ApplyEffectToScene(&source, true, CEffectSteps::Refresh::Restart, -1, -1);
    const CEffect &effect = *content.runningEffectScenes.At(0)->FirstEffect();
    EXPECT_EQ(effect.Matrix(), &matrix);
    EXPECT_EQ(effect.cells.size(), 4u) << "it runs over those between, too";
    EXPECT_EQ(Output(), Levels8({0, 60, 60, 0}));
}

TEST_F(EffectPlaybackTest, ASliderMovesTheSelectedFixturesOfItsEffect) {
    auto effect = std::make_unique<CPresetEffect>();
    effect->channels = {{ChannelType::Shutter, -1}};
    effect->value = 100;
    // Moving the unique_ptr doesn't move the object, so this reference stays valid while the scene
    // owns the effect.
    CPresetEffect &slider = *effect;
    CFixture &first = desk.AddFixture(desk.AddProfile({ChannelType::Shutter}), 1, 0);
    CFixture &second = desk.AddFixture(*first.profile, 1, 1);
    CEffectScene &source = AddEffectScene(desk, std::move(effect));
    Start(source, {&first, &second});
    const auto move = [&](int value, const QVector<CFixture *> &selected, bool selectionOnly) {
        slider.value = value;
        desk.Select(selected);
        show.effectSteps.RenderPresetEffect(source, selectionOnly);
        desk.Tick(25, 2);
        return std::pair(int(desk.Output(1, 0)), int(desk.Output(1, 1)));
    };
    EXPECT_EQ(move(100, {}, true), std::pair(255, 255));
    // 20 percent of 255 is 51, sent to the selected fixture only.
    EXPECT_EQ(move(20, {&second}, true), std::pair(255, 51));
    // With selectionOnly off, a selection holds the change back: 40 percent would be 102, yet both
    // levels stay. Once nothing is selected, 60 percent reaches both as 153.
    EXPECT_EQ(move(40, {&second}, false), std::pair(255, 51));
    EXPECT_EQ(move(60, {}, false), std::pair(153, 153));
}

TEST_F(EffectPlaybackTest, NothingNamesAnEffectSceneOrAFixtureThatIsGone) {
    CEffectScene &gone = AddColor(100);
    CEffectScene &stays = AddColor(50);
    Start(gone, {a});
    // Not followed by a tick, so one instance plays and a second is still queued when their source
    // is removed.
    playback.StartEffectScene(&gone);
    content.editScene = &gone;
    EXPECT_TRUE(playback.RemoveEffectScene(0));
    EXPECT_EQ(content.editScene, nullptr);
    EXPECT_EQ(Output(), Levels8({0, 0, 0, 0}));
    EXPECT_FALSE(show.playback.playbackStarted);

    // One instance plays, one is about to start.
    Start(stays, {b, c});
    desk.Select({d});
    playback.StartEffectScene(&stays);
    show.patch.DeleteFixtures({b, d}, false, true);
    // Output() goes through this list, so the deleted fixtures have to leave it first.
    fixtures = {a, c};
    EXPECT_EQ(Output(), Levels8({0, 50}));
    // The playing instance goes on with c alone. The queued one had only d and never starts.
    EXPECT_EQ(Running(), 1);
    c->MoveTo(2, 100);
    // The three channels of c from address 6 in universe 0 move to address 100 in universe 2,
    // matching the move of the fixture just before. The effect has to go on at the new address.
    show.patch.RepatchScenes({{0, 6, 2, 100, 3}});
    show.UpdatePatch(false);
    EXPECT_EQ(Output(), Levels8({0, 50}));
}
