/*
 * Checks how an effect is turned into the steps of a scene, and what happens to the steps that are
 * already there. Most tests bind an effect to the selection, make it the edited one and apply it;
 * others hand a bound effect to ComputeEffect directly. Applying inserts or replaces steps around
 * the scene's current step and then lets go of the edited effect. The results are compared as step
 * times, levels of single fixtures or rendered light, and the last test looks at the desk that
 * goes on playing during a long computation.
 */
#include <gtest/gtest.h>

#include "tarvik/document/steps/step_edits.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/document/effect_fixtures.h"

namespace {

struct EffectStepsTest : testing::Test {
    /// Binds the effect to the selection and makes it the edited one.
    void Edit(std::unique_ptr<CEffect> effect) {
        // The reference is taken before the pointer is moved. The effect needs its cells before
        // frames can be generated for them, hence binding comes before Generate.
        CEffect &edited = *effect;
        show.effectRuntime.SetEffect(std::move(effect));
        show.effectBinding.BindEffect(edited);
        show.effectRuntime.Generate();
    }
    void Apply(CScene &scene, bool replace) {
        steps.ApplyEffectToScene(&scene, replace, CEffectSteps::Refresh::None, -1, -1);
    }
    /// "fade+wait" of each step.
    static QString Times(const CScene &scene) {
        QStringList texts;
        for (const auto &step : scene.steps) {
            texts << QStringLiteral("%1+%2").arg(step->fade).arg(step->wait);
        }
        return texts.join(' ');
    }
    /// The first level of the fixture in each step.
    static QString FirstLevels(const CScene &scene, const CFixture &fixture) {
        QStringList texts;
        for (const auto &step : scene.steps) {
            // The writer isn't checked for null, so the fixture must have one in each step of the
            // scene.
            texts << QString::number(step->FindWriter(&fixture)->Level(0));
        }
        return texts.join(' ');
    }

    ShowBuilder desk;
    CShow &show = desk.show;
    CEffectSteps &steps = show.effectSteps;
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
};

}  // namespace

TEST_F(EffectStepsTest, CurvesBecomeStepsOfWholeFrames) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 10);
    desk.Select({&head});
    const struct {
        int length, precision, steps, fade, sample;
    } cases[] = {{1000, 1, 25, 40, 0}, {1000, 0, 25, 40, 7}, {4000, 3, 100, 40, 0}, {30, 1, 0, 0, 0}};
    // A frame lasts 40 ms: 1000 ms give 25 steps and 4000 ms give 100, while 30 ms are shorter
    // than one frame and give none. The last number is the place in the computed curve that the
    // first step has to show.
    for (const auto &row : cases) {
        CCurveEffect curves(row.length);
        curves.precision = row.precision;
        curves.channels.resize(1);
        curves.channels[0].active = true;
        curves.channels[0].channelType = ChannelType::Pan;
        show.effectBinding.BindEffect(curves);
        CScene &scene = desk.AddScene();
        for (const bool fine : {false, true}) {
            curves.channels[0].fine = fine;
            // The scene is used for both passes, and steps left from the first would be counted in
            // the second.
            scene.ClearSteps();
            // ComputeEffect takes ownership, so it gets a copy that already carries the binding.
            steps.ComputeEffect(std::make_unique<CCurveEffect>(curves), scene, 0);
            ASSERT_EQ(scene.steps.Count(), row.steps);
            if (!row.steps) {
                continue;
            }
            const CStepRenderer &step = *scene.steps.At(0);
            EXPECT_EQ(step.fade, row.fade);
            EXPECT_EQ(step.wait, 0);
            const auto &output = static_cast<const CCurveEffect &>(*step.effect).channels[0].outputs[0];
            EXPECT_EQ(step.FindWriter(&head)->Level(0), quint8(output.coarse[row.sample]));
            // Channel 1 of the head takes the fine part of the pan. Without fine it has to stay 0.
            EXPECT_EQ(step.FindWriter(&head)->Level(1), fine ? quint8(output.fine[row.sample]) : 0);
        }
    }
}

