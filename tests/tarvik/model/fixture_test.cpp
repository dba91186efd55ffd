/*
 * Sets colours, positions and single channels on a CFixture and reads the levels back from the
 * desk's live layer or from a step's writer. Which channels are reached depends on the profile,
 * whose channels list the cells they belong to, and on the cells that are selected. The later
 * tests check names, group layouts and default levels, which use no output.
 */
#include "tarvik/model/fixtures/fixture.h"

#include <gtest/gtest.h>

#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/color_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

using namespace ChannelType;

struct FixtureTest : testing::Test {
    ShowBuilder desk;

    quint8 Live(int universe, int address) { return desk.show.layers.liveLevels[size_t(universe)][size_t(address)]; }
    /// Two cells with a colour and a dimmer each, and a master dimmer.
    CFixture &TwoCells() {
        // Channels 0 to 2 are the colour of cell 0 and 3 to 5 that of cell 1; 6 and 7 are their
        // dimmers. Channel 8 is left without a cell and so serves as the master. At address 100
        // they take 100 to 108.
        CFixtureProfileData &profile = desk.AddProfile({Red, Green, Blue, Red, Green, Blue, Dimmer, Dimmer, Dimmer}, 2);
        for (int i = 0; i < 8; ++i) {
            profile.GetChannel(i)->beams = {i < 6 ? i / 3 : i - 6};
        }
        // Has to follow the change of the channels' cells, so that what the profile derives from
        // its channels fits them.
        profile.Refresh();
        return desk.AddFixture(profile, 1, 100);
    }
};

}  // namespace

TEST_F(FixtureTest, SetsOnlyWhatTheSelectedCellsUse) {
    CFixture &fixture = TwoCells();
    fixture.selectedCells = {false, true};
    // Red, green and blue stand at indexes 0, 2 and 4 of the list: 10 goes to address 103 and 30
    // to 105, while cell 0, which isn't selected, stays at 0.
    fixture.SetColor({10, 0, 20, 0, 30, 0, 0, 0}, Heads::Cell, EditLayer::Live);
    EXPECT_EQ(Live(1, 100), 0);
    EXPECT_EQ(Live(1, 103), 10);
    EXPECT_EQ(Live(1, 105), 30);

    fixture.SetChannelValue(*fixture.profile->GetChannel(6), 99, EditLayer::Live);
    fixture.SetChannelValue(*fixture.profile->GetChannel(8), 77, EditLayer::Live);  // of all cells
    EXPECT_EQ(Live(1, 106), 0);
    EXPECT_EQ(Live(1, 108), 77);

    // A single head is meant as such.
    fixture.SetHeadColor(0, {1, 0, 2, 0, 3, 0, 0, 0}, Heads::Cell, EditLayer::Live);
    EXPECT_EQ(Live(1, 101), 2);
    EXPECT_EQ(fixture.FirstUsedColorHead(Heads::Cell), 1);
}

TEST_F(FixtureTest, ChannelsKnowTheirCells) {
    CFixture &fixture = desk.AddFixture(desk.AddProfile({Dimmer}, 4), 0, 0);
    CProfileChannel channel;
    EXPECT_TRUE(fixture.UsesChannel(channel));
    // The fixture has four cells, so 9 and -1 name none and must be passed over, not used as an
    // index. A channel without cells, as above, is used whatever is selected.
    channel.beams = {1, 3, 9, -1};
    EXPECT_FALSE(fixture.UsesChannel(channel));
    fixture.selectedCells[1] = true;
    EXPECT_TRUE(fixture.UsesChannel(channel));
}

TEST_F(FixtureTest, PanStaysWithinItsRange) {
    CFixtureProfileData &profile = desk.AddProfile({Pan, Tilt});
    auto range = std::make_unique<CProfilePreset>();
    range->type = PresetType::Pan;
    range->dmxStart = 20;
    range->dmxEnd = 100;
    profile.GetChannel(0)->presets.Append(std::move(range));
    profile.Refresh();
    CFixture &fixture = desk.AddFixture(profile, 2, 100);
    // The range runs from 20 to 100, so 128 becomes 20 + 128 * 80 / 255 = 60. Tilt has no such
    // preset and gets the value unchanged.
    for (const auto &[value, level] : std::vector<std::pair<quint8, quint8>>{{255, 100}, {0, 20}, {128, 60}}) {
        fixture.SetPanTilt({value, value, 0, 0}, Heads::Cell, EditLayer::Live);
        EXPECT_EQ(Live(2, 100), level);
        EXPECT_EQ(Live(2, 101), value);
    }
}

