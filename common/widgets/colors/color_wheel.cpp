/*
 * Holds a colour as a CHueWheel plus a white part and shows it as wheel, swatch and brightness
 * bar. A press fixes the zone that the mouse drags; PickAt then changes the colour and ends in
 * Report, as SetColor does. Report clears locked parts, derives the white and emits colorChanged.
 * SetComponent and the setters built on SetHsv emit nothing, so that controls around the wheel can
 * call them without setting off another report.
 */
#include "common/widgets/colors/color_wheel.h"

#include <QApplication>
#include <QMouseEvent>
#include <QPainter>
#include <QScopedValueRollback>

#include "common/widgets/colors/color_drag.h"
#include "common/widgets/colors/display_color.h"
#include "common/widgets/frame.h"
#include "common/widgets/program/steady_clicks.h"

CColorWheelCtrl::CColorWheelCtrl(const WheelLook &look, QWidget *parent) : QWidget(parent), look(look) {
    FollowHand(*this);
    SetLook(look);
    // The cursor margin is a metric of the theme, so a new theme needs a new layout.
    connect(&Theme(), &CTheme::changed, this, &CColorWheelCtrl::UpdateLayout);
}

void CColorWheelCtrl::SetLook(const WheelLook &newLook) {
    look = newLook;
    setMinimumSize(look.minimum);
    UpdateLayout();
}

void CColorWheelCtrl::UpdateLayout() {
    const int radius = look.radius;
    const QPoint middle(width() / 2, height() / 2);
    // The wheel moves 15 pixels left to make room for the bar. At 200 by 180 with radius 80 its
    // centre is (85, 90) and it ends at x = 165; the swatch begins at (169, 10), and the bar at
    // (174, 49) is 120 high.
    wheel.SetLayout(middle - QPoint(15, 0), radius, Theme().Metric(look.margin));
    swatch = QRect(middle + QPoint(radius - 11, -radius), QSize(30, 30));
    bar = QRect(middle + QPoint(radius - 6, 39 - radius), QSize(20, 2 * radius - 40));
    update();
}

Rgbw CColorWheelCtrl::Color() const {
    const ColorTriple &rgb = wheel.Rgb();
    return {quint8(rgb.first), quint8(rgb.second), quint8(rgb.third), white};
}

void CColorWheelCtrl::SetColor(const Rgbw &color, bool quiet) {
    // A listener that hands the reported colour back would otherwise start an endless round of
    // reports.
    if (reporting) {
        return;
    }
    wheel.SetRgb({color.red, color.green, color.blue});
    white = color.white;
    Report(quiet);
}

void CColorWheelCtrl::SetComponent(Component component, int value) {
    // The cast wraps, 256 becoming 0, so callers must keep to 0 to 255.
    const quint8 level = quint8(value);
    if (component == White) {
        // While the mouse is held here, a white from outside is dropped.
        if (!pressed) {
            white = level;
            update();
        }
        return;
    }
    ColorTriple rgb = wheel.Rgb();
    (component == Red ? rgb.first : component == Green ? rgb.second : rgb.third) = level;
    wheel.SetRgb(rgb);
    UpdateWhite();
    update();
}

void CColorWheelCtrl::SetHsv(const ColorTriple &hsv) {
    wheel.SetHsv(hsv);
    update();
}

void CColorWheelCtrl::SetWhiteMode(bool on, int mode) {
    hasWhite = on;
    whiteMode = mode;
    update();
}

void CColorWheelCtrl::SetLocked(Component component, bool on) {
    // One bit for each component: with Red and Blue locked the value is 1 + 4 = 5. Freeing Red
    // leaves 4, so the wheel stays disabled.
    lockedComponents = on ? lockedComponents | 1 << component : lockedComponents & ~(1 << component);
    setEnabled(!IsFrozen());
    update();
}

// A locked or absent white is 0. In mode 0 the value set by hand stays; other modes compute it
// from the red, green and blue of the moment, so this must run after those have changed.
void CColorWheelCtrl::UpdateWhite() {
    if (IsLocked(White) || !hasWhite) {
        white = 0;
    } else if (whiteMode != 0) {
        const ColorTriple &rgb = wheel.Rgb();
        white = quint8(RgbToWhite(rgb.first, rgb.second, rgb.third, whiteMode));
    }
}

