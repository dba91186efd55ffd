#pragma once

#include <QColor>
#include <QWidget>

/// A row of seven colours, one of which is chosen.
class CColorViewer : public QWidget {
    Q_OBJECT

public:
    explicit CColorViewer(QWidget *parent = nullptr);

    /// The first one for a colour that isn't there.
    void SelectColor(const QColor &color);
    QColor GetSelectedColor() const;

signals:
    void colorChosen(const QColor &color);  // by the user

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;

private:
    QRect SwatchRect(int i) const;

    int selected = 0;
};
