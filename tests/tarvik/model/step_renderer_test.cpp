/*
 * Checks how a step of a scene becomes DMX levels, and how edits, DMX input and videos bring
 * levels in. A test patches fixtures into the show of `desk`, gives a step their levels, sets up
 * `scene` and compares what rendering leaves in `out`. The scene writes only the channels in
 * `scene.active`, unless a switch or a mask forces others. A step level of 0 doesn't put its
 * channel there, so tests do that by hand where the 0 has to count.
 */
#include "tarvik/model/steps/step_renderer.h"

#include <gtest/gtest.h>

#include <QTest>
#include <random>

#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/common/support/media_files.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

using namespace ChannelType;
using Bytes = std::vector<int>;

struct StepTest : testing::Test {
    ShowBuilder desk;
    CScene &scene = desk.AddScene();
    Layer out = Layer(4, Levels{});

    /// The first levels of a universe after the step was rendered over `before`.
    Bytes Render(const CStepRenderer &step, const Bytes &before, bool withScene = true, size_t universe = 0) {
        // Only the first `before.size()` addresses are set again. The rest of the universe still
        // holds what an earlier render left.
        std::copy(before.begin(), before.end(), out[universe].begin());
        step.Render(out, withScene);
        return Bytes(out[universe].begin(), out[universe].begin() + int(before.size()));
    }
    // The mark tells an edited 0 from an untouched channel, so both arrays have to be set.
    void Edit(int universe, int address, quint8 level) {
        desk.show.layers.sceneEditLevels[size_t(universe)][size_t(address)] = level;
        desk.show.layers.sceneEditMarks[size_t(universe)][size_t(address)] = 1;
    }
};

}  // namespace

TEST_F(StepTest, PriorityDecidesWhatStays) {
    CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, 0, 1);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{fixture, {100, 0, 50}}});
    // Green has the level 0 and so doesn't claim its channel. Without this line address 2 would
    // stay at 200 instead of falling to 0.
    scene.active.Set(0, 2);
    EXPECT_EQ(Render(step, {9, 200, 200, 20, 9}), Bytes({9, 100, 0, 50, 9}));
    scene.priority = 0;
    // With priority 0 the higher level wins at each address: 200 stays over 100 and over 0, while
    // blue rises from 20 to 50.
    EXPECT_EQ(Render(step, {9, 200, 200, 20, 9}), Bytes({9, 200, 200, 50, 9}));
    // A channel that the scene doesn't control stays in any case.
    scene.priority = 1;
    scene.active.Set(0, 1, false);
    EXPECT_EQ(Render(step, {9, 200, 200, 20, 9}), Bytes({9, 200, 0, 50, 9}));
}

TEST_F(StepTest, DimmerChangesDimmersAndColors) {
    CFixture &fixture = desk.AddFixture(desk.AddProfile({Dimmer, Pan, Red, Green, Blue}), 0, 0);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{fixture, {100, 100, 100, 50, 10}}});
    scene.dimmer = 25;
    // A dimmer of 50 leaves levels as they are, so 25 halves them: 100 becomes 50 and 10 becomes
    // 5. Pan is a position and keeps its 100.
    EXPECT_EQ(Render(step, {0, 0, 0, 0, 0}), Bytes({50, 100, 50, 25, 5}));
    scene.dimmer = 0;
    EXPECT_EQ(Render(step, {0, 0, 0, 0, 0}), Bytes({0, 100, 0, 0, 0}));
    scene.dimmer = 100;
    // Above 50 the levels aren't simply scaled on: red goes from 100 to 255, not to 200.
    EXPECT_EQ(Render(step, {0, 0, 0, 0, 0})[2], 255);
    EXPECT_EQ(Render(step, {0, 0, 0, 0, 0}, false), Bytes({100, 100, 100, 50, 10}));
    scene.dimmer = 0;
    scene.priority = 0;
    EXPECT_EQ(Render(step, {7, 7, 7, 7, 7}), Bytes({7, 100, 7, 7, 7}));
}

