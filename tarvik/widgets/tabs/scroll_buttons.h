#pragma once

#include <QWidget>

class QScrollArea;

/// Two arrows that scroll tabs which are wider than their window. One press is one step.
class CScrollButtons : public QWidget {
    Q_OBJECT

public:
    CScrollButtons(QScrollArea *area, QWidget *parent);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void SetPressed(int side);

    QScrollArea *area;
    int pressed = 0;  ///< -1 left, 1 right
};
