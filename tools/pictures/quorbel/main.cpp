// Draws the pictures of the live panel.
#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/program.h"
#include "tools/pictures/drawing/strip.h"
#include "tools/pictures/library/controls.h"
#include "tools/pictures/library/shared_pictures.h"

namespace {

constexpr int kLightSkin = 1;

void DrawSingle(const QString &path, int side, const QString &words) {
    CPaper paper(side, side);
    DrawPicture(paper.painter, QRectF(0, 0, side, side), words, SkinInks(kLightSkin));
    paper.Save(path);
}

/// The upright groove and its handle.
void DrawSliders(const QString &folder, int scale) {
    CPaper paper(224, 96, scale);
    const Surface &surface = SkinSurface(kLightSkin);
    for (const End end : {kFirst, kBody, kLast}) {
        // The number of the piece sets its place: values 0 to 2 fill y from 0 to 60, right above
        // the handle.
        DrawGroove(paper.painter, QRectF(96, 20 * end, 60, 20), Qt::Vertical, end, 16, 4, surface);
    }
    DrawHandle(paper.painter, QRectF(96, 60, 60, 30), Qt::Vertical, surface);
    paper.Save(folder + "Sliders" + FileEnding(scale));
}

/// In three sizes: scene, programme, selected, where a dragged one would land, and a free cell.
void DrawButtons(const QString &folder, int scale) {
    CPaper paper(800, 320, scale);
    QPainter &p = paper.painter;
    const QColor faces[] = {{140, 175, 240}, {140, 205, 150}, {255, 150, 50}};
    for (const QRectF &first : {QRectF(0, 0, 160, 40), QRectF(0, 40, 160, 80), QRectF(0, 120, 200, 100)}) {
        // Gives the cell of a piece, 1 pixel smaller on each side. Five cells of 160 just fill the
        // 800 pixels; of those 200 wide the fifth would end at 1000, so it goes one cell back and
        // one down, to x = 600, y = 220. That works for a single piece too many, not for more.
        const auto at = [&first](int piece) {
            const QRectF cell = first.translated(piece * first.width(), 0);
            return (cell.right() > 800 ? cell.translated(-cell.width(), cell.height()) : cell).adjusted(1, 1, -1, -1);
        };
        for (int i = 0; i < 3; ++i) {
            DrawRaised(p, at(i), 8, faces[i].lighter(130), faces[i], faces[i].darker(170));
        }
        // The last two pieces are mere outlines, so the brush must be off.
        p.setBrush(Qt::NoBrush);
        p.setPen(QPen(QColor(230, 120, 70), 3));
        // The pen is 3 wide and reaches 1.5 beyond its path; the second inset keeps it within the
        // cell.
        p.drawRoundedRect(at(3).adjusted(1, 1, -1, -1), 8, 8);
        p.setPen(QPen(QColor(160, 160, 160), 1, Qt::DashLine));
        p.drawRoundedRect(at(4), 8, 8);
    }
    paper.Save(folder + "Buttons" + FileEnding(scale));
}

/// Four buttons, one of them lit.
void DrawLogo(const QString &path) {
    CPaper paper(256, 256);
    QPainter &p = paper.painter;
    p.setPen(Qt::NoPen);
    p.setBrush(QColor(30, 33, 44));
    p.drawRoundedRect(QRectF(4, 4, 248, 248), 55, 55);
    const QColor faces[] = {{110, 155, 240}, {255, 150, 50}, {110, 155, 240}, {110, 200, 130}};
    for (int i = 0; i < 4; ++i) {
        p.setBrush(faces[i]);
        // i % 2 is the column and i / 2 the row. A step of 94 leaves 16 between the buttons, and
        // 42 + 94 + 78 = 214 leaves the same margin of 42 at the far side.
        p.drawRoundedRect(QRectF(42 + i % 2 * 94, 42 + i / 2 * 94, 78, 78), 16, 16);
    }
    paper.Save(path);
}

// Strips, sliders and buttons come in both scales, the single pictures in one size. Both scales
// write to the same folder and differ only by the ending of the file name.
void Draw(const QString &folder) {
    const QString images = folder + "embedded/Images/";
    for (const int scale : {1, 2}) {
        for (const Strip &strip : ReadStrips("resources/quorbel/icons.txt")) {
            DrawStrip(strip, SkinInks(kLightSkin), scale, images);
        }
        DrawSliders(images, scale);
        DrawButtons(images, scale);
    }
    DrawColorWheel(images + "ColorPicker/ColorPickerWide.png", 240);
    DrawSingle(images + "Serial.png", 32, "server");
    DrawSingle(images + "IP.png", 32, "lan");
    DrawSingle(images + "ConnectOk.png", 64, "lan-connect green");
    DrawSingle(images + "ConnectLost.png", 64, "lan-disconnect red");
    DrawLogo(images + "Quorbel.png");
}

}  // namespace

int main(int argc, char **argv) {
    return DrawProgramPictures(argc, argv, {"Quorbel", Draw, nullptr});
}
