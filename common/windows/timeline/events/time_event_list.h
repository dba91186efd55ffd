#pragma once

#include <QAbstractTableModel>
#include <QSet>
#include <functional>

#include "common/timeline/undo.h"

/// The starts and ends of blocks that were recorded, in the order of their times, as rows for a table: a picture, the
/// block's label and the time. An event has no time of its own: it moves with its block.
class CTimeEventList : public QAbstractTableModel {
    Q_OBJECT

public:
    enum Column { KindColumn, LabelColumn, TimeColumn, kColumns };

    static int TimeOf(const TimeEvent &event) { return event.stop ? event.block->stop : event.block->start; }

    const TimeEvents &All() const { return events; }
    void Set(TimeEvents newEvents);
    /// Behind those of the same time.
    void Add(const TimeEvent &event);
    void RemoveAt(int row);
    void RemoveBlocks(const QSet<const CTimeBlock *> &blocks);
    void ReplaceBlock(const CTimeBlock &old, CTimeBlock &block);
    /// Blocks have changed.
    void Resort();

    int rowCount(const QModelIndex & = {}) const override { return int(events.size()); }
    int columnCount(const QModelIndex & = {}) const override { return kColumns; }
    QVariant data(const QModelIndex &index, int role) const override;

    // Set by the window that shows the list.
    std::function<QVariant(const TimeEvent &)> pictureOf;
    std::function<QColor(const CTimeBlock &)> colorOf;

private:
    TimeEvents events;
};
