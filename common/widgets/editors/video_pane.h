#pragma once

#include <QWidget>

class CEffectVideoPlayer;
class CVNSlider;

/// The video of an effect's editor below the slider of its position. It plays without sound, and no call waits for the
/// file.
class CVideoPane : public QWidget {
    Q_OBJECT

public:
    explicit CVideoPane(QWidget *parent = nullptr);

    CEffectVideoPlayer &Player() const { return *player; }

    /// Starts it at once. With an empty name nothing plays.
    void Open(const QString &newFile);
    void PlayPause();
    void Stop();

    bool IsStarted() const { return started; }  ///< also while it is paused
    bool IsRunning() const;
    /// Moves the slider on and returns the position in ms: 0 once after a stop, and then -1 until it plays again.
    int FollowPosition();

signals:
    /// It began, paused or went on, or it stopped, also by itself at its end.
    void stateChanged();

private:
    void SetStarted(bool on);

    CVNSlider *slider;
    CEffectVideoPlayer *player;
    QString file;
    bool started = false;
    bool hasMoved = false;  // since the position was last reported as 0
};
