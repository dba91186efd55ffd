#include "common/windows/files/rescued_file.h"

#include <QDir>
#include <QRegularExpression>
#include <utility>

#include "common/files/in_time.h"
#include "common/windows/shell/projects_folder.h"

namespace {

/// With any suffix: what belongs to a document may lie beside it.
QStringList FilesNamed(const QString &folder, const QString &stem) {
    const QRegularExpression names('^' + QRegularExpression::escape(stem) + "\\.\\w+$");
    return QDir(folder).entryList(QDir::Files).filter(names);
}

QString FreePath(const QString &folder, const QString &stem, const QString &suffix) {
    QString name = stem;
    for (int i = 2; !FilesNamed(folder, name).isEmpty(); ++i) {
        name = stem + QString::number(i);
    }
    return QStringLiteral("%1/%2.%3").arg(folder, name, suffix);
}

}  // namespace

void CRescuedFile::Save(const QString &documentPath, const QString &name) {
    const auto trySave = [this](const QString &place) {
        const bool isSaved = !place.isEmpty() && document.SaveAside(place).ok;
        path = isSaved ? place : path;
        return isSaved;
    };
    if (trySave(path)) {
        return;
    }
    const QString stem = QFileInfo(name).completeBaseName() + '~';
    for (const QString &folder : Folders(documentPath)) {
        const auto look = [folder, stem, suffix = suffix] { return FreePath(folder, stem, suffix); };
        if (trySave(InTime(look).value_or(QString()))) {
            return;
        }
    }
}

void CRescuedFile::Drop() {
    if (path.isEmpty()) {
        return;
    }
    const QFileInfo file(std::exchange(path, {}));
    for (const QString &part : FilesNamed(file.path(), file.completeBaseName())) {
        QFile::remove(file.path() + '/' + part);
    }
}

QStringList CRescuedFile::Folders(const QString &documentPath) {
    QStringList folders{OwnProjectsFolder()};
    if (const QString own = QFileInfo(documentPath).path(); !documentPath.isEmpty() && own != folders.first()) {
        folders.prepend(own);
    }
    return folders;
}

QStringList CRescuedFile::Find(const QStringList &folders, const QString &suffix) {
    const QRegularExpression names("~\\d*\\." + suffix + '$');
    QStringList found;
    for (const QString &folder : folders) {
        for (const QString &file : QDir(folder).entryList(QDir::Files).filter(names)) {
            found += folder + '/' + file;
        }
    }
    return found;
}
