/*
 * Drives the edits of colours, presets and positions through a show built in memory and reads back
 * where the levels land. The same call ends in the live levels, the scene edit levels, a mask, the
 * selected steps or an effect scene, depending on what the test has opened and on the flags in
 * effectMarks. Most checks read a level together with its mark, so a channel set to 0 can be told
 * from one left alone. Undo entries and the unsaved state are checked as well, because a refused
 * edit must leave neither behind.
 */
#include <gtest/gtest.h>

#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/head_levels.h"
#include "tests/tarvik/support/show_builder.h"

// What the controls of the presets window do to the selected fixtures.

namespace {

using Levels8 = std::vector<int>;

// Nothing is open for editing at first, so edits go to the live levels until a test calls
// EditScene, EditEffectScene or EditMask.
struct SelectionEditTest : testing::Test {
    /// The live levels from an address on; -1 where none was set.
    Levels8 Live(int address, int count) { return Read(layers.liveLevels, layers.liveMarks, address, count); }
    Levels8 Edited(int address, int count) {
        return Read(layers.sceneEditLevels, layers.sceneEditMarks, address, count);
    }
    // Reads universe 0 alone. The mark decides before the level does, so a recorded 0 comes back
    // as 0 and an untouched channel as -1, which is why the result holds int.
    static Levels8 Read(const Layer &levels, const Layer &marks, int address, int count) {
        Levels8 result;
        for (size_t a = size_t(address); a < size_t(address + count); ++a) {
            result.push_back(marks[0][a] ? levels[0][a] : -1);
        }
        return result;
    }
    /// Two steps, both selected, open in the editor.
    CScene &EditScene(CFixture &fixture) {
        CScene &scene = desk.AddScene();
        for (int i = 0; i < 2; ++i) {
            // The steps write level 1 to the fixture's first channel, which gives tests a value
            // that edits of other channels must leave as it is.
            scene.selectedSteps.append(&desk.AddStep(scene, 0, 1000, {{fixture, {1}}}));
        }
        // The first step is the current one while both are selected; tests look at the second to
        // see that an edit goes beyond the current step.
        scene.currentStep = scene.steps.At(0);
        content.editScene = &scene;
        return scene;
    }
    CEffectScene &EditEffectScene() {
        CEffectScene &scene = show.effectPlayback.NewEffectScene();
        content.editScene = &scene;
        return scene;
    }
    void EditMask() {
        show.masks.AddMask("Mask");
        content.currentMask = content.masks.At(0);
        // The mask becomes the target through both the current mask and the page mode. At(0) is
        // the new mask as long as the show had none before.
        desk.desk.state.pagesMode = PagesMode::Masks;
    }
    /// A profile whose channels belong to the given beams.
    CFixtureProfileData &AddBeams(const std::vector<std::pair<int, std::vector<int>>> &channels, int beams) {
        CProfile profile;
        for (int i = 0; i < beams; ++i) {
            profile.beams.emplace_back(i, 0);
        }
        // Channels are appended in the order of the list, so an entry's place is also its offset
        // from the fixture's address.
        for (const auto &[type, ofBeams] : channels) {
            CProfileChannel &channel = *profile.modes[0].Append(std::make_unique<CProfileChannel>());
            channel.type = type;
            channel.beams = ofBeams;
        }
        return desk.AddProfile(profile);
    }

    // Must stay the first member: show, content and layers are references into it, and members are
    // initialised in the order of their declaration.
    ShowBuilder desk;
    CShow &show = desk.show;
    ShowContent &content = show.Content();
    CLevelLayers &layers = show.layers;
};

/// Two cells with colours of their own, and master colours for both.
const std::vector<std::pair<int, std::vector<int>>> kCellsAndMaster = {
    {ChannelType::Red, {0}},    {ChannelType::Green, {0}},    {ChannelType::Blue, {0}},
    {ChannelType::Red, {1}},    {ChannelType::Green, {1}},    {ChannelType::Blue, {1}},
    {ChannelType::Red, {0, 1}}, {ChannelType::Green, {0, 1}}, {ChannelType::Blue, {0, 1}}};

// The start may be greater than the end, which makes a range that runs backwards, such as pan from
// 200 down to 20.
CProfilePreset &AddRange(CProfileChannel &channel, int type, quint8 start, quint8 end) {
    CProfilePreset &preset = *channel.presets.Append(std::make_unique<CProfilePreset>());
    preset.type = type;
    preset.dmxStart = start;
    preset.dmxEnd = end;
    return preset;
}

}  // namespace

// --- Colours

