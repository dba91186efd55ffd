#pragma once

#include "common/widgets/bars/grab_popup.h"

class QGridLayout;

/// Shows what a tool bar has no room for.
class CCustomExpandBar : public CGrabPopup {
    Q_OBJECT

public:
    CCustomExpandBar(bool vertical, int thickness, QWidget *parent);

    /// Forgets how long the items were; they leave with the next bar that adds them.
    void Clear();
    /// Grows by `length`.
    void AddItem(QWidget *widget, int row, int column, int rowSpan, int columnSpan, int length);
    /// At that point of the screen, or before it where it would leave the screen: the bar's expand button stays free.
    void ShowAt(const QPoint &place);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    bool vertical;
    int thickness;
    int length;
    QGridLayout *grid;
};
