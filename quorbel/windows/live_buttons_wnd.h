#pragma once

#include <QWidget>

#include "quorbel/link/live_settings.h"
#include "quorbel/link/live_state.h"
#include "quorbel/widgets/skin_manager.h"

/// The scenes of one area, or the programmes, as a grid of buttons. A press switches one; with Shift it is dragged to
/// another cell.
class CLiveButtonsWnd : public QWidget {
public:
    /// `area` may be CLiveState::kPrograms.
    CLiveButtonsWnd(int area, CLiveState &state, const CLiveSettings &settings, QWidget *parent = nullptr);

    /// Null while the grid is narrower than a cell.
    QRect CellRect(int slot) const;

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    using Face = CSkinManager::Face;

    int Columns() const { return width() / cell.width(); }
    /// -1 where no whole cell is.
    int SlotAt(const QPoint &point) const;
    Face IdleFace() const { return area == CLiveState::kPrograms ? Face::Program : Face::Scene; }
    QString DragFormat() const;
    void Layout();
    void Drag(int id, const QPoint &grip);
    void SetTarget(int slot);
    void PaintName(QPainter &painter, QRect room, const QString &name) const;
    void PaintBackground(QPainter &painter) const;
    void PaintFace(QPainter &painter, int slot, Face face) const;

    const int area;
    CLiveState &state;
    CSkinManager::ButtonSize buttonSize;
    QSize cell;
    QPixmap picture;
    int pictureFit;
    std::optional<int> draggedId;
    int target = -1;  ///< the slot under the dragged button
};