TEST_F(SelectionEditTest, AColorGoesToTheSelectedCellsOrToTheMasterHeads) {
    CFixture &fixture = desk.AddFixture(AddBeams(kCellsAndMaster, 2), 0, 0);
    desk.Select({&fixture});
    // Cell 0 has offsets 0 to 2, cell 1 has 3 to 5 and the master has 6 to 8. With cell 1 alone
    // selected, just 3 to 5 may change.
    fixture.selectedCells = {false, true};
    const HeadColor color{10, 0, 20, 0, 30, 0, 40, 0};
    show.colors.SetColor(color, Heads::Cell);
    EXPECT_EQ(Live(0, 9), Levels8({-1, -1, -1, 10, 20, 30, -1, -1, -1}));
    // Only the cells are the effect's.
    show.effectMarks.drivesColor = true;
    // From a saved state, HasUnsaved tells whether the two refused calls touched the show at all,
    // which the levels alone wouldn't prove.
    desk.desk.state.showChanges.SetSaved();
    show.colors.SetColorChannel(0, 99, 0, Heads::Cell);
    show.colors.SetFixtureColor(fixture, 1, color);
    EXPECT_FALSE(desk.desk.state.showChanges.HasUnsaved());
    // Component 1 is green, so the master's green at offset 7 takes 99 even while the effect
    // drives the colours of the cells.
    show.colors.SetColorChannel(1, 99, 0, Heads::Shared);
    EXPECT_EQ(Live(0, 9), Levels8({-1, -1, -1, 10, 20, 30, -1, 99, -1}));
    // Without this the flag set above would go on refusing the writes to the cells below.
    show.effectMarks.ClearFilters();

    // One head is written whether its cell is selected or not, but not into a mask.
    show.colors.SetHeadColor(0, color, Heads::Cell);
    // The cells are heads 0 and 1, so head 2 has no channels to write and the call must simply
    // pass.
    show.colors.SetHeadColor(2, color, Heads::Cell);
    EXPECT_EQ(Live(0, 3), Levels8({10, 20, 30}));
    EditMask();
    show.colors.SetHeadColor(0, color, Heads::Cell);
    EXPECT_TRUE(content.currentMask->channels.empty());
    // Cell 1 is selected, so its three channels enter the mask, whereas the same call for the
    // unselected cell 0 left the mask empty. The live levels keep 10, 20 and 30 instead of taking
    // 1, 2 and 3.
    show.colors.SetHeadColor(1, {1, 0, 2, 0, 3, 0, 0, 0}, Heads::Cell);
    EXPECT_EQ(content.currentMask->channels.size(), 3u);
    EXPECT_EQ(Live(3, 3), Levels8({10, 20, 30}));
}

TEST_F(SelectionEditTest, AColorReachesAllSelectedStepsAsOneUndoStep) {
    CFixture &fixture = desk.AddFixture(GenericProfile::Rgbw, 0, 0);
    CScene &scene = EditScene(fixture);
    show.colors.SetColorChannel(0, 5, 0, Heads::Cell);  // the steps are meant, although no fixture is selected
    // One entry although two steps changed. Take also empties the list, so the next check sees
    // later edits alone.
    EXPECT_EQ(desk.desk.Take(), QStringList("edited 4 Color"));
    desk.Select({&fixture});
    show.colors.SetHeadColor(0, {10, 0, 20, 0, 30, 0, 40, 0}, Heads::Cell);
    show.colors.SetColorChannel(3, 50, 0, Heads::Cell);
    EXPECT_EQ(desk.desk.Take(), QStringList({"edited 4 Color", "edited 4 Color"}));
    for (const auto &step : scene.steps) {
        // The channels from 2 on are red, green, blue and white. White got 40 with the whole
        // colour and then 50 from component 3, so 50 is what stays.
        for (const auto &[channel, level] : {std::pair(2, 10), {3, 20}, {4, 30}, {5, 50}}) {
            EXPECT_EQ(step->FindWriter(&fixture)->Level(channel), level);
        }
    }
    EXPECT_EQ(Live(0, 6), Levels8(6, -1));

    // While an effect is edited, the colour goes to the scene edit levels and the steps keep
    // theirs: red stays 10 in the step. The zeros in the edit layer are marked ones, otherwise
    // they would read as -1.
    show.effectMarks.effectEditing = true;
    show.colors.SetColor({}, Heads::Cell);
    EXPECT_EQ(scene.steps.At(0)->FindWriter(&fixture)->Level(2), 10);
    EXPECT_EQ(Edited(2, 4), Levels8({0, 0, 0, 0}));
    CEffectScene &effectScene = EditEffectScene();
    // Component 2 is blue, which is channel 4 of this profile. An effect scene is asked by profile
    // and channel rather than by fixture.
    show.colors.SetColorChannel(2, 70, 0, Heads::Cell);
    EXPECT_TRUE(effectScene.HasProfileChannel(*fixture.profile, 4));
}

