#pragma once

#include "tarvik/model/forward.h"
#include "tarvik/widgets/panels/desk_table.h"

class CStepsModel;

/// The steps of a scene with their times, a row for each recorded step and one for all that an effect made. Times are
/// edited in place.
class CStepsTable : public CDeskTable {
    Q_OBJECT

public:
    enum Column { kFadeColumn, kHoldColumn, kTotalColumn, kColumns };

    explicit CStepsTable(QWidget *parent = nullptr);

    /// After its steps changed; null for none. Selects the row, if there is one.
    void ShowSteps(CScene *scene, int row);
    void ShowRow(int row);  ///< selects it alone
    int RowCount() const { return model()->rowCount(); }
    int CurrentRow() const { return currentIndex().row(); }
    bool IsEditing() const { return state() == EditingState; }  ///< a time is being typed
    int RowOf(const CStepRenderer *step) const;                 ///< -1 for none
    /// The selected rows become the scene's step selection, and the last of them gives its current step.
    void StoreSelection() const;

signals:
    void stepsSelected();
    void timeEdited();  ///< the step has the time already
    void timeEditEnded();
    void editWanted();
    void menuWanted(const QPoint &globalPosition);

protected:
    void selectionChanged(const QItemSelection &selected, const QItemSelection &deselected) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    void EditTime(int row, int column, int ms);

    CStepsModel *steps;
};
