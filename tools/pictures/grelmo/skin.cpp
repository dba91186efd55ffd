/*
 * Paints the mapper's icon strips, direction pads, sliders, switches, front panels and the picture
 * that explains its zones. Each picture is composed on a CPaper through its painter and written
 * with Save at the end. The pads and sliders take their shapes from the library's controls, while
 * kInks and kSurface hold the shared colors, so a change there shows in many pictures at once. In
 * DrawCommonPictures the order counts: one panel reads back the color wheel saved a few calls
 * before.
 */
#include "tools/pictures/grelmo/skin.h"

#include "grelmo/widgets/slider_pieces.h"
#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/strip.h"
#include "tools/pictures/library/controls.h"
#include "tools/pictures/library/shared_pictures.h"

namespace {

const Inks kInks = {"#EBEBEB", "#969696", "#69B4DC", "#46DC82", "#FF5F55", "#FFC03C", "#69B4DC"};
const Surface kSurface = {"#A0A0A0", "#646464", "#141414", "#232323", "#141414", "#69B4DC", "#325A6E"};

/// A row of square tiles, each a pad with one of its arms lit, or none.
struct Pad {
    QVector<Arm> arms;
    int lit;
};

// The painter moves right by one tile after each pad, so arm areas are given in the coordinates of
// a single tile. On a disc the radius is half the tile, which makes the raised square a full
// circle.
void DrawPads(const QString &path, int size, const std::vector<Pad> &pads, bool onDisc) {
    CPaper paper(size * int(pads.size()), size);
    for (const Pad &pad : pads) {
        if (onDisc) {
            DrawRaised(paper.painter, QRectF(0, 0, size, size), size / 2, QColor(45, 45, 45, 220),
                       QColor(25, 25, 25, 220), kSurface.light);
        }
        DrawPad(paper.painter, pad.arms, pad.lit, kSurface);
        paper.painter.translate(size, 0);
    }
    paper.Save(path);
}

void DrawDirections(const QString &path) {
    const QVector<Arm> eight = {{{50, 50, 50, 50}, -1},   {{55, 4, 40, 40}, 0},    {{55, 106, 40, 40}, 180},
                                {{4, 55, 40, 40}, 270},   {{106, 55, 40, 40}, 90}, {{13, 13, 32, 32}, 315},
                                {{13, 105, 32, 32}, 225}, {{105, 13, 32, 32}, 45}, {{105, 105, 32, 32}, 135}};
    std::vector<Pad> pads;
    // A lit index of -1 matches no arm, so the first tile has none lit. mid(1, 4) skips the dot at
    // index 0 and takes the arrows up, down, left and right.
    for (int lit = -1; lit < 4; ++lit) {
        pads.push_back({eight.mid(1, 4), lit});
    }
    // Two tiles with just the left and right arrows, each lit in turn, then two without arms that
    // only hold their places. They are tiles 5 to 8, counted from 0.
    pads.insert(pads.end(), {{eight.mid(3, 2), 0}, {eight.mid(3, 2), 1}, {{}, 0}, {{}, 0}});
    // The full set starts at 0 and so has no unlit tile. With 5 + 4 tiles before it and 9 here,
    // the row is 18 * 150 = 2700 wide.
    for (int lit = 0; lit < eight.size(); ++lit) {
        pads.push_back({eight, lit});
    }
    DrawPads(path, 150, pads, false);
}

void DrawNavigation(const QString &path) {
    const QVector<Arm> arms = {{{37, 37, 26, 26}, -1},
                               {{37, 8, 26, 26}, 0},
                               {{37, 66, 26, 26}, 180},
                               {{8, 37, 26, 26}, 270},
                               {{66, 37, 26, 26}, 90}};
    std::vector<Pad> pads;
    // The size of a QVector is signed, so -1 counts as smaller and six tiles come out, the unlit
    // one first. With an unsigned size the loop would end before its first pass.
    for (int lit = -1; lit < arms.size(); ++lit) {
        pads.push_back({arms, lit});
    }
    DrawPads(path, 100, pads, true);
}

void DrawSliders(int scale, const QString &folder) {
    CPaper paper(96, 116, scale);
    QPainter &p = paper.painter;
    const auto at = [](SliderPiece piece) { return QRectF(kSliderPieces[int(piece)]); };
    // The pointer leads into the table: nine entries are read from ThumbLeft on, so these must
    // stay together and in the order DrawRulerPieces expects.
    DrawRulerPieces(p, &kSliderPieces[int(SliderPiece::ThumbLeft)], kSurface);
    DrawMarker(p, at(SliderPiece::VideoMark), "#C8C8C8", false);
    DrawMarker(p, at(SliderPiece::VideoMarkSelected), kSurface.chosen, false);
    const QRectF knob = at(SliderPiece::RoundHandle).adjusted(1, 1, -1, -1);
    DrawRaised(p, knob, knob.width() / 2, "#6E6E6E", "#464646", kSurface.edge);
    // The three pieces share thickness and start, or the groove would show a step where they meet.
    // Only the outer ends of the left and right pieces are rounded.
    DrawGroove(p, at(SliderPiece::GrooveLeft), Qt::Horizontal, kFirst, 8, 2, kSurface);
    DrawGroove(p, at(SliderPiece::GrooveBody), Qt::Horizontal, kBody, 8, 2, kSurface);
    DrawGroove(p, at(SliderPiece::GrooveRight), Qt::Horizontal, kLast, 8, 2, kSurface);
    DrawHandle(p, at(SliderPiece::GrooveHandle), Qt::Horizontal, kSurface);
    paper.Save(folder + "Sliders" + FileEnding(scale));
}

void DrawSwitch(const QString &path, bool on) {
    CPaper paper(53, 24);
    const QColor ground = on ? QColor("#2DCD6E") : kSurface.ground;
    DrawRaised(paper.painter, QRectF(0, 0, 53, 24), 12, ground.darker(115), ground, kSurface.edge);
    // The knob keeps 2 from the edge on either side: off it covers 2 to 22, on it covers 31 to 51
    // of the 53.
    DrawRaised(paper.painter, QRectF(on ? 31 : 2, 2, 20, 20), 10, on ? "#FFFFFF" : "#B4B4B4",
               on ? "#D2D2D2" : "#828282", kSurface.edge);
    paper.Save(path);
}

/// The bare plate; the program lays keys, digits and words on it.
void DrawFrontPanel(const QString &path, const QImage &wheel) {
    CPaper paper(600, 340);
    DrawRaised(paper.painter, QRectF(0, 0, 600, 340), 18, "#3C3C3C", "#2D2D2D", kSurface.edge);
    // A null image paints nothing, which leaves the plate bare.
    paper.painter.drawImage(QPoint(40, 50), wheel);
    paper.Save(path);
}

}  // namespace