TEST_F(StepTest, SwitchesForceTheirChannels) {
    CFixtureProfileData &profile = desk.AddProfile({Dimmer, Shutter, Pan, Cyan, Magenta, Yellow, White});
    auto open = std::make_unique<CProfilePreset>();
    open->isDefault = true;
    open->dmxDefault = 42;
    profile.GetChannel(1)->presets.Append(std::move(open));
    CFixture &fixture = desk.AddFixture(profile, 0, 0);
    // Only pan has a level, so the scene controls address 2 alone. The other changes below come
    // from the switches.
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{fixture, {0, 0, 33, 0, 0, 0, 0}}});
    const Bytes before(7, 9);

    scene.blackOut = true;
    // Dark is 0 for dimmer, shutter and white, but 255 for cyan, magenta and yellow, which filter
    // light away.
    EXPECT_EQ(Render(step, before), Bytes({0, 0, 33, 255, 255, 255, 0}));
    EXPECT_TRUE(scene.forced.Test(0, 0));
    EXPECT_FALSE(scene.forced.Test(0, 2));
    scene.beamOn = true;  // black-out comes first
    EXPECT_EQ(Render(step, before)[0], 0);
    scene.blackOut = false;
    // A dimmer without a default preset opens fully.
    EXPECT_EQ(Render(step, before), Bytes({255, 42, 33, 0, 0, 0, 255}));
    scene.beamOn = false;
    // This render also takes back the marks that the one before it left in `forced`.
    EXPECT_EQ(Render(step, before), Bytes({9, 9, 33, 9, 9, 9, 9}));
    EXPECT_FALSE(scene.forced.Test(0, 0));
}

TEST_F(StepTest, LiveColorTakesTheColorsOfTheScene) {
    CFixture &rgb = desk.AddFixture(desk.AddProfile({Red, Green, Blue, White}), 0, 0);
    CFixture &cmy = desk.AddFixture(desk.AddProfile({Cyan, Magenta, Yellow}), 0, 4);
    // The levels of 1 just make the scene take the channels, and the live color replaces them.
    // Blue has 0 and isn't taken, so it stays 0 though the color has 50 there.
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{rgb, {1, 1, 0, 1}}, {cmy, {1, 1, 1}}});
    scene.liveColor = true;
    scene.color = {200, 100, 50, 25};
    EXPECT_EQ(Render(step, Bytes(7, 0)), Bytes({200, 100, 0, 25, 55, 155, 205}));
    EXPECT_FALSE(scene.forced.Test(0, 1)) << "without a dimmer the colours fade with the scene";
    scene.dimmer = 25;
    // The dimmer works before the color is turned into its complement: green 100 becomes 50, and
    // magenta 255 - 50 = 205. Halving the 155 from above would let more light through instead.
    // White falls from 25 to 12, as fractions are cut.
    EXPECT_EQ(Render(step, Bytes(7, 0)), Bytes({100, 50, 0, 12, 155, 205, 230}));
    scene.dimmer = 50;
    scene.priority = 0;
    EXPECT_EQ(Render(step, Bytes(7, 150)), Bytes({200, 150, 150, 150, 150, 155, 205}));
}

TEST_F(StepTest, SingleChannels) {
    CFixture channel(2, 7);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{channel, {80}}});
    EXPECT_EQ(Render(step, Bytes(9, 0), true, 2)[7], 80);
    scene.beamOn = true;
    // A single channel has no profile that could tell an open level, so beam on leaves the 80.
    // Black-out needs no profile.
    EXPECT_EQ(Render(step, Bytes(9, 0), true, 2)[7], 80);
    scene.blackOut = true;
    EXPECT_EQ(Render(step, Bytes(9, 9), true, 2)[7], 0);
}

