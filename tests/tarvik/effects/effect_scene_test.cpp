/*
 * Checks what a scene keeps track of: the levels it stores, the channels it uses and the fixtures
 * it still drives. Levels are kept per fixture profile, so fixtures of one profile write to the
 * same entries, and Stored turns these into a text that can be compared. The used channels move
 * along with the patch and decide which fixtures a newer scene takes away. The desk supplies the
 * profiles, fixtures and steps.
 */
#include "tarvik/effects/effect_scene.h"

#include <gtest/gtest.h>

#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

class EffectScene : public testing::Test {
protected:
    ShowBuilder desk;
    CEffectScene scene{"Effect"};

    /// "profile channel=level ..." of all stored levels.
    QString Stored() const {
        QStringList texts;
        // The levels of several profiles would run together here without a mark, so the text is
        // clear as long as one profile is in use.
        for (const CEffectScene::ProfileLevels &entry : scene.profileLevels) {
            for (const CEffectScene::ProfileLevels::Level &level : entry.levels) {
                texts.append(QStringLiteral("%1=%2").arg(level.channel).arg(level.level));
            }
        }
        return texts.join(' ');
    }
};

}  // namespace

TEST_F(EffectScene, ColorsAndPositionsAreStoredForTheWholeProfile) {
    CFixture &first = desk.AddFixture(GenericProfile::Rgbw, 0, 0);
    first.SelectAllCells(true);
    // The first, third, fifth and seventh byte reach channels 2 to 5; the bytes between them don't
    // show up.
    scene.SetAllColor(first, {1, 0, 2, 0, 3, 0, 4, 0}, Heads::Cell);
    EXPECT_EQ(Stored(), "2=1 3=2 4=3 5=4");
    EXPECT_TRUE(scene.levelsModified);
    scene.SetHeadColor(first, 5, {9, 9, 9, 9, 9, 9, 9, 9}, Heads::Cell);
    EXPECT_EQ(Stored(), "2=1 3=2 4=3 5=4");  // there is no such head
    // This is another fixture of the same profile, so its colour replaces the stored one instead
    // of adding a second set.
    scene.SetHeadColor(desk.AddFixture(GenericProfile::Rgbw, 0, 10), 0, {9, 0, 8, 0, 7, 0, 6, 0}, Heads::Cell);
    EXPECT_EQ(Stored(), "2=9 3=8 4=7 5=6");

    scene.RemoveProfileLevel(*first.profile, 3);
    EXPECT_FALSE(scene.HasProfileChannel(*first.profile, 3));
    scene.SetProfileLevel(*first.profile, 2, 50);
    EXPECT_EQ(Stored(), "2=50 4=7 5=6");

    const CEffectScene copy(scene, 0);
    ASSERT_EQ(copy.profileLevels.size(), 1u);
    EXPECT_EQ(copy.profileLevels[0].levels.size(), 3u);
}

TEST_F(EffectScene, APositionIsScaledIntoTheRangeOfItsChannel) {
    CFixtureProfileData &profile = desk.AddProfile({ChannelType::Pan, ChannelType::Tilt});
    const auto addRange = [&profile](int channel, int type, quint8 start, quint8 end) {
        CProfilePreset &range = *profile.GetChannel(channel)->presets.Append(std::make_unique<CProfilePreset>());
        range.type = type;
        range.dmxStart = start;
        range.dmxEnd = end;
    };
    addRange(0, PresetType::Pan, 40, 200);
    // A range may run backwards: the tilt falls from 200 to 40 as the value rises.
    addRange(1, PresetType::Tilt, 200, 40);
    profile.Refresh();
    CFixture &fixture = desk.AddFixture(profile, 0, 0);
    fixture.SelectAllCells(true);
    // The full value range of 255 is spread over the 160 steps of the channel's range. For 128
    // that is 128 x 160 / 255 = 80 steps, which gives 40 + 80 = 120 for pan and 200 - 80 = 120 for
    // tilt.
    const QPair<int, const char *> cases[] = {{0, "0=40 1=200"}, {128, "0=120 1=120"}, {255, "0=200 1=40"}};
    for (const auto &[value, stored] : cases) {
        scene.SetAllPanTilt(fixture, {quint8(value), quint8(value), 0, 0}, Heads::Cell);
        EXPECT_EQ(Stored(), stored);
    }
}

TEST_F(EffectScene, TheUsedChannelsFollowThePatch) {
    scene.usedChannels.Set(0, 12);
    scene.usedChannels.Set(0, 20);
    // Five channels move from address 10 of universe 0 to address 100 of universe 1. Address 12
    // becomes 100 + (12 - 10) = 102, while 20 lies behind the moved block 10..14 and stays.
    scene.Repatch({{0, 10, 1, 100, 5}});
    EXPECT_TRUE(scene.usedChannels.Test(1, 102));
    EXPECT_FALSE(scene.usedChannels.Test(0, 12));
    EXPECT_TRUE(scene.usedChannels.Test(0, 20));
}

TEST_F(EffectScene, ANewerInstanceTakesTheFixturesWhoseChannelsItShares) {
    const auto fixtures = desk.AddFixtures(GenericProfile::Rgb, 2);
    desk.AddStep(scene, 0, 100, {{*fixtures[0], {1, 2, 3}}, {*fixtures[1], {4, 5, 6}}});
    desk.AddStep(scene, 0, 100, {{*fixtures[0], {1, 2, 3}}, {*fixtures[1], {4, 5, 6}}});
    scene.boundFixtures = {{fixtures[0], {}}, {fixtures[1], {}}};
    for (int address = 0; address < 6; ++address) {
        scene.usedChannels.Set(0, address);
    }

    CEffectScene newer("Newer");
    EXPECT_FALSE(scene.DropSharedFixtures(newer));
    // Having the same fixtures isn't enough: as long as the newer scene uses none of their
    // channels, the steps keep both writers.
    newer.assignedFixtures = {fixtures[0], fixtures[1]};
    EXPECT_FALSE(scene.DropSharedFixtures(newer));
    EXPECT_EQ(scene.steps.At(0)->Writers().size(), 2u);

    // The fixtures have three channels each, so address 2 belongs to the first and 3 to the
    // second. One shared channel is enough to lose the whole fixture, in the scene and in all its
    // steps. The result becomes true when no bound fixture is left.
    newer.usedChannels.Set(0, 2);
    EXPECT_FALSE(scene.DropSharedFixtures(newer));
    EXPECT_FALSE(scene.IsBoundTo(fixtures[0]));
    EXPECT_TRUE(scene.IsBoundTo(fixtures[1]));
    for (const auto &step : scene.steps) {
        EXPECT_EQ(step->Writers().size(), 1u);
    }

    newer.usedChannels.Set(0, 3);
    EXPECT_TRUE(scene.DropSharedFixtures(newer));
}

TEST_F(EffectScene, NothingStartsWithoutAnEffectOrASelection) {
    EXPECT_FALSE(scene.IsPresetEffect());
    EXPECT_FALSE(scene.HasContent());
    EXPECT_FALSE(scene.Start(0, 0, {}));
    EXPECT_FALSE(scene.Regenerate(0, 0));
    // Now there is an effect but still no selection, so starting fails again, and the failed
    // attempts leave the list of effects as it was.
    scene.effects.Append(std::make_unique<CPresetEffect>());
    EXPECT_TRUE(scene.IsPresetEffect());
    EXPECT_FALSE(scene.Start(0, 0, {}));
    EXPECT_FALSE(scene.Regenerate(0, 0));
    EXPECT_EQ(scene.effects.Count(), 1);
}
