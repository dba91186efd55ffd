/*
 * Looks up which channel counts a memory model offers, and rounds a wish up to one of them.
 */
#include "common/standalone/sa_config.h"

#include <algorithm>

QVector<int> OfferedChannelCounts(const CSaConfig &config) {
    const auto &row = kSaChannelTable[std::clamp(config.memoryModel, 0, int(std::size(kSaChannelTable)) - 1)];
    QVector<int> counts;
    for (int i = 0; i <= std::min(config.maxChannelChoice, int(std::size(row)) - 1); ++i) {
        // Rows may end in repeats: 128, 128 is offered once.
        if (counts.isEmpty() || counts.last() != row[i]) {
            counts += row[i];
        }
    }
    return counts;
}

int FitChannelCount(const CSaConfig &config, int channels) {
    const QVector<int> counts = OfferedChannelCounts(config);
    // In the first row 100 becomes 112, and 200 falls back to 128.
    const auto found = std::lower_bound(counts.begin(), counts.end(), channels);
    if (found != counts.end()) {
        return *found;
    }
    return counts.isEmpty() ? 0 : counts.last();
}
