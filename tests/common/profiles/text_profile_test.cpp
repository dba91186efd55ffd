/*
 * Checks how ReadTextProfile turns lines such as "Channel = pan" and words such as "open,0,10"
 * into channels, presets and beams. Read calls it and then UpdateDerived, so the expected values
 * are those after both steps. The first test covers single preset words, the others whole texts,
 * in which the order of the channels decides how they are paired and spread over beams.
 */
#include "common/profiles/text_profile.h"

#include <gtest/gtest.h>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"

namespace {

CProfile Read(const QString &text) {
    CProfile profile;
    ReadTextProfile(text, profile, kDeskProfiles);
    profile.UpdateDerived();
    return profile;
}

TEST(TextProfile, WordsBecomePresets) {
    struct Case {
        const char *channel;
        const char *preset;
        int type;
        // Mostly the middle of the range, rounded down: 0 to 127 gives 63. Dimmer and zoom ranges
        // give their end, 255. In "nonsense,x,300" the x counts as 0 and 300 wraps to 44, hence
        // 22.
        int level;
        int effectType;
        const char *name;
        const char *picture;
    };
    const Case cases[] = {
        {"dimmer", "dimmer,0,255", 4, 255, 0, "Dimmer", "System/Presets/Dimmer/Dimmer.png"},
        {"zoom", "dimmer,0,255", 15, 255, 0, "Zoom", "System/Presets/Zoom/Zoom.png"},
        {"shutter", "open,0,10", 19, 5, 0, "Shutter open", "System/Presets/Shutter/ShutterOpen.png"},
        {"shutter", "strobe_pulse,10,20", 21, 15, 0, "Strobe", "System/Presets/Shutter/ShutterStrob.png"},
        {"shutter", "random_strobe,10,20", 22, 15, 0, "Flash", "System/Presets/Shutter/ShutterStrobFlash.png"},
        {"dimmer", "pulse_close,0,9", 6, 4, 1, "Dimmer Pulse", "System/Presets/Dimmer/DimClose.png"},
        {"gobo", "gobo3,0,10", 7, 5, 0, "Gobo0003.png", "System/Gobos/Gobo0003.png"},
        {"gobo", "gobo12_shake,0,10", 7, 5, 0, "Gobo0012.png", "System/Gobos/Gobo0012.png"},
        {"gobo", "gobo3_rotate,0,10", 11, 5, 0, "Gobo wheel Rotation", "System/Presets/Rotation/GoboWheelRotRight.png"},
        {"gobo", "rotate_right,0,127", 11, 63, 1, "Gobo wheel Rotation",
         "System/Presets/Rotation/GoboWheelRotLeft.png"},
        {"color", "red_blue,0,20", 2, 10, 2, "red_blue", ""},
        {"color", "light_blue,0,20", 1, 10, 0, "light_blue", ""},
        {"color", "foo_blue,0,20", 0, 10, 0, "foo_blue", "System/Presets/Undef.png"},
        {"prism", "prism_4,0,20", 31, 10, 3, "Prism", "System/Presets/Prism/Prism3F.png"},
        {"macro1", "macro_12,0,50", 0, 25, 0, "macro_12", "System/Presets/Auto/Auto12.png"},
        {"dimmer", "nonsense,x,300", 0, 22, 0, "nonsense", "System/Presets/Undef.png"},
    };
    for (const Case &c : cases) {
        // The word "broken,1" lacks its second number and must be dropped, which leaves one preset
        // in each case.
        const CProfile profile = Read(QStringLiteral("Channel = %1\n %2 broken,1 \n\n").arg(c.channel, c.preset));
        ASSERT_EQ(profile.GetChannelCount(), 1);
        ASSERT_EQ(profile.GetChannel(0)->presets.Count(), 1) << c.preset;
        const CProfilePreset &preset = *profile.GetChannel(0)->presets.At(0);
        EXPECT_EQ(preset.type, c.type) << c.preset;
        EXPECT_EQ(preset.dmxDefault, c.level) << c.preset;
        EXPECT_EQ(preset.effectType, c.effectType) << c.preset;
        EXPECT_EQ(preset.name, c.name) << c.preset;
        EXPECT_EQ(preset.picture, c.picture) << c.preset;
    }
}

TEST(TextProfile, LinesBecomeAProfile) {
    const CProfile profile = Read(
        "Some title\r\n=\r\nViewType = OL_FX_OTHER\r\nViewAnglePan = 180\r\nViewAngleBeam=12\r\n"
        "Channel = pan\r\nopen,0,10 close,11,20\r\n\r\nChannel = upan\r\n\r\nChannel = whatever\r\n\r\nChannel = \r\n");
    EXPECT_EQ(profile.fixtType, FixtureType::Scanner);
    EXPECT_EQ(profile.ampliPan, 180);
    // The angle of the beam isn't taken over as written, 12 becoming 16, whereas the pan angle of
    // 180 is.
    EXPECT_EQ(profile.beamOpening, 16);
    ASSERT_EQ(profile.GetChannelCount(), 4);
    // The words after "pan" are well-formed, yet a pan channel gets no presets from them.
    EXPECT_TRUE(profile.GetChannel(0)->presets.IsEmpty());
    EXPECT_TRUE(profile.GetChannel(0)->msb);
    EXPECT_EQ(profile.GetChannel(0)->pair, profile.GetChannel(1));
    EXPECT_TRUE(profile.GetChannel(1)->lsb);
    EXPECT_EQ(profile.GetChannel(2)->name, "whatever");
    // A channel line without a word still makes a channel, even as the last line with no blank
    // line after it.
    EXPECT_EQ(profile.GetChannel(3)->name, "Undef");
}

TEST(TextProfile, FineHalvesFindTheLastChannelWithoutOne) {
    QString text;
    for (const char *word : {"pan", "pan", "tilt", "upan", "upan", "upan", "upan", "ured"}) {
        text += QStringLiteral("Channel = %1\n\n").arg(word);
    }
    const CProfile profile = Read(text);
    std::vector<int> pairs;
    for (const auto &channel : profile.modes[0]) {
        pairs.push_back(profile.modes[0].IndexOf(channel->pair));
    }
    // The upan at 3 takes the nearest free pan, 1, and the upan at 4 takes pan 0. No pan is left
    // for the upan at 5, so it stays alone until the one at 6 pairs with it. The tilt and the ured
    // find no counterpart, and IndexOf gives -1 for their null pair.
    EXPECT_EQ(pairs, (std::vector<int>{4, 3, -1, 1, 0, 6, 5, -1}));
}

TEST(TextProfile, SeveralColorsMeanSeveralBeams) {
    QString text;
    for (const char *word : {"red", "ured", "green", "blue", "red", "ured", "green", "blue"}) {
        text += QStringLiteral("Channel = %1\n\n").arg(word);
    }
    const CProfile profile = Read(text);
    EXPECT_EQ(profile.beamNumber, 2);
    EXPECT_EQ(profile.beams, (std::vector<QPointF>{{0, 0}, {1, 0}}));
    for (int i = 0; i < 8; ++i) {
        // The second red, at index 4, starts the second beam, so channels 0 to 3 belong to beam 0
        // and 4 to 7 to beam 1. The ured goes with its red and starts no beam of its own.
        EXPECT_EQ(profile.GetChannel(i)->beams, std::vector<int>{i / 4}) << i;
    }
}

}  // namespace
