#pragma once

#include <QWidget>
#include <array>

/// Two colours, one above the other, and the gradient between them. A press selects the one that is edited.
class CGradientColorCtrl : public QWidget {
    Q_OBJECT

public:
    enum End { Bottom, Top };

    /// The top is selected.
    CGradientColorCtrl(const QColor &bottom, const QColor &top, QWidget *parent = nullptr);

    QColor Color(End end) const { return colors[end]; }
    void SetSelectedColor(const QColor &color);
    QRect SwatchRect(End end) const;

signals:
    void selChanged(const QColor &color);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    std::array<QColor, 2> colors;
    End selected = Top;
};
