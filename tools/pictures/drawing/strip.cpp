/*
 * Turns a text table into image files in two steps. ReadStrips gathers the icon lines under the
 * head line above them, giving one Strip for each head. DrawStrip takes one such Strip, lays its
 * icons out as a grid of tiles and saves the sheet, with the scale going into both the sheet and
 * the ending of the file name.
 */
#include "tools/pictures/drawing/strip.h"

#include <QFile>
#include <QRegularExpression>
#include <algorithm>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"

std::vector<Strip> ReadStrips(const QString &table) {
    QFile file(PICTURES_SOURCE_DIR "/" + table);
    if (!file.open(QIODevice::ReadOnly)) {
        qFatal("Can't read %s", qPrintable(table));
    }
    // "[icons tools 16x24 10]" gives file "tools", 16 by 24 tiles and 10 columns; "12 save: disk"
    // gives index 12 and the words "disk".
    const QRegularExpression head(R"(^\[\w+ (\S+) (\d+)x(\d+) (\d+)\]$)"), row(R"(^(\d+) \w+: (.+)$)");
    std::vector<Strip> strips;
    for (const QString &line : QString::fromUtf8(file.readAll()).split('\n', Qt::SkipEmptyParts)) {
        if (const auto strip = head.match(line); strip.hasMatch()) {
            strips.push_back({strip.captured(1),
                              strip.captured(2).toInt(),
                              strip.captured(3).toInt(),
                              strip.captured(4).toInt(),
                              {}});
        } else if (const auto icon = row.match(line); icon.hasMatch() && !strips.empty()) {
            // An icon line before the first head has no strip to join, so the check above sends it
            // to the error below.
            strips.back().icons.push_back({icon.captured(1).toInt(), icon.captured(2)});
        } else if (!line.startsWith('#')) {
            qFatal("%s: can't read \"%s\"", qPrintable(table), qPrintable(line));
        }
    }
    return strips;
}

void DrawStrip(const Strip &strip, const Inks &inks, int scale, const QString &folder) {
    int rows = 1;
    for (const Icon &icon : strip.icons) {
        // Index 25 in 10 columns lies in row 2, counted from 0, so 3 rows are needed. Gaps between
        // indices stay empty tiles. The columns must not be 0.
        rows = std::max(rows, icon.index / strip.columns + 1);
    }
    CPaper paper(strip.columns * strip.width, rows * strip.height, scale);
    for (const Icon &icon : strip.icons) {
        const QRectF tile(icon.index % strip.columns * strip.width, icon.index / strip.columns * strip.height,
                          strip.width, strip.height);
        // Keeps a picture that reaches over its tile from painting on its neighbours.
        paper.painter.setClipRect(tile);
        DrawPicture(paper.painter, tile, icon.words, inks);
    }
    paper.Save(folder + strip.file + FileEnding(scale));
}
