/*
 * Paints tool buttons that have an icon by hand, in the order fill, picture, frame. Combo boxes go
 * to the application's own style, and what is left falls through to Fusion, the base named in the
 * constructor.
 */
#include "common/widgets/bars/tool_button_style.h"

#include <QApplication>
#include <QPainter>
#include <QPointer>
#include <QStyleOption>
#include <QWindow>

#include "common/widgets/theme.h"

CTBButtonStyle::CTBButtonStyle() : QProxyStyle(QStringLiteral("Fusion")) {}

void CTBButtonStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                                        const QWidget *widget) const {
    if (control == CC_ComboBox) {
        // As the program's style sheet has them.
        QApplication::style()->drawComplexControl(control, option, painter, widget);
        return;
    }
    const auto *button = qstyleoption_cast<const QStyleOptionToolButton *>(option);
    if (control != CC_ToolButton || !button || button->icon.isNull()) {
        QProxyStyle::drawComplexControl(control, option, painter, widget);
        return;
    }

    const bool enabled = button->state & State_Enabled;
    const bool checked = button->state & State_On;
    QWindow *window = widget ? widget->window()->windowHandle() : nullptr;
    // The picture shrinks where the button is smaller than its icon size. The window supplies the
    // pixel ratio for dense screens.
    const QPixmap picture =
        button->icon.pixmap(window, button->iconSize.boundedTo(button->rect.size()),
                            enabled ? QIcon::Normal : QIcon::Disabled, checked ? QIcon::On : QIcon::Off);

    painter->save();
    // With a one-pixel pen drawRect reaches one pixel further right and down than its rectangle,
    // hence the 2. In a 24 by 24 button the frame runs from pixel 1 to 22.
    const QRect inner = button->rect.adjusted(1, 1, -2, -2);
    if (button->state & State_MouseOver) {
        painter->fillRect(inner, Theme().Color(Col::ButtonHover));
    }
    const int shift = button->state & State_Sunken ? 1 : 0;
    proxy()->drawItemPixmap(painter, button->rect.translated(shift, shift), Qt::AlignCenter, picture);
    if (checked) {
        painter->setPen(Theme().Color(Col::ButtonCheckedFrame));
        painter->setBrush(Qt::NoBrush);
        painter->drawRect(inner);
    }
    painter->restore();
}

void UseToolButtonStyle(QWidget *widget) {
    // A widget doesn't own the style set on it, so qApp does; the pointer turns null once the
    // style is deleted.
    static QPointer<CTBButtonStyle> style;
    if (!style) {
        style = new CTBButtonStyle;
        style->setParent(qApp);
    }
    widget->setStyle(style);
}
