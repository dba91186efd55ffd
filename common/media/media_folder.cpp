/*
 * Falls back from the given path to the bare file name in the Media folder.
 */
#include "common/media/media_folder.h"

#include <QDir>
#include <QFileInfo>

QString FindMediaFile(const QString &path) {
    if (QFileInfo(path).isFile()) {
        return path;
    }
    // The other computer may part its folders with backslashes.
    const QFileInfo file(QString(path).replace('\\', '/'));
    const QDir folder(QDir::current().filePath(QStringLiteral("Media")));
    // For a.b.mp3 the second try is a.mp3, since baseName ends at the first dot.
    for (const QString &name : {file.fileName(), QString(file.baseName() + '.' + file.suffix())}) {
        if (QFileInfo(folder, name).isFile()) {
            return folder.filePath(name);
        }
    }
    return {};
}
