#pragma once

#include <QProxyStyle>

/// The style of the programs. Where the theme asks for it, disabled icons lose their colours and half of their light:
/// Fusion's way to grey an icon is made for dark ones, and leaves light ones nearly white. Its disabled entries of
/// menus have a light shadow, which blurs them on a dark ground. The arrows of calendars are the theme's.
class CProgramStyle : public QProxyStyle {
public:
    CProgramStyle() : QProxyStyle(QStringLiteral("Fusion")) {}

    QPixmap generatedIconPixmap(QIcon::Mode mode, const QPixmap &picture, const QStyleOption *option) const override;
    int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                  QStyleHintReturn *more) const override;
    QIcon standardIcon(StandardPixmap icon, const QStyleOption *option, const QWidget *widget) const override;
};