TEST_F(SelectionEditTest, AColorIsOneValueFromTheFirstClickOn) {
    CFixture &rgb = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CFixture &cmy = desk.AddFixture(
        desk.AddProfile({ChannelType::Cyan, ChannelType::Magenta, ChannelType::Yellow, ChannelType::Pan}), 0, 3);
    CScene &red = desk.AddScene("Red");
    // Red in cyan, magenta and yellow is 0, 255, 255. The pan of 9 belongs to this scene alone and
    // must come through under the other scenes, since a colour doesn't touch it.
    desk.AddStep(red, 0, 1000, {{rgb, {255, 0, 0}}, {cmy, {0, 255, 255, 9}}});
    desk.Select({&rgb, &cmy});

    const std::tuple<const char *, std::function<void()>, Levels8> cases[] = {
        {"green",
         [&] {
             show.colors.SetColor({0, 0, 255, 0, 0, 0, 0, 0}, Heads::Cell);
         },
         {0, 255, 0, 255, 0, 255, 9}},
        {"white",
         [&] {
             show.colors.SetColor({255, 0, 255, 0, 255, 0, 0, 0}, Heads::Cell);
         },
         {255, 255, 255, 0, 0, 0, 9}},
        {"a single component", [&] { show.colors.SetColorChannel(2, 255, 0, Heads::Cell); }, {0, 0, 255, 0, 0, 0, 9}},
    };
    for (const auto &[name, click, output] : cases) {
        CScene &scene = desk.AddScene(name);
        // The step starts without any levels, so the click itself has to bring in both fixtures.
        scene.selectedSteps.append(&desk.AddStep(scene, 0, 1000));
        // Levels left in the edit layer by the case before could otherwise pass for components of
        // this colour.
        layers.ClearSceneEditLevels();
        content.editScene = &scene;
        click();
        content.editScene = nullptr;
        scene.ComputeDuration();
        // The order counts: the edited scene starts after Red and has to cover its colour, while
        // the pan still shows Red's 9.
        desk.Start(red);
        desk.Start(scene);
        desk.Tick();
        const Levels &sent = layers.outputLevels[0];
        EXPECT_EQ(Levels8(sent.begin(), sent.begin() + 7), output) << name;
        // Releases both scenes and lets a tick pass, so that the next case starts from an idle
        // page.
        desk.Page().ReleaseScenes();
        desk.Tick();
    }
}

TEST_F(SelectionEditTest, ComponentsJoinTheEditAndLeaveIt) {
    CFixture &rgbw = desk.AddFixture(GenericProfile::Rgbw, 0, 0);
    CFixture &rgb = desk.AddFixture(GenericProfile::Rgb, 0, 10);
    desk.Select({&rgbw, &rgb});
    show.colors.RecordColorChannel(3, 80, 0, Heads::Cell);
    // Neither fixture has a component 4, so recording it changes nothing. Component 3, white, was
    // found in the first fixture alone, at address 5.
    show.colors.RecordColorChannel(4, 90, 0, Heads::Cell);
    EXPECT_EQ(Live(0, 13), Levels8({-1, -1, -1, -1, -1, 80, -1, -1, -1, -1, -1, -1, -1}));
    show.colors.RecordHeadColorChannel(0, 1, 60, 0, Heads::Cell);
    // These fixtures have one head each, so head 1 doesn't exist and green stays at 60 instead of
    // becoming 61.
    show.colors.RecordHeadColorChannel(1, 1, 61, 0, Heads::Cell);
    EXPECT_EQ(Live(3, 1), Levels8({60}));
    EXPECT_EQ(Live(11, 1), Levels8({60}));
    show.colors.ReleaseColorChannel(1, Heads::Cell);
    EXPECT_EQ(Live(0, 13), Levels8({-1, -1, -1, -1, -1, 80, -1, -1, -1, -1, -1, -1, -1}));
    show.colors.SetColor({1, 0, 1, 0, 1, 0, 1, 0}, Heads::Cell);
    // Cleared here so that the release below must be what sets it again.
    desk.desk.state.levelsChanged = false;
    // Component 7 is none of the four from 0 to 3, and then the whole colour is released, on both
    // selected fixtures even though a single head is named.
    show.colors.ReleaseHeadColorChannel(0, 7, Heads::Cell);
    EXPECT_EQ(Live(0, 13), Levels8(13, -1));
    EXPECT_TRUE(desk.desk.state.levelsChanged);
}

