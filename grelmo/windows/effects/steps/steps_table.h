#pragma once

#include <QWidget>
#include <vector>

class CClockEdit;
class CEffectStep;
class CStepList;

/// The steps of a list with their times: a row for each step, and one for all that a curve or a movement has made. It
/// keeps which rows the user has chosen; its owner hands that on to the list.
class CStepsTable : public QWidget {
    Q_OBJECT

public:
    /// The list must outlive it.
    explicit CStepsTable(CStepList &steps, QWidget *parent = nullptr);

    /// After steps came, went or got other times.
    void Refresh();
    /// That one alone, or none where there is no such row; without a signal.
    void SelectRow(int row);
    /// In the order in which they were chosen.
    const QVector<int> &Selection() const { return selection; }
    /// While a row plays, it alone is marked and the table takes no clicks. -1 for none.
    void SetPlayingRow(int row);
    /// Closes the editor of a time, if one is open, and gives its time to the step.
    void CommitTime();

    enum Column { kNumber, kFade, kHold, kTotal, kColumns };
    /// Row -1 is the header.
    QRect CellRect(int row, int column) const;

signals:
    void selChanged();
    /// The row is that of a group.
    void editEffect(int row);
    /// A row was dragged onto another.
    void drop(int source, int target);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;

private:
    struct Row {
        CEffectStep *first;
        qint64 total;  // ms at its end
    };

    /// -1 for none.
    int RowAt(const QPoint &point) const;
    void SelectAt(const QMouseEvent &event);
    bool EditEffectAt(const QPoint &point);
    void EditTime(int row, int column);
    void CloseTimeEdit();
    void PaintRow(QPainter &painter, int row) const;

    CStepList &steps;
    std::vector<Row> rows;
    QVector<int> selection;
    int playingRow = -1;
    bool isPressed = false;
    int pressedRow = -1, dragSource = -1, dragTarget = -1;
    CClockEdit *timeEdit = nullptr;
    int editedRow = -1, editedColumn = kFade;
};
