#include <gtest/gtest.h>

#include "common/profiles/profile_channel.h"
#include "common/profiles/profile_policy.h"

namespace {

using Ranges = std::vector<std::pair<int, int>>;

CProfileChannel ChannelWith(const Ranges &ranges) {
    CProfileChannel channel;
    for (const auto &range : ranges) {
        channel.AddDimmerPreset(range.first, range.second, false);
    }
    return channel;
}

TEST(ProfileChannel, TypesUnknownToTheProgramHaveNoName) {
    EXPECT_EQ(GetChannelTypeName(39, kDeskProfiles), "Undef");
    EXPECT_EQ(GetChannelTypeName(39, kMapperProfiles), "Hot White");
    EXPECT_EQ(GetChannelTypeName(31, kDeskProfiles), "White / Amber");
    EXPECT_EQ(GetChannelTypeName(31, kMapperProfiles), "White");
    for (int type : {-1, 0, 41, INT_MAX}) {
        EXPECT_EQ(GetChannelTypeName(type, kMapperProfiles), "Undef");
        EXPECT_EQ(GetChannelTypeIcon(type, "a/", kMapperProfiles), "a/Undef.png");
        EXPECT_EQ(GetPresetTypeName(type == 41 ? 57 : type), "Undef");
    }
}

// The tables are long; these rows would show one that slipped.
TEST(ProfileChannel, NumbersOfTypesAreThoseOfTheFiles) {
    EXPECT_EQ(GetChannelTypeName(21, kDeskProfiles), "Prism Index");
    EXPECT_EQ(GetChannelTypeName(38, kDeskProfiles), "Reset");
    EXPECT_EQ(ChannelType::Uv, 40);
    EXPECT_EQ(GetPresetTypeName(35), "Filter");
    EXPECT_EQ(GetPresetTypeName(56), "Tilt Rotation");
    EXPECT_EQ(PresetType::TiltRotation, 56);
    EXPECT_EQ(GetPresetTypeIcon(3, 0), "System/Presets/Rotation/ColorRotRight.png");
    EXPECT_EQ(GetPresetTypeIcon(3, 1), "System/Presets/Rotation/ColorRotLeft.png");
    EXPECT_EQ(GetPresetTypeIcon(6, 5), "System/Presets/Dimmer/DimDouble.png");
    EXPECT_EQ(GetPresetTypeIcon(55, 1), "System/Presets/PanRotRight.png");
}

TEST(ProfileChannel, NewPresetsGetTheRangeOfTheProgram) {
    CProfilePreset preset;
    preset.type = PresetType::Zoom;
    preset.SetDefaultParams(20, kDeskProfiles);
    EXPECT_EQ(std::make_pair(preset.paramMin, preset.paramMax), std::make_pair(5, 20));
    preset.SetDefaultParams(20, kMapperProfiles);
    EXPECT_EQ(std::make_pair(preset.paramMin, preset.paramMax), std::make_pair(20, 5));
    preset.type = PresetType::ZoomValue;
    preset.SetDefaultParams(17, kDeskProfiles);
    EXPECT_EQ(std::make_pair(preset.paramMin, preset.paramMax), std::make_pair(8, 5));
}

TEST(ProfileChannel, PositionPresetTakesTheFirstGap) {
    struct Case {
        Ranges presets;
        Ranges expected;
    };
    for (const Case &c :
         {Case{{}, {}}, Case{{{0, 127}}, {}}, Case{{{20, 255}}, {{0, 19}}}, Case{{{0, 9}, {30, 255}}, {{10, 29}}},
          Case{{{0, 9}, {15, 255}}, {}}, Case{{{0, 9}, {15, 100}, {150, 255}}, {}}}) {
        CProfileChannel channel = ChannelWith(c.presets);
        const CProfilePreset *added = channel.AddPresetInFreeRange(PresetType::Pan);
        ASSERT_EQ(added != nullptr, !c.expected.empty());
        if (!added) {
            continue;
        }
        EXPECT_EQ(std::make_pair(int(added->dmxStart), int(added->dmxEnd)), c.expected[0]);
        EXPECT_EQ(channel.presets.At(0), added);
        EXPECT_EQ(channel.presets.At(1)->index, 1);
    }
}

TEST(ProfileChannel, PresetsAreFoundByLevel) {
    const CProfileChannel channel = ChannelWith({{0, 99}, {100, 200}});
    EXPECT_EQ(channel.FindPresetByValue(100), channel.presets.At(1));
    EXPECT_EQ(channel.FindPresetByValue(201), nullptr);
    EXPECT_EQ(channel.FindDefaultPreset(), nullptr);
}

TEST(ProfileChannel, BeamsDecideWhatAChannelActsOn) {
    CProfileChannel channel;
    EXPECT_TRUE(channel.UpdateMultiBeam(4));
    EXPECT_FALSE(channel.UpdateMultiBeam(1));
    channel.beams = {2};
    EXPECT_FALSE(channel.UpdateMultiBeam(4));
    EXPECT_TRUE(channel.IsSingleBeamChannel(4));
    EXPECT_FALSE(channel.IsSingleBeamChannel(1));
}

TEST(ProfileChannel, ResetAndCopiedFieldsLeaveThePresets) {
    CProfileChannel channel = ChannelWith({{0, 99}});
    CProfileChannel other;
    other.name = "Other";
    channel.CopyFields(other);
    EXPECT_EQ(channel.name, "Other");
    channel.Reset();
    EXPECT_EQ(channel.name, "");
    EXPECT_EQ(channel.presets.Count(), 1);
}

TEST(ProfileChannel, EqualPresetsDoTheSame) {
    CProfilePreset a;
    a.type = PresetType::HalfColor;
    a.effectType = 2;
    a.colors = {Qt::red, Qt::blue, Qt::green, Qt::green};
    CProfilePreset b = a;
    b.colors[2] = Qt::yellow;
    b.dmxStart = 7;
    EXPECT_TRUE(a.Equals(b));
    a.effectType = 1000;
    EXPECT_FALSE(a.Equals(b));
}

}  // namespace
