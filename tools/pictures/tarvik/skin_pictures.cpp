// Pictures with files of their own, in each skin's folder.
#include <QPainterPath>
#include <QPolygonF>
#include <QtMath>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

// Draws the body with its ten numbers, then the selector once for each choice of 9 or 10 bits.
// Skin 3 gets darker reds.
void DrawDipSwitches(int skin, const QString &folder) {
    const Surface &surface = SkinSurface(skin);
    const Inks &inks = SkinInks(skin);
    CPaper body(88, 32);
    DrawRaised(body.painter, QRectF(0, 0, 88, 32), 3, skin == 3 ? "#B4281E" : "#C83C28",
               skin == 3 ? "#781410" : "#962314", surface.edge);
    for (int i = 0; i < 10; ++i) {
        // Labels are 8 apart: the last runs from 76.5 to 83.5, leaving 4.5 at the right as at the
        // left.
        DrawLabel(body.painter, QRectF(4.5 + i * 8, 23, 7, 6.5), QString::number(i + 1), Qt::white);
    }
    body.Save(folder + "DipSwitch/DipSwitch.png");
    for (const int bits : {9, 10}) {
        CPaper selector(30, 32);
        // Both keys appear in both pictures, and only the one that matches the file name is lit.
        for (const int row : {9, 10}) {
            const QRectF key(1, row == 9 ? 1 : 17, 28, 14);
            const bool lit = row == bits;
            DrawRaised(selector.painter, key, 3, lit ? surface.chosen : surface.light,
                       lit ? surface.chosenDark : surface.shade, surface.edge);
            DrawLabel(selector.painter, key.adjusted(4, 3, -4, -3), QString::number(row), inks.ink);
        }
        selector.Save(folder + QString("DipSwitch/%1Bit.png").arg(bits));
    }
}

// These fills are translucent, so what lies beneath shows through.
void DrawFills(int skin, const QString &folder) {
    const Surface &surface = SkinSurface(skin);
    for (const bool selected : {false, true}) {
        CPaper block(32, 32);
        QLinearGradient glass(0, 0, 0, 32);
        // Without selection the block is the same in every skin: a white veil at the top that
        // passes into a black one at the bottom. These colours are copies, so setting their alpha
        // leaves the skin's surface as it was.
        QColor top = selected ? surface.chosen : QColor(Qt::white);
        QColor bottom = selected ? surface.chosenDark : QColor(Qt::black);
        top.setAlpha(selected ? 220 : 90);
        bottom.setAlpha(selected ? 220 : 70);
        glass.setColorAt(0, top);
        glass.setColorAt(1, bottom);
        block.painter.fillRect(0, 0, 32, 32, glass);
        block.Save(folder + (selected ? "Misc/BlockSel.png" : "Misc/Block.png"));
    }
    CPaper band(32, 32);
    QColor veil = surface.chosen;
    // 80 of 255 is about a third, much fainter than the 220 of a selected block.
    veil.setAlpha(80);
    band.painter.fillRect(0, 0, 32, 32, veil);
    band.Save(folder + "Misc/SelectRect.png");
}

}  // namespace

// The folder must end with "/". The colour wheels take nothing from the skin, so each skin's
// folder gets the same two.
void DrawSkinPictures(int skin, const QString &folder) {
    DrawColorWheel(folder + "ColorPicker/ColorPicker.png", 160);
    DrawColorWheel(folder + "ColorPicker/ColorPickerSmall.png", 100);
    DrawDipSwitches(skin, folder);
    DrawFills(skin, folder);

    CPaper groups(46, 32);
    DrawPicture(groups.painter, QRectF(0, 0, 46, 32), "lamps:m | tri:d amber s", SkinInks(skin));
    groups.Save(folder + "Misc/SubGroups.png");

    // DrawOverviews later reads this folder for skins 1 and 3.
    DrawChannelPictures(folder + "Channels/", SkinInks(skin));
}