TEST_F(EffectStepsTest, ColorsFadeOrSwitch) {
    desk.Select({&par});
    for (const bool blends : {true, false}) {
        CScene &scene = desk.AddScene();
        auto effect = std::make_unique<CTrichroEffect>(120);
        effect->blendsFrames = blends;
        Edit(std::move(effect));
        // Read before Apply, which leaves the runtime without an effect.
        const int frames = show.effectRuntime.FrameCount();
        Apply(scene, false);
        ASSERT_EQ(scene.steps.Count(), frames);
        // Blended frames spend their 120 ms fading to the next colour; the others switch at once
        // and hold for 120 ms.
        EXPECT_TRUE(Times(scene).startsWith(blends ? "120+0 120+0" : "0+120 0+120"));
    }
    CScene &still = desk.AddScene();
    Edit(MakeStillColor({50, 60, 70, 0}, 700));
    Apply(still, false);
    // A colour that doesn't change needs a single step for the whole length.
    EXPECT_EQ(Times(still), "0+700");
    const CFixtureLevelWriter writer = *still.steps.At(0)->FindWriter(&par);
    EXPECT_EQ(std::vector<int>(writer.Levels(), writer.Levels() + 3), std::vector<int>({50, 60, 70}));
    EXPECT_EQ(show.effectRuntime.Effect(), nullptr);
}

TEST_F(EffectStepsTest, AnEditedEffectTakesThePlaceOfItsFormerSteps) {
    desk.Select({&par});
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 100, {{par, {1}}});
    desk.AddStep(scene, 0, 100, {{par, {2}}});
    scene.currentStep = scene.steps.At(0);
    // Two colours in one effect: two steps.
    auto wave = std::make_unique<CCurveEffect>(80);
    wave->precision = 1;
    wave->channels.resize(1);
    wave->channels[0].active = true;
    wave->channels[0].channelType = ChannelType::Red;
    wave->channels[0].offset = 0;
    Edit(std::move(wave));
    Apply(scene, false);
    ASSERT_EQ(scene.steps.Count(), 4);
    EXPECT_EQ(scene.effects.Count(), 1);
    EXPECT_EQ(scene.steps.At(3)->FindWriter(&par)->Level(0), 2);

    // The current step is the second of the effect's: all of them are replaced.
    CFixture &other = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    desk.Select({&par, &other});
    scene.ClearStepSelection();
    scene.currentStep = scene.steps.At(2);
    scene.selectedSteps = {scene.steps.At(1), scene.steps.At(2)};
    Edit(MakeStillColor({77, 0, 0, 0}));
    Apply(scene, true);
    // One step takes the place of both, although only the second of them was current.
    EXPECT_EQ(FirstLevels(scene, par), "1 77 2");
    EXPECT_EQ(scene.effects.Count(), 1);
    EXPECT_EQ(scene.currentStep, scene.steps.At(1));
    // The old pointers named removed steps, so the current step and the selection have to move to
    // the new one.
    EXPECT_EQ(scene.selectedSteps, QVector<CStepRenderer *>{scene.steps.At(1)});
    // The first step was set by hand for par alone, and it gets a writer for the added fixture as
    // well.
    EXPECT_TRUE(scene.steps.At(0)->FindWriter(&other));
    // 100 + 1000 + 100: the length is counted anew after the replacement.
    EXPECT_EQ(scene.firstPassLength, 1200);

    // Without replacing it comes behind, and without a current step at the end.
    Edit(MakeStillColor({78, 0, 0, 0}));
    Apply(scene, false);
    EXPECT_EQ(FirstLevels(scene, par), "1 77 78 2");
    scene.ClearStepSelection();
    Edit(MakeStillColor({79, 0, 0, 0}));
    // There is no current step whose effect could be replaced, so even with replace the step is
    // added at the end.
    Apply(scene, true);
    EXPECT_EQ(FirstLevels(scene, par), "1 77 78 2 79");

    // What computes nothing changes nothing.
    desk.Select({});
    // Nothing is selected, so the effect has no cells and gives no steps. The edited effect is
    // released all the same.
    Edit(MakeStillColor({80, 0, 0, 0}));
    Apply(scene, true);
    EXPECT_EQ(scene.steps.Count(), 5);
    EXPECT_EQ(show.effectRuntime.Effect(), nullptr);
}

