#pragma once

#include "sorvane/pages/controls/button.h"
#include "sorvane/pages/controls/slider.h"

class QLabel;

namespace sorvane {

/// A fader with its value above it and a button for one step at each end; if wanted with a title, an icon, and a button
/// for the middle of its range. Only what the user does is reported.
class CSliderCtrl : public QWidget {
    Q_OBJECT

public:
    CSliderCtrl(int size, SliderColor color, const QString &name, QWidget *parent, bool hasCentreButton = false);

    void SetType(SliderColor color);
    void SetRange(int minimum, int maximum);
    void SetValue(int value);
    int GetValue() const { return slider->Value(); }
    /// Shows an icon and a title above the value.
    void SetHead(const QPixmap &icon, const QString &title);
    /// Hidden until `SetHead`.
    CButton *IconButton() const { return iconButton; }

signals:
    void valueChanged(int value);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void ShowValue();
    void ShowTitle();

    CSlider *slider;
    QLabel *titleLabel, *valueLabel;
    CButton *iconButton, *up, *down;
    QString title;
};

}  // namespace sorvane
