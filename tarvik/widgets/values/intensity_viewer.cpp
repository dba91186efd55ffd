/*
 * Shows one frame of a wide picture, chosen by the intensity, and writes the number over it.
 */
#include "tarvik/widgets/values/intensity_viewer.h"

#include <QPainter>

#include "tarvik/widgets/skin_manager.h"

namespace {
constexpr int kSize = 22;
}  // namespace

CIntensityViewer::CIntensityViewer(QWidget *parent) : QWidget(parent) {
    setFixedSize(kSize, kSize);
}

void CIntensityViewer::SetIntensity(int newIntensity) {
    // Clamped so that the frame exists: 0 becomes 1 and 25 becomes 10.
    intensity = qBound(1, newIntensity, 10);
    update();
}

void CIntensityViewer::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    // The frames lie side by side, 22 pixels each: intensity 5 is cut out from x 88.
    painter.drawPixmap(QPoint(), CSkinManager::Picture(CommonPicture::Intensity),
                       QRect((intensity - 1) * kSize, 0, kSize, kSize));
    painter.setFont(QFont(QStringLiteral("Arial"), 8, QFont::Bold));
    painter.setPen(CSkinManager::Color(SkinColor::Text));
    painter.drawText(QRect(0, 0, kSize, 14), Qt::AlignCenter, QString::number(intensity));
}
