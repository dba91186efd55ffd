#pragma once

#include <QImage>
#include <QWidget>

class C3DViewEffect;

/// Shows an effect that is drawn with OpenGL, larger than the matrices do, and reports what the mouse does on it.
class CEffectView : public QWidget {
    Q_OBJECT

public:
    /// The effect must outlive the last Render.
    explicit CEffectView(C3DViewEffect &effect, QWidget *parent = nullptr);

    /// Once a tick: shows the picture that is ready, and orders the next.
    void Render();

signals:
    /// From the wheel, or a drag with the right button.
    void zoomChanged(float step);
    /// A press or a drag with another button.
    void posChanged(const QPoint &point);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;

private:
    enum class Drag { None, Zoom, Position };

    C3DViewEffect &effect;
    QImage picture;
    Drag drag = Drag::None;
    QPoint pressPoint;
    int lastY = 0;
};
