#include "common/profiles/editing/mode_editor.h"

#include <gtest/gtest.h>

#include <random>

#include "common/profiles/profile.h"
#include "common/profiles/profile_policy.h"

namespace {

using namespace ChannelType;

struct ModeEditor : testing::Test {
    void Add(const std::vector<int> &types) {
        for (const int type : types) {
            editor.Add(mode.Count(), type);
        }
    }
    std::vector<int> Targets() const {
        std::vector<int> targets;
        for (const auto &channel : mode) {
            targets.push_back(channel->targetIndex);
        }
        return targets;
    }

    CProfileChannelList mode;
    CModeEditor editor{mode, kDeskProfiles};
};

TEST_F(ModeEditor, NewChannelsFindWhatTheyActOn) {
    const std::pair<std::vector<int>, std::vector<int>> cases[] = {
        {{Speed}, {-1}},
        {{Speed, Speed}, {-1, -1}},
        {{Pan, Speed, Speed}, {-1, -1, 0, 0}},
        {{Dimmer, Cyan, Speed}, {-1, -1, -1, -1, 1}},
        {{White, Speed}, {-1, -1, -1, -1, 3}},
        {{GoboRotation, GoboShake, GoboWheel, GoboWheel, GoboIndex}, {2, 2, -1, -1, 2}},
        {{Prism, ColorWheelRotation, PrismIndex, Undefined, ColorWheel}, {-1, 4, 0, -1, -1}},
    };
    for (const auto &[types, targets] : cases) {
        mode.Clear();
        Add(types);
        EXPECT_EQ(Targets(), targets);
    }
}

TEST_F(ModeEditor, AFineHalfDrivesTheBeamOfItsOwnCoarseHalf) {
    Add({Dimmer, Dimmer, Pan, Red, Red, Red});
    editor.SetSixteenBit(1, true);
    EXPECT_EQ(editor.AssignBeamsByType(), 3);
    std::vector<std::vector<int>> beams;
    for (const int index : {0, 1, 2, 3, 4, 5, 9, 13}) {
        beams.push_back(mode.At(index)->beams);
    }
    EXPECT_EQ(beams, (std::vector<std::vector<int>>{{0}, {1}, {1}, {}, {}, {0}, {1}, {2}}));
}

TEST_F(ModeEditor, ImportKeepsTheLinksAmongTheChosenAndNoOthers) {
    Add({GoboWheel, GoboRotation, Pan, Speed});
    editor.SetSixteenBit(3, true);
    editor.SetSixteenBit(2, true);  // wheel, rotation, pan, its fine half, tilt, its fine half, speed
    auto source = std::make_unique<CProfileChannelList>(std::move(mode));
    mode.Clear();
    Add({Dimmer});
    editor.Import(*source, {false, true, true, true, true, false, true});
    source.reset();

    EXPECT_EQ(Targets(), (std::vector{-1, -1, -1, -1, -1, 2}));
    EXPECT_EQ(mode.At(2)->pair, mode.At(3));
    EXPECT_FALSE(mode.At(4)->msb);
}

TEST_F(ModeEditor, LinksAndPairsSurviveAnyRunOfEdits) {
    constexpr int kTypes[] = {Pan, Speed, GoboWheel, GoboRotation, Dimmer, Red};
    std::mt19937 random(7);
    const auto below = [&random](int limit) { return int(random() % unsigned(limit)); };
    Add({Pan, Speed});
    for (int step = 0; step < 2000; ++step) {
        QHash<const CProfileChannel *, const CProfileChannel *> before;
        for (const auto &channel : mode) {
            before[channel.get()] = channel->target;
        }
        const int index = below(mode.Count()), position = below(mode.Count() + 1);
        switch (mode.Count() > 30 ? 0 : mode.Count() < 4 ? 1 : below(5)) {
            case 0:
                editor.Remove(index);
                break;
            case 1:
                editor.Add(position, kTypes[below(6)]);
                break;
            case 2:
                editor.Move(index, position);
                break;
            case 3:
                editor.InsertCopy(position, *mode.At(index));
                break;
            default:
                editor.SetSixteenBit(index, below(2));
        }
        for (const auto &channel : mode) {
            ASSERT_EQ(mode.At(channel->index), channel.get());
            ASSERT_EQ(mode.At(channel->targetIndex), channel->target);
            ASSERT_EQ(channel->msb || channel->lsb, channel->pair != nullptr);
            ASSERT_TRUE(!channel->pair || mode.At(channel->pair->pairIndex) == channel.get());
            if (const CProfileChannel *target = before.value(channel.get())) {
                ASSERT_EQ(channel->target, mode.IndexOf(target) < 0 ? nullptr : target);
            }
        }
    }
}

}  // namespace
