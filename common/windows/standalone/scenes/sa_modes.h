#pragma once

#include <QWidget>
#include <vector>

#include "common/windows/standalone/sa_host.h"

/// The strip of modes that the mode key of an interface walks through. The user adds, removes and reorders them; the
/// settings take every change at once. Modes that the current interface lacks are out of sight, and stay in the
/// settings. A program paints the slots.
class CSaModes : public QWidget {
public:
    CSaModes(SaHost &host, int slotSize, int gap, QWidget *parent);

    /// The strip has one slot for each mode that is offered.
    void SetOffered(bool hasAreas, bool hasSchedule);
    std::vector<quint8> Shown() const;
    QRect SlotRect(int slot) const;

protected:
    /// The picture is null for empty slots after the first. Marked: a mode is dragged from it or over it.
    virtual void PaintSlot(QPainter &painter, int slot, const QRect &place, const QPixmap &picture,
                           bool isMarked) const = 0;

    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    std::vector<quint8> Stored() const;
    void Store(std::vector<quint8> modes);
    QPixmap PictureOf(quint8 mode) const;
    int SlotAt(const QPoint &point) const;
    void OfferToAdd(const QPoint &screenPoint);
    void OfferToRemove(quint8 mode, const QPoint &screenPoint);
    void Drag(int slot);

    SaHost &host;
    const int slotSize, gap;
    std::vector<quint8> offered;  ///< in the order of the menu
    int dragged = -1, dropTarget = -1;
};