TEST_F(EffectStepsTest, AnEditedEffectLetsGoOfWhatItDroveAndOfNothingElse) {
    CFixture &stays = desk.AddFixture(GenericProfile::Rgb, 0, 10),
             &beside = desk.AddFixture(GenericProfile::Rgb, 0, 20);
    CScene &scene = desk.AddScene();
    desk.Select({&par, &stays});
    Edit(MakeStillColor({50, 60, 70, 0}));
    Apply(scene, false);
    desk.AddStep(scene, 0, 100, {{beside, {0, 0, 30}}});
    // A level set by hand inside a step of the effect, on a fixture that the effect doesn't drive.
    scene.steps.At(0)->FindOrAddWriter(beside).SetLevel(0, 99);

    desk.Select({&stays});
    Edit(MakeStillColor({80, 0, 0, 0}));
    Apply(scene, true);
    ASSERT_EQ(scene.steps.Count(), 2);
    Layer light(4, Levels{});
    // 7 stands for the light underneath. A channel that the step leaves alone shows 7 and one that
    // it sets to 0 shows 0.
    std::fill_n(light[0].begin(), 30, quint8(7));
    scene.steps.At(0)->Render(light, false);
    const auto at = [&light](size_t address) { return std::vector<int>(&light[0][address], &light[0][address] + 3); };
    EXPECT_EQ(at(0), std::vector<int>({7, 7, 7})) << "taken out of the effect";
    EXPECT_EQ(at(10), std::vector<int>({80, 0, 0}));
    // Channel 0 is the level set by hand. Channel 1 is used nowhere in the scene and lets the 7
    // through; channel 2 is used by the later step and is therefore written as 0 here.
    EXPECT_EQ(at(20), std::vector<int>({99, 7, 0})) << "set by hand";

    // One that comes behind it takes along what was set by hand, and no frame of the effect.
    desk.Select({&par});
    Edit(MakeStillColor({40, 0, 0, 0}));
    Apply(scene, false);
    EXPECT_EQ(FirstLevels(scene, par), "0 40 0");
    // The new step in the middle doesn't repeat the 80 of the effect before it, but it does carry
    // on the 99 set by hand.
    EXPECT_EQ(FirstLevels(scene, stays), "80 0 0");
    EXPECT_EQ(FirstLevels(scene, beside), "99 99 0");
}

TEST_F(EffectStepsTest, ANewScenesUntouchedStepGivesItsPlaceToWhatIsAdded) {
    desk.Select({&par});
    // Makes the first step current before the effect is applied, so that it decides whether the
    // new step replaces it or comes behind it.
    const auto addTo = [this](CScene &scene) {
        scene.SelectVisibleStep(0);
        Edit(MakeStillColor({50, 0, 0, 0}, 700));
        Apply(scene, false);
        return Times(scene);
    };
    CScene &fresh = desk.AddScene();
    desk.AddStep(fresh, 0, 1000);
    // The step had no levels and waited 1000 ms, so it gives way. On the second call the first
    // step belongs to an effect and stays.
    EXPECT_EQ(addTo(fresh), "0+700");
    EXPECT_EQ(fresh.selectedSteps, QVector<CStepRenderer *>{fresh.steps.At(0)});
    EXPECT_EQ(addTo(fresh), "0+700 0+700");

    CScene &recorded = desk.AddScene();
    desk.AddStep(recorded, 0, 1000);
    InsertStepsOf(fresh, recorded, 0);
    // Inserting the steps of another scene follows the same rule: two steps, not three.
    EXPECT_EQ(Times(recorded), "0+700 0+700");

    // A pause that the user wants stays, and so does a lamp that he set to 0.
    CScene &pause = desk.AddScene();
    desk.AddStep(pause, 0, 500);
    // An empty step with a wait of 500 ms counts as wanted.
    EXPECT_EQ(addTo(pause), "0+500 0+700");
    CScene &dark = desk.AddScene();
    desk.AddStep(dark, 0, 1000, {{par, {0}}});
    EXPECT_EQ(addTo(dark), "0+1000 0+700");
}

