#pragma once

#include <QSet>
#include <map>
#include <set>

#include "common/timeline/undo.h"

class CSceneTimeBlock;

/// The blocks from which the light of a place follows: those that are lit there, and, as far as it can still be seen,
/// those from whose light they fade, with which their scenes began, or which released them. Who starts and stops only
/// these, at their times, comes to the light that a time line has which played all the way.
class CPlaceHistory {
public:
    CPlaceHistory(const TimeLines &lines, int place);

    bool Has(const CTimeBlock &block) const { return needed.contains(&block); }
    /// When one of them starts or ends, up to the place.
    const std::set<int> &Times() const { return times; }
    /// Whether a fade begins then with the light that is there.
    bool IsLightNeeded(int ms) const { return fadeStarts.count(ms) > 0; }

private:
    // `depth`: of the fade through which it is seen, in the light from which another one began.
    void Need(const CSceneTimeBlock &block, int seenAt, int depth);
    template <class Matches>
    void NeedLitAt(int ms, int depth, Matches matches);
    void NeedLight(int ms, int depth);

    std::vector<const CSceneTimeBlock *> blocks;  // by their starts
    QSet<const CTimeBlock *> needed;
    std::map<std::pair<const CSceneTimeBlock *, int>, int> done;  // the least depth
    std::set<int> times, fadeStarts;
};
