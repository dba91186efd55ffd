#pragma once

#include <QTimer>
#include <QWidget>
#include <functional>

class CHorizontalSlider;
class QAction;

/// Play, Next and a slider that walk through the fixtures of a patch. Next pauses, and then steps.
class CTestPlayBar : public QWidget {
    Q_OBJECT

public:
    /// `countSteps` is asked at each start; with none nothing starts.
    explicit CTestPlayBar(std::function<int()> countSteps);

    bool IsPlaying() const { return isPlaying; }
    void Stop();
    /// The fixtures have changed: one that plays goes on among the new ones.
    void Recount();

signals:
    void playingChanged(bool on);
    void stepped(int step);

private:
    void SetPlaying(bool on);
    void Step();

    std::function<int()> countSteps;
    QAction *playAction;
    CHorizontalSlider *slider;
    QTimer timer;
    bool isPlaying = false;
};
