#pragma once

#include <array>
#include <vector>

#include "common/base/owned_list.h"
#include "grelmo/project/output/universe_store.h"
#include "grelmo/project/standalone/sa_page_item.h"

struct SaPage {
    QString name;
    OwnedList<CSaPageItem> items;
};

/// What the stand-alone windows keep while the program runs. No file holds it.
class CStandAloneData {
public:
    static constexpr int kAreas = 5;

    /// Fills the first page with the blocks of the stand-alone track and, unless it ends at 0, the whole time line.
    void BuildStandAlonePage(const std::vector<CSaPageItem> &blocks, int timeLineEnd, const SaSettings &ofTimeLine);
    /// Gives those blocks the settings that their items have got meanwhile.
    void ApplyStandAlonePage(std::vector<CSaPageItem> &blocks) const;
    /// One area of two universes.
    void ResetStandAloneAreas() { areaAddresses = {2 * kUniverseChannels - 1, 0, 0, 0, 0}; }

    bool active = false;
    std::vector<SaPage> pages;
    std::array<int, kAreas> areaAddresses{-1, -1, -1, -1, -1};  // absolute channels
    std::array<int, kAreas> areaValues{-1, -1, -1, -1, -1};
    LevelBank dimmers{};  // of the window of dimmer channels
};
