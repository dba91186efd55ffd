/*
 * Copies the track's blocks into a page for editing and later brings only their settings back,
 * matched by position. The blocks must therefore keep their order between the two calls.
 */
#include "grelmo/project/standalone/stand_alone_data.h"

void CStandAloneData::BuildStandAlonePage(const std::vector<CSaPageItem> &blocks, int timeLineEnd,
                                          const SaSettings &ofTimeLine) {
    if (pages.empty()) {
        pages.push_back({QStringLiteral("Page"), {}});
    }
    OwnedList<CSaPageItem> &items = pages.front().items;
    items.Clear();
    for (const CSaPageItem &block : blocks) {
        items.Append(std::make_unique<CSaPageItem>(block));
    }
    if (timeLineEnd != 0) {
        CSaPageItem &whole = *items.Append(std::make_unique<CSaPageItem>(QStringLiteral("Timeline")));
        whole.length = timeLineEnd;
        // Copies just the SaSettings part; name and length stay.
        static_cast<SaSettings &>(whole) = ofTimeLine;
    }
}

void CStandAloneData::ApplyStandAlonePage(std::vector<CSaPageItem> &blocks) const {
    // The item of the whole time line lies last, so three blocks and four items give 3 and leave
    // it out.
    const int count = pages.empty() ? 0 : std::min(pages.front().items.Count(), int(blocks.size()));
    for (int i = 0; i < count; ++i) {
        static_cast<SaSettings &>(blocks[size_t(i)]) = *pages.front().items.At(i);
    }
}
