#pragma once

#include <QWidget>

#include "common/widgets/colors/hue_wheel.h"

namespace sorvane {

class CSlider;

/// A colour wheel with a bar for the brightness below it. Only what the user does is reported.
class CColorCircle : public QWidget {
    Q_OBJECT

public:
    explicit CColorCircle(QWidget *parent);

    QColor GetColor() const { return wheel.Color(); }
    /// Ignored while a finger is on the wheel.
    void SetColor(const QColor &color);
    /// As if the bar were moved there.
    void SetBrightness(int value);

signals:
    void colorChanged(const QColor &color);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    void TakeBrightness();

    CHueWheel wheel;
    CSlider *brightness;
    bool isTracking = false;
};

/// Shows a colour as a capsule.
class CColorViewer : public QWidget {
public:
    CColorViewer(const QSize &size, QWidget *parent);
    void SetColor(const QColor &newColor);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    QColor color = Qt::black;
};

}  // namespace sorvane
