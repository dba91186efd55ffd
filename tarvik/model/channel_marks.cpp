#include "tarvik/model/channel_marks.h"

void ChannelMarks::Clear() {
    for (Levels &row : rows)
        row.fill(0);
}

void ChannelMarks::AddRow(int universe) {
    if (universe < 0 || universe >= kMaxUniverses)
        return;
    if (size_t(universe) >= rowOf.size())
        rowOf.resize(size_t(universe) + 1, -1);
    rowOf[size_t(universe)] = qint16(rows.size());
    universes.push_back(universe);
    rows.emplace_back().fill(0);
}
