#pragma once

#include <QWidget>

#include "common/windows/timeline/lines/line_layout.h"
#include "common/windows/timeline/time_line_look.h"

class QMenu;
struct TimeLineParts;

/// The column left of the lines: their names, buttons that add and remove a line, and the switches of the music and the
/// video line. Rows are dragged to change their order.
class CTimeLineHeader : public QWidget {
    Q_OBJECT

public:
    enum class Button { Screen, Sound, Wave, Remove, Add };
    struct ButtonPlace {
        Button button;
        QRect rect;
    };

    explicit CTimeLineHeader(TimeLineParts &parts, QWidget *parent = nullptr);

    static std::vector<ButtonPlace> ButtonsOf(const LineRow &row);

signals:
    /// For a program that has entries of its own.
    void menuOpening(QMenu &menu);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    LineRow RowAt(const QPoint &point) const;
    void PaintRow(QPainter &painter, const LineRow &row) const;
    void PaintButton(QPainter &painter, const CTimeLine &line, const ButtonPlace &place) const;

    bool PressButton(const LineRow &row, const QMouseEvent &event);
    void Run(Button button, const LineRow &row, bool withControl);
    void ShowMenu(const LineRow &row, const QPoint &globalPoint);
    void AddPlayerMenu(QMenu &menu, int lineKind);
    CTimeLine *LineAt(int index) const;
    void AddLine(int index);
    void RemoveLine(int index);
    void RenameLine(int index);
    void Switch(int index, bool CTimeLine::*option);
    void SetDropTarget(int index);

    TimeLineParts &parts;
    int pressedRow = -1, dropTarget = -1;
    QPoint pressPoint;
};
