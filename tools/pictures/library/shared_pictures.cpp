/*
 * Paints small pictures and writes them as PNG files, one sheet of paper for each file, so no
 * drawing state passes from one picture to the next. Plain shapes are painted directly, while
 * symbols are described in words that DrawPicture turns into strokes and fills with a set of inks.
 * One entry point draws a fixed set through the local helpers; the others draw a colour wheel, a
 * picture from the caller's words, or the channel symbols from a table. Paths are made by joining
 * folder and name as they are.
 */
#include "tools/pictures/library/shared_pictures.h"

#include <QtMath>
#include <vector>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/drawing/surface.h"

namespace {

// One button in three states that differ only in the colour of the inner face. 19 and 14 are half
// of the sides 38 and 28, so they have to change along with the rectangles.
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

void DrawPointCursors(const QString &folder) {
    for (const bool selected : {false, true}) {
        CPaper paper(16, 16);
        // The wide black ring goes first and the narrow coloured one over it: black covers radius
        // 3 to 7, colour 4 to 6, which leaves a dark edge of 1 pixel on both sides for any
        // background.
        for (const auto &pen : {QPen(Qt::black, 4), QPen(QColor(selected ? "#FFC828" : "#FFFFFF"), 2)}) {
            paper.painter.setPen(pen);
            paper.painter.drawEllipse(QPointF(8, 8), 5, 5);
        }
        paper.painter.fillRect(QRectF(7, 7, 2, 2), QColor(selected ? "#FFC828" : "#FF3228"));
        paper.Save(folder + (selected ? "CursorSel.png" : "Cursor.png"));
    }
}

void DrawLevels(const QString &path, int width, int height) {
    CPaper paper(width, height);
    // The gradient spans the whole picture, not a single bar, so each bar shows the colour of its
    // place: at a width of 210 orange is reached at x = 168.
    QLinearGradient level(0, 0, width, 0);
    level.setColorAt(0, "#1EAA32");
    level.setColorAt(0.6, "#C8DC28");
    level.setColorAt(0.8, "#FFA014");
    level.setColorAt(1, "#F01E14");
    paper.painter.setRenderHint(QPainter::Antialiasing, false);
    // Bars of 4 pixels with a gap of 1; 210 pixels hold 42 of them, 120 hold 24.
    for (int x = 0; x < width; x += 5) {
        paper.painter.fillRect(x, 0, 4, height, level);
    }
    paper.Save(path);
}

void DrawDigits(const QString &folder) {
    CPaper paper(800, 60);
    for (int i = 0; i < 10; ++i) {
        // Ten cells of 80 x 60 in a row, and the digit gives the cell: P3 starts at 240, with its
        // label from 248 to 312.
        DrawLabel(paper.painter, QRectF(i * 80 + 8, 10, 64, 40), QString("P%1").arg(i), "#FFC03C");
    }
    paper.Save(folder + "Digits.png");
}

// Built at the first call and kept until the program ends, so the reference stays valid. A name
// becomes the file name as it stands; a second row with the same name would overwrite the first
// one's file.
const std::vector<NamedPicture> &ChannelPictures() {
    static const std::vector<NamedPicture> pictures = {
        {"Undef", "help"},
        {"Pan", "head:pan"},
        {"Tilt", "head:tilt"},
        {"RollerX", "arrow-right-bold tl; rotate-right amber br"},
        {"RollerY", "arrow-up-bold tl; rotate-right amber br"},
        {"ColorWheel", "wheel"},
        {"ColorWheelRot", "wheel; rotate-right amber br"},
        {"Dimmer", "white-balance-sunny amber"},
        {"GoboWheel", "wheel:gobo"},
        {"GoboRot", "gobo; rotate-right green br"},
        {"GoboIndex", "gobo; target green br"},
        {"GoboShake", "gobo; vibrate green br"},
        {"GoboWheelRot", "wheel:gobo; rotate-right green br"},
        {"Iris", "iris:4"},
        {"Zoom", "ray:wide"},
        {"Shutter", "strobe"},
        {"Focus", "ray:sharp"},
        {"Frost", "ray:soft"},
        {"Speed", "speedometer"},
        {"Prism", "prism:3"},
        {"PrismRot", "prism:3; rotate-right green br"},
        {"PrismIndex", "prism:3; target green br"},
        {"Lamp", "lightbulb amber"},
        {"Filter", "filter"},
        {"Smoke", "weather-fog"},
        {"Red", "drop #FF3C32"},
        {"Green", "drop #3CD250"},
        {"Blue", "drop #3C6EFF"},
        {"Cyan", "drop #00D2E6"},
        {"Magenta", "drop #F03CC8"},
        {"Yellow", "drop #FFDC1E"},
        {"White", "drop #FFFFFF"},
        {"HotWhite", "drop #FFD296"},
        {"UV", "drop #9632FF"},
        {"ColorDimmer", "mix; white-balance-sunny br"},
        {"Macro", "script"},
        {"Control", "settings"},
        {"Hue", "wheel"},
        {"Saturation", "wedge"},
        {"Value", "brightness-6 amber"},
        {"Reset", "reload"},
        {"XY", "head"},
        {"RGB", "mix"},
        {"CMY", "mix:cmy"},
        {"RGBW", "mix:rgbw"},
        {"HSV", "palette; wedge br"},
        {"Micro", "plus-circle-outline amber br"},
        {"CW", "rotate-right amber br"},
        {"CCW", "rotate-left amber br"},
        {"Rotary", "sync amber br"},
        {"Index", "target amber br"},
        {"Shake", "vibrate amber br"},
    };
    return pictures;
}

}  // namespace