TEST_F(SelectionEditTest, APickedColorIsConvertedForTheProfile) {
    using namespace ChannelType;
    // Cyan, magenta and yellow are 255 minus red, green and blue. Hue spreads the circle over 0 to
    // 255, so green at 120 degrees gives 120 * 255 / 360 = 85 and blue at 240 degrees gives 170.
    const struct {
        std::vector<int> types;
        std::array<quint8, 3> rgb;
        Levels8 levels;
    } cases[] = {
        {{Red, Green, Blue}, {1, 2, 3}, {1, 2, 3}},
        {{Cyan, Magenta, Yellow}, {255, 0, 0}, {0, 255, 255}},
        {{Hue, Saturation, Value}, {255, 0, 0}, {0, 255, 255}},
        {{Hue, Saturation, Value}, {0, 255, 0}, {85, 255, 255}},
        {{Hue, Saturation, Value}, {0, 0, 255}, {170, 255, 255}},
    };
    int address = 0;
    for (const auto &row : cases) {
        CFixture &fixture = desk.AddFixture(desk.AddProfile(row.types), 0, address);
        // The fixture is handed to the calls directly, but its cells still have to be selected for
        // the colour to reach them.
        fixture.SelectAllCells(true);
        show.colors.SetFixtureColor(fixture, 0, {row.rgb[0], 0, row.rgb[1], 0, row.rgb[2], 0, 0, 0});
        EXPECT_EQ(Live(address, 3), row.levels);
        show.colors.WriteFixtureColor(CTrichroEffect(), fixture, 0, row.rgb[0], row.rgb[1], row.rgb[2], 0);
        // The levels are read without their marks, because WriteFixtureColor sets none; the check
        // after the loop, where Edited still gives -1, rests on that.
        for (size_t i = 0; i < 3; ++i) {
            EXPECT_EQ(layers.sceneEditLevels[0][size_t(address) + i], row.levels[i]);
        }
        address += 10;
    }
    EXPECT_EQ(Edited(0, 3), Levels8({-1, -1, -1}));
}

TEST_F(SelectionEditTest, AnEffectsColorGoesWhereItsChannelSettingSendsIt) {
    CFixtureProfileData &profile = desk.AddProfile({ChannelType::Dimmer, ChannelType::ColorDimmer, ChannelType::Iris});
    CProfilePreset &range = *profile.GetChannel(0)->FindPresetOfType(PresetType::Dimmer);
    range.dmxStart = 20;
    range.dmxEnd = 120;
    CFixture &fixture = desk.AddFixture(profile, 0, 0);
    fixture.SelectAllCells(true);
    // Level 30 makes a colour of 30, 60 and 90, which a single channel gets as 60, their mean. The
    // highest level usable here is 195, as 195 + 60 is 255 and more would wrap around.
    const auto write = [&](int target, quint8 level) {
        // Levels written by the call before would stay in the layer and look like a result of this
        // one.
        layers.sceneEditLevels[0].fill(0);
        CTrichroEffect effect;
        effect.channel = target;
        show.colors.WriteFixtureColor(effect, fixture, 0, level, quint8(level + 30), quint8(level + 60), 0);
        const Levels &levels = layers.sceneEditLevels[0];
        return Levels8({levels[0], levels[1], levels[2]});
    };
    EXPECT_EQ(write(CColorEffect::Dimmers, 30), Levels8({43, 0, 0}));  // 20 + 60 * 100 / 255
    EXPECT_EQ(write(CColorEffect::Dimmers, 195), Levels8({108, 0, 0})) << "it strobes behind its range";
    // Zero is sent as 0 and not scaled to the start of the range. This has to be asked before the
    // range is turned around below.
    EXPECT_EQ(DimmerCellLevel(0, range), 0) << "at 20 it may glow";
    std::swap(range.dmxStart, range.dmxEnd);
    // The range now runs from 120 down to 20, so 60 gives 120 - 60 * 100 / 255 = 120 - 23 = 97.
    EXPECT_EQ(write(CColorEffect::Dimmers, 30), Levels8({97, 0, 0}));
    range.dmxStart = range.dmxEnd = 0;
    EXPECT_EQ(write(CColorEffect::Dimmers, 30), Levels8({255, 0, 0})) << "a profile that isn't finished";
    EXPECT_EQ(write(CColorEffect::ColorDimmers, 30), Levels8({0, 60, 0}));
    EXPECT_EQ(write(2, 30), Levels8({0, 0, 60}));
    // A target of 0 or more is a channel of the profile by its index. This one has channels 0 to
    // 2, so 3 is past the end and nothing may be written.
    EXPECT_EQ(write(3, 30), Levels8({0, 0, 0}));
}

