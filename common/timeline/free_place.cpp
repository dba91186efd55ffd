/*
 * Finds one common shift for all moving blocks, so that their distances to each other stay the
 * same. It searches from the smallest shift within the bounds, once later and once earlier, and
 * takes the nearer result that stays in bounds.
 */
#include "common/timeline/free_place.h"

#include <QtCore/QSet>
#include <algorithm>
#include <map>

int ShiftToFreePlace(const std::vector<MovingBlock> &moving, int limit, int apart) {
    QSet<const CTimeBlock *> blocks;
    std::map<const CTimeLine *, std::vector<int>> resting;  // their starts, in order
    int first = INT_MAX, last = 0;
    for (const MovingBlock &entry : moving) {
        blocks.insert(entry.block);
        resting[entry.line];
        first = std::min(first, entry.start);
        last = std::max(last, entry.start);
    }
    for (auto &[line, starts] : resting) {
        for (const auto &block : line->blocks) {
            // Moving blocks leave their old places, so those don't count as taken.
            if (!blocks.contains(block.get())) {
                starts.push_back(block->start);
            }
        }
        std::sort(starts.begin(), starts.end());
    }

    // The upper bound is never below the lower one, as std::clamp requires.
    const int lowest = -first, highest = std::max(limit - apart - last, lowest);
    const int wanted = std::clamp(0, lowest, highest);
    const auto search = [&](int way) {
        int shift = wanted;
        for (bool isFree = false; !isFree;) {
            isFree = true;
            for (const MovingBlock &entry : moving) {
                const std::vector<int> &starts = resting[entry.line];
                const auto near = std::upper_bound(starts.begin(), starts.end(), entry.start + shift - apart);
                if (near != starts.end() && *near < entry.start + shift + apart) {
                    // Jumps just clear of the start that is too near, then checks all blocks
                    // again, as the new shift may bring another one too close. Each jump goes the
                    // same way, so the search ends.
                    shift = *near + way * apart - entry.start;
                    isFree = false;
                }
            }
        }
        return shift;
    };
    const int later = search(1), earlier = search(-1);
    // Moving to 1000 with a start resting at 1010 and 40 apart, later is 50 and earlier -30, so
    // -30 wins. A tie goes to later.
    if (later <= highest && (earlier < lowest || later - wanted <= wanted - earlier)) {
        return later;
    }
    return earlier >= lowest ? earlier : wanted;
}
