/*
 * Feeds a table with the targets of one page and edits the button's links in place. A row counts
 * as ticked exactly while a link to its target exists, so ticks have no store of their own; the
 * row keeps just the target and the choice of play or stop. Click adds, changes or erases a link,
 * and Forget removes a target that is going away, both by way of FindLink.
 */
#include "tarvik/windows/triggers/targets_model.h"

#include <algorithm>

#include "tarvik/model/pages/page.h"
#include "tarvik/widgets/skin_manager.h"

namespace {

QString ActionText(bool start) {
    return Translate(start ? Text::Play : Text::Stop);
}

}  // namespace

template <class Target>
CTargetsModel<Target>::CTargetsModel(Text title, CPage &page, const OwnedList<Target> &targets, const Target *leftOut,
                                     Links &links, QObject *parent)
    : QAbstractTableModel(parent), title(title), page(page), links(links) {
    // The rows are fixed here, so targets that join the page later don't show up.
    for (const auto &target : targets) {
        if (target.get() != leftOut) {
            const auto link = FindLink(target.get());
            // A target without a link starts out with play. The test for the end comes first, as
            // the end has no link to read.
            rows.push_back({target.get(), link == links.end() || link->start});
        }
    }
}

// It is const and still returns an iterator that can change links, because `links` is a reference
// to a vector owned elsewhere.
template <class Target>
auto CTargetsModel<Target>::FindLink(const Target *target) const -> typename Links::iterator {
    return std::find_if(links.begin(), links.end(), [target](const auto &link) { return link.target == target; });
}

template <class Target>
void CTargetsModel<Target>::Click(const QModelIndex &cell) {
    if (!cell.isValid() || cell.column() == kNameColumn) {
        return;
    }
    Row &row = rows[size_t(cell.row())];
    const bool turnsAction = cell.column() == kActionColumn;
    // The action turns before the link is looked up. An unticked row that shows play thus turns to
    // stop, and the new link is pushed with stop.
    if (turnsAction) {
        row.start = !row.start;
    }
    const auto link = FindLink(row.target);
    if (link == links.end()) {
        // New links go to the end, since the order of the vector is the order of running.
        links.push_back({-1, -1, &page, row.target, row.start});
    } else if (turnsAction) {
        link->start = row.start;
    } else {
        // The row keeps its action, so a later tick brings the same one back, but the link then
        // stands last.
        links.erase(link);
    }
    // One click can change the tick and the action together, so the whole span between them is
    // announced.
    emit dataChanged(index(cell.row(), kTickColumn), index(cell.row(), kActionColumn));
}

template <class Target>
void CTargetsModel<Target>::Forget(const Target &gone) {
    const auto row = std::find_if(rows.begin(), rows.end(), [&gone](const Row &one) { return one.target == &gone; });
    if (row == rows.end()) {
        return;
    }
    // The link and the row go within one reset, so a view never reads a row whose target is gone.
    // An unknown target returns earlier and causes no reset.
    beginResetModel();
    if (const auto link = FindLink(&gone); link != links.end()) {
        links.erase(link);
    }
    rows.erase(row);
    endResetModel();
}

template <class Target>
QStringList CTargetsModel<Target>::Summary() const {
    QStringList lines;
    // The lines follow the rows of the page, not the order in which the targets were ticked.
    for (const Row &row : rows) {
        if (IsTicked(row)) {
            lines += QStringLiteral("- %1 / %2 : %3").arg(page.name, row.target->name, ActionText(row.start));
        }
    }
    return lines;
}

template <class Target>
QVariant CTargetsModel<Target>::headerData(int column, Qt::Orientation orientation, int role) const {
    if (role != Qt::DisplayRole || orientation != Qt::Horizontal || column == kTickColumn) {
        return {};
    }
    return column == kNameColumn ? Translate(title)
                                 : QStringLiteral("%1 / %2").arg(ActionText(true), ActionText(false));
}

template <class Target>
QVariant CTargetsModel<Target>::data(const QModelIndex &cell, int role) const {
    // The cell must be valid, for its row is used as an index before anything is tested.
    const Row &row = rows[size_t(cell.row())];
    if (cell.column() == kTickColumn && role == Qt::CheckStateRole) {
        return IsTicked(row) ? Qt::Checked : Qt::Unchecked;
    }
    if (cell.column() == kNameColumn && role == Qt::DisplayRole) {
        return row.target->name;
    }
    if (cell.column() == kActionColumn && role == Qt::DecorationRole) {
        return CSkinManager::Picture(row.start ? Icon16::Play : Icon16::Stop);
    }
    return {};
}

// The member templates are defined here and not in the header, so each target type in use needs
// its line here, or the program won't link.
template class CTargetsModel<CScene>;
template class CTargetsModel<CTriggerButtonData>;
