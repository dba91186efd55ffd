#pragma once

#include <QSlider>

/// An ordinary slider whose handle is always under the pointer: a press doesn't page.
class CVNSlider : public QSlider {
    Q_OBJECT

public:
    using QSlider::QSlider;

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    void PutUnderPointer(QMouseEvent *event);
};
