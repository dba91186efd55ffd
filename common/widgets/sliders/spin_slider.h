#pragma once

#include <QPixmap>
#include <QWidget>

class CVNSlider;
class QLabel;
class CLiveNumberBox;

/// A column with a number above a vertical slider; both always show the same value. A change by the user arrives twice,
/// once from each of them.
class CSliderCtrl : public QWidget {
    Q_OBJECT

public:
    enum Look { Narrow, Wide };  ///< 48 pixels with a gradient across, 58 with a diagonal one

    /// Without a caption or an icon there is no room for them. The scale labels are the ends of the range.
    CSliderCtrl(const QString &caption, const QPixmap &icon, bool scaleLabels, QWidget *parent = nullptr,
                Look look = Narrow);

    void SetRange(int minimum, int maximum);
    /// Reports, if the value is another one.
    void SetValue(int value);
    int Value() const;
    /// The ends of the background's gradient.
    void SetColors(const QColor &from, const QColor &to);

signals:
    void valueChanged(int value);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    const Look look;
    QColor startColor, endColor;
    CLiveNumberBox *spinBox;
    CVNSlider *slider;
    QLabel *maximumLabel = nullptr;
    QLabel *minimumLabel = nullptr;
};
