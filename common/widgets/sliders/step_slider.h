#pragma once

#include <QWidget>

/// A horizontal slider between two arrows. A press on its track brings the pointer to the handle, not the other way
/// round, so that nothing moves before the mouse does.
class CHSlider : public QWidget {
    Q_OBJECT

public:
    /// The arrows change the value by arrowStep.
    explicit CHSlider(int arrowStep, QWidget *parent = nullptr);

    void SetRange(int minimum, int maximum);
    /// Without a signal, and ignored during a drag so that a program that repeats the value doesn't fight the user.
    void SetValue(int value);
    /// Writes the ends of the range beside the track.
    void SetShowRange(bool show);
    int Value() const { return value; }
    bool IsDragging() const { return dragging; }

signals:
    void sliderMoved(int value);
    void editTrigger();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    int TrackLeft() const { return showRange ? 68 : 44; }
    int TrackRight() const { return width() - 1 - TrackLeft(); }
    int HandlePos() const;
    void SetAndReport(int newValue);

    const int arrowStep;
    int minimum = 0;
    int maximum = 100;
    int value = -1;  // none yet: the handle stands at the left
    bool showRange = false;
    bool dragging = false;
    int grip = 0;  // from the handle to the pointer, where that can't be moved
    bool leftPressed = false;
    bool rightPressed = false;
};
