#pragma once

#include "grelmo/widgets/sliders/round_slider.h"

class QLabel;
class CLiveNumberBox;

/// The value control of the editors: a number, a slider between two step buttons, and a picture of what it sets. A move
/// of the slider is reported twice, once by each part.
class CVSliderCtrl : public QWidget {
    Q_OBJECT

public:
    explicit CVSliderCtrl(QWidget *parent = nullptr) : CVSliderCtrl({}, SkinPicture(), parent) {}
    CVSliderCtrl(const QString &text, SkinPicture icon, QWidget *parent = nullptr);
    CVSliderCtrl(const QString &text, const QPixmap &picture, int size, int spacing, QWidget *parent = nullptr);

    void SetRange(int minimum, int maximum);
    /// Nothing happens for the value that it has.
    void SetValue(int value, bool notify);
    int Value() const { return slider->Value(); }
    /// Shown while the pointer rests on the picture or, without one, on the slider.
    void SetText(const QString &text);
    void SetSkinPicture(SkinPicture icon);
    CVerticalSlider &Slider() const { return *slider; }

signals:
    void valueChanged(int value);

protected:
    void changeEvent(QEvent *event) override;

private:
    void ShowPicture();

    CLiveNumberBox *number;
    CVerticalSlider *slider;
    QLabel *label = nullptr;
    QPixmap picture;
};
