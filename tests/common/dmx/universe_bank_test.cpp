/*
 * Checks that UniverseBank copies whole ticks while another thread writes, and that it keeps to
 * its bounds.
 */
#include <gtest/gtest.h>
#include <algorithm>
#include <array>
#include <atomic>
#include <thread>

#include "common/base/universe.h"
#include "common/dmx/universe_bank.h"

TEST(UniverseBank, HandsOutWholeFramesOfOneTick) {
    constexpr int kCount = 16;
    UniverseBank bank(kCount), copy(kCount);
    std::atomic<bool> stop = false;
    std::thread writer([&] {
        std::vector<quint8> levels(kCount * kUniverseChannels);
        for (quint8 tick = 0; !stop; ++tick) {
            std::fill(levels.begin(), levels.end(), tick);
            bank.SetAll(levels.data(), kCount);
        }
    });
    for (int i = 0; i < 3000; ++i) {
        bank.CopyTo(copy, kCount);
        std::array<quint8, kUniverseChannels> first, last;
        copy.Get(0, first.data());
        copy.Get(kCount - 1, last.data());
        // Each tick fills all universes with one number. Different numbers in the first and the
        // last universe would mean that the copy mixes two ticks.
        ASSERT_EQ(first, last);
        ASSERT_EQ(std::count(first.begin(), first.end(), first[0]), kUniverseChannels);
    }
    stop = true;
    writer.join();
}

TEST(UniverseBank, LeavesStrangeUniversesAlone) {
    UniverseBank bank(2);
    std::array<quint8, kUniverseChannels> levels;
    levels.fill(10);
    for (const int universe : {-1, 2, 1000}) {
        bank.Set(universe, levels.data());
        bank.MaxInto(universe, levels.data(), kUniverseChannels);
        // The buffer isn't filled again after this loop: had Get changed it, the 10 expected below
        // would be missing.
        bank.Get(universe, levels.data());
    }
    bank.Set(1, levels.data(), 3);
    levels.fill(7);
    // The higher level stays: channel 2 keeps 10 against 7, channel 4 rises from 0 to 7, and
    // channel 5 lies beyond the count of 5.
    bank.MaxInto(1, levels.data(), 5);
    bank.Get(1, levels.data());
    EXPECT_EQ(levels[2], 10);
    EXPECT_EQ(levels[4], 7);
    EXPECT_EQ(levels[5], 0);
}
