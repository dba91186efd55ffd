/*
 * Arranges preset controls in columns of one or two, with the minimized ones in a list at the
 * side. `columns` is the table of who stands where; the handlers for dropping, minimizing,
 * maximizing and resizing change it first and then call UpdateLayout. That has Arrange rebuild the
 * Qt layouts from the table and writes the resulting places into the records of the controls. A
 * control is known by its index in `controls`, which drags and the list carry as its id, so that
 * order must not change.
 */
#include "tarvik/windows/presets/preset_columns.h"

#include <QBoxLayout>
#include <QDrag>
#include <QMimeData>
#include <QScrollArea>
#include <algorithm>

#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/widgets/panels/mini_list.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/presets/preset_ctrl.h"

namespace {

// In place of a record's column.
constexpr int kNeverPlaced = -1;
// PlaceControl takes any other negative column for minimized too.
constexpr int kMinimized = -2;
// Bounds the resize in PlaceAt, which would otherwise make as many columns as the record asks for.
constexpr int kLastColumn = 1024;  // a file may name any

constexpr int kFreeWidth = 16;  // there is always a place to drop on behind the last column

}  // namespace

CPresetColumns::CPresetColumns(QWidget *parent)
    : QWidget(parent),
      columnRow(new QHBoxLayout),
      miniList(new CMiniList(kLockPresetPlaces, this)),
      miniArea(new QScrollArea(this)) {
    miniArea->setWidget(miniList);
    miniArea->setAlignment(Qt::AlignHCenter | Qt::AlignTop);
    miniArea->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    miniArea->setFixedWidth(miniList->width() + 2 * miniArea->frameWidth());
    connect(miniList, &CMiniList::maximize, this, &CPresetColumns::OnMaximizePreset);

    auto *freeRoom = new CPresetSlot(this);
    freeRoom->setObjectName(QStringLiteral("free room"));
    freeRoom->setMinimumWidth(kFreeWidth);
    connect(freeRoom, &CPresetSlot::dropPreset, this, [this](int id) { OnDropBehind(id, nullptr); });

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(0);
    row->addLayout(columnRow);
    row->addWidget(freeRoom, 1);
    row->addWidget(miniArea);
}

// --- Places

void CPresetColumns::PlaceControl(CPresetCtrl *control) {
    // Changes only the table or the mini list; the columns on screen follow with the next Arrange.
    const int id = controls.size();
    controls.append(control);
    connect(control, &CPresetCtrl::startDrag, this, [this, id] { OnStartDragging(id); });
    connect(control, &CPresetCtrl::dropPreset, this, [this, control](int dropped) { OnDropBehind(dropped, control); });
    connect(control, &CPresetCtrl::minimize, this, [this, control] { OnMinimizePreset(*control); });
    connect(control, &CPresetCtrl::sizeModeChanged, this, [this, control] { OnResizePreset(*control); });

    const PresetConfig *config = control->Config();
    // Without a record, or with one never placed, the control gets a column of its own at the end.
    if (!config || config->posX == kNeverPlaced) {
        InsertColumn(columns.size(), *control);
    } else if (config->posX < 0) {
        AddToMiniList(*control);
    } else {
        PlaceAt(*control, size_t(std::min(config->posX, kLastColumn)), config->posY == Lower ? Lower : Upper);
    }
}

/// Or in the next column where that row is free.
void CPresetColumns::PlaceAt(CPresetCtrl &control, size_t column, Row row) {
    while (column < columns.size() && columns[column][row]) {
        column++;
    }
    // May leave empty columns in between: column 3 in a table of two makes four, and column 2
    // stays empty until Arrange removes it.
    columns.resize(std::max(columns.size(), column + 1));
    Column &both = columns[column];
    both[row] = &control;
    // Two controls share the height of a column only when both are small.
    if (both[Upper] && both[Lower]) {
        both[Upper]->SetSizeMode(CPresetCtrl::Small);
        both[Lower]->SetSizeMode(CPresetCtrl::Small);
    }
}

/// Its column stays until the next Arrange, so that the numbers of the others hold.
void CPresetColumns::Take(const CPresetCtrl &control) {
    for (Column &column : columns) {
        std::replace(column.begin(), column.end(), const_cast<CPresetCtrl *>(&control),
                     static_cast<CPresetCtrl *>(nullptr));
    }
}

// Returns columns.size() for a control in no column, such as a minimized one; callers must test
// for that before indexing.
size_t CPresetColumns::ColumnOf(const CPresetCtrl &control) const {
    const auto holdsIt = [&control](const Column &column) {
        return column[Upper] == &control || column[Lower] == &control;
    };
    return size_t(std::find_if(columns.begin(), columns.end(), holdsIt) - columns.begin());
}

void CPresetColumns::InsertColumn(size_t column, CPresetCtrl &control) {
    columns.insert(columns.begin() + std::ptrdiff_t(std::min(column, columns.size())), {&control, nullptr});
}