TEST_F(StepTest, PhasingShiftsFixturesThroughTheSteps) {
    const auto dimmers = desk.AddFixtures(GenericProfile::Dimmer, 4);
    for (quint8 s = 0; s < 4; ++s) {
        std::vector<FixtureLevels> levels;
        for (quint8 f = 0; f < 4; ++f) {
            // The tens tell the step and the units the fixture: 23 is the third fixture in the
            // third step. An expected level thus shows which step it came from.
            levels.push_back({*dimmers[f], {quint8(10 * s + f + 1)}});
        }
        desk.AddStep(scene, 0, 1000, levels);
    }
    const CStepRenderer &last = *scene.steps.At(3);
    struct Case {
        int phasing;
        Bytes levels;
    };
    // Each fixture lags behind the one before it by this share of the 4 steps. At 25 percent that
    // is 1 step, so the fourth fixture is 3 steps back and shows 4. At 50 percent the third
    // fixture is 4 steps back, which leads round to the same step. 24 percent is 0.96 steps and is
    // cut to 0 before it's multiplied; otherwise the fourth fixture would be 2 steps back.
    for (const Case &test : {Case{0, {31, 32, 33, 34}}, Case{50, {31, 12, 33, 14}}, Case{25, {31, 22, 13, 4}},
                             Case{100, {31, 32, 33, 34}}, Case{24, {31, 32, 33, 34}}}) {
        scene.phasing = test.phasing;
        EXPECT_EQ(Render(last, Bytes(4, 0)), test.levels) << test.phasing << " percent";
    }
    scene.phasing = 50;
    EXPECT_EQ(Render(last, Bytes(4, 0), false), Bytes({31, 32, 33, 34}));
    // The steps may have them in another order.
    scene.steps.At(1)->RemoveWriter(1);
    // The new writer goes to the end, so this step now holds the first, third, fourth and second
    // dimmer. That is why index 2 below removes the fourth.
    scene.steps.At(1)->AddWriter(*dimmers[1]).StoreLevel(0, 12);
    EXPECT_EQ(Render(last, Bytes(4, 0)), Bytes({31, 12, 33, 14}));
    // A fixture that the other step lacks shows nothing.
    scene.steps.At(1)->RemoveWriter(2);
    EXPECT_EQ(Render(last, Bytes(4, 0)), Bytes({31, 12, 33, 0}));
}

TEST_F(StepTest, MasksLieOverEverything) {
    CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{fixture, {100, 100, 100}}});
    // An entry is universe, address and level. Address 3 lies behind the fixture and is set all
    // the same, while universe 99 isn't in `out` and is passed over. The scene keeps a pointer, so
    // the mask must outlive the renders.
    Mask mask{"Mask", {{0, 1, 7}, {0, 3, 8}, {99, 0, 9}}};
    scene.masks.append(&mask);
    scene.priority = 0;
    EXPECT_EQ(Render(step, {0, 200, 0, 200}), Bytes({100, 7, 100, 8}));
    EXPECT_EQ(Render(step, {0, 200, 0, 200}, false), Bytes({100, 7, 100, 8}));
}

TEST_F(StepTest, NeighboursMergeLikeSingleFixtures) {
    // The fixed seed gives the same levels in every run, so a failure can be repeated.
    std::mt19937 random(1);
    const auto level = [&random] { return quint8(random()); };
    for (GenericProfile profile : {GenericProfile::Rgb, GenericProfile::MovingHead, GenericProfile::Dimmer}) {
        desk.AddFixtures(profile, 60, int(profile) % 3);
    }
    for (int priority : {0, 1}) {
        scene.priority = priority;
        CStepRenderer step(scene);
        for (const auto &fixture : desk.show.Content().fixtures) {
            CFixtureLevelWriter writer = step.AddWriter(*fixture);
            for (int i = 0; i < writer.Count(); ++i) {
                random() % 4 ? writer.SetLevel(i, level()) : writer.StoreLevel(i, level());
            }
        }
        for (Levels &universe : out) {
            std::generate(universe.begin(), universe.end(), level);
        }
        Layer single = out;
        // Written one by one, the fixtures can't be merged, which makes `single` the reference for
        // Render. Whole layers are compared, so a merged run that is a channel too long shows as
        // well.
        for (const CFixtureLevelWriter &writer : step.Writers()) {
            writer.Write(single, true);
        }
        step.Render(out, true);
        EXPECT_EQ(out, single);
    }
}

TEST_F(StepTest, LevelsFollowAFixtureThatMoves) {
    CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{fixture, {1, 2, 3}}});
    fixture.MoveTo(1, 2);
    for (int i = 0; i < 3; ++i) {
        // Active channels are kept by address and don't follow the fixture, so its new addresses
        // have to be taken here.
        scene.active.Set(1, 2 + i);
    }
    EXPECT_EQ(Render(step, Bytes(5, 0)), Bytes(5, 0));
    EXPECT_EQ(Render(step, Bytes(5, 0), true, 1), Bytes({0, 0, 1, 2, 3}));
}

