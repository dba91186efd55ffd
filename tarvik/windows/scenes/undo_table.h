#pragma once

#include <QTableWidget>

class CSceneHistory;

/// The entries of an undo history, with the one that the scene shows selected.
class CUndoTable : public QTableWidget {
    Q_OBJECT

public:
    explicit CUndoTable(QWidget *parent = nullptr);

    void ShowHistory(const CSceneHistory &history);

signals:
    void chosen(int entry);
};
