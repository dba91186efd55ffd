#pragma once

#include <QString>
#include <vector>

struct Inks;

/// The picture at one place of a strip.
struct Icon {
    int index;
    QString words;
};

/// One file of equal tiles.
struct Strip {
    QString file;  // without ending
    int width;
    int height;
    int columns;
    std::vector<Icon> icons;
};

/// The strips of a table like resources/tarvik/icons.txt, named from the root. Ends the program when it can't be read.
std::vector<Strip> ReadStrips(const QString &table);

/// With a scale of 2 for fine screens. The folder ends with "/".
void DrawStrip(const Strip &strip, const Inks &inks, int scale, const QString &folder);
