// Draws the pictures of the lighting desk into a folder, and for those who draw overviews of them into another.
#include <QDirIterator>
#include <QFile>
#include <QGuiApplication>
#include <QTextStream>
#include <cstdio>
#include <cstdlib>

#include "tools/pictures/drawing/hand.h"
#include "tools/pictures/drawing/paper.h"
#include "tools/pictures/tarvik/icons.h"
#include "tools/pictures/tarvik/overview.h"
#include "tools/pictures/tarvik/sheets.h"

// Lays the icons out by index, row by row. The last icon sets the height, so the list mustn't be
// empty and must end with the highest index: 25 with 10 columns gives 25 / 10 + 1 = 3 rows.
// Skipped indexes leave empty tiles.
static void DrawStrip(const Strip &strip, int skin, int scale, const QString &folder) {
    const int last = strip.icons.back().index;
    const int rows = last / strip.columns + 1;
    CPaper paper(strip.columns * strip.width, rows * strip.height, scale);
    for (const Icon &icon : strip.icons) {
        const QRectF tile(icon.index % strip.columns * strip.width, icon.index / strip.columns * strip.height,
                          strip.width, strip.height);
        // Replaces the clip of the tile before, so that no icon spills into its neighbours.
        paper.painter.setClipRect(tile);
        DrawPicture(paper.painter, tile, icon.words, SkinInks(skin));
    }
    paper.Save(folder + strip.file + FileEnding(scale));
}

/// Tells Qt's resource compiler what to take.
static void WriteList(const QString &folder, const QString &product) {
    QStringList files;
    for (QDirIterator all(folder + "embedded", QDir::Files, QDirIterator::Subdirectories); all.hasNext();) {
        files.append(QDir(folder).relativeFilePath(all.next()));
    }
    // Directories are read in no fixed order; sorting keeps the list the same from run to run.
    files.sort();
    QFile list(folder + "embedded.qrc");
    if (!list.open(QIODevice::WriteOnly)) {
        fprintf(stderr, "Can't write %s\n", qPrintable(list.fileName()));
        exit(1);
    }
    // Declared after the file, so it is destroyed first and flushes its text while the file is
    // still open.
    QTextStream text(&list);
    text << "<RCC>\n<qresource prefix=\"/" << product << "\">\n";
    for (const QString &file : files) {
        // Cuts the 9 characters of "embedded/", so the resource path goes on with "Images/".
        text << "<file alias=\"" << file.mid(9) << "\">" << file << "</file>\n";
    }
    text << "</qresource>\n</RCC>\n";
}

int main(int argc, char **argv) {
    // Must come before the application is made, which picks its platform then; this way no display
    // is needed.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    if (argc < 2) {
        fprintf(stderr, "draw_pictures FOLDER [FOLDER-FOR-OVERVIEWS]\n");
        return 2;
    }
    const QString folder = QString::fromLocal8Bit(argv[1]) + '/';
    for (int skin = 1; skin <= 4; skin++) {
        const QString own = folder + QString("embedded/Images/Skin%1/").arg(skin);
        for (const int scale : {1, 2}) {
            for (const Strip &strip : TarvikStrips()) {
                DrawStrip(strip, skin, scale, own);
            }
            DrawButtons(skin, scale, own);
            DrawSliders(skin, scale, own);
        }
        DrawDirections(skin, own);
        DrawFixtures(skin, own);
        DrawSkinPictures(skin, own);
    }
    DrawCommonPictures(folder + "embedded/Images/Common/");
    DrawPlugAnimations(folder + "embedded/Images/Common/");
    DrawBranding(folder + "embedded/Images/");
    DrawHelp(folder + "embedded/Images/Help/");
    DrawPresets(folder + "beside/System/Presets/");
    DrawGobos(folder + "beside/System/");
    DrawObjects(folder + "beside/System/3D/");
    DrawGifLibrary(folder + "beside/System/Effects/");
    // Lists what lies in "embedded" at this moment, so everything for that folder has to be drawn
    // before. Files under "beside" stay out of it.
    WriteList(folder, "Tarvik");
    if (argc > 2) {
        DrawOverviews(folder, QString::fromLocal8Bit(argv[2]) + '/');
    }
    // 1 stands for a failed drawing or list, 2 for a missing argument.
    return EverythingDrawn() ? 0 : 1;
}
