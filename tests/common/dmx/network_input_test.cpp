/*
 * Feeds frames from the network into a bank through CNetworkInput. Take stores the levels at once
 * and notes the universe, and Report tells the sink about each noted universe one time.
 */
#include "common/dmx/network_input.h"

#include <gtest/gtest.h>

#include "common/base/universe.h"
#include "common/dmx/dmx_engine.h"

TEST(NetworkInput, TheNewestFrameOfAPassCountsAndIsReportedOnce) {
    struct : DmxInputSink {
        void UniverseChanged(int universe) override { changed.push_back(universe); }
        void Buttons(const quint8[3], bool) override {}
        void Text(const QString &) override {}
        std::vector<int> changed;
    } sink;
    UniverseBank bank(4);
    CNetworkInput input(bank);
    const quint8 older[] = {1, 2, 3}, newer[] = {8, 9};
    input.Take(3, older, 3);
    input.Take(3, newer, 2);
    // The bank holds universes 0 to 3, so 4 and -1 must be ignored.
    input.Take(4, newer, 2);
    input.Take(-1, newer, 2);
    input.Report(sink);
    input.Report(sink);
    EXPECT_EQ(sink.changed, std::vector<int>{3});
    quint8 levels[kUniverseChannels];
    bank.Get(3, levels);
    EXPECT_EQ(std::vector<int>(levels, levels + 4), std::vector<int>({8, 9, 3, 0}));
}
