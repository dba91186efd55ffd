#pragma once

#include <QtGlobal>
#include <mutex>
#include <vector>

#include "common/base/universe.h"

/// The levels of many universes. Whole universes go in and out under one short lock, so that no reader sees one half
/// old and half new; universes outside the bank are ignored.
class UniverseBank {
public:
    explicit UniverseBank(int count) : levels(size_t(count) * kUniverseChannels) {}

    int Count() const { return int(levels.size()) / kUniverseChannels; }
    void Set(int universe, const quint8 *from, int length = kUniverseChannels);
    void Get(int universe, quint8 *to) const;
    /// The higher level wins.
    void MaxInto(int universe, const quint8 *from, int length);

    /// The first universes in one go, all of one tick.
    void SetAll(const quint8 *from, int count);
    void CopyTo(UniverseBank &other, int count) const;

private:
    bool Has(int universe) const { return universe >= 0 && universe < Count(); }

    mutable std::mutex lock;
    std::vector<quint8> levels;
};
