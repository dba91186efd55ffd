// Pictures with files of their own that all skins share.
#include <QPainterPath>
#include <QPolygonF>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

void DrawInterfaceButtons(const QString &folder) {
    const std::pair<const char *, const char *> faces[] = {
        {"Button", "#3C6EFF"}, {"ButtonSel", "#FFB428"}, {"ButtonDisable", "#5A5A5A"}};
    for (const auto &face : faces) {
        CPaper paper(40, 40);
        DrawRaised(paper.painter, QRectF(1, 1, 38, 38), 19, "#6E6E6E", "#282828", "#0A0A0A");
        DrawRaised(paper.painter, QRectF(6, 6, 28, 28), 14, QColor(face.second).lighter(130),
                   QColor(face.second).darker(160), "#0A0A0A");
        paper.Save(folder + face.first + ".png");
    }
}

/// What the colours of the level monitor mean, as long as its caption is high.
void DrawChannelsCaption(const QString &folder) {
    CPaper paper(20, 115);
    const char *const swatches[] = {"#32C832", "#F0DC28", "#F03228", "#3C6EFF", "#FF9628"};
    for (int i = 0; i < 5; i++) {
        DrawRaised(paper.painter, QRectF(3, 3 + i * 19, 14, 14), 2, QColor(swatches[i]).lighter(115), swatches[i],
                   "#1E1E1E");
    }
    DrawPicture(paper.painter, QRectF(2, 97, 16, 16), "close red", SkinInks(4));
    paper.Save(folder + "ChannelsCaption.png");
}

void DrawPointCursors(const QString &folder) {
    for (const bool selected : {false, true}) {
        CPaper paper(16, 16);
        for (const auto &pen : {QPen(Qt::black, 4), QPen(QColor(selected ? "#FFC828" : "#FFFFFF"), 2)}) {
            paper.painter.setPen(pen);
            paper.painter.drawEllipse(QPointF(8, 8), 5, 5);
        }
        paper.painter.fillRect(QRectF(7, 7, 2, 2), QColor(selected ? "#FFC828" : "#FF3228"));
        paper.Save(folder + (selected ? "CursorSel.png" : "Cursor.png"));
    }
}

/// Ten levels as bars; a number is written above each.
void DrawIntensities(const QString &folder) {
    CPaper paper(220, 22);
    for (int i = 0; i < 10; i++) {
        const QRectF bar(i * 22 + 1, 15, 20, 6);
        paper.painter.fillRect(bar, QColor("#282828"));
        paper.painter.fillRect(bar.adjusted(1, 1, -1 - (9 - i) * 2, -1),
                               QColor::fromHsv(42, 220 - i * 12, 165 + i * 10));
    }
    paper.Save(folder + "Intensity.png");
}

void DrawLevels(const QString &path, int width, int height) {
    CPaper paper(width, height);
    QLinearGradient level(0, 0, width, 0);
    level.setColorAt(0, "#1EAA32");
    level.setColorAt(0.6, "#C8DC28");
    level.setColorAt(0.8, "#FFA014");
    level.setColorAt(1, "#F01E14");
    paper.painter.setRenderHint(QPainter::Antialiasing, false);
    for (int x = 0; x < width; x += 5) {
        paper.painter.fillRect(x, 0, 4, height, level);
    }
    paper.Save(path);
}

/// A long arrow downwards: tail and tip keep their size, the shaft is stretched.
void DrawLongArrow(const QString &folder) {
    const QColor color("#FFB428");
    CPaper tail(32, 12);
    tail.painter.setPen(Qt::NoPen);
    tail.painter.setBrush(color);
    tail.painter.drawRoundedRect(QRectF(11, 2, 10, 20), 4, 4);
    tail.Save(folder + "VArrowTop.png");
    CPaper shaft(32, 8);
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
        for (int i = 0; i < 4; i++) {
            const QRectF dot = upright ? QRectF(1.5, 1 + i * 4, 2, 2) : QRectF(1 + i * 4, 1.5, 2, 2);
            paper.painter.fillRect(dot.translated(0.5, 0.5), QColor(255, 255, 255, 120));
            paper.painter.fillRect(dot, QColor(90, 90, 90));
        }
        paper.Save(folder + (upright ? "VSplit.png" : "HSplit.png"));
    }
}

void DrawDigits(const QString &folder) {
    CPaper paper(800, 60);
    for (int i = 0; i < 10; i++) {
        DrawLabel(paper.painter, QRectF(i * 80 + 8, 10, 64, 40), QString("P%1").arg(i), "#FFC03C");
    }
    paper.Save(folder + "Digits.png");
}

void SaveWords(const QString &path, int width, int height, const QString &words) {
    CPaper paper(width, height);
    DrawPicture(paper.painter, QRectF(0, 0, width, height), words, SkinInks(4));
    paper.Save(path);
}

}  // namespace

void DrawCommonPictures(const QString &folder) {
    DrawInterfaceButtons(folder);
    DrawChannelsCaption(folder);
    DrawPointCursors(folder);
    DrawIntensities(folder);
    DrawLevels(folder + "SoundLevel.png", 210, 16);
    DrawLevels(folder + "SoundLevelSmall.png", 120, 4);
    DrawLongArrow(folder);
    DrawGrips(folder);
    DrawDigits(folder);
    DrawDirectionTiles(folder);

    CPaper film(40, 12);
    film.painter.setPen(Qt::NoPen);
    film.painter.setBrush(QColor(20, 20, 20, 200));
    for (int i = 0; i < 4; i++) {
        film.painter.drawRoundedRect(QRectF(i * 10 + 2, 2, 6, 8), 1.5, 1.5);
    }
    film.Save(folder + "video.png");

    CPaper tab(32, 32);
    DrawRaised(tab.painter, QRectF(1, 6, 30, 20), 4, "#8CA0FF", "#3246C8", "#0F0F0F");
    DrawPicture(tab.painter, QRectF(8, 8, 16, 16), "cursor-move #FFFFFF", SkinInks(4));
    tab.Save(folder + "DragTab.png");

    CPaper lamp(16, 22);
    DrawRaised(lamp.painter, QRectF(0, 5, 10, 12), 3, "#BEBEBE", "#6E6E6E", "#1E1E1E");
    DrawRaised(lamp.painter, QRectF(9, 2, 6, 18), 2, "#D2D2D2", "#787878", "#1E1E1E");
    lamp.Save(folder + "Fixture.png");

    SaveWords(folder + "Warning.png", 96, 96, "alert amber");
    SaveWords(folder + "MultiPresets.png", 24, 24, "layers amber");

    CPaper offset(24, 24);
    DrawRaised(offset.painter, QRectF(0, 0, 24, 24), 3, "#DCDCDC", "#AAAAAA", "#505050");
    offset.painter.setPen(QPen(QColor("#787878"), 1));
    offset.painter.drawLine(QPointF(3, 12), QPointF(21, 12));
    offset.Save(folder + "Offset.png");
}
