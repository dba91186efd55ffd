// Draws the pictures of the remote controller.
#include <QtMath>

#include "tools/pictures/drawing/gif.h"
#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/program.h"
#include "tools/pictures/drawing/strip.h"

namespace {

const QColor kWhite = Qt::white, kGrey(128, 128, 132), kGreen(45, 205, 115), kRed(242, 39, 59), kBlue(37, 179, 239);
const QColor kDark(35, 35, 40);
// Filled by position, so the order must follow the fields of Inks. The colours have to be defined
// above, since they are copied when the program starts.
const Inks kInks = {kWhite, kGrey, kGreen, kGreen, kRed, kWhite, kBlue};

void DrawSingle(const QString &path, int side, const QString &words) {
    CPaper paper(side, side);
    DrawPicture(paper.painter, QRectF(0, 0, side, side), words, kInks);
    paper.Save(path);
}

void DrawSwitch(const QString &path, bool on) {
    CPaper paper(256, 128);
    QPainter &p = paper.painter;
    p.setPen(Qt::NoPen);
    p.setBrush(on ? kGreen : QColor(95, 95, 98));
    p.drawRoundedRect(QRectF(4, 4, 248, 120), 60, 60);
    p.setBrush(on ? kWhite : QColor(200, 200, 200));
    // 64 and 192 are also the centres of the track's round ends, as 4 + 60 = 64, so the knob keeps
    // an even rim of 12 pixels.
    p.drawEllipse(QPointF(on ? 192 : 64, 64), 48, 48);
    paper.Save(path);
}

/// Red at the right, the hues counter-clockwise, white in the middle.
void DrawWheel(const QString &path) {
    constexpr int kRadius = 400;
    const QPointF centre(kRadius, kRadius);
    QConicalGradient hues(centre, 0);
    for (int sixth = 0; sixth <= 6; ++sixth) {
        // Seven stops for six sixths: the last one is 360 % 360 = 0, red again, so the circle
        // closes without a seam.
        hues.setColorAt(sixth / 6.0, QColor::fromHsv(sixth * 60 % 360, 255, 255));
    }
    QRadialGradient white(centre, kRadius);
    // Thins out from solid white in the middle to nothing at the rim. Over the hues this gives the
    // saturation: halfway out, red is about (255, 128, 128).
    white.setStops({{0, kWhite}, {1, QColor(255, 255, 255, 0)}});
    CPaper paper(2 * kRadius, 2 * kRadius);
    paper.painter.setPen(Qt::NoPen);
    // The hues must go first, as the white only works as a veil over them.
    for (const QBrush &layer : {QBrush(hues), QBrush(white)}) {
        paper.painter.setBrush(layer);
        paper.painter.drawEllipse(centre, kRadius, kRadius);
    }
    paper.Save(path);
}

/// Dots in a ring, each smaller than the one before it.
void DrawLoading(const QString &path) {
    constexpr int kSide = 200, kDots = 10, kFrameMs = 80;
    CGif gif(kSide, kSide, CGif::Transparent);
    // As many frames as dots: each frame moves the ring on by one place of 36 degrees, so the last
    // leads straight back to the first. A turn takes 10 * 80 = 800 ms.
    for (int frame = 0; frame < kDots; ++frame) {
        CPaper paper(kSide, kSide);
        paper.painter.setPen(Qt::NoPen);
        paper.painter.setBrush(kWhite);
        for (int dot = 0; dot < kDots; ++dot) {
            // Dot 0 leads, clockwise from the top, and the others follow 36 degrees apart, their
            // radius falling from 19 to 19 - 1.5 * 9 = 5.5. At most 72 + 19 = 91 from the middle,
            // the ring fits into the 100 available.
            const double angle = 2 * M_PI * (frame - dot) / kDots, radius = 19 - 1.5 * dot;
            paper.painter.drawEllipse(QPointF(100 + 72 * sin(angle), 100 - 72 * cos(angle)), radius, radius);
        }
        gif.AddFrame(paper.Picture(), kFrameMs);
    }
    gif.Save(path);
}

void DrawMasterAndSlaves(const QString &path, bool joined) {
    CPaper paper(600, 400);
    QPainter &p = paper.painter;
    const auto device = [&p](const QPointF &centre, const QString &letter, const QColor &color) {
        const QRectF box(centre - QPointF(80, 50), QSizeF(160, 100));
        p.setPen(QPen(color, 10));
        p.setBrush(kDark);
        p.drawRoundedRect(box, 20, 20);
        DrawLabel(p, box.adjusted(25, 25, -25, -25), letter, color);
    };
    for (const double x : {100, 300, 500}) {
        // Lines go before the boxes, which hide their ends: a line ends at y = 300, inside a lower
        // box that begins at 280.
        if (joined) {
            p.setPen(QPen(kGreen, 10, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
            p.drawPolyline(QPolygonF({{300, 100}, {300, 200}, {x, 200}, {x, 300}}));
        }
        device({x, 330}, "S", joined ? kWhite : kGrey);
    }
    // Drawn last because all three lines start at y = 100, within this box, which reaches down to
    // 120.
    device({300, 70}, "M", joined ? kGreen : kWhite);
    paper.Save(path);
}

/// Three faders under the waves of a radio.
void DrawLogo(const QString &path) {
    CPaper paper(512, 512);
    QPainter &p = paper.painter;
    QLinearGradient ground(0, 0, 0, 512);
    ground.setStops({{0, QColor(44, 48, 62)}, {1, QColor(18, 19, 26)}});
    p.setPen(Qt::NoPen);
    p.setBrush(ground);
    p.drawRoundedRect(QRectF(8, 8, 496, 496), 110, 110);
    p.setPen(QPen(kWhite, 24, Qt::SolidLine, Qt::RoundCap));
    for (const double radius : {100, 156}) {
        // Qt counts arcs in sixteenths of a degree: from 48 over 84 to 132 degrees, evenly around
        // the top.
        p.drawArc(QRectF(256 - radius, 240 - radius, 2 * radius, 2 * radius), 48 * 16, 84 * 16);
    }
    // Handles stand between y = 240 and 430, and a smaller y means a higher level: 250 is nearly
    // full.
    for (const auto &[handle, color] : {std::pair(QPointF(146, 350), kRed), std::pair(QPointF(256, 250), kGreen),
                                        std::pair(QPointF(366, 315), kBlue)}) {
        // The faint line is the free part of the track above the handle, the coloured one the part
        // below it. The knob comes last and covers the place where they meet.
        p.setPen(QPen(QColor(255, 255, 255, 50), 26, Qt::SolidLine, Qt::RoundCap));
        p.drawLine(QPointF(handle.x(), 240), handle);
        p.setPen(QPen(color, 26, Qt::SolidLine, Qt::RoundCap));
        p.drawLine(QPointF(handle.x(), 430), handle);
        p.setPen(QPen(kWhite, 14));
        p.setBrush(color);
        p.drawEllipse(handle, 32, 32);
    }
    paper.Save(path);
}

void Draw(const QString &folder) {
    const QString images = folder + "embedded/Images/";
    for (const char *table : {"resources/sorvane/icons.txt", "resources/sorvane/icons_library.txt"}) {
        // Only the first strip of each table is drawn, so a table needs at least one. No file name
        // is passed here, so the strips of the two tables must bring different ones.
        DrawStrip(ReadStrips(table).at(0), kInks, 1, images);
    }
    DrawSingle(images + "Scene.png", 190, "lightbulb-outline");
    DrawSingle(images + "Trigger.png", 190, "flash");
    DrawSingle(images + "Zone.png", 190, "map-marker-radius");
    DrawSingle(images + "DropDown.png", 40, "stroke:5,9,12,16,19,9");
    DrawSwitch(images + "SwitchOn.png", true);
    DrawSwitch(images + "SwitchOff.png", false);
    DrawWheel(images + "ColorPicker.png");
    DrawLoading(images + "Loading.gif");
    DrawMasterAndSlaves(images + "MasterSlaveOn.png", true);
    DrawMasterAndSlaves(images + "MasterSlaveOff.png", false);
    DrawLogo(images + "Sorvane.png");
}

}  // namespace

int main(int argc, char **argv) {
    return DrawProgramPictures(argc, argv, {"Sorvane", Draw, nullptr});
}
