// Preset pictures are the same in all skins, so they bring a dark ground of their own.
#include <QPainterPath>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/tarvik/named_pictures.h"
#include "tools/pictures/tarvik/sheets.h"

namespace {

// The path comes without ".png". The sign gets a paper of its own and is laid on the ground in one
// piece, so drawing it can't alter the ground's pixels. The inks are those of skin 4 in every
// case, to suit the dark ground.
void Save(const QString &path, const QString &words) {
    CPaper paper(48, 48);
    QPainterPath ground;
    ground.addRoundedRect(QRectF(0, 0, 48, 48), 6, 6);
    paper.painter.fillPath(ground, QColor("#1C1C1E"));
    CPaper sign(48, 48);
    DrawPicture(sign.painter, QRectF(4, 4, 40, 40), words, SkinInks(4));
    paper.painter.drawImage(0, 0, sign.Picture());
    paper.Save(path + ".png");
}

/// A light's colour by its temperature in kelvin.
QColor Kelvin(int kelvin) {
    struct Stop {
        int kelvin;
        QColor color;
    };
    // The rows must stay in steps of 1000 from 1000 upwards, because the lookup goes by position
    // and doesn't read the kelvin field.
    static const Stop stops[] = {{1000, "#FF3800"}, {2000, "#FF8912"},  {3000, "#FFB46B"},  {4000, "#FFD1A3"},
                                 {5000, "#FFE4CE"}, {6000, "#FFF3EF"},  {7000, "#F5F3FF"},  {8000, "#E3E9FF"},
                                 {9000, "#D6E1FF"}, {10000, "#CCDBFF"}, {11000, "#C4D7FF"}, {12000, "#BFD3FF"}};
    // Rounds down and doesn't blend: 3900 gives 3 and so the colour for 3000. Values below 1000
    // take the first row, those above 12000 the last.
    return stops[qBound(1, kelvin / 1000, 12) - 1].color;
}

}  // namespace

// Draws the listed presets first, then the families whose names and words are put together from
// parts. A name built here must match what the program loads, so changing a part renames several
// files.
void DrawPresets(const QString &folder) {
    for (const NamedPicture &picture : PresetPictures()) {
        Save(folder + picture.name, picture.words);
    }
    // What turns: as it is, to the right, to the left.
    const std::pair<const char *, const char *> wheels[] = {{"ColorRot", "wheel"},
                                                            {"GoboRot", "gobo"},
                                                            {"GoboWheelRot", "wheel:gobo"},
                                                            {"PrismRot", "prism:3"},
                                                            {"Roller", "cursor-move"}};
    const std::pair<const char *, const char *> ways[] = {
        {"", "sync"}, {"Right", "rotate-right"}, {"Left", "rotate-left"}};
    // Five wheels in three ways make 15 files. "ColorRot" with "Right" becomes
    // "Rotation/ColorRotRight", drawn from "wheel; rotate-right green br".
    for (const auto &wheel : wheels) {
        for (const auto &way : ways) {
            Save(folder + "Rotation/" + wheel.first + way.first,
                 QString("%1; %2 green br").arg(wheel.second, way.second));
        }
    }
    // Twelve files, such as "Laser/XRollingIndex" from "letter:X #3CF050 tl; target br". Unlike
    // the wheels, an axis also has an "Index".
    for (const char axis : {'X', 'Y', 'Z'}) {
        const std::pair<const char *, const char *> rolls[] = {
            {"", "sync"}, {"Right", "rotate-right"}, {"Left", "rotate-left"}, {"Index", "target"}};
        for (const auto &roll : rolls) {
            Save(folder + QString("Laser/%1Rolling%2").arg(axis).arg(roll.first),
                 QString("letter:%1 #3CF050 tl; %2 br").arg(axis).arg(roll.second));
        }
    }
    const std::pair<const char *, const char *> darks[] = {{"Moving", "cursor-move"},
                                                           {"MovingX", "swap-horizontal"},
                                                           {"MovingY", "swap-vertical"},
                                                           {"Color", "wheel"},
                                                           {"Gobo", "gobo"}};
    // Each entry gives a pair: a red power sign, and a dim one whose name ends in "Off".
    for (const auto &dark : darks) {
        Save(folder + "Shutter/BlackOut" + dark.first, QString("power red; %1 br").arg(dark.second));
        Save(folder + "Shutter/BlackOut" + dark.first + "Off", QString("power dim; %1 dim br").arg(dark.second));
    }
    for (int i = 1; i <= 20; ++i) {
        // Hues go in steps of 20 from 0 to 340 at number 18. Number 19 would reach 360, which is
        // no valid hue, so the last two colours are fixed: white, and the tone that Kelvin gives
        // for 3000.
        const QString color = i <= 18   ? QColor::fromHsv((i - 1) * 20, 230, 250).name()
                              : i == 19 ? "#FFFFFF"
                                        : "#FFB46B";
        Save(folder + QString("Colors/Color%1").arg(i), "drop " + color);
        Save(folder + QString("Auto/Color%1").arg(i), QString("drop %1; text:A br").arg(color));
        Save(folder + QString("Auto/Auto%1").arg(i), QString("auto-fix t; text:%1 amber b").arg(i));
    }
    // For 3 this writes "Colors/3000K" with "3K" on the disc. The ending "K" keeps these names
    // apart from "Color1" to "Color20" in the same folder.
    for (int i = 1; i <= 12; ++i) {
        Save(folder + QString("Colors/%1K").arg(i * 1000),
             QString("disc %1; text:%2K #1E1E1E s").arg(Kelvin(i * 1000).name()).arg(i));
    }
    for (int i = 1; i <= 10; ++i) {
        Save(folder + QString("Group/Group%1").arg(i), QString("lamps:o dim; text:%1 amber xs").arg(i));
    }
}
