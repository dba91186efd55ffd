#pragma once

#include <QStringList>

#include "common/windows/files/filed_document.h"

/// Where the unsaved work lies of a program that is told to end: in a file of its own, which never replaces another.
class CRescuedFile {
public:
    CRescuedFile(FiledDocument &document, QString suffix) : document(document), suffix(std::move(suffix)) {}

    /// Beside the document's own file, or where projects lie when that is gone. `name` is what its file is called;
    /// `taken` are files of the user's, even if they are gone.
    void Save(const QString &documentPath, const QString &name, const QStringList &taken);
    /// The user has chosen that file, to save or to open it: it is his now.
    void Spare(const QString &file);
    /// Nobody wants the work.
    void Drop();
    /// All of it is in this file now, which was chosen.
    void DropFor(const QString &saved);
    /// Another document has taken its place, which was read from that file; empty for a new one.
    void Begin(const QString &file);

    static QStringList Folders(const QString &documentPath);
    /// What earlier ends have left there. It waits for the disk.
    static QStringList Find(const QStringList &folders, const QString &suffix);

private:
    void Remove(const QString &rescued) const;

    FiledDocument &document;
    const QString suffix;
    QString path, origin;
    QStringList late;  // where it wasn't written in time: a slow disk may have it all the same
};
