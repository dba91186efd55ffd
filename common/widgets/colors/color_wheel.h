#pragma once

#include <QWidget>

#include "common/widgets/colors/hue_wheel.h"
#include "common/widgets/theme.h"

/// Sizes in pixels.
struct WheelLook {
    int radius;
    Met margin;  ///< of the cursor inside the rim
    QSize minimum;
    Pic picture;
};
constexpr WheelLook kColorWheel{80, Met::MediumMargin, {200, 180}, Pic::ColorWheel};
constexpr WheelLook kSmallColorWheel{50, Met::SmallMargin, {140, 120}, Pic::ColorWheelSmall};

/// Picks a colour: hue and saturation on a wheel, the brightness on a bar beside it, the result in a swatch above the
/// bar.
class CColorWheelCtrl : public QWidget {
    Q_OBJECT

public:
    enum Component { Red, Green, Blue, White };

    explicit CColorWheelCtrl(const WheelLook &look = kColorWheel, QWidget *parent = nullptr);

    Rgbw Color() const;
    /// Reports the colour too, so that whatever stands around the wheel follows. Ignored while a colour is reported.
    void SetColor(const Rgbw &color, bool quiet);

    // These report nothing.
    void SetComponent(Component component, int value);
    void SetHue(int degrees) { SetHsv({degrees, wheel.Hsv().second, wheel.Hsv().third}); }
    void SetSaturation(int saturation) { SetHsv({wheel.Hsv().first, saturation, wheel.Hsv().third}); }
    void SetBrightness(int value) { SetHsv({wheel.Hsv().first, wheel.Hsv().second, value}); }

    /// A white channel follows the colour in a WhiteMode, or is set by hand with mode 0.
    void SetWhiteMode(bool on, int mode);
    /// Something else drives the component: it becomes 0, and the wheel can't be used until all are free again.
    void SetLocked(Component component, bool on);
    void SetLook(const WheelLook &newLook);
    void SetCompact(bool on) { SetLook(on ? kSmallColorWheel : kColorWheel); }
    /// Lets the user drag the swatch out as a preset; empty for not.
    void SetDragFormat(const QString &format) { dragFormat = format; }

    /// Sliders that follow the wheel don't answer while the mouse is held on it.
    bool IsPressed() const { return pressed; }

signals:
    /// Quiet: the colour came from elsewhere and is only to be shown.
    void colorChanged(const Rgbw &color, bool quiet);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    enum Zone { NoZone, Wheel, Bar, Swatch };

    bool IsFrozen() const { return lockedComponents != 0; }
    bool IsLocked(Component component) const { return lockedComponents & (1 << component); }
    Zone ZoneAt(const QPoint &point) const;
    void SetHsv(const ColorTriple &hsv);
    void PickAt(const QPoint &point);
    void UpdateLayout();
    void UpdateWhite();
    void Report(bool quiet);

    WheelLook look;
    CHueWheel wheel;
    QRect swatch, bar;
    bool hasWhite = false;
    int whiteMode = 0;
    quint8 white = 0;
    int lockedComponents = 0;  // a bit for each
    Zone zone = NoZone;        // what the mouse drags
    bool pressed = false;
    bool reporting = false;
    QPoint pressPos;
    QString dragFormat;
};
