/*
 * Lists the show's masks in a table whose row n is mask n, and ticks those that the edited scene
 * uses. SetScene has to come first, as the rows read and change that scene. Fill rebuilds the
 * whole table with its signals blocked after a mask is added or removed, while the user's own
 * clicks and edits arrive through the table's signals. Selecting a row makes its mask the show's
 * current one, and each edit is added to the show's changes.
 */
#include "tarvik/windows/masks/masks_wnd.h"

#include <QHeaderView>
#include <QTableWidget>
#include <algorithm>

#include "common/widgets/bars/dialog_buttons.h"
#include "common/widgets/modal_boxes.h"
#include "common/widgets/tables/table_cells.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/masks/mask_channels_delegate.h"

namespace {

enum Column { kCheckColumn, kNameColumn, kChannelsColumn, kColumns };
constexpr int kRowHeight = 30, kCheckWidth = 20, kNameWidth = 100, kWidestName = 240;
constexpr int kButtonSize = 24, kIconSize = 16, kMargin = 4;

OwnedList<Mask> &Masks() {
    return GetShow()->Content().masks;
}

/// The user can't widen the column, as it has no header.
void FitNames(QTableWidget &table) {
    // Fits the column to its longest name within limits: a content width of 70 becomes 100, and
    // one of 300 becomes 240.
    table.resizeColumnToContents(kNameColumn);
    table.setColumnWidth(kNameColumn, std::clamp(table.columnWidth(kNameColumn), kNameWidth, kWidestName));
}

}  // namespace

CMasksWnd::CMasksWnd(QWidget *parent)
    : QWidget(parent),
      removeButton(new CSkinButton(Icon16::Remove, Text::Remove, kButtonSize, kIconSize)),
      table(new QTableWidget(0, kColumns, this)) {
    auto *addButton = new CSkinButton(Icon16::Add, Text::Add, kButtonSize, kIconSize);
    auto *bar = new CSkinToolBar(this);
    bar->addWidget(addButton);
    bar->addWidget(removeButton);

    table->setAlternatingRowColors(true);
    table->setSelectionBehavior(QAbstractItemView::SelectRows);
    table->setSelectionMode(QAbstractItemView::SingleSelection);
    table->setEditTriggers(QAbstractItemView::DoubleClicked);
    // The table doesn't take ownership of a delegate, so the table is made its parent to have it
    // deleted in time.
    table->setItemDelegateForColumn(kChannelsColumn, new CMaskChannelsDelegate(table));
    table->verticalHeader()->setDefaultSectionSize(kRowHeight);
    table->verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    table->horizontalHeader()->hide();
    table->horizontalHeader()->setMinimumSectionSize(kCheckWidth);
    table->horizontalHeader()->setStretchLastSection(true);
    table->setColumnWidth(kCheckColumn, kCheckWidth);

    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(bar);
    column->addWidget(table, 1);
    column->addWidget(new CCustomButtonBox(kOkButton | kCancelButton, {kMargin, kMargin, kMargin, kMargin}));

    connect(addButton, &QToolButton::clicked, this, &CMasksWnd::AddMask);
    connect(removeButton, &QToolButton::clicked, this, &CMasksWnd::RemoveMask);
    connect(table, &QTableWidget::currentCellChanged, this, &CMasksWnd::ShowCurrentMask);
    // cellChanged also answers to changes made by code, which is why Fill has to block it.
    connect(table, &QTableWidget::cellChanged, this, &CMasksWnd::Rename);
}

// Keeps a pointer to the scene, which must live as long as the rows that use it.
void CMasksWnd::SetScene(CScene &edited) {
    scene = &edited;
    Fill(false);
}

void CMasksWnd::Fill(bool selectLast) {
    // Setting items and the current row would otherwise call Rename and ShowCurrentMask while rows
    // are still half built.
    const QSignalBlocker silent(table);
    // Going through zero rows drops the old check boxes, whose handlers hold pointers to masks
    // that may be gone by now.
    table->setRowCount(0);
    table->setRowCount(Masks().Count());
    for (int row = 0; row < Masks().Count(); ++row) {
        const Mask *mask = Masks().At(row);
        auto *box = new QCheckBox;
        box->setChecked(scene->masks.contains(mask));
        // Unlike toggled, clicked is sent for the user's clicks but not for setChecked, so filling
        // the table never changes the scene.
        connect(box, &QCheckBox::clicked, this, [this, mask](bool on) {
            on ? scene->AddMask(mask) : scene->RemoveMask(mask);
            GetShow()->edit.UpdateEditLevels(true);
            GetDesk().state.showChanges.Add();
            emit masksChosen();
        });
        table->setCellWidget(row, kCheckColumn, new CTableCheckBox(box));
        table->setItem(row, kNameColumn, new QTableWidgetItem(mask->name));
        // Empty items let these cells be selected with their row. Their flags leave out editing,
        // so a double click can change only the name.
        for (const int column : {kCheckColumn, kChannelsColumn}) {
            table->setItem(row, column, new QTableWidgetItem);
            table->item(row, column)->setFlags(Qt::ItemIsSelectable | Qt::ItemIsEnabled);
        }
    }
    FitNames(*table);
    table->setCurrentCell(selectLast ? Masks().Count() - 1 : 0, kNameColumn,
                          QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
    // The signals are still blocked, so the new current row must be passed on by hand. While the
    // window is hidden, the show's current mask is left as it is.
    if (isVisible()) {
        ShowCurrentMask();
    }
}

void CMasksWnd::ShowCurrentMask() {
    // Without a current row the mask is null: the remove button is then disabled and the show has
    // no current mask.
    Mask *mask = Masks().At(table->currentRow());
    removeButton->setEnabled(mask);
    GetShow()->masks.SetCurrentMask(mask);
    GetDesk().ViewsOutdated(View::PresetValues | View::ChannelValues | View::EditMarks);
}

void CMasksWnd::MarkRowChanged() {
    // The delegate reads the mask's channels whenever it paints, so a repaint is enough and no
    // item has to change.
    table->viewport()->update();
    GetDesk().state.levelsChanged = true;
}

void CMasksWnd::AddMask() {
    if (!GetMainWnd().Lock().CheckLock(kLockAddButtons)) {
        return;
    }
    // With three masks in the show the suggested name is "Mask 4". An empty name adds nothing.
    const QString name = AskText(this, Translate(Text::Name), Translate(Text::Name) + " :",
                                 QStringLiteral("Mask %1").arg(Masks().Count() + 1));
    if (!name.isEmpty()) {
        GetShow()->masks.AddMask(name);
        GetDesk().state.showChanges.Add();
        Fill(true);
    }
}

void CMasksWnd::RemoveMask() {
    const Mask *mask = Masks().At(table->currentRow());
    if (mask && AskToRemove(this, NameThings({}, {mask->name}))) {
        GetShow()->masks.RemoveMask(Masks().IndexOf(mask));
        GetDesk().state.showChanges.Add();
        // Must follow the removal at once, since until then a row still holds a pointer to the
        // removed mask.
        Fill(false);
    }
}

// The column isn't needed, as only names can be edited. The row is a valid index into the masks as
// long as Fill runs after each change of the list.
void CMasksWnd::Rename(int row) {
    Mask &mask = *Masks().At(row);
    QTableWidgetItem &cell = *table->item(row, kNameColumn);
    // An empty name is refused by putting the old one back. That sends cellChanged again, and the
    // nested call finds a name that isn't empty and so ends there.
    if (cell.text().isEmpty()) {
        cell.setText(mask.name);
        return;
    }
    mask.name = cell.text();
    FitNames(*table);
    GetDesk().state.showChanges.Add();
}
