#pragma once

#include <QAbstractTableModel>

#include "common/windows/standalone/sa_scenes.h"

/// Scenes of a session as the rows of a table.
class CSaSceneModel : public QAbstractTableModel {
public:
    /// A table of all scenes has a box in front of each that puts it into the memory.
    enum Kind { Outside, Memory, All };
    enum Column { kTick, kName, kDuration, kProperties, kTriggers, kArea };

    CSaSceneModel(CSaSession &session, Kind kind, QObject *parent);

    const Kind kind;

    void Refresh();
    const SaList &Rows() const { return rows; }
    const SaEntry *At(int row) const { return row >= 0 && row < int(rows.size()) ? rows[size_t(row)] : nullptr; }
    int RowOf(const SaEntry *scene) const;  ///< -1 for none

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(rows.size()); }
    int columnCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

private:
    CSaSession &session;
    SaList rows;
};
