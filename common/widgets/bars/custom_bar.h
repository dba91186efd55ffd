#pragma once

#include <QWidget>

class QGridLayout;
class QPainter;

/// Paints the ground of a bar in the way of the current skin. A continued bar joins the one before it: the line between
/// them falls away.
void PaintToolBar(QPainter &painter, const QSize &size, bool vertical, bool continued);

/// A strip of fixed thickness whose buttons and controls gather at its start, in a grid. Its length is free: a short
/// window cuts it off.
class CCustomBar : public QWidget {
    Q_OBJECT

public:
    CCustomBar(bool vertical, int thickness, QWidget *parent = nullptr);

    /// Takes the widget out of where it was. A span of 0 or less means one cell.
    void AddWidget(QWidget *widget, int row, int column, int rowSpan = 1, int columnSpan = 1);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    bool vertical;
    QGridLayout *grid;
};
