#pragma once

#include <QTableView>

/// A table of low rows that are selected as a whole. It takes only the keys that move in it and the one that opens a
/// cell: the others are commands of its window, or triggers.
class CDeskTable : public QTableView {
public:
    explicit CDeskTable(QWidget *parent = nullptr);

    /// A red header, while edited levels don't reach the DMX output.
    void SetWarning(bool on);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    bool warns = false;
};

/// Gives titles a second line in languages that need it in such a narrow column.
void WrapTitles(QTableView &table, int narrowestColumn);
