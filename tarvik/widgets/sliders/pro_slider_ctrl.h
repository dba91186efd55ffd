#pragma once

#include <QWidget>

#include "tarvik/widgets/skin_pictures.h"

class CProSlider;

/// A narrow fader with an icon below.
class CProSliderCtrl : public QWidget {
    Q_OBJECT

public:
    /// The icon is one of the skin's 32 x 32; {} for none.
    CProSliderCtrl(const QString &caption, SkinPicture icon, QWidget *parent = nullptr);

    CProSlider &Slider() const { return *slider; }

signals:
    void valueChanged(int value);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    const SkinPicture icon;
    CProSlider *slider;
};