void SaveWords(const QString &path, int width, int height, const QString &words) {
    CPaper paper(width, height);
    DrawPicture(paper.painter, QRectF(0, 0, width, height), words, SkinInks(4));
    paper.Save(path);
}

void DrawColorWheel(const QString &path, int size) {
    // The image starts with undefined memory, which is fine only because the loops set every
    // pixel.
    QImage wheel(size, size, QImage::Format_ARGB32);
    const double radius = size / 2.;
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            // Measured from the middle of the pixel; dy is flipped so that up is positive and hues
            // run counter-clockwise.
            const double dx = x + 0.5 - radius;
            const double dy = radius - y - 0.5;
            const double r = sqrt(dx * dx + dy * dy);
            const double hue = atan2(dy, dx) / (2 * M_PI);
            // atan2 gives -0.5 to 0.5 turns, but hues need 0 to 1: straight down is -0.25 and
            // becomes 0.75. Corners lie beyond the radius, so their saturation is capped at 1.
            QColor color = QColor::fromHsvF(hue < 0 ? hue + 1 : hue, qMin(1., r / radius), 1);
            // Smooths the rim over the last pixel: with a radius of 120, r = 119.5 is half
            // transparent, and from 120 outwards nothing shows.
            color.setAlphaF(qBound(0., radius - r, 1.));
            wheel.setPixelColor(x, y, color);
        }
    }
    CPaper paper(size, size);
    paper.painter.drawImage(0, 0, wheel);
    paper.Save(path);
}

void DrawSharedPictures(const QString &folder) {
    DrawInterfaceButtons(folder);
    DrawPointCursors(folder);
    DrawLevels(folder + "SoundLevel.png", 210, 16);
    DrawLevels(folder + "SoundLevelSmall.png", 120, 4);
    DrawDigits(folder);
    SaveWords(folder + "Warning.png", 96, 96, "alert amber");

    CPaper film(40, 12);
    film.painter.setPen(Qt::NoPen);
    film.painter.setBrush(QColor(20, 20, 20, 200));
    for (int i = 0; i < 4; ++i) {
        // A margin of 2 on both sides of each hole keeps the gaps at 4 pixels even where copies of
        // the strip are laid end to end.
        film.painter.drawRoundedRect(QRectF(i * 10 + 2, 2, 6, 8), 1.5, 1.5);
    }
    film.Save(folder + "video.png");

    CPaper tab(32, 32);
    DrawRaised(tab.painter, QRectF(1, 6, 30, 20), 4, "#8CA0FF", "#3246C8", "#0F0F0F");
    DrawPicture(tab.painter, QRectF(8, 8, 16, 16), "cursor-move #FFFFFF", SkinInks(4));
    tab.Save(folder + "DragTab.png");
}

// The caller chooses the inks, so the same table serves different skins.
void DrawChannelPictures(const QString &folder, const Inks &inks) {
    for (const NamedPicture &picture : ChannelPictures()) {
        CPaper paper(96, 96);
        DrawPicture(paper.painter, QRectF(0, 0, 96, 96), picture.words, inks);
        paper.Save(folder + picture.name + ".png");
    }
}
