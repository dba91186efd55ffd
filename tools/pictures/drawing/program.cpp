/*
 * Runs a drawing program from its arguments to its exit code. The pictures are drawn first and the
 * resource list is then made from the files found on disk, so it matches what the draw callback
 * left there. A symbol missing anywhere, overviews included, gives exit code 1.
 */
#include "tools/pictures/drawing/program.h"

#include <QDirIterator>
#include <QFile>
#include <QGuiApplication>
#include <QTextStream>
#include <cstdio>
#include <cstdlib>

#include "tools/pictures/drawing/hand.h"

namespace {

/// Tells Qt's resource compiler what to take.
void WriteList(const QString &folder, const QString &product) {
    QStringList files;
    for (QDirIterator all(folder + "embedded", QDir::Files, QDirIterator::Subdirectories); all.hasNext();) {
        files.append(QDir(folder).relativeFilePath(all.next()));
    }
    // The folder is read in no fixed order; sorting keeps the list the same from run to run.
    files.sort();
    QFile list(folder + "embedded.qrc");
    if (!list.open(QIODevice::WriteOnly)) {
        fprintf(stderr, "Can't write %s\n", qPrintable(list.fileName()));
        exit(1);
    }
    QTextStream text(&list);
    text << "<RCC>\n<qresource prefix=\"/" << product << "\">\n";
    for (const QString &file : files) {
        // Cuts off "embedded/", so "embedded/a/b.png" gets the alias "a/b.png".
        text << "<file alias=\"" << file.mid(9) << "\">" << file << "</file>\n";
    }
    text << "</qresource>\n</RCC>\n";
}

}  // namespace

int DrawProgramPictures(int argc, char **argv, const ProgramPictures &pictures) {
    // Has to be set before the application exists, which then needs no screen.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    if (argc < 2) {
        fprintf(stderr, "%s FOLDER [FOLDER-FOR-OVERVIEWS]\n", argv[0]);
        return 2;
    }
    const QString folder = QString::fromLocal8Bit(argv[1]) + '/';
    pictures.draw(folder);
    WriteList(folder, pictures.product);
    if (argc > 2 && pictures.drawOverviews) {
        pictures.drawOverviews(folder, QString::fromLocal8Bit(argv[2]) + '/');
    }
    return EverythingDrawn() ? 0 : 1;
}
