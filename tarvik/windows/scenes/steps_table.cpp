/*
 * Shows the steps of a scene, lets their times be typed and hands the selected rows back to the
 * scene. ShowSteps gives the scene to the model and must run again after steps were added or
 * removed. A typed time goes from the delegate through EditTime into the step, then to the model's
 * totals, and last out as a signal. The selection stays in the view until StoreSelection is
 * called.
 */
#include "tarvik/windows/scenes/steps_table.h"

#include <QHeaderView>
#include <QMouseEvent>

#include "common/widgets/tables/delegates.h"
#include "tarvik/document/steps/step_edits.h"
#include "tarvik/model/scenes/scene.h"
#include "tarvik/model/scenes/scene_texts.h"
#include "tarvik/windows/scenes/steps_model.h"

namespace {

constexpr int kEffectHeight = 40;
constexpr int kNarrowestColumn = 80;

}  // namespace

CStepsTable::CStepsTable(QWidget *parent) : CDeskTable(parent), steps(new CStepsModel(this)) {
    setModel(steps);
    horizontalHeader()->setMinimumSectionSize(kNarrowestColumn);
    horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
    WrapTitles(*this, kNarrowestColumn);
    for (const int column : {kFadeColumn, kHoldColumn}) {
        auto *delegate = new CTimeBoxDelegate(this);
        setItemDelegateForColumn(column, delegate);
        // The model doesn't implement setData, so this signal is the way by which a typed time
        // reaches the step.
        connect(delegate, &CTimeBoxDelegate::timeChanged, this,
                [this, column](const QTime &time, int row) { EditTime(row, column, EditorTime(time)); });
        // Qt closes the editor after a cancelled edit too, so timeEditEnded doesn't mean that a
        // time changed.
        connect(delegate, &QAbstractItemDelegate::closeEditor, this, &CStepsTable::timeEditEnded);
    }
    connect(this, &QTableView::doubleClicked, this, &CStepsTable::editWanted);
}

void CStepsTable::ShowSteps(CScene *scene, int row) {
    steps->SetScene(scene);
    for (int i = 0; i < RowCount(); ++i) {
        const int height = steps->StepAt(i)->effect ? kEffectHeight : verticalHeader()->defaultSectionSize();
        if (rowHeight(i) != height) {  // Qt keeps that of the step that stood there before
            setRowHeight(i, height);
        }
    }
    if (row >= 0 && row < RowCount()) {
        ShowRow(row);
    } else {
        // Resetting the model drops the selection without selectionChanged, so listeners are told
        // here. With a valid row ShowRow selects it and the signal comes from there.
        emit stepsSelected();
    }
}

void CStepsTable::ShowRow(int row) {
    selectionModel()->setCurrentIndex(steps->index(row, kFadeColumn),
                                      QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
}

int CStepsTable::RowOf(const CStepRenderer *step) const {
    return steps->Scene() ? steps->RowOfStep(steps->Scene()->steps.IndexOf(step)) : -1;
}

void CStepsTable::StoreSelection() const {
    CScene *scene = steps->Scene();
    if (!scene) {
        return;
    }
    scene->ClearStepSelection();
    // With ranges 1 to 3 and 2 to 5, rows 2 and 3 are still added once. The steps are listed in
    // the order of the ranges, which needn't be that of the scene, and an effect's row adds its
    // whole run.
    std::vector<bool> isTaken(size_t(RowCount()), false);  // ranges may overlap
    for (const QItemSelectionRange &range : selectionModel()->selection()) {
        for (int row = range.top(); row <= range.bottom(); ++row) {
            if (!isTaken[size_t(row)]) {
                isTaken[size_t(row)] = true;
                steps->AppendSteps(row, scene->selectedSteps);
                scene->currentStep = steps->StepAt(row);
            }
        }
    }
}

void CStepsTable::EditTime(int row, int column, int ms) {
    CStepRenderer *step = steps->StepAt(row);
    if (!step || step->effect) {
        return;
    }
    // Both times are passed, the untouched one with its present value. The model follows
    // afterwards, because it sums what the steps hold.
    SetStepTimes(*step, column == kFadeColumn ? ms : step->fade, column == kHoldColumn ? ms : step->wait);
    steps->TimesChanged(row, column);
    emit timeEdited();
}

void CStepsTable::selectionChanged(const QItemSelection &selected, const QItemSelection &deselected) {
    QTableView::selectionChanged(selected, deselected);
    emit stepsSelected();
}

void CStepsTable::mousePressEvent(QMouseEvent *event) {
    // The base class goes first, so the selection is up to date when the menu is asked for.
    QTableView::mousePressEvent(event);
    if (event->button() == Qt::RightButton && indexAt(event->pos()).isValid()) {
        emit menuWanted(event->globalPos());
    }
}
