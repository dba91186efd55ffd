#pragma once

#include <QAbstractTableModel>

#include "tarvik/document/fading/fade_side.h"

/// The scenes of one side of the cross-fade as the rows of a table. It shows what the scenes hold now; only which ones
/// they are has to be refreshed, before any of them goes.
class CFadingListModel : public QAbstractTableModel {
    Q_OBJECT

public:
    enum Column { kCheckColumn, kNameColumn, kDelayColumn, kTimeColumn, kTypeColumn, kColumns };

    CFadingListModel(const FadeSide &side, QObject *parent) : QAbstractTableModel(parent), side(side) {}

    void SetRows(std::vector<CFadingButton::Entry> next);
    CScene *SceneAt(int row) const { return size_t(row) < rows.size() ? rows[size_t(row)].scene : nullptr; }

    int rowCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : int(rows.size()); }
    int columnCount(const QModelIndex &parent = {}) const override { return parent.isValid() ? 0 : kColumns; }
    QVariant data(const QModelIndex &index, int role) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role) override;
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override;
    Qt::ItemFlags flags(const QModelIndex &index) const override;

signals:
    void sceneChecked();

private:
    QString CellText(const CFadingButton::Entry &entry, int column) const;

    const FadeSide &side;
    std::vector<CFadingButton::Entry> rows;
};

/// "Fade Out" or "Fade In".
QString FadeSideName(const FadeSide &side);
