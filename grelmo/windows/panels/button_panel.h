#pragma once

#include <QWidget>
#include <functional>
#include <vector>

#include "common/base/button_grid.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/skin_pictures.h"

class QMenu;

/// Buttons on a grid of cells, for scenes, selections, transitions and trigger buttons: it lays them out, lets those
/// that don't fit flow below the others, and moves them by drag and drop. The buttons' places belong to the project; a
/// subclass names them, paints them and says what a press does.
class CButtonPanel : public QWidget {
public:
    static constexpr int kGap = 5;  ///< around all buttons

    CButtonPanel(const QSize &cell, const QString &dragFormat, QWidget *parent);

    /// After buttons were added, removed or resized. Those without a place get one.
    void Relayout();
    /// The same after the user has added one, at the end of the list. Brings it into view.
    void ShowAdded();
    /// One behind the other, in the order of their list, if the user agrees.
    void ClearPositions();
    /// Moves away what the selected button covers since it has grown, and lays out.
    void ResolveOverlaps();

    /// With the gap around it; null for an index that is no button.
    QRect ButtonRect(int index) const;
    int ButtonAt(const QPoint &point) const;
    /// The button that was pressed last, or -1.
    int Selected() const { return selected < Count() ? selected : -1; }
    void Select(int index) { selected = index; }

    static QRect BodyOf(const QRect &button);
    static void DrawButton(QPainter &painter, const QRect &body, const QColor &color);

protected:
    virtual int Count() const = 0;
    virtual GridButton &PlaceOf(int index) const = 0;
    virtual QColor ColorOf(int index) const = 0;
    virtual QString NameOf(int index) const = 0;  ///< the tool tip: buttons show little of it, or nothing
    virtual void PaintButton(QPainter &painter, int index, const QRect &rect) const = 0;
    /// On the selected button, or beside all.
    virtual void Pressed(const QMouseEvent &event) = 0;
    virtual void LaidOut() {}
    /// Over the panel's colour, below the buttons.
    virtual void PaintGround(QPainter & /*painter*/) const {}

    /// Of the selected button; returns when it was dropped.
    void StartDrag(const QPoint &press);
    void AddSizeMenu(QMenu &menu);
    /// An entry that runs the command if the user may and the selected button is still there.
    void AddCommand(QMenu &menu, SkinPicture icon, const QString &text, LockFeature lock,
                    const std::function<void()> &command);

    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    QSize SizeOf(int index) const;
    QPoint CornerOf(int column, int row) const;
    void MoveTo(int index, const QRect &rect);
    void PlaceBehindLast(GridButton &button) const;
    void Flow(const std::vector<int> &buttons, int top);
    /// Where the selected button would land: on free cells or exactly on another button. Else null.
    QRect DropRectAt(const QPoint &point) const;
    void ShowDrag(bool on, const QRect &target = {});
    void PaintCells(QPainter &painter) const;

    const QSize cell;
    const QString dragFormat;
    std::vector<QRect> rects;
    int selected = -1;
    bool isDragging = false;
    QRect dropRect;
};
