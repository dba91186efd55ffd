#pragma once

#include <QWidget>

class CProSlider;

/// A narrow fader with an icon below.
class CProSliderCtrl : public QWidget {
    Q_OBJECT

public:
    /// The icon is one of the skin's 32 x 32; -1 for none.
    CProSliderCtrl(const QString &caption, int icon, QWidget *parent = nullptr);

    CProSlider &Slider() const { return *slider; }

signals:
    void valueChanged(int value);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    const int icon;
    CProSlider *slider;
};