TEST_F(EffectStepsTest, ACellIsLitWhereverItsChannelsAre) {
    CProfile profile;
    // The channels don't follow the order of the cells: the first three belong to cell 2, the next
    // to cell 0 and the last to cell 1. Code that took 3 * cell as the offset would light the
    // wrong ones.
    for (const int cell : {2, 0, 1}) {
        profile.beams.emplace_back(int(profile.beams.size()), 0);
        for (const int color : {ChannelType::Red, ChannelType::Green, ChannelType::Blue}) {
            CProfileChannel &channel = *profile.modes[0].Append(std::make_unique<CProfileChannel>());
            channel.type = color;
            channel.beams = {cell};
        }
    }
    CFixture &bar = desk.AddFixture(desk.AddProfile(profile), 1, 0);
    desk.Select({&bar});
    bar.selectedCells = {false, false, true};
    CScene &scene = desk.AddScene();
    Edit(MakeStillColor({50, 60, 70, 0}));
    Apply(scene, false);
    CFixtureLevelWriter writer = *scene.steps.At(0)->FindWriter(&bar);
    const auto levels = [&writer] { return std::vector<int>(writer.Levels(), writer.Levels() + 9); };
    // Cell 2 alone is selected, and its channels are the first three.
    EXPECT_EQ(levels(), std::vector<int>({50, 60, 70, 0, 0, 0, 0, 0, 0}));

    const auto &effect = static_cast<const CColorEffect &>(*scene.effects.At(0));
    // The colour is offered to each cell, but only the bound one may take it, both in the step and
    // in the preview.
    for (int cell = 0; cell < 3; ++cell) {
        writer.SetCellColor(effect, cell, {1, 2, 3, 0});  // as a video does
        show.colors.WriteFixtureColor(effect, bar, cell, 1, 2, 3, 0);
    }
    EXPECT_EQ(levels(), std::vector<int>({1, 2, 3, 0, 0, 0, 0, 0, 0}));
    // The bar is patched in universe 1 from address 0, so its nine channels are the first of this
    // layer.
    const Levels &preview = show.layers.sceneEditLevels[1];
    EXPECT_EQ(std::vector<int>(preview.begin(), preview.begin() + 9), levels());
}

TEST_F(EffectStepsTest, AVideoFillsItsScene) {
    CMatrix &matrix = AddMatrix(desk, {&par}, 1);
    desk.Select({&par});
    CScene &scene = desk.AddScene();
    desk.AddStep(scene, 0, 100, {{par, {1}}});
    scene.currentStep = scene.steps.At(0);
    auto video = std::make_unique<CMatrixVideoEffect>(40);
    video->videoLength = 5000;
    video->SetMatrix(&matrix);
    Edit(std::move(video));
    Apply(scene, false);
    // Although replace is false, the step recorded before is gone: the video is a single step as
    // long as itself.
    ASSERT_EQ(scene.steps.Count(), 1);
    EXPECT_EQ(scene.steps.At(0)->wait, 5000);
    EXPECT_TRUE(scene.Video());
    EXPECT_EQ(scene.currentStep, scene.steps.At(0));
}

TEST_F(EffectStepsTest, AnEffectScenesOwnLevelsLieOverItsSteps) {
    CFixture &spare = desk.AddFixture(GenericProfile::Dimmer, 1, 5);
    CFixtureProfileData &profile = desk.AddProfile(
        {ChannelType::Red, ChannelType::Green, ChannelType::Blue, ChannelType::Tilt, ChannelType::Shutter});
    CFixture &fixture = desk.AddFixture(profile, 0, 20);
    desk.Select({&fixture});
    // The levels cover four cases: channels of the bound fixture's profile, a channel with a
    // patched fixture, one in universe 2 where nothing was patched, and a universe that doesn't
    // exist.
    CEffectScene scene("Effect");
    scene.SetProfileLevel(profile, 3, 33);  // a tilt alone makes no head
    scene.SetProfileLevel(profile, 4, 44);
    scene.SetDmxLevel(1, 5, 55);
    scene.SetDmxLevel(2, 6, 66);
    scene.SetDmxLevel(99, 6, 66);
    auto effect = MakeStillColor({10, 20, 30, 0});
    show.effectBinding.BindEffect(*effect);
    steps.ComputeEffect(std::move(effect), scene, 0);
    ASSERT_EQ(scene.steps.Count(), 1);
    const CStepRenderer &step = *scene.steps.At(0);
    const CFixtureLevelWriter writer = *step.FindWriter(&fixture);
    // The tilt level counts only if the profile found a pair for it.
    const int tilt = profile.tables.pairs.empty() ? 0 : 33;
    EXPECT_EQ(std::vector<int>(writer.Levels(), writer.Levels() + 5), std::vector<int>({10, 20, 30, tilt, 44}));
    EXPECT_EQ(step.FindWriter(&spare)->Level(0), 55);
    // No fixture was patched at this address, so the level is written through the one the patch
    // gives for the single channel.
    EXPECT_EQ(step.FindWriter(show.patch.GetChannelFixture(2, 6))->Level(0), 66);
    for (const auto &[universe, address] : {std::pair(0, 20), {0, 22}, {0, 24}, {1, 5}, {2, 6}}) {
        EXPECT_TRUE(scene.usedChannels.Test(universe, address));
    }
    // The fixture takes addresses 20 to 24, so 25 is the first one behind it.
    EXPECT_FALSE(scene.usedChannels.Test(0, 25));
}

