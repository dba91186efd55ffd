#pragma once

#include <QElapsedTimer>
#include <QWidget>

#include "grelmo/project/playing/transition_painter.h"
#include "grelmo/project/scenes/transition.h"

/// Plays a transition from a grey picture to a blue one, over and over.
class CTransitionPreviewWnd : public QWidget {
public:
    explicit CTransitionPreviewWnd(const TransitionRun &source, QWidget *parent = nullptr);

    CTransition transition;  // a copy; changes show with the next frame

protected:
    void timerEvent(QTimerEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QImage from, to;
    CTransitionPainter frames;
    QElapsedTimer clock;
};