void CPresetColumns::AddToMiniList(CPresetCtrl &control) {
    // Being hidden also marks the control as minimized: the drop handlers refuse a hidden one.
    control.hide();
    miniList->Add(controls.indexOf(&control), control.Icon(), control.Title());
}

QWidget *CPresetColumns::NewEmptyPlace(size_t column, Row row) {
    auto *place = new CPresetSlot(this);
    place->setObjectName(QStringLiteral("empty place"));
    // The column number captured here holds only until the next Arrange, which replaces these
    // places along with the numbers.
    connect(place, &CPresetSlot::dropPreset, this, [this, column, row](int id) { OnDropInto(id, column, row); });
    emptyPlaces.append(place);
    return place;
}

void CPresetColumns::Arrange() {
    // Must come first: the loop below relies on at least one control per column when it looks at
    // the other row.
    columns.erase(std::remove(columns.begin(), columns.end(), Column{}), columns.end());
    while (QLayoutItem *column = columnRow->takeAt(0)) {
        // Deleting a layout leaves its widgets alive, so the controls can be added again below.
        delete column;
    }
    for (CPresetSlot *place : std::exchange(emptyPlaces, {})) {
        place->hide();
        place->deleteLater();  // the drop on it may still be running
    }

    for (size_t i = 0; i < columns.size(); ++i) {
        auto *layout = new QVBoxLayout;
        columnRow->addLayout(layout);
        for (const Row row : {Upper, Lower}) {
            if (CPresetCtrl *control = columns[i][row]) {
                // Only a small control leaves room for a partner; beside a large one the other row
                // gets no place, and the control fills the column.
                layout->addWidget(control, 1);
            } else if (columns[i][row == Upper ? Lower : Upper]->IsSmall()) {
                layout->addWidget(NewEmptyPlace(i, row), 1);
            }
        }
    }
    miniArea->setHidden(miniList->IsEmpty());
}

void CPresetColumns::UpdateLayout() {
    // Runs before the records are written, so that they get the numbers left after empty columns
    // are gone.
    Arrange();
    for (const CPresetCtrl *control : qAsConst(controls)) {
        PresetConfig *config = control->Config();
        if (!config) {
            continue;
        }
        const size_t column = ColumnOf(*control);
        // In no column means in the mini list. posY keeps its old value then.
        if (column == columns.size()) {
            config->posX = kMinimized;
        } else {
            config->posX = int(column);
            config->posY = columns[column][Lower] == control ? Lower : Upper;
        }
    }
    GetDesk().state.showChanges.Add();
}

// --- What the user does

void CPresetColumns::OnStartDragging(int id) {
    auto *drag = new QDrag(this);  // Qt deletes it after the drop
    drag->setMimeData(PresetDragData(id).release());
    drag->setPixmap(CSkinManager::Picture(Icon48::Dragged));
    // Blocks until the drop is over, so a drop handler here may have rebuilt the layout by the
    // time it returns.
    drag->exec(Qt::MoveAction);
}

/// Into a new column behind the target's, or behind all.
void CPresetColumns::OnDropBehind(int id, const CPresetCtrl *target) {
    CPresetCtrl *control = controls.value(id);
    if (!control || control == target || control->isHidden()) {
        return;
    }
    Take(*control);
    // Take leaves the emptied column standing, so the target's number is still right. With A, B, C
    // and A dropped behind B, the table becomes empty, B, A, C, and Arrange makes it B, A, C.
    InsertColumn(target ? ColumnOf(*target) + 1 : columns.size(), *control);
    UpdateLayout();
}

void CPresetColumns::OnDropInto(int id, size_t column, Row row) {
    CPresetCtrl *control = controls.value(id);
    if (!control || control->isHidden()) {
        return;
    }
    // Taken out first, so that a control dropped into the free row of its own column just changes
    // rows.
    Take(*control);
    control->SetSizeMode(CPresetCtrl::Small);
    PlaceAt(*control, column, row);
    UpdateLayout();
}

void CPresetColumns::OnMinimizePreset(CPresetCtrl &control) {
    Take(control);
    AddToMiniList(control);
    UpdateLayout();
}

void CPresetColumns::OnMaximizePreset(int id) {
    InsertColumn(columns.size(), *controls[id]);
    UpdateLayout();
    // Shown only after the layout has given it a place again.
    controls[id]->show();
}

void CPresetColumns::OnResizePreset(CPresetCtrl &control) {
    const size_t column = ColumnOf(control);
    // A control that is no longer small needs the whole column, so its partner moves to a new one
    // right behind. A control in no column has no partner to move.
    if (!control.IsSmall() && column < columns.size()) {
        if (CPresetCtrl *partner = columns[column][columns[column][Upper] == &control ? Lower : Upper]) {
            Take(*partner);
            InsertColumn(column + 1, *partner);
        }
    }
    // Needed after shrinking too: Arrange then adds the empty place beside the control.
    UpdateLayout();
}
