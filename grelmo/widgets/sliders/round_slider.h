#pragma once

#include "common/widgets/sliders/precision_slider.h"
#include "grelmo/widgets/skin_manager.h"
#include "grelmo/widgets/sliders/round_parts.h"

enum class SliderColor { Plain, Red, Green, Blue, Cyan, Magenta, Yellow, White };

/// The mapper's fader: a groove with round ends, filled up to a round handle.
class CRoundSlider : public CPrecisionSlider {
public:
    CRoundSlider(Qt::Orientation orientation, QWidget *parent);

    void SetColorKind(SliderColor kind);
    void SetCustomColor(const QColor &newColor);

protected:
    QRect TrackRect() const override;
    void paintEvent(QPaintEvent *event) override;

    /// From the minimum to the maximum.
    virtual QLineF Groove() const;
    virtual void PaintGroove(QPainter &painter) const;
    virtual QColor HandleColor() const { return color; }
    QPointF HandleCentre() const;

private:
    QColor color;
};

class CVerticalSlider : public CRoundSlider {
public:
    explicit CVerticalSlider(QWidget *parent = nullptr) : CRoundSlider(Qt::Vertical, parent) {}
};

class CHorizontalSlider : public CRoundSlider {
public:
    explicit CHorizontalSlider(QWidget *parent = nullptr) : CRoundSlider(Qt::Horizontal, parent) {}
};

/// Fades between two colours; the handle has the one below it.
class CCustomHSlider : public CHorizontalSlider {
public:
    using CHorizontalSlider::CHorizontalSlider;
    void SetEndColors(SkinColor start, SkinColor end);

protected:
    void PaintGroove(QPainter &painter) const override;
    QColor HandleColor() const override;

private:
    SkinColor startColor = SkinColor::SliderGroove, endColor = SkinColor::SliderGroove;
};

/// For a hue, in degrees.
class CColorSlider : public CVerticalSlider {
public:
    explicit CColorSlider(QWidget *parent = nullptr) : CVerticalSlider(parent) { SetRange(0, 360); }

protected:
    void PaintGroove(QPainter &painter) const override;
};
