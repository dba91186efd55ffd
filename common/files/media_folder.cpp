#include "common/files/media_folder.h"

#include <QDir>
#include <QFileInfo>

namespace {

constexpr int kCarriedLevels = 4;  // folders deep, with the file's name

/// What was carried here as a whole keeps its order: "Pictures/logo.png" in the show's folder, or beside it.
QString FindCarried(const QString &stored, const QDir &showFolder) {
    for (int levels = kCarriedLevels; levels > 1; --levels) {
        const QString end = stored.section('/', -levels);
        for (const QString &way : {end, "../" + end}) {
            if (const QString file = QDir::cleanPath(showFolder.filePath(way)); QFileInfo(file).isFile()) {
                return file;
            }
        }
    }
    return {};
}

}  // namespace

QString FindMediaFile(const QString &path, const QString &showFolder) {
    if (QFileInfo(path).isFile()) {
        return path;
    }
    // The other computer may part its folders with backslashes.
    const QString stored = QString(path).replace('\\', '/');
    if (const int system = stored.indexOf(QLatin1String("System/"));
        system > 0 && QFileInfo(stored.mid(system)).isFile()) {
        return stored.mid(system);
    }
    const QFileInfo file(stored);
    QStringList folders{QDir::current().filePath(QStringLiteral("Media"))};
    if (!showFolder.isEmpty()) {
        if (const QString carried = FindCarried(stored, showFolder); !carried.isEmpty()) {
            return carried;
        }
        folders = QStringList{showFolder, QDir(showFolder).filePath(QStringLiteral("Media"))} + folders;
    }
    for (const QString &name : {file.fileName(), QString(file.baseName() + '.' + file.suffix())}) {
        for (const QDir folder : qAsConst(folders)) {
            if (QFileInfo(folder, name).isFile()) {
                return folder.filePath(name);
            }
        }
    }
    return {};
}