// --- Single channels

TEST_F(SelectionEditTest, ACommonPresetTakesTheRangeThatEachProfileGivesIt) {
    using namespace ChannelType;
    const auto addGobo = [this](quint8 start, quint8 end, int effectType) -> CFixture & {
        CFixtureProfileData &profile = desk.AddProfile({Shutter, GoboWheel});
        AddRange(*profile.GetChannel(1), PresetType::Gobo, start, end).effectType = effectType;
        // Puts the fixtures 10 addresses apart in the order they are made: narrow at 0 and wide at
        // 10, so their gobo channels are 1 and 11.
        return desk.AddFixture(profile, 0, 10 * content.fixtures.Count());
    };
    CFixture &narrow = addGobo(32, 63, 0), &wide = addGobo(0, 255, 0);
    CFixture &other = desk.AddFixture(desk.AddProfile({GoboWheel}), 0, 40);
    desk.Select({&narrow, &wide, &other});
    const CProfileChannel &like = *narrow.profile->GetChannel(1);
    CScene &scene = EditScene(narrow);
    const quint8 shutter = scene.steps.At(0)->FindWriter(&narrow)->Level(0);
    // The level is spread over the range of each profile: 128 becomes 32 + 128 * 31 / 255 = 47 in
    // 32 to 63, and stays 128 in 0 to 255.
    for (const auto &[level, scaled] : {std::pair(255, 63), {0, 32}, {128, 47}}) {
        show.presets.SetCommonPresetValue(like, like.presets.At(0), quint8(level), false, false);
        EXPECT_EQ(Edited(1, 1), Levels8({scaled}));
        EXPECT_EQ(Edited(11, 1), Levels8({level}));
        EXPECT_EQ(Edited(40, 1), Levels8({-1}));  // has no such preset
        EXPECT_EQ(scene.steps.At(1)->FindWriter(&narrow)->Level(1), scaled);
    }
    // The other channels of the steps keep their levels.
    EXPECT_EQ(shutter, 1);
    EXPECT_EQ(scene.steps.At(0)->FindWriter(&narrow)->Level(0), shutter);
    EXPECT_EQ(desk.desk.Take().last(), "edited 22 Common Preset");
    // Without a preset there is no range to scale into. The 9 is sent as it is, and it also
    // reaches the fixture at 40, which the preset had left out.
    show.presets.SetCommonPresetValue(like, nullptr, 9, false, false);
    EXPECT_EQ(Edited(40, 1), Levels8({9}));
    show.presets.SetChannelPresetValue(*narrow.profile->GetChannel(0), 3);
    EXPECT_EQ(desk.desk.Take().last(), "edited 6 Preset");
}

TEST_F(SelectionEditTest, CommonValuesTellMasterDimmersByTheirNumber) {
    const std::vector<int> all = {0, 1, 2, 3};
    // Channels 0 and 1 light all four beams and so are masters, while 2 to 4 light one beam each.
    // The fourth beam has no dimmer of its own.
    CFixtureProfileData &profile = AddBeams({{ChannelType::Dimmer, all},
                                             {ChannelType::Dimmer, all},
                                             {ChannelType::Dimmer, {0}},
                                             {ChannelType::Dimmer, {1}},
                                             {ChannelType::Dimmer, {2}}},
                                            4);
    CFixture &fixture = desk.AddFixture(profile, 0, 0);
    desk.Select({&fixture});
    // The live levels aren't cleared between calls, so each expected row also shows what the calls
    // before have left.
    const auto set = [&](int like, quint8 level, bool sameOrdinal) {
        show.presets.SetCommonPresetValue(*profile.GetChannel(like), nullptr, level, sameOrdinal, false);
        return Live(0, 5);
    };
    EXPECT_EQ(set(0, 10, false), Levels8({10, 10, -1, -1, -1}));
    EXPECT_EQ(set(0, 20, true), Levels8({20, 10, -1, -1, -1}));
    // Their number separates the masters only: from channel 3, the second of the cell dimmers, the
    // level still goes to the dimmers of the other cells.
    EXPECT_EQ(set(3, 30, true), Levels8({20, 10, 30, 30, 30}));
    // An effect that drives the dimmers of the cells leaves the master ones to the user.
    show.effectMarks.drivesDimmer = true;
    EXPECT_EQ(set(3, 40, true), Levels8({20, 10, 30, 30, 30}));
    EXPECT_EQ(set(1, 50, true), Levels8({20, 50, 30, 30, 30}));
}

