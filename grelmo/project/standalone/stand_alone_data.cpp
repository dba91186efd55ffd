#include "grelmo/project/standalone/stand_alone_data.h"

void CStandAloneData::BuildStandAlonePage(const std::vector<CSaPageItem> &blocks, int timeLineEnd) {
    if (pages.empty()) {
        pages.push_back({QStringLiteral("Page"), {}});
    }
    OwnedList<CSaPageItem> &items = pages.front().items;
    items.Clear();
    defaultScenes = {};
    for (const CSaPageItem &block : blocks) {
        items.Append(std::make_unique<CSaPageItem>(block));
    }
    if (timeLineEnd != 0) {
        items.Append(std::make_unique<CSaPageItem>(QStringLiteral("Timeline")))->length = timeLineEnd;
    }
}

void CStandAloneData::ApplyStandAlonePage(std::vector<CSaPageItem> &blocks) const {
    const int count = pages.empty() ? 0 : std::min(pages.front().items.Count(), int(blocks.size()));
    for (int i = 0; i < count; i++) {
        blocks[size_t(i)].trigger = pages.front().items.At(i)->trigger;
    }
}
