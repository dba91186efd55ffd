#include "common/widgets/program/program_style.h"

#include <QPainter>
#include <QWidget>
#include <algorithm>

#include "common/widgets/theme.h"

QPixmap CProgramStyle::generatedIconPixmap(QIcon::Mode mode, const QPixmap &picture, const QStyleOption *option) const {
    if (mode != QIcon::Disabled || !Theme().Metric(Met::DarkDisabledIcons)) {
        return QProxyStyle::generatedIconPixmap(mode, picture, option);
    }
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

int CProgramStyle::styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                             QStyleHintReturn *answer) const {
    return hint == SH_EtchDisabledText || hint == SH_DialogButtonBox_ButtonsHaveIcons
               ? 0
               : QProxyStyle::styleHint(hint, option, widget, answer);
}

QIcon CProgramStyle::standardIcon(StandardPixmap icon, const QStyleOption *option, const QWidget *widget) const {
    if (!widget || (icon != SP_ArrowLeft && icon != SP_ArrowRight)) {
        return QProxyStyle::standardIcon(icon, option, widget);
    }
    QPixmap arrow = Theme().Picture(icon == SP_ArrowLeft ? Pic::PageLeft : Pic::PageRight);
    QPainter painter(&arrow);
    painter.setCompositionMode(QPainter::CompositionMode_SourceIn);
    painter.fillRect(arrow.rect(), widget->palette().color(QPalette::HighlightedText));
    return arrow;
}
