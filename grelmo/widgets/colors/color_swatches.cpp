/*
 * Shows single colours: as a clickable square, as a framed preview and within a button's icon.
 * SetColor stores and shows a colour without a signal, and ChooseColor reports through its result
 * alone, so the caller has to act on the new colour.
 */
#include "grelmo/widgets/colors/color_swatches.h"

#include "common/widgets/frame.h"
#include "common/widgets/theme_icon.h"
#include "grelmo/widgets/colors/color_dlg.h"

CColorDisplay::CColorDisplay(const QColor &color, int size, QWidget *parent) : QAbstractButton(parent), color(color) {
    setFixedSize(size, size);
    setFocusPolicy(Qt::NoFocus);
    OfferTip(this, Text::Color);
}

void CColorDisplay::SetColor(const QColor &newColor) {
    color = newColor;
    update();
}

void CColorDisplay::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    DrawBox(painter, rect(), color, CSkinManager::Color(SkinColor::FieldOutline));
}

void CColorViewer::paintEvent(QPaintEvent *) {
    constexpr int kFrame = 4;
    constexpr QRgb kHatch = 0xDC0000;
    QPainter painter(this);
    if (Color().alpha() > 0) {
        painter.fillRect(rect(), Color());
    } else {
        painter.fillRect(rect(), Qt::white);
        painter.fillRect(rect(), QBrush(QColor(kHatch), Qt::DiagCrossPattern));
    }
    DrawFrame(painter, rect(), CSkinManager::Color(SkinColor::Hover), kFrame);
}

CColorButton::CColorButton(const QColor &color, QWidget *parent) : CIconButton(Icon32::ColorFrame, parent) {
    SetColor(color);
}

void CColorButton::SetColor(const QColor &newColor) {
    constexpr int kInset = 5;
    color = newColor;
    QPixmap picture = CSkinManager::Picture(Icon32::ColorFrame);
    QPainter painter(&picture);
    // Paints behind the frame's picture, so the colour appears only where that is transparent. The
    // inset keeps it from the outer edge: with an icon size of 32 it fills 22 by 22.
    painter.setCompositionMode(QPainter::CompositionMode_DestinationOver);
    painter.fillRect(QRect({}, iconSize()).adjusted(kInset, kInset, -kInset, -kInset), color);
    // The icon must get a finished picture, no longer open for painting.
    painter.end();
    setIcon(picture);
}

bool CColorButton::ChooseColor(const QColor &suggested) {
    const std::optional<QColor> chosen = AskColor(this, color, suggested);
    if (chosen) {
        SetColor(*chosen);
    }
    return chosen.has_value();
}