void DrawSkin(const QString &folder) {
    const std::vector<Strip> strips = ReadStrips("resources/grelmo/icons.txt");
    for (const int scale : {1, 2}) {
        for (const Strip &strip : strips) {
            DrawStrip(strip, kInks, scale, folder);
        }
        DrawSliders(scale, folder);
    }
    DrawDirections(folder + "Directions.png");
    DrawNavigation(folder + "Navigation.png");

    CPaper band(32, 32);
    // Opacity acts on what is painted after it, so it is set before the fill.
    band.painter.setOpacity(0.3);
    band.painter.fillRect(0, 0, 32, 32, kSurface.chosen);
    band.Save(folder + "Misc/SelectRect.png");
}

void DrawCommonPictures(const QString &folder) {
    DrawSharedPictures(folder);
    DrawPlugAnimations(folder);
    DrawChannelPictures(folder + "Channels/", kInks);
    DrawColorWheel(folder + "ColorPicker.png", 240);
    DrawSwitch(folder + "SwitchOn.png", true);
    DrawSwitch(folder + "SwitchOff.png", false);
    DrawFrontPanel(folder + "OLSA.png", {});
    // Loads the wheel that DrawColorWheel saved above, so that call has to come first. If the file
    // can't be read, the image is null and the panel has no wheel.
    DrawFrontPanel(folder + "OMBRA.png", QImage(folder + "ColorPicker.png"));
    SaveWords(folder + "BPM.png", 64, 64, "metronome");
    SaveWords(folder + "RGB.png", 80, 80, "mix");
    SaveWords(folder + "RGBW.png", 80, 80, "mix:rgbw");
    SaveWords(folder + "DragStep.png", 32, 32, "cursor-default tl; stairs amber br");
}

void DrawHelp(const QString &folder) {
    constexpr int kZones = 3, kPitch = 180;
    CPaper paper(kZones * kPitch, 230);
    QPainter &p = paper.painter;
    p.fillRect(paper.Picture().rect(), QColor("#323232"));
    // Runs from the middle of the first zone, 90, to the middle of the last, 450. It is painted
    // before the plates, which cover it except in the gaps between them, such as 150 to 210.
    p.fillRect(QRectF(kPitch / 2, 68, (kZones - 1) * kPitch, 4), kInks.amber);
    for (int zone = 0; zone < kZones; ++zone) {
        p.fillRect(QRectF(88, 90, 4, 40), kInks.dim);
        DrawRaised(p, QRectF(30, 44, 120, 52), 8, "#C8C8C8", "#A0A0A0", kSurface.edge);
        DrawLabel(p, QRectF(45, 62, 90, 16), zone == 0 ? "Master" : "Slave", "#232323");
        DrawPicture(p, QRectF(50, 120, 80, 80),
                    QString("pattern:full ") + (zone == 0   ? "red"
                                                : zone == 1 ? "green"
                                                            : "blue"),
                    kInks);
        DrawLabel(p, QRectF(45, 204, 90, 14), QString("Zone %1").arg(QChar('A' + zone)), kInks.ink);
        // The shifts add up, so each zone is drawn with the same numbers.
        p.translate(kPitch, 0);
    }
    paper.Save(folder + "MultiZonesMS.png");
}
