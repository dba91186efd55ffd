#pragma once

#include "grelmo/patch/strips/strip_patch.h"

/// Gives strips their addresses in the order in which the user names them. No strip comes or goes meanwhile.
class CStripAddressing {
public:
    /// perUniverse: each strip begins a universe of its own.
    CStripAddressing(CStripPatch &patch, bool perUniverse)
        : perUniverse(perUniverse), patch(patch), next(patch.Start()) {}

    /// For a strip that was named before, its address becomes the next one again; the last one named gives it back.
    void AddressStrip(int strip);
    bool IsAddressed(int strip) const { return std::count(addressed.begin(), addressed.end(), strip) > 0; }
    bool IsComplete() const { return addressed.size() == patch.strips.size(); }
    /// Those that weren't named follow in their order, unless none was.
    void Finish();

    const bool perUniverse;

private:
    CStripPatch &patch;
    int next;
    std::vector<int> addressed;
    bool hasChanged = false;
};
