/*
 * Groups the steps of a scene into table rows and answers the view's questions about them.
 * FindRows works out the range, length and running total of each row once, and the other methods
 * read that cache. After steps were added or removed SetScene has to run again; after a mere
 * change of times TimesChanged is enough. The cache holds indexes and no pointers, so a step is
 * looked up in the scene when it is needed.
 */
#include "tarvik/windows/scenes/steps_model.h"

#include <algorithm>

#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/scenes/scene_texts.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/effect_kinds.h"
#include "tarvik/windows/scenes/steps_table.h"

namespace {

constexpr Text kHeaders[CStepsTable::kColumns] = {Text::FadeTime, Text::HoldTime, Text::Total};
constexpr QRgb kEffectGround = qRgb(175, 175, 205);

}  // namespace

void CStepsModel::SetScene(CScene *newScene) {
    beginResetModel();
    scene = newScene;
    FindRows();
    endResetModel();
}

// Without a scene the rows stay empty, which keeps the other methods from touching the null
// pointer. NextVisibleStep has to return more than first, or the loop wouldn't end.
void CStepsModel::FindRows() {
    rows.clear();
    int total = 0;
    for (int first = 0; scene && first < scene->steps.Count(); first = rows.back().end) {
        const CStepRenderer &step = *scene->steps.At(first);
        const int end = scene->NextVisibleStep(first);
        int length = CScene::RunLength(step);
        // A length of zero here means that the row's time is the sum of its steps.
        if (length == 0) {
            for (int i = first; i < end; ++i) {
                length += scene->steps.At(i)->Duration();
            }
        }
        // The fade of the very first step doesn't count in the totals. With lengths of 3000 and
        // 4000 ms and a first fade of 1000, the totals are 2000 and 6000.
        total += first == 0 ? length - step.fade : length;
        rows.push_back({first, end, length, total});
    }
}

// A total includes the rows above it, so the totals from this row to the last one are announced.
// No change in the number of rows is signalled, so the grouping must be the same as before.
void CStepsModel::TimesChanged(int row, int editedColumn) {
    FindRows();
    if (editedColumn == CStepsTable::kFadeColumn) {
        emit dataChanged(index(row, CStepsTable::kHoldColumn), index(row, CStepsTable::kHoldColumn));
    }
    emit dataChanged(index(row, CStepsTable::kTotalColumn), index(rowCount() - 1, CStepsTable::kTotalColumn));
}

CStepRenderer *CStepsModel::StepAt(int row) const {
    // The cast turns -1 into a huge number, so one comparison rejects rows on both sides.
    return size_t(row) < rows.size() ? scene->steps.At(rows[size_t(row)].first) : nullptr;
}

// The rows follow each other without gaps, which allows a binary search. With rows ending at 1, 5
// and 6, step 3 belongs to row 1, the first whose end lies above 3. A negative index or one behind
// the last row gives -1.
int CStepsModel::RowOfStep(int stepIndex) const {
    const auto found =
        std::partition_point(rows.begin(), rows.end(), [stepIndex](const Row &row) { return row.end <= stepIndex; });
    return stepIndex < 0 || found == rows.end() ? -1 : int(found - rows.begin());
}

void CStepsModel::AppendSteps(int row, QVector<CStepRenderer *> &list) const {
    // The row itself isn't checked, but its end is cut to the steps that the scene has now.
    for (int i = rows[size_t(row)].first; i < std::min(rows[size_t(row)].end, scene->steps.Count()); ++i) {
        list.append(scene->steps.At(i));
    }
}

int CStepsModel::rowCount(const QModelIndex &parent) const {
    return parent.isValid() ? 0 : int(rows.size());
}

int CStepsModel::columnCount(const QModelIndex &parent) const {
    return parent.isValid() ? 0 : CStepsTable::kColumns;
}

// An effect's row shows its kind in the fade column and the length of the whole row in the hold
// column.
QString CStepsModel::CellText(const Row &row, const CStepRenderer &step, int column) const {
    if (column == CStepsTable::kTotalColumn) {
        return FormatDuration(row.total, true);
    }
    if (column == CStepsTable::kHoldColumn) {
        return FormatDuration(step.effect ? row.length : step.wait, true);
    }
    if (!step.effect) {
        return FormatDuration(step.fade, true);
    }
    const EffectKind *kind = FindEffectKind(step.effect->Type());
    return kind ? Translate(kind->name) : QString();
}

QVariant CStepsModel::data(const QModelIndex &index, int role) const {
    const CStepRenderer *step = StepAt(index.row());
    if (!step) {
        return {};
    }
    if (role == Qt::DisplayRole || role == Qt::EditRole) {
        return CellText(rows[size_t(index.row())], *step, index.column());
    }
    if (!step->effect || index.column() == CStepsTable::kTotalColumn) {
        return {};
    }
    if (role == Qt::BackgroundRole) {
        return QColor(kEffectGround);
    }
    // The ground is a fixed light colour, so the text can't be left to the skin.
    if (role == Qt::ForegroundRole) {
        return QColor(Qt::black);
    }
    const EffectKind *kind = FindEffectKind(step->effect->Type());
    if (role == Qt::DecorationRole && kind && index.column() == CStepsTable::kFadeColumn) {
        return CSkinManager::Picture(kind->icon);
    }
    return {};
}

QVariant CStepsModel::headerData(int section, Qt::Orientation orientation, int role) const {
    if (orientation == Qt::Horizontal && role == Qt::DisplayRole) {
        return Translate(kHeaders[section]);
    }
    return QAbstractTableModel::headerData(section, orientation, role);
}

Qt::ItemFlags CStepsModel::flags(const QModelIndex &index) const {
    const CStepRenderer *step = StepAt(index.row());
    Qt::ItemFlags flags = Qt::ItemIsSelectable | Qt::ItemIsEnabled;
    // The times of an effect's row and the totals are worked out, so they can't be typed.
    return flags.setFlag(Qt::ItemIsEditable, step && !step->effect && index.column() != CStepsTable::kTotalColumn);
}