TEST_F(StepTest, WritersKeepTheirLevelsWhenOthersComeAndGo) {
    const auto fixtures = desk.AddFixtures(GenericProfile::Rgb, 4);
    CStepRenderer step(scene);
    const std::vector<quint8> levels{1, 2, 3, 4, 5, 6, 7, 8, 9};
    for (int i = 0; i < 3; ++i) {
        step.AddWriter(*fixtures[size_t(i)], levels.data() + 3 * i, 3);
    }
    step.RemoveWriter(1);
    // The order is now the fourth, first and third fixture. The new writer starts at 0 and doesn't
    // inherit the levels of the one whose place it takes.
    EXPECT_EQ(step.InsertWriter(0, *fixtures[3]).Level(0), 0);
    step.Writers()[0].StoreLevel(5, 60);  // a channel more than the fixture has
    // The sixth level of the writer before it must not land in the levels of this one.
    EXPECT_EQ(step.Writers()[1].Level(2), 3);
    EXPECT_EQ(step.FindWriter(fixtures[2])->Level(0), 7);
    EXPECT_EQ(step.FindWriter(fixtures[2])->Level(3), 0);
    EXPECT_FALSE(step.FindWriter(fixtures[1]));

    // The copy has to keep the 3 when the original gets 99, and its three writers when the
    // original loses one.
    const CStepRenderer copy(scene, step, nullptr);
    step.Writers()[1].StoreLevel(2, 99);
    EXPECT_EQ(copy.Writers()[1].Level(2), 3);
    step.RemoveWriter(0);
    EXPECT_EQ(step.Writers()[0].Level(2), 99);
    EXPECT_EQ(copy.Writers().size(), 3u);
    EXPECT_EQ(copy.FindWriter(fixtures[2])->Level(0), 7);
}

TEST_F(StepTest, RecordsWhatIsEdited) {
    CFixture &first = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CFixture &second = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    desk.AddFixture(GenericProfile::Rgb, 0, 6);
    desk.AddFixture(GenericProfile::Dimmer, 0, 9);
    Edit(0, 0, 10);
    Edit(0, 1, 0);
    Edit(0, 4, 20);
    Edit(0, 9, 0);
    Edit(1, 9, 30);

    CStepRenderer step(scene);
    step.RecordEditLevels(false);
    // The third RGB fixture wasn't edited and gets no writer. The dimmer gets one although it was
    // edited to 0, and the channel without a fixture comes last.
    ASSERT_EQ(step.Writers().size(), 4u);
    EXPECT_EQ(step.FindWriter(&first)->Level(0), 10);
    EXPECT_EQ(step.FindWriter(&second)->Level(1), 20);
    EXPECT_EQ(step.Writers()[3].Level(0), 30);
    EXPECT_TRUE(step.Writers()[3].Fixture().IsChannelRecord());
    EXPECT_TRUE(scene.active.Test(1, 9));
    EXPECT_FALSE(scene.active.Test(0, 9)) << "a level of 0 takes no channel";
    for (int address = 0; address < 6; ++address) {
        EXPECT_TRUE(scene.active.Test(0, address)) << "but a colour is one value: " << address;
    }

    CScene &other = desk.AddScene("Selected");
    desk.Select({&second});
    CStepRenderer selected(other);
    selected.RecordEditLevels(true);
    ASSERT_EQ(selected.Writers().size(), 1u);
    EXPECT_EQ(selected.Writers()[0].Level(1), 20);
}

TEST_F(StepTest, RecordsOnlyTheSelectedCells) {
    CFixtureProfileData &profile = desk.AddProfile({Dimmer, Dimmer}, 2);
    profile.GetChannel(0)->beams = {0};
    profile.GetChannel(1)->beams = {1};
    CFixture &fixture = desk.AddFixture(profile, 0, 0);
    fixture.selectedCells = {false, true};
    Edit(0, 0, 10);
    Edit(0, 1, 20);
    CStepRenderer step(scene);
    CFixtureLevelWriter writer = step.AddWriter(fixture);
    writer.LoadEditLevels(true);
    EXPECT_EQ(writer.Level(0), 0);
    EXPECT_EQ(writer.Level(1), 20);
    // A channel that the scene has already keeps its level.
    scene.active.Set(0, 0);
    writer.LoadEditLevels(true);
    // The first cell still isn't selected. Its 10 gets in because the scene now controls the
    // channel.
    EXPECT_EQ(writer.Level(0), 10);
}

