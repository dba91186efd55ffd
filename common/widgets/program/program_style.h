#pragma once

#include <QProxyStyle>

/// The style of the programs. Where the theme asks for it, disabled icons lose their colours and half of their light:
/// Fusion's way to grey an icon is made for dark ones, and leaves light ones nearly white. The arrows of calendars are
/// the theme's, in the colour of the month between them. Disabled entries of menus have no shadow, which would blur
/// them on a dark ground, and the buttons of boxes no pictures of the desktop. Boxes to tick and what the next key goes
/// to have an outline that can be seen in the dark.
class CProgramStyle : public QProxyStyle {
public:
    CProgramStyle() : QProxyStyle(QStringLiteral("Fusion")) {}

    QPixmap generatedIconPixmap(QIcon::Mode mode, const QPixmap &picture, const QStyleOption *option) const override;
    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget) const override;
    void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget) const override;
    void drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                            const QWidget *widget) const override;
    int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                  QStyleHintReturn *answer) const override;
    QIcon standardIcon(StandardPixmap icon, const QStyleOption *option, const QWidget *widget) const override;
};