TEST_F(FixtureTest, FinePanIsNotScaled) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 0, 0);
    head.SelectAllCells(true);
    const PanTiltPair &pair = head.profile->tables.pairs.at(0);
    ASSERT_TRUE(head.profile->tables.pairs16Bit);
    // The values are pan, tilt, fine pan and fine tilt.
    head.SetHeadPanTilt(0, {10, 20, 30, 40}, Heads::Cell, EditLayer::Live);
    EXPECT_EQ(Live(0, pair.pans[0].fine->index), 30);
    EXPECT_EQ(Live(0, pair.tilts[0].fine->index), 40);
    // There is no head 7, so nothing may be written.
    head.SetHeadPanTilt(7, {99, 99, 99, 99}, Heads::Cell, EditLayer::Live);
    EXPECT_EQ(Live(0, pair.pans[0].fine->index), 30);
}

TEST_F(FixtureTest, EffectColorsGoWhereTheEffectSendsThem) {
    CFixture &fixture = TwoCells();
    fixture.SelectAllCells(true);
    CScene scene("Effect");
    CStepRenderer step(scene);
    CFixtureLevelWriter writer = step.AddWriter(fixture);
    ChannelMarks driven;
    // Clears the marks first, so that the result tells whether this one call drove a channel.
    const auto write = [&](int target, int cell) {
        driven.Clear();
        fixture.WriteColorLevels(target, &driven, writer, cell, {30, 60, 90, 0});
        return !driven.IsEmpty();
    };

    EXPECT_TRUE(write(CColorEffect::ColorHeads, 1));
    EXPECT_EQ(writer.Level(0), 0);
    EXPECT_EQ(writer.Level(5), 90);
    // The marks go by universe and address, the writer by channel within the fixture: channel 5 at
    // base 100 is address 105.
    EXPECT_TRUE(driven.Test(1, 105));
    EXPECT_FALSE(driven.Test(1, 102));
    EXPECT_FALSE(write(CColorEffect::ColorHeads, 2));

    EXPECT_TRUE(write(CColorEffect::Dimmers, 0));
    // A dimmer takes a single level from the three colour parts: 60 out of 30, 60 and 90.
    EXPECT_EQ(writer.Level(6), 60);
    EXPECT_FALSE(write(CColorEffect::ColorDimmers, 0));
    EXPECT_TRUE(write(1, 1));  // the second other channel
    EXPECT_EQ(writer.Level(7), 60);
    EXPECT_FALSE(write(9, 1));
}

TEST_F(FixtureTest, NamesAndLayouts) {
    FixtureSetup setup;
    setup.id = 3;
    CFixture fixture(setup);
    // Only the part after the last dot is cut off, and a name without a dot stays whole.
    for (const auto &[name, base] :
         std::vector<std::pair<const char *, const char *>>{{"Par.12", "Par"}, {"Par", "Par"}, {"A.B.3", "A.B"}}) {
        fixture.name = name;
        EXPECT_EQ(fixture.GetBaseName(), QString(base));
    }
    fixture.SetNameFromBase("Spot");
    EXPECT_EQ(fixture.name, QString("Spot.3"));
    // A name may hold something that looks like a placeholder of QString::arg; it has to come
    // through as typed, with the number behind it.
    fixture.SetNameFromBase("Left %2");
    EXPECT_EQ(fixture.name, QString("Left %2.3"));

    for (int i = 0; i < 3; ++i) {
        fixture.AddGroupLayout({{i, i}, 2, 1});
    }
    // Outside the list, setting is ignored and reading gives a default layout.
    fixture.SetGroupLayout(7, {{9, 9}, 9, 9});
    EXPECT_EQ(fixture.GetGroupLayout(7).scale, 1);
    EXPECT_EQ(fixture.GetGroupLayout(-1).position, QPoint());
    fixture.RemoveGroupLayout(1);
    fixture.RemoveGroupLayout(-1);
    // The third layout has moved up to index 1; removing -1 changed nothing.
    EXPECT_EQ(fixture.GetGroupLayout(1).position, QPoint(2, 2));
}

TEST_F(FixtureTest, DefaultLevelsFollowTheMode) {
    CFixture &fixture = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    fixture.defaultPresetValues = {1, 2, 3};
    fixture.defaultPresetStates = {true, false, true};
    fixture.FitDefaultPresets();
    EXPECT_EQ(fixture.defaultPresetValues, QVector<quint8>({1, 2, 3}));
    fixture.profile = &desk.Profile(GenericProfile::Dimmer);
    // The new mode has one channel instead of three, so the old defaults are dropped as a whole;
    // the first value 1 isn't carried over.
    fixture.FitDefaultPresets();
    EXPECT_EQ(fixture.defaultPresetValues, QVector<quint8>({0}));
    EXPECT_EQ(fixture.defaultPresetStates, QVector<bool>({false}));
}
