/*
 * Draws two rays from a fixed point, spread by the opening angle, with the lamp over their start
 * and the angle as a number beside them.
 */
#include "tarvik/windows/profiles/look/beam_viewer.h"

#include <QPainter>
#include <QtMath>

#include "tarvik/widgets/skin_manager.h"

namespace {

constexpr QSize kSize(60, 22);
constexpr QPoint kLens(8, 11);
constexpr int kRayLength = 31;
constexpr QRect kNumberArea(40, 0, 20, 22);

}  // namespace

CBeamViewer::CBeamViewer(QWidget *parent) : QWidget(parent) {
    setFixedSize(kSize);
}

void CBeamViewer::SetOpening(int degrees) {
    opening = degrees;
    update();
}

void CBeamViewer::paintEvent(QPaintEvent *) {
    // Each ray leaves the axis by half the angle. For 40 degrees that is 20, so dx = 29 and dy =
    // 10, and the rays end at (37, 1) and (37, 21).
    const double half = qDegreesToRadians(opening / 2.0);
    const int dx = int(kRayLength * std::cos(half)), dy = int(kRayLength * std::sin(half));
    QPainter painter(this);
    painter.drawLine(kLens, kLens + QPoint(dx, -dy));
    painter.drawLine(kLens, kLens + QPoint(dx, dy));
    // Drawn after the rays, so that the lamp covers where they meet.
    painter.drawPixmap(0, 0, CSkinManager::Picture(CommonPicture::Lamp));
    painter.drawText(kNumberArea, Qt::AlignCenter, QString::number(opening));
}
