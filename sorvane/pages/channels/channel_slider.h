#pragma once

#include <QWidget>

class QLabel;

namespace sorvane {

class CSliderCtrl;

/// The fader of one channel, on a card over the whole of its parent until "OK", "Off" or Escape is pressed.
class CChannelSlider : public QWidget {
    Q_OBJECT

public:
    explicit CChannelSlider(QWidget *parent);
    void Open(int channel, int level);

signals:
    void moved(int level);
    void ok(int level);
    void off(int level);
    void cancelled();

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QLabel *title;
    CSliderCtrl *fader;
    QWidget *card;
};

}  // namespace sorvane
