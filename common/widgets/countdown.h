#pragma once

#include <QLabel>
#include <QTimer>

/// "Goes on by itself in 27 s", for a question that holds up the start while nobody may be there. Each key, click and
/// movement of the mouse gives the user the whole time again. Where nobody has answered one, the next one hardly waits.
class CCountdown : public QLabel {
    Q_OBJECT

public:
    explicit CCountdown(int seconds = 30);

    void Start();
    void Stop();

signals:
    void over();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void CountDown();
    void ShowTime();

    QTimer timer;
    const int wholeSeconds;
    int seconds = 0;
    QPoint mouse;
};
