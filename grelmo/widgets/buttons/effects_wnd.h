#pragma once

#include "grelmo/widgets/buttons/buttons_wnd.h"

/// A grid of bare square pictures: the selected one is bright, the others are dim. Add the buttons, then call SetGrid.
class CEffectsWnd : public OLButtonsWnd {
public:
    /// With outerMargin the spacing also lies around the grid. A transparent one shows its owner's ground.
    CEffectsWnd(int buttonSize, int spacing, bool transparent, bool outerMargin = false, QWidget *parent = nullptr);

protected:
    QColor Ground() const override;
    void PaintButton(QPainter &painter, int index, const QPixmap &picture) const override;

private:
    const bool transparent;
};
