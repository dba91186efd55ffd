// Pictures with files of their own that all skins share.
#include <QPainterPath>
#include <QPolygonF>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

/// What the colours of the level monitor mean, as long as its caption is high.
void DrawChannelsCaption(const QString &folder) {
    // Five swatches at steps of 19 end at 93, and the cross takes 97 to 113, which just fits the
    // height of 115.
    CPaper paper(20, 115);
    const char *const swatches[] = {"#32C832", "#F0DC28", "#F03228", "#3C6EFF", "#FF9628"};
    for (int i = 0; i < 5; ++i) {
        DrawRaised(paper.painter, QRectF(3, 3 + i * 19, 14, 14), 2, QColor(swatches[i]).lighter(115), swatches[i],
                   "#1E1E1E");
    }
    DrawPicture(paper.painter, QRectF(2, 97, 16, 16), "close red", SkinInks(4));
    paper.Save(folder + "ChannelsCaption.png");
}

/// Ten levels as bars; a number is written above each.
void DrawIntensities(const QString &folder) {
    // Ten cells of 22 make up the width of 220. The bars start at 15, so the space above them
    // stays free for the numbers.
    CPaper paper(220, 22);
    for (int i = 0; i < 10; ++i) {
        const QRectF bar(i * 22 + 1, 15, 20, 6);
        paper.painter.fillRect(bar, QColor("#282828"));
        // The filling loses 2 pixels for each level below the last: level 0 has width 0 and shows
        // the dark track alone, level 4 has 8, level 9 the full 18. Its colour also gets paler and
        // brighter, from saturation 220 and value 165 to 112 and 255.
        paper.painter.fillRect(bar.adjusted(1, 1, -1 - (9 - i) * 2, -1),
                               QColor::fromHsv(42, 220 - i * 12, 165 + i * 10));
    }
    paper.Save(folder + "Intensity.png");
}

/// A long arrow downwards: tail and tip keep their size, the shaft is stretched.
void DrawLongArrow(const QString &folder) {
    const QColor color("#FFB428");
    CPaper tail(32, 12);
    tail.painter.setPen(Qt::NoPen);
    tail.painter.setBrush(color);
    // The shape is 20 high on a paper of 12, so its lower rounding is cut off and the tail ends
    // straight where the shaft joins.
    tail.painter.drawRoundedRect(QRectF(11, 2, 10, 20), 4, 4);
    tail.Save(folder + "VArrowTop.png");
    CPaper shaft(32, 8);
    // The shaft covers 11 to 21 across, as do the tail and the top of the tip. Change the three
    // together, or the arrow gets steps.
    shaft.painter.fillRect(QRectF(11, 0, 10, 8), color);
    shaft.Save(folder + "VArrowMid.png");
    CPaper tip(32, 22);
    tip.painter.setPen(Qt::NoPen);
    tip.painter.setBrush(color);
    tip.painter.drawPolygon(QPolygonF({{11, 0}, {21, 0}, {21, 4}, {31, 4}, {16, 21}, {1, 4}, {11, 4}}));
    tip.Save(folder + "VArrowBot.png");
}

void DrawGrips(const QString &folder) {
    for (const bool upright : {false, true}) {
        CPaper paper(upright ? 5 : 16, upright ? 16 : 5);
        for (int i = 0; i < 4; ++i) {
            const QRectF dot = upright ? QRectF(1.5, 1 + i * 4, 2, 2) : QRectF(1 + i * 4, 1.5, 2, 2);
            // The light copy goes first, half a pixel down and to the right, so that the dark dot
            // covers all but a thin bright rim.
            paper.painter.fillRect(dot.translated(0.5, 0.5), QColor(255, 255, 255, 120));
            paper.painter.fillRect(dot, QColor(90, 90, 90));
        }
        paper.Save(folder + (upright ? "VSplit.png" : "HSplit.png"));
    }
}

}  // namespace

void DrawCommonPictures(const QString &folder) {
    DrawSharedPictures(folder);
    DrawChannelsCaption(folder);
    DrawIntensities(folder);
    DrawLongArrow(folder);
    DrawGrips(folder);
    DrawDirectionTiles(folder);

    CPaper lamp(16, 22);
    DrawRaised(lamp.painter, QRectF(0, 5, 10, 12), 3, "#BEBEBE", "#6E6E6E", "#1E1E1E");
    // The front part starts at 9 while the back part ends at 10; drawn second, it hides the seam.
    DrawRaised(lamp.painter, QRectF(9, 2, 6, 18), 2, "#D2D2D2", "#787878", "#1E1E1E");
    lamp.Save(folder + "Fixture.png");

    SaveWords(folder + "MultiPresets.png", 24, 24, "layers amber");

    CPaper offset(24, 24);
    DrawRaised(offset.painter, QRectF(0, 0, 24, 24), 3, "#505050", "#2D2D2D", "#141414");
    offset.painter.setPen(QPen(QColor("#787878"), 1));
    offset.painter.drawLine(QPointF(3, 12), QPointF(21, 12));
    offset.Save(folder + "Offset.png");
}
