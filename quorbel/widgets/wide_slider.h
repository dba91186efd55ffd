#pragma once

#include <QWidget>

class CLiveNumberBox;

/// A fader for a finger, with its number above it. The handle jumps to where it is touched.
class CWideSlider : public QWidget {
    Q_OBJECT

public:
    CWideSlider(int minimum, int maximum, QWidget *parent = nullptr);

    int Value() const;
    /// Reports nothing.
    void SetValue(int value);
    /// As if the user had typed it: reports, if it is another one.
    void Enter(int value);

signals:
    void sliderMoved(int value);

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    int TrackBottom() const;

    CLiveNumberBox *spin;
    bool dragging = false;
};