void CColorWheelCtrl::Report(bool quiet) {
    // Comes before UpdateWhite, so that the white is derived from the parts that remain.
    if (IsLocked(Red) || IsLocked(Green) || IsLocked(Blue)) {
        const ColorTriple rgb = wheel.Rgb();
        wheel.SetRgb({IsLocked(Red) ? 0 : rgb.first, IsLocked(Green) ? 0 : rgb.second, IsLocked(Blue) ? 0 : rgb.third});
    }
    UpdateWhite();
    update();
    // Set during the signal alone and restored when the function is left.
    const QScopedValueRollback<bool> guard(reporting, true);
    emit colorChanged(Color(), quiet);
}

CColorWheelCtrl::Zone CColorWheelCtrl::ZoneAt(const QPoint &point) const {
    // The swatch counts as a zone only when a drag format is set; otherwise a press on it does
    // nothing.
    return wheel.Contains(point)                             ? Wheel
           : bar.contains(point)                             ? Bar
           : !dragFormat.isEmpty() && swatch.contains(point) ? Swatch
                                                             : NoZone;
}

void CColorWheelCtrl::PickAt(const QPoint &point) {
    if (zone == Wheel) {
        wheel.PickAt(point);
    } else {
        // Counted from the lower end: 60 pixels above the bottom of a bar 120 high give 60 * 255 /
        // 120 = 127. The zone outlasts leaving the bar, so the bounds catch a mouse beyond its
        // ends.
        const int value = (bar.bottom() - point.y()) * 255 / bar.height();
        wheel.SetHsv({wheel.Hsv().first, wheel.Hsv().second, qBound(0, value, 255)});
    }
    Report(false);
}

void CColorWheelCtrl::mousePressEvent(QMouseEvent *event) {
    pressed = true;
    pressPos = event->pos();
    zone = ZoneAt(pressPos);
    if (zone == Wheel || zone == Bar) {
        PickAt(pressPos);
    }
}

void CColorWheelCtrl::mouseMoveEvent(QMouseEvent *event) {
    if (!pressed || zone == NoZone) {
        return;
    }
    if (zone != Swatch) {
        PickAt(event->pos());
        return;
    }
    // Measured from the press, so that a click with a slight tremble doesn't become a drag.
    if ((event->pos() - pressPos).manhattanLength() >= QApplication::startDragDistance()) {
        // The drop takes the release.
        pressed = false;
        zone = NoZone;
        DragColor(this, dragFormat, wheel.Color());
    }
}

void CColorWheelCtrl::mouseReleaseEvent(QMouseEvent *) {
    pressed = false;
    zone = NoZone;
}

void CColorWheelCtrl::resizeEvent(QResizeEvent *) {
    UpdateLayout();
}

void CColorWheelCtrl::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    const int radius = wheel.Radius();
    const QRect wheelRect(wheel.Centre() - QPoint(radius, radius), QSize(2 * radius, 2 * radius));
    painter.drawPixmap(wheelRect, Theme().Picture(look.picture));

    DrawBox(painter, swatch, DisplayColor(Color(), hasWhite), Qt::black);

    QLinearGradient gradient(bar.topLeft(), bar.bottomRight());
    // The upper end shows the hue and saturation at full brightness, whatever the present
    // brightness is.
    gradient.setColorAt(0, wheel.BrightColor());
    gradient.setColorAt(1, Qt::black);
    DrawBox(painter, bar, gradient, Qt::black);
    // The inverse of PickAt: brightness 128 on a bar 120 high gives 60 pixels from the bottom. The
    // handle is 8 high and starts 3 above that level. A frozen wheel shows it at the bottom and
    // the cursor in the centre.
    const int level = IsFrozen() ? 0 : bar.height() * wheel.Hsv().third / 255;
    DrawFrame(painter, QRect(bar.left(), bar.bottom() - level - 3, bar.width(), 8), Qt::black);

    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::black);  // dark skins would draw in white, on white
    const QPoint cursor = IsFrozen() ? wheel.Centre() : wheel.Cursor();
    painter.drawEllipse(QRect(cursor - QPoint(4, 4), QSize(8, 8)));
}
