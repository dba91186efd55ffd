/*
 * Lists the channels of ICurveChannels, with a row for each group and, unless it is folded, rows
 * for its channels. The owner keeps folds, ticks and curve entries; this table writes to them
 * through references and rebuilds its rows from them. The selected row decides edited, the
 * channels being worked on, and editedChanged tells of it. Entry n of rows describes table row n,
 * so both must change together.
 */
#include "common/widgets/editors/curve_channels.h"

#include <QCheckBox>
#include <QHeaderView>
#include <QScopedValueRollback>
#include <algorithm>
#include <numeric>

#include "common/widgets/tables/table_cells.h"
#include "common/widgets/theme.h"

namespace {

enum Column { kFold, kSwitch, kName, kColumns };
constexpr int kRowHeight = 20;

/// Everything but which channel it drives, and whether.
void CopyCurve(const CurveEntry &from, CurveEntry &to) {
    // The three fields that stay are put into the copy first, so that fields added to CurveEntry
    // later are copied without a change here.
    CurveEntry copy = from;
    copy.active = to.active;
    copy.channelType = to.channelType;
    copy.channelNumber = to.channelNumber;
    to = copy;
}

}  // namespace

CCurveChannelTable::CCurveChannelTable(ICurveChannels *channels, QWidget *parent)
    : QTableWidget(0, kColumns, parent), channels(channels) {
    setSelectionMode(SingleSelection);
    setSelectionBehavior(SelectRows);
    setEditTriggers(NoEditTriggers);
    setAlternatingRowColors(true);
    verticalHeader()->hide();
    verticalHeader()->setMinimumSectionSize(kRowHeight);
    verticalHeader()->setDefaultSectionSize(kRowHeight);
    horizontalHeader()->hide();
    horizontalHeader()->setMinimumSectionSize(0);
    horizontalHeader()->setStretchLastSection(true);
    setColumnWidth(kSwitch, 21);
    connect(this, &QTableWidget::cellClicked, this, &CCurveChannelTable::OnCellClicked);
    connect(this, &QTableWidget::itemSelectionChanged, this, &CCurveChannelTable::OnSelectionChanged);
}

void CCurveChannelTable::FillRows() {
    setRowCount(0);
    rows.clear();
    bool hasGroups = false;
    for (const ICurveChannels::Range &range : channels->Ranges()) {
        QVector<int> all(range.count);
        std::iota(all.begin(), all.end(), range.first);
        // A range whose group number is outside 0 to kCurveGroups - 1 is listed as plain channels.
        const bool isGroup = range.group >= 0 && range.group < kCurveGroups;
        hasGroups = hasGroups || isGroup;
        if (isGroup) {
            // A group's row carries all its channels; a single channel's row has group -1.
            AddRow({all, range.group});
        }
        if (!isGroup || !channels->GroupFolded(range.group)) {
            for (const int channel : qAsConst(all)) {
                AddRow({{channel}, -1});
            }
        }
    }
    setColumnWidth(kFold, hasGroups ? 22 : 0);
}

void CCurveChannelTable::Fill() {
    {
        // Clearing and selecting rows fires selection signals, which would overwrite edited before
        // it has been used to find the row again.
        const QScopedValueRollback<bool> guard(filling, true);
        FillRows();
        const auto same =
            std::find_if(rows.begin(), rows.end(), [this](const Row &row) { return row.channels == edited; });
        if (same != rows.end()) {
            setCurrentCell(int(same - rows.begin()), kName);
            // The same channels are still selected, so editedChanged isn't needed.
            return;
        }
        // The old row is gone, so the first of its channels is looked up. If channel 3 was edited
        // and its group of 0 to 7 is now folded, the group's row is selected and edited becomes
        // all eight.
        SelectChannel(edited.value(0, -1));
    }
    // Must stand outside the block: while the guard holds, the call would return at once.
    OnSelectionChanged();
}

