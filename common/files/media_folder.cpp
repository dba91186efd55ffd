#include "common/files/media_folder.h"

#include <QDir>
#include <QFileInfo>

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
