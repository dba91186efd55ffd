/*
 * Checks that a wanted channel count is raised to the next one on offer or cut to the largest.
 */
#include "common/standalone/sa_config.h"

#include <gtest/gtest.h>

TEST(SaConfig, FitsChannelCountsToTheMemoryModel) {
    // Model 2 turns 100 into 112, but with maxChannelChoice 5 it offers six counts and gives 48.
    const struct {
        int memoryModel, maxChannelChoice, channels, fitting, offered;
    } cases[] = {
        {0, 15, 0, 0, 15},  {0, 15, 500, 128, 15}, {2, 15, 100, 112, 16},
        {2, 5, 100, 48, 6}, {3, 15, 512, 512, 14}, {4, -1, 100, 0, 0},
    };
    for (const auto &test : cases) {
        CSaConfig config;
        config.memoryModel = test.memoryModel;
        config.maxChannelChoice = test.maxChannelChoice;
        EXPECT_EQ(FitChannelCount(config, test.channels), test.fitting);
        EXPECT_EQ(OfferedChannelCounts(config).size(), test.offered);
    }
}
