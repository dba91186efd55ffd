/*
 * Paints a scene's tile as a square or as a row as wide as the page. Paint sends a scene that is
 * running out to PaintRunningOut, which builds its countdown, pie or draining face out of
 * PaintFace; other scenes get PaintFace alone. SetRows chooses the shape, on which the tile size,
 * the place of the icon and the stored pictures all depend, so it comes before the others.
 */
#include "sorvane/pages/scenes/tile_painter.h"

#include <QPainter>

#include "common/widgets/readable_color.h"
#include "common/widgets/text_lines.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/controls/pictures.h"

namespace sorvane {
namespace {

constexpr int kCountdownMs = 59000;
// Qt counts pie angles in sixteenths of a degree, anticlockwise from three o'clock.
constexpr int kFullTurn = 360 * 16, kTwelveOClock = 90 * 16;
constexpr QColor kNameShade{0, 0, 0, 150};

// Three squares share the page with four margins, two outside and two between. A page 640 wide
// with margins of 10 gives a side of 200, an icon of 120 and an inset of 20.
int SquareSide() {
    return (OfWidth(1) - 4 * Margin()) / 3;
}

int IconSide() {
    return int(SquareSide() * 0.6);
}

int IconInset() {
    return int(SquareSide() * 0.1);
}

}  // namespace

void CTilePainter::SetRows(bool rows) {
    isRow = rows;
    // They were loaded to cover the former TileSize().
    pictures.clear();
}

QSize CTilePainter::TileSize() const {
    return isRow ? QSize(OfWidth(1) - 2 * Margin(), IconSide() + 2 * IconInset()) : QSize(SquareSide(), SquareSide());
}

QRect CTilePainter::IconArea(const QRect &area) const {
    const int left = isRow ? IconInset() : (area.width() - IconSide()) / 2;
    return {area.topLeft() + QPoint(left, IconInset()), QSize(IconSide(), IconSide())};
}

// Whatever loading gives is stored, even a null pixmap, so a path is tried once until SetRows
// empties the store. An empty path gives a null pixmap.
QPixmap CTilePainter::UserPicture(const QString &path) {
    if (!path.isEmpty() && !pictures.contains(path)) {
        pictures.insert(path, LoadCovering(path, TileSize()));
    }
    return pictures.value(path);
}

void CTilePainter::Paint(QPainter &painter, const QRect &area, const SceneTile &tile) {
    if (tile.IsRunningOut()) {
        PaintRunningOut(painter, area, tile);
    } else {
        PaintFace(painter, area, tile.look, tile.on, kNameAndImage);
    }
}

// Divides by durationMs, which therefore must not be zero.
void CTilePainter::PaintRunningOut(QPainter &painter, const QRect &area, const SceneTile &tile) {
    const SceneTiming &timing = tile.look.timing;
    const int leftMs = timing.durationMs - tile.elapsedMs;
    const double gone = double(tile.elapsedMs) / timing.durationMs;
    if (timing.countdown && leftMs <= kCountdownMs) {
        PaintFace(painter, area, tile.look, true, kBare);
        painter.setFont(BoldFont(60));
        // Started seconds count as whole ones: of 5000 ms, 4800 left show 4 + 1 = 5. At the very
        // start nothing is added, or 5000 would show 6.
        painter.drawText(area, Qt::AlignCenter, QString::number(leftMs / 1000 + (tile.elapsedMs > 0 ? 1 : 0)));
    } else if (timing.pie) {
        PaintFace(painter, area, tile.look, true, kName);
        painter.setPen(Qt::NoPen);
        painter.setBrush(kOnColor);
        // A negative span runs clockwise. With a quarter gone it is -4320, or 270 degrees from
        // twelve round to nine, so the pie shrinks back towards twelve.
        painter.drawPie(IconArea(area).marginsRemoved(QMargins() + Fitted(4)), kTwelveOClock,
                        -int((1 - gone) * kFullTurn));
    } else {
        // The lit part drains downwards: at a height of 200 with a quarter gone, the top 50 are
        // painted as off and the other 150 as on.
        const int drained = int(area.height() * gone);
        painter.setClipRect(area.adjusted(0, 0, 0, drained - area.height()));
        PaintFace(painter, area, tile.look, false, kNameAndImage);
        painter.setClipRect(area.adjusted(0, drained, 0, 0));
        PaintFace(painter, area, tile.look, true, kNameAndImage);
        // The same painter goes on to other tiles, which this clip would cut off.
        painter.setClipping(false);
    }
}

void CTilePainter::PaintFace(QPainter &painter, const QRect &area, const ButtonCustom &look, bool on, Content content) {
    const QColor line = on ? kOnColor : look.color, fill = on ? kOnColor.darker(200) : kTileColor;
    const int lineWidth = Fitted(on ? 5 : 3), radius = Fitted(20);
    // A pen draws half its width on either side of the path, so this keeps the outline inside the
    // area.
    const QRectF shape = QRectF(area).marginsRemoved(QMarginsF() + lineWidth / 2.0);
    const auto drawShape = [&](const QPen &pen, const QBrush &brush) {
        painter.setPen(pen);
        painter.setBrush(brush);
        painter.drawRoundedRect(shape, radius, radius);
    };
    drawShape(Qt::NoPen, fill);
    const QPixmap picture = content == kNameAndImage ? UserPicture(look.picture) : QPixmap();
    if (!picture.isNull()) {
        const double scale = double(area.width()) / picture.width();
        QBrush texture(picture);
        // A texture starts at the painter's origin, not at the shape, so it is moved to the tile
        // and scaled to its width.
        texture.setTransform(QTransform::fromTranslate(area.left(), area.top()).scale(scale, scale));
        drawShape(Qt::NoPen, texture);
        if (on) {
            painter.setCompositionMode(QPainter::CompositionMode_Multiply);
            drawShape(Qt::NoPen, fill);
            // Left on Multiply, the shade, outline and name would blend with the picture too.
            painter.setCompositionMode(QPainter::CompositionMode_SourceOver);
        }
        if (!look.name.isEmpty()) {  // which has to be read on any picture
            QLinearGradient shade(0, isRow ? area.top() : area.center().y(), 0, area.bottom());
            shade.setStops({{0, Qt::transparent}, {1, kNameShade}});
            drawShape(Qt::NoPen, shade);
        }
    } else if (content == kNameAndImage) {
        const QRect icon = IconArea(area).marginsRemoved(QMargins() + Fitted(6));
        painter.drawPixmap(icon.topLeft(), Tinted(Scaled(Picture(look.icon), icon.size()), line));
    }
    // Drawn after the picture, which would otherwise cover its inner half.
    drawShape(QPen(line, lineWidth), Qt::NoBrush);
    // The name on a picture lies on the dark shade, hence black as its ground. The pen is set even
    // for kBare, because PaintRunningOut then writes its number with it.
    painter.setPen(ReadableOn(picture.isNull() ? fill : QColor(Qt::black), line));
    if (content != kBare) {
        PaintName(painter, area, look.name, !picture.isNull());
    }
}

void CTilePainter::PaintName(QPainter &painter, const QRect &area, const QString &name, bool onPicture) const {
    const int inset = int(SquareSide() * 0.06);
    // In a row the name starts after the icon's square, or near the edge when a picture takes the
    // icon's place. In a square it goes below the icon.
    const QRect room = isRow ? area.adjusted(onPicture ? inset : area.height(), 0, -inset, 0)
                             : area.adjusted(inset, IconInset() + IconSide() - Fitted(6), -inset, -inset);
    constexpr int kLongestName = 200;
    const QString text = name.left(kLongestName).simplified();
    painter.setFont(BoldFont(isRow ? 16 : 12));
    // A name too long for one line gets the smaller font before it is broken into lines.
    if (painter.fontMetrics().horizontalAdvance(text) > room.width()) {
        painter.setFont(BoldFont(isRow ? 14 : 10));
    }
    painter.drawText(room, Qt::AlignCenter | Qt::TextDontClip,
                     BreakText(text, painter.font(), {room.width(), room.width()}).join('\n'));
}

}  // namespace sorvane