void CCurveChannelTable::AddRow(const Row &row) {
    const int index = rows.size();
    // A group's row goes by the name of its first channel.
    const int first = row.channels.value(0);
    const bool isGroup = row.group >= 0;
    rows.append(row);
    insertRow(index);

    auto *fold = new QTableWidgetItem;
    auto *name = new QTableWidgetItem(channels->Name(first));
    if (isGroup) {
        fold->setIcon(Theme().Picture(channels->GroupFolded(row.group) ? Pic::Plus : Pic::Minus, 16));
        name->setBackground(Theme().Color(Col::GroupRow));
    }
    setItem(index, kFold, fold);
    setItem(index, kName, name);

    auto *box = new QCheckBox;
    // Set before the connection is made, so that filling the table doesn't count as switching.
    box->setChecked(isGroup ? channels->GroupTicked(row.group) : channels->Entry(first).active);
    // Later, since switching may fill the table anew and with it delete the box.
    connect(
        box, &QCheckBox::toggled, this, [this, index](bool on) { Switch(index, on); }, Qt::QueuedConnection);
    setCellWidget(index, kSwitch, new CTableCheckBox(box));
}

void CCurveChannelTable::SelectChannel(int channel) {
    int found = -1;
    for (int i = 0; i < rows.size(); ++i) {
        // A channel's own row comes after that of its group, and is the better one.
        if (rows[i].channels.contains(channel) && (found < 0 || rows[i].group < 0)) {
            found = i;
        }
    }
    // With -1 no row is current, and edited becomes empty.
    setCurrentCell(found, kName);
}

void CCurveChannelTable::OnSelectionChanged() {
    if (filling) {
        return;
    }
    edited = rows.value(currentRow(), Row{{}, -1}).channels;
    emit editedChanged();
}

void CCurveChannelTable::OnCellClicked(int row, int column) {
    if (column == kFold && row < rows.size() && rows[row].group >= 0) {
        // A reference into the owner's state: the fold is stored there, and Fill reads it back.
        bool &folded = channels->GroupFolded(rows[row].group);
        folded = !folded;
        Fill();
    }
}

void CCurveChannelTable::Switch(int index, bool on) {
    // The call is queued, so the table may have become shorter since the click.
    if (index >= rows.size()) {
        return;
    }
    // A copy, since Fill replaces rows and the signal at the end still needs the channels.
    const Row row = rows[index];
    // If the box belongs to what is being edited, the selection stays: with a group of 0 to 7
    // selected, switching channel 3 keeps the whole group. Otherwise the switched row becomes the
    // current one.
    if (!edited.contains(row.channels.value(0))) {
        setCurrentCell(index, kName);
    }
    bool changesOthers = false;
    if (row.group >= 0) {
        channels->GroupTicked(row.group) = on;
        // An unfolded group has rows of its channels below it, whose boxes must follow.
        changesOthers = !channels->GroupFolded(row.group);
    } else if (!on) {
        // A group with a channel that is off isn't ticked.
        for (const ICurveChannels::Range &range : channels->Ranges()) {
            const int channel = row.channels[0];
            if (range.group >= 0 && channel >= range.first && channel < range.first + range.count) {
                // The group's box needs a redraw only if it was ticked until now.
                changesOthers = channels->GroupTicked(range.group);
                channels->GroupTicked(range.group) = false;
            }
        }
    }
    for (const int channel : row.channels) {
        CurveEntry &entry = channels->Entry(channel);
        // Switching a group on gives its channels the curve of the first: with 4 to 7, channels 5,
        // 6 and 7 take that of 4. Switching off leaves the curves as they are.
        if (on && channel != row.channels[0]) {
            CopyCurve(channels->Entry(row.channels[0]), entry);
        }
        entry.active = on;
    }
    if (changesOthers) {
        Fill();
    }
    // Sent last, when entries, ticks and rows agree again.
    emit channelsSwitched(row.channels, on);
}
