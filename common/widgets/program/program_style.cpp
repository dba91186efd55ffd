/*
 * Draws with Fusion and adds to it: the drawing methods let the base style paint first and then
 * lay an outline over the result, save for the focus frame, which is replaced. AwaitsKeys picks
 * what gets the strong outline, and DrawOutline takes its colour from the option's palette, so
 * that it follows the widget. Disabled icons and calendar arrows are existing pictures that get
 * other colours here.
 */
#include "common/widgets/program/program_style.h"

#include <QPainter>
#include <QStyleOption>
#include <QWidget>
#include <algorithm>

#include "common/widgets/theme.h"

namespace {

constexpr int kFocusWidth = 2;

/// Bright on a dark ground and dark on a bright one, so that it can be seen in the dark. What only belongs to a control
/// is fainter than what the keyboard is about to do.
void DrawOutline(QPainter &painter, const QStyleOption &option, double width, int alpha, bool isRound = false) {
    QColor color = option.palette.color(QPalette::WindowText);
    color.setAlpha(alpha);
    // A pen is centred on its path: moved inwards by half its width, the whole line stays inside
    // the option's rectangle.
    const double inset = width / 2;
    const QRectF frame = QRectF(option.rect).adjusted(inset, inset, -inset, -inset);
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(color, width));
    painter.setBrush(Qt::NoBrush);
    isRound ? painter.drawEllipse(frame) : painter.drawRoundedRect(frame, 2, 2);
    painter.restore();
}

/// Whether the keyboard's next key goes there, or Return presses it.
bool AwaitsKeys(const QStyleOption &option) {
    // The cast gives null for options of other kinds, such as those of tabs and combo boxes; for
    // them only the focus counts.
    const auto *button = qstyleoption_cast<const QStyleOptionButton *>(&option);
    return (button && button->features & QStyleOptionButton::DefaultButton) || option.state & QStyle::State_HasFocus;
}

}  // namespace

QPixmap CProgramStyle::generatedIconPixmap(QIcon::Mode mode, const QPixmap &picture, const QStyleOption *option) const {
    if (mode != QIcon::Disabled || !Theme().Metric(Met::DarkDisabledIcons)) {
        return QProxyStyle::generatedIconPixmap(mode, picture, option);
    }
    // Premultiplied, so halving grey and alpha alike keeps grey within alpha, as the format
    // demands. An opaque white pixel becomes 127 in all four channels: white at half strength,
    // which looks darker on a dark ground.
    QImage image = picture.toImage().convertToFormat(QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < image.height(); ++y) {
        auto *line = reinterpret_cast<QRgb *>(image.scanLine(y));
        std::transform(line, line + image.width(), line, [](QRgb pixel) {
            const int grey = qGray(pixel) / 2;
            return qRgba(grey, grey, grey, qAlpha(pixel) / 2);
        });
    }
    return QPixmap::fromImage(image);
}

void CProgramStyle::drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                                  const QWidget *widget) const {
    if (element == PE_FrameFocusRect) {
        DrawOutline(*painter, *option, 1, 255);
        // Fusion's own frame would show as well if this went on.
        return;
    }
    QProxyStyle::drawPrimitive(element, option, painter, widget);
    if (element == PE_IndicatorCheckBox || element == PE_IndicatorRadioButton) {
        DrawOutline(*painter, *option, 1, 150, element == PE_IndicatorRadioButton);
    } else if ((element == PE_PanelButtonCommand || element == PE_FrameLineEdit) && AwaitsKeys(*option)) {
        DrawOutline(*painter, *option, kFocusWidth, 255);
    }
}

void CProgramStyle::drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                                const QWidget *widget) const {
    // The base goes first, or the tab's own ground would cover the outline.
    QProxyStyle::drawControl(element, option, painter, widget);
    if (element == CE_TabBarTab && AwaitsKeys(*option)) {
        DrawOutline(*painter, *option, kFocusWidth, 255);
    }
}

void CProgramStyle::drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                                       const QWidget *widget) const {
    QProxyStyle::drawComplexControl(control, option, painter, widget);
    if ((control == CC_ComboBox || control == CC_SpinBox) && AwaitsKeys(*option)) {
        DrawOutline(*painter, *option, kFocusWidth, 255);
    }
}

int CProgramStyle::styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                             QStyleHintReturn *answer) const {
    return hint == SH_EtchDisabledText || hint == SH_DialogButtonBox_ButtonsHaveIcons
               ? 0
               : QProxyStyle::styleHint(hint, option, widget, answer);
}

QIcon CProgramStyle::standardIcon(StandardPixmap icon, const QStyleOption *option, const QWidget *widget) const {
    // Without a widget there is no palette to take the colour from.
    if (!widget || (icon != SP_ArrowLeft && icon != SP_ArrowRight)) {
        return QProxyStyle::standardIcon(icon, option, widget);
    }
    QPixmap arrow = Theme().Picture(icon == SP_ArrowLeft ? Pic::PageLeft : Pic::PageRight);
    QPainter painter(&arrow);
    // SourceIn keeps the alpha of the arrow and replaces its colour, so the fill shows only where
    // the arrow is. Painting detaches `arrow` from the theme's picture, which stays as it is.
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(arrow.rect(), widget->palette().color(QPalette::HighlightedText));
    return arrow;
}