TEST_F(SelectionEditTest, ReleasingAMasterDimmerOf16BitsLeavesTheOtherOnes) {
    CFixtureProfileData &profile = desk.AddProfile16Bit({ChannelType::Dimmer, ChannelType::Dimmer});
    // The beams are replaced after the profile was added, so Refresh has to run before a fixture
    // uses it.
    profile.beams = {{0, 0}, {1, 0}};
    profile.Refresh();
    CFixture &fixture = desk.AddFixture(profile, 0, 0);
    desk.Select({&fixture});
    // Offsets 0 and 2 are the coarse halves; their fine halves at 1 and 3 get the 100. Releasing
    // the first master must take its fine half along and leave both halves of the second.
    for (const int master : {0, 2}) {
        show.edit.SetFixtureChannelLevel(fixture, *profile.GetChannel(master), 200, 100);
    }
    show.edit.ReleaseSameChannels(*profile.GetChannel(0), true);
    EXPECT_EQ(Live(0, 4), Levels8({-1, -1, 200, 100}));
}

// --- Positions

TEST_F(SelectionEditTest, APositionIsFannedOverTheSelection) {
    // The fan is centred: four heads 10 apart start at 128 - 15 = 113. It begins at the reference
    // and wraps around, so with reference 1 the first head gets the last place, 143. Half steps go
    // away from the centre: 123.5 becomes 123 and 135.5 becomes 136. A pan of 260 stops at 255.
    const struct {
        int centre, offset, count, reference;
        Levels8 pans;
    } cases[] = {
        {128, 10, 4, 0, {113, 123, 133, 143}}, {128, 10, 4, 1, {143, 113, 123, 133}}, {128, 10, 3, 0, {118, 128, 138}},
        {128, -5, 4, 0, {136, 131, 126, 121}}, {128, 3, 4, 0, {123, 126, 129, 132}},  {250, 10, 3, 0, {240, 250, 255}},
        {100, 20, 3, 2, {100, 120, 80}},
    };
    const auto fixtures = desk.AddFixtures(GenericProfile::MovingHead, 4);
    const int channels = fixtures[0]->ChannelCount();
    for (const auto &row : cases) {
        desk.Select(QVector<CFixture *>(fixtures.begin(), fixtures.begin() + row.count));
        // The position lists pan, tilt and then their fine halves, while the channels of the head
        // alternate, so 7 is expected before 60.
        const PanTilt position{quint8(row.centre), 60, 7, 8};
        const Fan fan{row.offset, 0, row.reference};
        // The first call fills the live levels and the second the scene edit levels. Both must
        // spread the fan alike, so one expected row serves for both.
        show.panTilt.SetPanTilt(position, fan, Heads::Cell);
        show.panTilt.SetPanTiltFan(position, fan);
        for (int i = 0; i < row.count; ++i) {
            const Levels8 expected = {row.pans[size_t(i)], 7, 60, 8};
            EXPECT_EQ(Live(i * channels, 4), expected);
            EXPECT_EQ(Edited(i * channels, 4), expected);
        }
        // Setting pan alone replaces its fine half by 9 and leaves the tilt at 60 and 8, while the
        // fan applies as before.
        show.panTilt.SetPanTiltChannel(0, 0, quint8(row.centre), 9, row.offset, row.reference, Heads::Cell);
        EXPECT_EQ(Live(0, 4), Levels8({row.pans[0], 9, 60, 8}));
    }
    // With this option off, the call must not write the edit layer, so the tilt keeps 60 and
    // doesn't become 1.
    desk.options.dmxEditOutput = false;
    show.panTilt.SetPanTiltFan({1, 1, 1, 1}, {});
    EXPECT_EQ(Edited(2, 1), Levels8({60}));
}

TEST_F(SelectionEditTest, AnEffectSceneShowsOnePositionForAllOfAProfile) {
    const auto heads = desk.AddFixtures(GenericProfile::MovingHead, 2);
    const int channels = heads[0]->ChannelCount();
    desk.Select({heads[0], heads[1]});
    EditEffectScene();
    // Fanned by 20, the two heads would stand at 90 and 110. An effect scene has to give them the
    // same position.
    show.panTilt.SetPanTilt({100, 60, 0, 0}, {20, 0, 0}, Heads::Cell);
    EXPECT_EQ(Edited(0, 4), Edited(channels, 4)) << "it keeps no more";
}

