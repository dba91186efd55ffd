/*
 * Paints the tap picture, centred and as large as the margins allow, and tells its state by
 * colour: one tint while pressed, another while unlit, the picture's own colours when lit. SetLit
 * stores the flag and asks for a repaint; paintEvent does the rest.
 */
#include "grelmo/windows/beat/bpm_button.h"

#include <QPainter>

#include "common/widgets/theme_icon.h"
#include "grelmo/widgets/skin_manager.h"

namespace {

constexpr int kMargin = 10, kLowest = 60;
constexpr QRgb kPressed = qRgb(45, 205, 115), kUnlit = qRgb(160, 160, 160);

}  // namespace

CBPMButton::CBPMButton(QWidget *parent) : QAbstractButton(parent) {
    setFocusPolicy(Qt::NoFocus);
    OfferTip(this, Text::Bpm);
    setMinimumHeight(kLowest);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void CBPMButton::SetLit(bool on) {
    isLit = on;
    update();
}

void CBPMButton::paintEvent(QPaintEvent *) {
    QPixmap picture = CSkinManager::Picture(CommonPicture::Tap);
    if (isDown() || !isLit) {
        QPainter tint(&picture);
        // SourceIn keeps the picture's alpha and replaces its colour, so the fill tints the shape
        // and leaves its transparent surroundings empty.
        tint.setCompositionMode(QPainter::CompositionMode_SourceIn);
        tint.fillRect(picture.rect(), QColor(isDown() ? kPressed : kUnlit));
    }
    // A button of 220 x 120 leaves 200 x 100 inside the margins, so a square picture is drawn 100
    // x 100.
    QRect place({}, picture.size().scaled(size() - 2 * QSize(kMargin, kMargin), Qt::KeepAspectRatio));
    place.moveCenter(rect().center());
    QPainter painter(this);
    painter.setRenderHint(QPainter::SmoothPixmapTransform);
    painter.drawPixmap(place, picture);
}
