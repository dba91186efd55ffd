#pragma once

#include <QProxyStyle>

class QWidget;

/// Draws tool buttons as their bare picture on the bar's own ground, with a fill under the mouse and a frame when
/// checked. Everything else looks as in the rest of the program.
class CTBButtonStyle : public QProxyStyle {
    Q_OBJECT

public:
    CTBButtonStyle();

    void drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                            const QWidget *widget) const override;
};

/// Gives a tool bar or a single button this style. One style serves them all and lives as long as the program.
void UseToolButtonStyle(QWidget *widget);