TEST_F(SelectionEditTest, OnlyWholePositionsAreScaledIntoTheRange) {
    CFixtureProfileData &profile = desk.AddProfile({ChannelType::Pan, ChannelType::Tilt});
    // A backward range: 255 becomes 20, and 128 becomes 200 - 128 * 180 / 255 = 110.
    AddRange(*profile.GetChannel(0), PresetType::Pan, 200, 20);
    profile.Refresh();
    CFixture &fixture = desk.AddFixture(profile, 0, 0);
    desk.Select({&fixture});
    for (const auto &[pan, scaled] : {std::pair(255, 20), {1, 200}, {128, 110}}) {
        show.panTilt.SetHeadPanTilt(0, {quint8(pan), 5, 0, 0}, {}, Heads::Cell);
        EXPECT_EQ(Live(0, 2), Levels8({scaled, 5}));
        // A single channel is sent as it is, without the range. The last pass leaves 128 and 5,
        // which the refused calls below must not change.
        show.panTilt.SetPanTiltChannel(0, 0, quint8(pan), 0, 0, 0, Heads::Cell);
        EXPECT_EQ(Live(0, 2), Levels8({pan, 5}));
    }
    show.panTilt.SetHeadPanTilt(1, {9, 9, 9, 9}, {}, Heads::Cell);
    show.panTilt.SetPanTiltChannel(1, 1, 9, 9, 0, 0, Heads::Cell);  // there is no second tilt
    show.effectMarks.drivesPanTilt = true;
    show.panTilt.SetPanTilt({9, 9, 9, 9}, {}, Heads::Cell);
    EXPECT_EQ(Live(0, 2), Levels8({128, 5}));
}

TEST_F(SelectionEditTest, PositionChannelsJoinTheEditAndLeaveItWithTheirFineHalves) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 0);
    desk.Select({&head});
    show.panTilt.RecordPanTiltChannel(1, 0, 40, 41, Heads::Cell);
    // Channel 0 is pan and 1 is tilt. Recording 2 does nothing, but releasing 2 further down takes
    // back both, together with their fine halves.
    show.panTilt.RecordPanTiltChannel(2, 0, 50, 51, Heads::Cell);
    EXPECT_EQ(Live(0, 4), Levels8({-1, -1, 40, 41}));
    show.panTilt.RecordHeadPanTiltChannel(0, 0, 0, 30, 31, Heads::Cell);
    EXPECT_EQ(Live(0, 4), Levels8({30, 31, 40, 41}));
    show.panTilt.ReleaseHeadPanTiltChannel(0, 1, 0, Heads::Cell);
    EXPECT_EQ(Live(0, 4), Levels8({30, 31, -1, -1}));
    show.panTilt.RecordPanTiltChannel(1, 0, 40, 41, Heads::Cell);
    show.panTilt.ReleasePanTiltChannel(2, 0, Heads::Cell);
    EXPECT_EQ(Live(0, 4), Levels8(4, -1));
}

TEST_F(SelectionEditTest, AStoredPositionComesBackWhereOnlyAPartOfTheChannelMovesTheHead) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 0);
    CProfilePreset range;
    range.dmxStart = 20;
    range.dmxEnd = 120;
    // The profile holds just a pointer to the range, so the range has to stay in scope while
    // levels are computed.
    head.profile->tables.pairs.front().pans.front().preset = &range;
    desk.Select({&head});
    for (const bool isInverted : {false, true}) {
        show.patch.SetInversion(head, isInverted, false);
        // Goes through the whole pan channel, normal and inverted, because an error of one step in
        // scaling there and back might show at a few positions only.
        for (int position = 0; position <= 255; ++position) {
            show.panTilt.SetPanTilt({quint8(position), 0, 7, 0}, {}, Heads::Cell);
            desk.Tick(25, 1);
            const Levels stored = layers.outputLevels[0];
            show.positions.GetPosPreset(0).StorePosition(head);
            // Without this the old live levels would still produce the right output and hide a
            // preset that restores nothing.
            layers.ClearLiveLevels();
            show.positions.ApplyPosPreset(0, Heads::Cell);
            desk.Tick(25, 1);
            ASSERT_EQ(layers.outputLevels[0], stored) << position << (isInverted ? ", inverted" : "");
        }
    }
}

