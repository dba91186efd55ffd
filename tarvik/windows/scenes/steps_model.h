#pragma once

#include <QAbstractTableModel>
#include <vector>

#include "tarvik/model/forward.h"

/// The rows of CStepsTable. It knows the steps by their places, so it never shows one that is gone.
class CStepsModel : public QAbstractTableModel {
public:
    using QAbstractTableModel::QAbstractTableModel;

    void SetScene(CScene *newScene);
    /// A step got other times; `editedColumn` of its row shows that by itself.
    void TimesChanged(int row, int editedColumn);

    CScene *Scene() const { return scene; }
    CStepRenderer *StepAt(int row) const;  ///< the first one of the row; null for none
    int RowOfStep(int stepIndex) const;
    void AppendSteps(int row, QVector<CStepRenderer *> &list) const;

    int rowCount(const QModelIndex &parent = {}) const override;
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

private:
    struct Row {
        int first, end;     // among the scene's steps
        int length, total;  // ms
    };

    void FindRows();
    QString CellText(const Row &row, const CStepRenderer &step, int column) const;

    CScene *scene = nullptr;
    std::vector<Row> rows;
};