TEST_F(StepTest, RecordsDmxInputInItsRange) {
    CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, 1, 10);
    Levels &input = desk.show.layers.inputLevels[1];
    input[5] = 50;
    input[10] = 100;
    input[12] = 120;
    input[20] = 200;
    // The range lets in the addresses 5 and 10 but not 12 and 20, so it cuts through the fixture,
    // which lies at 10 to 12.
    desk.options.recordedChannels[1] = {0, 11};
    CStepRenderer step(scene);
    step.RecordFromInput(1);
    ASSERT_EQ(step.Writers().size(), 2u);
    EXPECT_EQ(step.Writers()[0].Level(0), 50);
    EXPECT_EQ(step.FindWriter(&fixture)->Level(0), 100);
    EXPECT_EQ(step.FindWriter(&fixture)->Level(2), 0);  // behind the last recorded channel
    step.RecordFromInput(200);
    EXPECT_EQ(step.Writers().size(), 2u);
}

TEST_F(StepTest, AnEditedFixtureJoinsAllSteps) {
    CFixture &old = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CFixture &added = desk.AddFixture(GenericProfile::Rgb, 0, 3);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{old, {1, 2, 3}}});
    CStepRenderer &other = desk.AddStep(scene, 0, 1000, {{old, {4, 5, 6}}});
    desk.Select({&old, &added});
    Edit(0, 3, 77);
    // Both selected fixtures get the level, though only `old` has a writer in this step. `added`
    // gets one here and in the other step, where it starts at 0.
    step.SetChannelOnSelected(*added.profile->GetChannel(0), 77);
    EXPECT_EQ(step.FindWriter(&old)->Level(0), 77);
    EXPECT_EQ(step.FindWriter(&added)->Level(0), 77);
    ASSERT_TRUE(other.FindWriter(&added));
    EXPECT_EQ(other.FindWriter(&added)->Level(0), 0);

    step.SetFixtureColor(added, 0, {9, 0, 8, 0, 7, 0, 0, 0}, Heads::Cell);
    EXPECT_EQ(step.FindWriter(&added)->Level(2), 7);
    // Nothing matches these heads, so the blue of 7 must stay and not become 1.
    step.SetFixtureColor(added, 0, {1, 0, 1, 0, 1, 0, 0, 0}, Heads::Shared);  // it has none
    EXPECT_EQ(step.FindWriter(&added)->Level(2), 7);
}

TEST_F(StepTest, AVideoColorsTheCellsOfItsMatrix) {
    CFixture &left = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CFixture &right = desk.AddFixture(GenericProfile::Dimmer, 0, 3);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{left, {1, 1, 1}}, {right, {1}}});
    CMatrixVideoEffect effect;
    effect.columns = 3;
    effect.rows = 1;
    effect.cells = {{&left, 0, true}, {nullptr, -1, true}, {&right, 0, true}};
    effect.driven = scene.active;

    step.RenderMatrix(out, effect, true);
    EXPECT_EQ(out[0][0], 0) << "nothing is rendered without a picture";

    // The plain color is red 200, green 100 and blue 0. The codec works without loss, so the
    // levels can be checked closely.
    const QString file = MakeMedia(
        "orange.avi", {"-f", "lavfi", "-i", "color=c=0xC86400:s=64x48:d=2", "-c:v", "ffv1", "-pix_fmt", "bgr0"});
    ASSERT_TRUE(effect.video.Open(file, false));
    effect.video.Play();
    // Frames arrive through the event loop, which this wait keeps running.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !effect.video.GetFrame().isNull(); }));
    effect.video.Pause();
    step.RenderMatrix(out, effect, true);
    EXPECT_NEAR(out[0][0], 200, 2);  // as exact as a decoder is
    EXPECT_NEAR(out[0][1], 100, 2);
    EXPECT_EQ(out[0][3], 1);

    effect.intensity = 50;
    effect.saturation = 100;
    effect.channel = CColorEffect::Dimmers;
    step.RenderMatrix(out, effect, true);
    // The dimmer follows the strongest part of the color: half of 200 is 100. An average of the
    // three parts would give 50.
    EXPECT_NEAR(out[0][3], 100, 2);
    effect.intensity = 200;
    effect.channel = CColorEffect::ColorHeads;
    step.RenderMatrix(out, effect, true);
    // Green reaches 255 as well, where doubling its 100 would give 200. Blue is 0 and stays there.
    EXPECT_EQ(Bytes(out[0].begin(), out[0].begin() + 3), Bytes({255, 255, 0}));
}
