/*
 * Shows each key frame as a table row and writes edits straight into the caller's vector. Refresh
 * rebuilds the rows and FillRow copies one frame into its cells, while the delegates, the fade box
 * and the colour dialog change the frame itself. Row numbers double as indexes into the vector, so
 * Refresh has to follow any change in its length. Changes of look and of selection both leave
 * through poseChanged.
 */
#include "grelmo/windows/effects/drawn/key_frame_table.h"

#include <QCheckBox>
#include <QHeaderView>
#include <QKeyEvent>
#include <QTime>

#include "common/base/shown_time.h"
#include "common/base/texts.h"
#include "common/widgets/tables/delegates.h"
#include "common/widgets/tables/table_cells.h"
#include "grelmo/widgets/colors/color_dlg.h"
#include "grelmo/widgets/entries/vector_box.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kRowHeight = 20;
constexpr int kColumnWidth = 180, kColorWidth = 100, kFadeWidth = 60;

struct VectorColumn {
    CKeyFrameTable::Column column;
    Text title;
    const char *axes;
    int minimum, maximum;
    QVector3D Transformation::*field;
};

// Ties a column to its title, its limits and the Transformation member it edits, so that the
// constructor and FillRow can treat the three alike. Lambdas keep references to these entries,
// which works because the array lives as long as the program.
constexpr VectorColumn kVectors[] = {
    {CKeyFrameTable::kSize, Text::Size, " (Sx - Sy - Sz)", 0, 100, &Transformation::size},
    {CKeyFrameTable::kPosition, Text::Positions, " (Tx - Ty - Tz)", -100, 100, &Transformation::position},
    {CKeyFrameTable::kRotation, Text::Rotation, " (Rx - Ry - Rz)", -720, 720, &Transformation::rotation}};

QTableWidgetItem *NewCell(const QString &text, bool isEditable) {
    auto *cell = new QTableWidgetItem(text);
    cell->setTextAlignment(Qt::AlignCenter);
    cell->setFlags(Qt::ItemIsEnabled | Qt::ItemIsSelectable | (isEditable ? Qt::ItemIsEditable : Qt::NoItemFlags));
    return cell;
}

}  // namespace

CKeyFrameTable::CKeyFrameTable(std::vector<Transformation> &list, QWidget *parent)
    : QTableWidget(0, kColumns, parent), frames(list) {
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setAlternatingRowColors(true);
    verticalHeader()->setMinimumSectionSize(kRowHeight);
    verticalHeader()->setDefaultSectionSize(kRowHeight);
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    horizontalHeader()->setDefaultSectionSize(kColumnWidth);
    horizontalHeader()->setStretchLastSection(true);
    horizontalHeader()->setHighlightSections(false);
    setColumnWidth(kColor, kColorWidth);
    setColumnWidth(kFade, kFadeWidth);

    QStringList titles{Translate(Text::Color)};
    setItemDelegateForColumn(kColor, new CPlainSelectionDelegate(false, this));
    for (const VectorColumn &vector : kVectors) {
        titles << Translate(vector.title) + vector.axes;
        auto *delegate = new CVectorBoxDelegate(vector.minimum, vector.maximum, this);
        setItemDelegateForColumn(vector.column, delegate);
        connect(delegate, &CVectorBoxDelegate::valueChanged, this, [this, &vector](const QVector3D &value) {
            // The signal carries no row, so the value goes to the selected frame; without a
            // selection it is dropped.
            if (SelectedRow() >= 0) {
                frames[size_t(SelectedRow())].*vector.field = value;
                emit poseChanged();
            }
        });
    }
    setHorizontalHeaderLabels(titles << Translate(Text::Fade) << Translate(Text::Duration));
    auto *times = new CTimeBoxDelegate(this);
    setItemDelegateForColumn(kDuration, times);
    connect(times, &CTimeBoxDelegate::timeChanged, this,
            [this](const QTime &time, int row) { frames[size_t(row)].duration = time.msecsSinceStartOfDay(); });
    Refresh();

    connect(this, &QTableWidget::itemSelectionChanged, this, &CKeyFrameTable::poseChanged);
    connect(this, &QTableWidget::cellDoubleClicked, this, [this](int row, int column) {
        if (column == kColor) {
            ChooseColor(row);
        }
    });
}

int CKeyFrameTable::SelectedRow() const {
    const QModelIndexList rows = selectionModel()->selectedRows();
    // After frames have been removed, and until Refresh runs, the table can have more rows than
    // the list. A row past the end counts as none.
    return rows.isEmpty() || size_t(rows.first().row()) >= frames.size() ? -1 : rows.first().row();
}

void CKeyFrameTable::Refresh() {
    // Clearing the rows drops the selection, and with signals blocked that doesn't emit
    // poseChanged.
    const QSignalBlocker silent(this);
    // Going through zero rows also discards the old check boxes, whose lambdas hold their row
    // number.
    setRowCount(0);
    setRowCount(int(frames.size()));
    for (int row = 0; row < rowCount(); ++row) {
        auto *fade = new QCheckBox;
        // clicked isn't emitted by setChecked, so FillRow can set the box without coming back
        // here.
        connect(fade, &QCheckBox::clicked, this, [this, row](bool on) {
            // A duration of 0 means no fade. Switching it on starts from the default duration, not
            // from the one that was there before.
            frames[size_t(row)].duration = on ? Transformation().duration : 0;
            FillRow(row);
            emit fadeSwitched();
        });
        setCellWidget(row, kFade, new CTableCheckBox(fade));
        FillRow(row);
    }
}

void CKeyFrameTable::FillRow(int row) {
    const Transformation &frame = frames[size_t(row)];
    setItem(row, kColor, NewCell({}, false));
    item(row, kColor)->setBackground(frame.color);
    for (const VectorColumn &vector : kVectors) {
        setItem(row, vector.column, NewCell(VectorText(frame.*vector.field), true));
    }
    setItem(row, kFade, NewCell({}, false));
    // Needs the check box in place, which is why Refresh sets the cell widget before it calls
    // this.
    static_cast<CTableCheckBox *>(cellWidget(row, kFade))->CheckBox()->setChecked(frame.duration > 0);
    setItem(row, kDuration, NewCell(MinutesText(QTime::fromMSecsSinceStartOfDay(frame.duration)), frame.duration > 0));
}

/// An editor has changed the key frame as the user went, so Escape there takes nothing back: the cell follows.
void CKeyFrameTable::closeEditor(QWidget *editor, QAbstractItemDelegate::EndEditHint hint) {
    // Read before the base call, which may move on to another cell.
    const int row = SelectedRow();
    QTableWidget::closeEditor(editor, hint);
    // If the base call has opened the next editor, the row is left alone, since FillRow would
    // replace the items under it.
    if (row >= 0 && cellWidget(row, kFade) && state() != EditingState) {
        FillRow(row);
    }
}

void CKeyFrameTable::ChooseColor(int row) {
    QColor &color = frames[size_t(row)].color;
    if (const std::optional<QColor> chosen = AskColor(this, color, CSkinManager::Color(SkinColor::Dialog))) {
        color = *chosen;
        FillRow(row);
        emit poseChanged();
    }
}

void CKeyFrameTable::keyPressEvent(QKeyEvent *event) {
    // The Return that ends the edit of a cell must not end the scene editor too.
    if (state() == EditingState && (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)) {
        return;
    }
    QTableWidget::keyPressEvent(event);
}
