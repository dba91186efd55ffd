#pragma once

#include <QWidget>
#include <optional>

#include "common/base/texts.h"
#include "common/widgets/colors/hue_wheel.h"

/// A surface on which a colour is picked by dragging; a ring stands in for the pointer meanwhile.
class CColorArea : public QWidget {
    Q_OBJECT

public:
    /// With the name of another display, a right click offers to switch to that.
    CColorArea(std::optional<Text> otherDisplay, QWidget *parent);

signals:
    void picked();
    void switchDisplay();

protected:
    virtual bool Contains(const QPoint &point) const { return rect().contains(point); }
    /// The point may lie outside.
    virtual void PickAt(const QPoint &point) = 0;

    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    const std::optional<Text> otherDisplay;
    bool dragging = false;
};

/// Hue and saturation of its owner's colour.
class CColorCircle : public CColorArea {
public:
    CColorCircle(CHueWheel &color, QWidget *parent) : CColorArea(Text::Palette, parent), color(color) {}

protected:
    bool Contains(const QPoint &point) const override { return color.Contains(point); }
    void PickAt(const QPoint &point) override { color.PickAt(point); }
    void resizeEvent(QResizeEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    CHueWheel &color;
};

/// Saturation and value of its owner's colour.
class CColorPalette : public CColorArea {
public:
    CColorPalette(CHueWheel &color, QWidget *parent) : CColorArea(Text::ColorPicker, parent), color(color) {}

protected:
    void PickAt(const QPoint &point) override;
    void paintEvent(QPaintEvent *event) override;

private:
    CHueWheel &color;
};

constexpr QRgb kHotWhite = 0xDCAA58, kColdWhite = 0x3498DC;

/// White to the right, hot white upwards. Its owner calls update() after a change.
class CWhitePalette : public CColorArea {
public:
    explicit CWhitePalette(QWidget *parent) : CColorArea({}, parent) {}

    quint8 white = 0, hotWhite = 0;
    QColor hotColor{kHotWhite}, coldColor{kColdWhite};

protected:
    void PickAt(const QPoint &point) override;
    void paintEvent(QPaintEvent *event) override;
};
