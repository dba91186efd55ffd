#pragma once

#include <QVariantAnimation>

#include "common/windows/standalone/scenes/sa_device_ctrl.h"

class CSaModes;

/// The buttons of the current interface with the scenes that lie on them: ten plain ones, or ten pages of eight with
/// their colours and the strip of modes. It hides for interfaces without buttons.
class CSaButtons : public CSaDeviceCtrl {
public:
    explicit CSaButtons(CSaSession &session);

    /// A click on it chooses the colour of the button.
    QRect ColorSquare(int position) const;

protected:
    int ButtonAt(const QPoint &point) const override;
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    void ShowDevice();
    void Slide(int way);
    void EditColor(int position);

    QRect Cell(int position) const;
    QRect PagerRect(const QRect &plain) const;
    void PaintCell(QPainter &painter, const QRect &cell, bool isMarked) const;
    void PaintButton(QPainter &painter, int button, const QRect &cell) const;
    void PaintLists(QPainter &painter, int button, const QRect &cell) const;
    void PaintPage(QPainter &painter, int shownPage, int offset) const;
    void PaintPager(QPainter &painter) const;

    CSaModes *const modes;
    bool hasPages = true, hasAreas = false;
    QVariantAnimation slide;  ///< from 1 to 0: how far the page still is from its place
    int slideWay = 0;         ///< 1 from the right, -1 from the left
};
