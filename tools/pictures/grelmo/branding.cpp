// The mark of the mapper: a G of lit pixels.
#include <QPainterPath>
#include <QtMath>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/grelmo/skin.h"

namespace {

const QColor kNight("#14181F");

// From green at 0 (hue 0.38) to violet at 1 (hue 0.8).
QColor PixelColor(double along) {
    return QColor::fromHsvF(0.38 + 0.42 * along, 0.7, 1);
}

void DrawMark(QPainter &p, const QRectF &area) {
    const char *const rows[] = {" ####", "#    ", "# ###", "#   #", " ### "};
    // The pitch comes from the width alone, so the area has to be square.
    const double pitch = area.width() / 5;
    p.setPen(Qt::NoPen);
    for (int y = 0; y < 5; ++y) {
        for (int x = 0; x < 5; ++x) {
            // Column plus row runs from 0 to 8, which moves the colour along the diagonal from top
            // left to bottom right. Unlit pixels stay faintly visible.
            p.setBrush(rows[y][x] == '#' ? PixelColor((x + y) / 8.0) : QColor(255, 255, 255, 18));
            const QRectF cell(area.left() + (x + 0.07) * pitch, area.top() + (y + 0.07) * pitch, pitch * 0.86,
                              pitch * 0.86);
            p.drawRoundedRect(cell, pitch / 5, pitch / 5);
        }
    }
}

// The mark is as wide as it is high, and the label runs from 1.2 to 3.5 heights. DrawTitle and the
// logo rely on this total width of 3.5 heights.
void DrawName(QPainter &p, const QPointF &corner, double height) {
    DrawMark(p, QRectF(corner, QSizeF(height, height)));
    DrawLabel(p, QRectF(corner + QPointF(1.2, 0.2) * height, QSizeF(2.3, 0.6) * height), "Grelmo", Qt::white);
}

/// The name before a wall of pixels over which a wave runs.
void DrawTitle(const QString &path, const QSize &size) {
    constexpr int kPitch = 10;
    CPaper paper(size.width(), size.height());
    paper.painter.fillRect(paper.Picture().rect(), kNight);
    for (int y = 0; y < size.height(); y += kPitch) {
        for (int x = 0; x < size.width(); x += kPitch) {
            const double along = double(x) / size.width();
            // Distance from the middle of the wave, in parts of the height. The middle lies at 0.9
            // on the left edge, rises to 0.1 at two thirds of the width and ends at 0.5.
            const double away = double(y) / size.height() - 0.5 - 0.4 * cos(along * 1.5 * M_PI);
            QColor color = PixelColor(along);
            // The opacity is 0.3 on the wave and falls towards 0.04 away from it.
            color.setAlphaF(0.04 + 0.26 * exp(-away * away * 22));
            paper.painter.fillRect(x + 1, y + 1, kPitch - 2, kPitch - 2, color);
        }
    }
    // The smaller limit wins, so the name fits low and narrow pictures. For 640 by 360 it is 115.2
    // from the width, for 480 by 120 it is 60 from the height.
    const double height = std::min(size.height() * 0.5, size.width() * 0.18);
    DrawName(paper.painter, QPointF(size.width() - height * 3.5, size.height() - height) / 2, height);
    paper.Save(path);
}

}  // namespace

void DrawBranding(const QString &folder) {
    CPaper icon(256, 256);
    QPainterPath tile;
    tile.addRoundedRect(QRectF(8, 8, 240, 240), 48, 48);
    icon.painter.fillPath(tile, kNight);
    DrawMark(icon.painter, QRectF(40, 40, 176, 176));
    icon.Save(folder + "Icon.png");

    DrawTitle(folder + "Splash.png", {640, 360});
    DrawTitle(folder + "About.png", {480, 200});
    DrawTitle(folder + "Wizard.png", {480, 120});

    // 168 is 3.5 times 48, just the room that DrawName takes.
    CPaper logo(168, 48);
    DrawName(logo.painter, {}, 48);
    logo.Save(folder + "../Common/Logo.png");
}
