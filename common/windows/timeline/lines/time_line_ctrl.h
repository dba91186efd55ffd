#pragma once

#include <QTimer>
#include <QWidget>
#include <optional>

#include "common/windows/timeline/editing/block_drag.h"
#include "common/windows/timeline/lines/line_layout.h"

class CBlockCommands;
class QMenu;
struct TimeLineParts;

/// The lines below the ruler: it shows their blocks and the cursor, and lets the mouse select, move and drop blocks.
/// While the time line runs it takes no input.
class CTimeLineCtrl : public QWidget {
    Q_OBJECT

public:
    CTimeLineCtrl(TimeLineParts &parts, CBlockCommands &commands, QWidget *parent = nullptr);

    /// Before another time line is loaded: to load a long one and to paint it would be too much between two ticks.
    void PaintWithNextTick();
    /// Where the mouse was pressed last.
    void Paste();
    /// The time under the mouse; none while it is elsewhere.
    std::optional<int> TimeAtMouse() const;
    /// The one that a dropped block would replace; null for none.
    CTimeBlock *EmptyBlockAt(const QPoint &point, CTimeBlock::Kind kind) const;

signals:
    /// `forMenu`: by the right button.
    void blockPicked(bool forMenu = false);
    /// For a program that has entries of its own.
    void lineMenuOpening(QMenu &menu, CTimeLine *line, int ms);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    const CTimeView &View() const;
    LineRow RowAt(const QPoint &point) const;
    int TimeAt(int x) const;
    CBlockDrag::Part PartAt(const LineRow &row, const CTimeBlock &block, int x) const;

    void PressBlock(const LineRow &row, CTimeBlock &block, bool adds);
    void Hover(const QPoint &point);
    void SelectInBand(bool toggles);
    void EndGesture();
    void ShowLineMenu(const QPoint &globalPoint);

    QRect DropRectAt(const QPoint &point, CTimeBlock::Kind kind) const;
    void ShowDropRect(const QRect &rect);
    void MoveCursor();
    void RedrawLine(const CTimeLine &line);
    void RedrawMedia();

    TimeLineParts &parts;
    CBlockCommands &commands;
    QPoint pressPoint{-1, -1};
    std::optional<CBlockDrag> drag;
    bool hasMoved = false;
    std::optional<QRect> band;  // that selects
    QRect dropRect;
    int cursorX = 0;
    QTimer paintTimer;
};
