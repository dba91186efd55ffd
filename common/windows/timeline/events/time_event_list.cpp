/*
 * Keeps recorded block edges sorted by time and shows them to a table view. The time is read from
 * the block on demand, so moving a block can silently break the order; Resort must then be called
 * before Add, whose binary search relies on it. Changes go through the model's begin and end calls
 * so that attached views stay in step.
 */
#include "common/windows/timeline/events/time_event_list.h"

#include <QColor>
#include <algorithm>

#include "common/base/erase_if.h"
#include "common/widgets/readable_color.h"
#include "common/widgets/theme.h"
#include "common/windows/timeline/time_line_look.h"

namespace {

bool IsEarlier(const TimeEvent &a, const TimeEvent &b) {
    return CTimeEventList::TimeOf(a) < CTimeEventList::TimeOf(b);
}

}  // namespace

void CTimeEventList::Set(TimeEvents newEvents) {
    beginResetModel();
    events = std::move(newEvents);
    // Stable, so events of equal time keep the order in which they came.
    std::stable_sort(events.begin(), events.end(), IsEarlier);
    endResetModel();
}

void CTimeEventList::Add(const TimeEvent &event) {
    // With times 0, 40, 40, 80 a new 40 gets row 3. The row is computed before the insertion,
    // which may invalidate the iterator.
    const auto place = std::upper_bound(events.begin(), events.end(), event, IsEarlier);
    const int row = int(place - events.begin());
    beginInsertRows({}, row, row);
    events.insert(place, event);
    endInsertRows();
}

void CTimeEventList::RemoveAt(int row) {
    beginRemoveRows({}, row, row);
    events.erase(events.begin() + row);
    endRemoveRows();
}

void CTimeEventList::RemoveBlocks(const QSet<const CTimeBlock *> &blocks) {
    TimeEvents rest = events;
    EraseIf(rest, [&blocks](const TimeEvent &event) { return blocks.contains(event.block); });
    // A reset costs the view its selection, so it happens only when something was removed.
    if (rest.size() != events.size()) {
        Set(std::move(rest));
    }
}

void CTimeEventList::ReplaceBlock(const CTimeBlock &old, CTimeBlock &block) {
    for (TimeEvent &event : events) {
        if (event.block == &old) {
            event.block = &block;
        }
    }
}

void CTimeEventList::Resort() {
    if (!std::is_sorted(events.begin(), events.end(), IsEarlier)) {
        Set(events);
    } else if (!events.empty()) {
        emit dataChanged(index(0, 0), index(rowCount() - 1, kColumns - 1));
    }
}

QVariant CTimeEventList::data(const QModelIndex &index, int role) const {
    const TimeEvent &event = events[size_t(index.row())];
    if (index.column() == KindColumn) {
        return role == Qt::DecorationRole && pictureOf ? pictureOf(event) : QVariant();
    }
    if (role == Qt::DisplayRole) {
        return index.column() == LabelColumn ? event.block->label : TimeLabel(TimeOf(event));
    }
    // An invalid colour stands for none, and both colour roles then fall through to the empty
    // answer.
    const QColor color = index.column() == LabelColumn && colorOf ? colorOf(*event.block) : QColor();
    if (color.isValid() && role == Qt::BackgroundRole) {
        return color;
    }
    if (color.isValid() && role == Qt::ForegroundRole) {
        return ReadableOn(color, Theme().Color(Col::Text));
    }
    return {};
}