TEST_F(EffectStepsTest, APresetEffectSendsItsSlidersLevel) {
    CFixtureProfileData &profile = desk.AddProfile({ChannelType::Dimmer, ChannelType::Macro});
    CProfilePreset &macro = *profile.GetChannel(1)->presets.Append(std::make_unique<CProfilePreset>());
    macro.type = PresetType::Strobe;
    macro.dmxStart = 130;
    macro.dmxEnd = 200;
    profile.GetChannel(1)->type = ChannelType::Shutter;
    // Type and preset were changed after the profile was added, so it is refreshed before it is
    // patched and bound.
    profile.Refresh();
    CFixture &fixture = desk.AddFixture(profile, 0, 20);
    desk.Select({&fixture});
    CPresetEffect effect;
    effect.value = 50;
    effect.percentMin = 20;
    effect.percentMax = 80;
    effect.channels = {{ChannelType::Dimmer, -1}};
    effect.presets = {{PresetType::Strobe, 0, -1}};
    show.effectBinding.BindEffect(effect);
    for (const bool percent : {true, false}) {
        effect.inPercent = percent;
        CScene &scene = desk.AddScene();
        steps.ComputeEffect(std::make_unique<CPresetEffect>(effect), scene, 0);
        EXPECT_EQ(Times(scene), "0+10000");
        // Halfway from 20 to 80 percent is 50 percent, or 127 of 255, whichever way the preset is
        // sent.
        EXPECT_EQ(scene.steps.At(0)->FindWriter(&fixture)->Level(0), 127);
        // In percent the slider moves through the preset's range: 130 + 70 / 2 = 165. Otherwise
        // the preset's first value is sent.
        EXPECT_EQ(scene.steps.At(0)->FindWriter(&fixture)->Level(1), percent ? 165 : 130);
    }
}

TEST_F(EffectStepsTest, TheDeskPlaysOnWhileALongEffectIsComputed) {
    const auto fixtures = desk.AddFixtures(GenericProfile::Rgb, 500, 1);
    CScene &playing = desk.AddScene("Playing");
    desk.AddStep(playing, 0, 100000, {{par, {150}}});
    desk.Start(playing);
    int ticks = 0;
    // Called again and again while the steps are computed. Each call runs a whole tick of the desk
    // in the middle of the start.
    steps.breathe = [this, &ticks] {
        desk.Tick();
        ++ticks;
    };
    desk.Select(QVector<CFixture *>(fixtures.begin(), fixtures.end()));
    CEffectScene &source = AddEffectScene(desk, std::make_unique<CTrichroEffect>(100));
    ASSERT_TRUE(show.effectPlayback.StartEffectScene(&source));
    EXPECT_GT(ticks, 3);
    EXPECT_EQ(desk.Output(0, 0), 150);
    // The scene's clock has moved on by at least 25 ms for each of these ticks, so playback didn't
    // stand still.
    EXPECT_GE(playing.currentTime, 25 * ticks);
    // Takes up the queued start, so that the restart below finds an instance at index 0.
    desk.Tick();

    // The instance that gets a new effect may end before that is computed.
    steps.breathe = [this] { show.effectPlayback.ReleaseEffects(), desk.Tick(); };
    // The first breath ends the very instance that is to get the new steps. The restart has to
    // notice this and give up instead of writing to it.
    EXPECT_FALSE(show.effectPlayback.RestartRunningEffect(0, 0, 0));
    EXPECT_TRUE(show.Content().runningEffectScenes.IsEmpty());
    // A show that is being read must not play.
    steps.breathe = [] { FAIL(); };
    auto effect = std::make_unique<CTrichroEffect>(100);
    show.effectBinding.BindEffect(*effect);
    // Called directly, ComputeEffect must not breathe at all, however long it takes; one call
    // would fail the test.
    steps.ComputeEffect(std::move(effect), desk.AddScene(), 0);
}
