#pragma once

#include <QAbstractTableModel>
#include <vector>

#include "common/base/owned_list.h"
#include "common/base/texts.h"
#include "tarvik/model/pages/trigger_button_data.h"

/// The columns of a CTargetsModel.
enum TargetColumn { kTickColumn, kNameColumn, kActionColumn, kTargetColumns };

/// The scenes or the trigger buttons of one page as they are now, and what the edited button does with each of them.
template <class Target>
class CTargetsModel : public QAbstractTableModel {
public:
    /// Those of all pages, in the order in which they were ticked, which is the one in which they run.
    using Links = std::vector<ButtonLink<Target>>;

    /// Edits `links`, which must outlive it. `leftOut` gets no row.
    CTargetsModel(Text title, CPage &page, const OwnedList<Target> &targets, const Target *leftOut, Links &links,
                  QObject *parent);

    /// Ticks a row or takes its tick away. In the column of the action it turns play and stop round, and ticks it.
    void Click(const QModelIndex &cell);
    /// The row and its link go.
    void Forget(const Target &gone);
    /// A line for each ticked row.
    QStringList Summary() const;

    int rowCount(const QModelIndex &parent) const override { return parent.isValid() ? 0 : int(rows.size()); }
    int columnCount(const QModelIndex &) const override { return kTargetColumns; }
    QVariant headerData(int column, Qt::Orientation orientation, int role) const override;
    QVariant data(const QModelIndex &cell, int role) const override;

private:
    struct Row {
        Target *target;
        bool start;  // also of a row without a tick
    };

    typename Links::iterator FindLink(const Target *target) const;
    bool IsTicked(const Row &row) const { return FindLink(row.target) != links.end(); }

    const Text title;
    CPage &page;
    Links &links;
    std::vector<Row> rows;
};
