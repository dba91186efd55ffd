#pragma once

#include <QWidget>
#include <array>

/// The dashed frame around the colour that a picker edits.
void DrawCurrentMark(QPainter &painter, const QRect &area);

/// A square for each colour of a preset; a press marks the one that is edited.
class CMultiColorSelect : public QWidget {
    Q_OBJECT

public:
    explicit CMultiColorSelect(QWidget *parent = nullptr);

    int Count() const { return count; }
    void SetCount(int colorCount);
    const std::array<QColor, 4> &Colors() const { return colors; }
    void SetCurrentColor(const QColor &color);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    int count = 2;
    int current = 0;
    std::array<QColor, 4> colors{Qt::red, Qt::green, Qt::blue, Qt::yellow};
};