TEST_F(SelectionEditTest, PositionPresetsAreStoredByFixture) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 0);
    CFixture &scanner = desk.AddFixture(GenericProfile::Scanner, 0, 100);
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 200);
    // StorePosition takes what is being sent, so the output is filled by hand and no tick is
    // needed.
    layers.outputLevels[0][0] = 128;
    layers.outputLevels[0][1] = 64;
    layers.outputLevels[0][2] = 1;
    layers.outputLevels[0][3] = 2;
    layers.outputLevels[0][100] = 128;
    CPositionPreset &preset = show.positions.GetPosPreset(1);
    // The par has neither pan nor tilt and gets no entry, and the second visit to the head
    // replaces its first entry. That leaves two of the four.
    for (CFixture *fixture : {&head, &scanner, &par, &head}) {
        preset.StorePosition(*fixture);
    }
    ASSERT_EQ(preset.entries.size(), 2u);
    EXPECT_EQ(preset.entries[0].position.pan, 128 * 256 + 64);
    EXPECT_EQ(preset.entries[1].position.pan, 32768);  // without a fine channel

    desk.Select({&head, &par});
    // Asking for preset 5 creates those up to it, six in all. The new one is empty and sets
    // nothing.
    show.positions.ApplyPosPreset(5, Heads::Cell);
    EXPECT_EQ(content.posPresets.Count(), 6);
    EXPECT_EQ(Live(0, 4), Levels8(4, -1));
    show.positions.ApplyPosPreset(1, Heads::Cell);
    EXPECT_EQ(Live(0, 4), Levels8({128, 64, 1, 2}));
    EXPECT_EQ(Live(100, 1), Levels8({-1}));

    CScene &scene = EditScene(head);
    show.positions.ApplyHeadPosPreset(0, 1, Heads::Cell);
    EXPECT_EQ(desk.desk.Take(), QStringList("edited 5 Pan Tilt"));
    EXPECT_EQ(scene.steps.At(1)->FindWriter(&head)->Level(1), 64);
    // The selected par has no entry in the preset, so nothing changes and no undo entry may
    // appear.
    desk.Select({&par});
    show.positions.ApplyPosPreset(1, Heads::Cell);
    EXPECT_TRUE(desk.desk.Take().isEmpty());

    content.editScene = nullptr;
    // Deleting a fixture must also remove its entry from the preset, which refers to fixtures by
    // pointer.
    show.patch.DeleteFixtures({&head}, false, true);
    EXPECT_EQ(preset.entries.size(), 1u);
    EXPECT_EQ(preset.entries[0].fixture, &scanner);
}

TEST_F(SelectionEditTest, AComponentIsSwitchedOnByItself) {
    CFixture &par = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    desk.Select({&par});
    CScene &scene = EditScene(par);
    show.colors.SetColor({10, 0, 20, 0, 30, 0, 0, 0}, Heads::Cell);
    show.colors.ReleaseColorChannel(0, Heads::Cell);
    show.colors.ReleaseColorChannel(1, Heads::Cell);
    // Green comes back with 120 and must not bring red along, which was released just before it.
    show.colors.RecordColorChannel(1, 120, 0, Heads::Cell);
    Layer light(4);
    // The step is rendered onto a ground of 77, so a channel that it doesn't write shows 77: red
    // is let through, green gives 120 and blue still 30.
    light[0].fill(77);
    scene.steps.At(1)->Render(light, false);
    EXPECT_EQ(Levels8(light[0].begin(), light[0].begin() + 3), Levels8({77, 120, 30}));
}

// --- What an effect drives

TEST_F(SelectionEditTest, AnEditedEffectMarksItsChannels) {
    CFixture &rgbw = desk.AddFixture(GenericProfile::Rgbw, 0, 0);
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 10);
    const auto marked = [this](int address, int count) {
        Levels8 marks;
        for (int i = 0; i < count; ++i) {
            marks.push_back(layers.effectMarks[0][size_t(address + i)]);
        }
        // Cleared after reading, so a later check sees just the marks set since then. Each call of
        // marked therefore uses them up.
        layers.ClearEffectMask();
        return marks;
    };
    CTrichroEffect effect;
    // No fixture is selected yet, so there is nothing to mark.
    show.effectMarks.MarkColorEffectChannels(effect);
    EXPECT_EQ(marked(0, 6), Levels8(6, 0));
    desk.Select({&rgbw, &head});
    show.effectMarks.MarkColorEffectChannels(effect);
    EXPECT_EQ(marked(0, 6), Levels8({0, 0, 1, 1, 1, 1}));
    effect.channel = CColorEffect::Dimmers;
    show.effectMarks.MarkColorEffectChannels(effect);
    EXPECT_EQ(marked(0, 6), Levels8({1, 0, 0, 0, 0, 0}));
    EXPECT_TRUE(show.effectMarks.drivesDimmer);
    show.effectMarks.MarkPanTiltEffectChannels();
    // Starts one address before the head and ends one after its pan and tilt channels, to catch
    // marks that spill over.
    EXPECT_EQ(marked(9, 6), Levels8({0, 1, 1, 1, 1, 0}));
    show.effectMarks.SelectEffectChannelType(ChannelType::Shutter);
    // The edit marks are set too, besides the effect marks that the next line reads and clears.
    EXPECT_EQ(layers.sceneEditMarks[0][1], 1);
    EXPECT_EQ(marked(0, 3), Levels8({0, 1, 0}));
}
