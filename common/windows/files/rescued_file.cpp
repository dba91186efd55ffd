/*
 * Puts a document's unsaved work into a side file whose name ends in a tilde, and later deletes
 * that file or lets go of it. Save tries the place used before, then places whose writing is still
 * going on, then a free name in one of the folders. Three members carry the state: the file that
 * holds the work, the file the document was read from, and the places that may yet be written.
 * Drop, DropFor and Begin delete through Remove, while Spare forgets a file without touching the
 * disk, so a file the user has chosen must be spared before anything is dropped.
 */
#include "common/windows/files/rescued_file.h"

#include <QDir>
#include <QRegularExpression>
#include <algorithm>
#include <utility>

#include "common/base/erase_if.h"
#include "common/files/in_time.h"
#include "common/windows/shell/projects_folder.h"

namespace {

/// With any suffix: what belongs to a document may lie beside it.
QStringList FilesNamed(const QString &folder, const QString &stem) {
    // The stem is escaped because a document's name may hold signs such as "+" or "(". One suffix
    // without a further dot must follow: "House~" finds "House~.abc" but neither "House~2.abc" nor
    // "House~.abc.bak".
    const QRegularExpression names('^' + QRegularExpression::escape(stem) + "\\.\\w+$");
    return QDir(folder).entryList(QDir::Files).filter(names);
}

QString FreePath(const QString &folder, const QString &stem, const QString &suffix, const QStringList &taken) {
    QString name = stem;
    const auto path = [&] { return QStringLiteral("%1/%2.%3").arg(folder, name, suffix); };
    // A name is free when no file of any suffix has that stem and the path isn't taken. The number
    // is put after the stem, not after the last try: "House~", "House~2", "House~3". The path
    // function reads the name by reference, so it follows these changes.
    for (int i = 2; !FilesNamed(folder, name).isEmpty() || taken.contains(path()); ++i) {
        name = stem + QString::number(i);
    }
    return path();
}

bool IsSame(const QString &one, const QString &other) {
    return !one.isEmpty() && QFileInfo(one) == QFileInfo(other);
}

/// By its name: "House~2" is what was rescued of "House", "House~~" of "House~", and "project1~" of a document that had
/// none.
bool HoldsWorkOf(const QString &rescued, const QString &saved) {
    static const QRegularExpression end("~\\d*$"), nameless("^project\\d*$");
    const QString own = QFileInfo(saved).completeBaseName();
    // Each pass cuts one tilde with its digits and compares again, as rescued work may have been
    // rescued once more: "House~~2" becomes "House~", then "House". The name gets shorter each
    // time, so the loop ends.
    for (QString name = QFileInfo(rescued).completeBaseName(); name.contains(end);) {
        name.remove(end);
        if (name == own || name.contains(nameless)) {
            return true;
        }
    }
    return false;
}

}  // namespace

void CRescuedFile::Save(const QString &documentPath, const QString &name, const QStringList &taken) {
    const auto trySave = [this](const QString &place) {
        // An empty place counts as a plain failure. Its error text isn't empty, so it doesn't get
        // into the list of late places.
        const FileReport report = place.isEmpty() ? FileReport{false, "nowhere"} : document.SaveAside(place);
        late.removeAll(place);
        if (report.ok) {
            path = place;
        } else if (report.error.isEmpty()) {  // it goes on
            late += place;
        }
        return report.ok;
    };
    // A copy is walked, since trying a place changes the list of late ones.
    const QStringList begun = late;
    // Once a write was begun somewhere, no further place is looked for, even if none of the
    // retries succeeds. Otherwise repeated calls could leave the same work in ever more files.
    if (trySave(path) || std::any_of(begun.begin(), begun.end(), trySave) || !begun.isEmpty()) {
        return;
    }
    const QString stem = QFileInfo(name).completeBaseName() + '~';
    for (const QString &folder : Folders(documentPath)) {
        // The search holds copies, so it needs nothing of this object or of the loop. If it gives
        // no value, the empty path fails and the next folder has its turn.
        const auto look = [folder, stem, suffix = suffix, taken] { return FreePath(folder, stem, suffix, taken); };
        if (trySave(InTime(look).value_or(QString()))) {
            return;
        }
    }
}

void CRescuedFile::Spare(const QString &file) {
    if (IsSame(path, file)) {
        path.clear();
    }
    EraseIf(late, [&file](const QString &place) { return IsSame(place, file); });
}

void CRescuedFile::Drop() {
    Remove(std::exchange(path, {}));
    for (const QString &place : std::exchange(late, {})) {
        Remove(place);
    }
}

void CRescuedFile::DropFor(const QString &saved) {
    Drop();
    // The file it was opened from goes too if its name shows that it was rescued from the saved
    // one: with origin "House~2", saving as "House" deletes it, saving as "Garden" doesn't.
    if (!IsSame(origin, saved) && HoldsWorkOf(origin, saved)) {
        Remove(std::exchange(origin, {}));
    }
}

void CRescuedFile::Begin(const QString &file) {
    // This has to come before Drop: the file just opened may be the very one that holds the
    // rescued work, and Drop would delete it.
    Spare(file);
    Drop();
    origin = file;  // an earlier end may have left it
}

void CRescuedFile::Remove(const QString &rescued) const {
    if (rescued.isEmpty()) {
        return;
    }
    const QFileInfo file(rescued);
    // Files with the same stem and another suffix go as well, except the document's companion.
    for (const QString &part : FilesNamed(file.path(), file.completeBaseName())) {
        const QString found = file.path() + '/' + part;
        if (!IsSame(document.Companion(), found)) {
            QFile::remove(found);
        }
    }
}

QStringList CRescuedFile::Folders(const QString &documentPath) {
    QStringList folders{OwnProjectsFolder()};
    // The document's own folder comes first, so Save prefers it. It isn't added when it is the
    // projects folder, which would be tried twice.
    if (const QString own = QFileInfo(documentPath).path(); !documentPath.isEmpty() && own != folders.first()) {
        folders.prepend(own);
    }
    return folders;
}

QStringList CRescuedFile::Find(const QStringList &folders, const QString &suffix) {
    // Goes by the name alone: "House~" and "House~12" are found, "House~a" isn't.
    const QRegularExpression names("~\\d*\\." + suffix + '$');
    QStringList found;
    for (const QString &folder : folders) {
        for (const QString &file : QDir(folder).entryList(QDir::Files).filter(names)) {
            found += folder + '/' + file;
        }
    }
    return found;
}
