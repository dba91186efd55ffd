#pragma once

#include "grelmo/widgets/buttons/buttons_wnd.h"

/// Gives a grid a button for each row of kBlendModes, in two lines.
void AddBlendModeButtons(OLButtonsWnd &grid);

/// The blend modes as a dock shows them. It reports the press, not the click; its indexes are rows of kBlendModes.
class CBlendModesWnd : public OLButtonsWnd {
public:
    explicit CBlendModesWnd(QWidget *parent = nullptr);

protected:
    QColor Ground() const override;
    void PaintButton(QPainter &painter, int index, const QPixmap &picture) const override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *) override {}
};
