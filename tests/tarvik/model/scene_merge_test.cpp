/*
 * Fades the channels of one step from a start level to a target level and checks what lands in the
 * output layer. Each test fills the three layers, sets which channels the scene holds and with
 * what priority, then merges. The output layer is read as well as written, so its earlier content
 * has to be set again before each merge.
 */
#include "tarvik/model/scenes/scene_merge.h"

#include <gtest/gtest.h>

#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

struct MergeTest : testing::Test {
    ShowBuilder desk;
    CScene &scene = desk.AddScene();
    Layer from = Layer(4, Levels{}), target = from, out = from;

    void Merge(const CStepRenderer &step, float part) { CSceneMerge(scene, part, from, target, out).Merge(step); }
};

}  // namespace

TEST_F(MergeTest, FadesCutOffAndMeetWhatIsThere) {
    CFixture &lamp = desk.AddFixture(GenericProfile::Dimmer, 0, 7);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{lamp, {1}}});
    // Halfway from 100 to 200 is 150: at priority 0 the higher level wins, so 180 stays and 149
    // gives way, while priority 1 replaces even 180. Fractions are cut off, so 63.75 becomes 63.
    // As 0.04f lies just below 0.04, 200 times it falls short of 8 and gives 7.
    struct {
        int from, target;
        float part;
        int priority, before, after;
    } cases[] = {{100, 200, 0.5f, 0, 180, 180}, {100, 200, 0.5f, 0, 149, 150}, {100, 200, 0.5f, 1, 180, 150},
                 {200, 101, 0.5f, 1, 0, 150},   {0, 255, 0.25f, 1, 0, 63},     {255, 0, 0.25f, 1, 0, 191},
                 {77, 77, 0.3f, 1, 9, 77},      {0, 200, 0.04f, 1, 0, 7},      {0, 255, 1, 1, 9, 255},
                 {255, 0, 1, 1, 9, 0},          {255, 0, 1, 0, 9, 9},          {3, 9, 0, 1, 0, 3}};
    for (const auto &c : cases) {
        scene.priority = c.priority;
        from[0][7] = quint8(c.from);
        target[0][7] = quint8(c.target);
        out[0][7] = quint8(c.before);
        Merge(step, c.part);
        EXPECT_EQ(out[0][7], c.after) << c.from << " to " << c.target << ", " << c.part;
        EXPECT_EQ(out[0][8], 0);
    }
}

TEST_F(MergeTest, BothHalvesOf16BitsFadeAsOneValue) {
    CFixture &head = desk.AddFixture(GenericProfile::MovingHead, 1, 100);
    const std::vector<qint16> &fades = head.profile->FadeTable();
    size_t coarse = 0;
    // A negative entry marks a channel without a low byte; otherwise the entry is the low byte's
    // offset within the fixture.
    while (fades[coarse] < 0) {
        ++coarse;
    }
    const size_t high = 100 + coarse, low = 100 + size_t(fades[coarse]);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{head, {}}});
    // Only the high byte is made active; the low byte has to follow it.
    scene.active.Set(1, int(high));
    struct {
        // Halfway from 0x1234 to 0x1334 is 0x12b4, whereas bytes faded apart would give 0x1234. At
        // priority 0 each byte is then compared alone, so 0x13 and 0xb4 can end up together.
        int priority, highBefore, lowBefore, highAfter, lowAfter;
    } cases[] = {{1, 0xff, 0xff, 0x12, 0xb4}, {0, 0x13, 0x01, 0x13, 0xb4}, {0, 0x01, 0xff, 0x12, 0xff}};
    for (const auto &c : cases) {
        scene.priority = c.priority;
        from[1][high] = 0x12;
        target[1][high] = 0x13;
        from[1][low] = target[1][low] = 0x34;
        out[1][high] = quint8(c.highBefore);
        out[1][low] = quint8(c.lowBefore);
        Merge(step, 0.5f);
        EXPECT_EQ(out[1][high], c.highAfter);
        EXPECT_EQ(out[1][low], c.lowAfter);
    }
}

TEST_F(MergeTest, OnlyControlledAndForcedChannelsAreWritten) {
    CFixture &lamp = desk.AddFixture(GenericProfile::Rgb, 0, 0);
    CStepRenderer &step = desk.AddStep(scene, 0, 1000, {{lamp, {0, 1, 0}}});
    scene.forced.Set(0, 2);
    scene.priority = 0;
    target[0] = {100, 100, 30};
    out[0] = {9, 9, 200};
    Merge(step, 0.5f);
    EXPECT_EQ(out[0][0], 9);
    EXPECT_EQ(out[0][1], 50);
    EXPECT_EQ(out[0][2], 30) << "a forced channel takes its level at once, even a lower one";
}

TEST_F(MergeTest, AStepWithoutFixturesFadesToBlack) {
    CStepRenderer &step = desk.AddStep(scene, 1000, 0);
    scene.active.Set(0, 0);
    scene.active.Set(0, 1);
    // A quarter of the way down from 200 leaves 150. Channel 1 fades from 0 and can't lower the 2
    // that is there; channel 2 isn't active, so its 200 is ignored.
    from[0] = {200, 0, 200};
    out[0] = {1, 2, 3};
    Merge(step, 0.25f);
    EXPECT_EQ(out[0][0], 150);
    EXPECT_EQ(out[0][1], 2);
    EXPECT_EQ(out[0][2], 3);
}

TEST_F(MergeTest, MasksFadeToTheirTargetOverWhateverIsThere) {
    CStepRenderer &step = desk.AddStep(scene, 1000, 0);
    const Mask mask{"", {{0, 5, 100}, {3, 511, 200}}};
    scene.AddMask(&mask);
    // Halfway from 20 to 100 is 60, which replaces the higher 99.
    from[0][5] = 20;
    target[0][5] = 100;
    target[3][511] = 200;
    out[0][5] = 99;
    Merge(step, 0.5f);
    EXPECT_EQ(out[0][5], 60);
    EXPECT_EQ(out[3][511], 100);
    scene.RemoveMask(&mask);
    EXPECT_FALSE(scene.active.Test(0, 5));
}
