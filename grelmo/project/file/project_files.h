#pragma once

#include <QtCore/QStringList>

#include "common/base/owned_list.h"
#include "common/files/file_saver.h"
#include "grelmo/project/scenes/matrix_scene.h"
#include "grelmo/project/scenes/transition.h"

/// What an import has found. It waits until CProjectFiles::FinishImportScenes.
struct ImportReport : FileReport {
    QStringList scenes;  // without black-out scenes, of which a project needs only its own
    QStringList transitions;
};

struct TimeLineReport : FileReport {
    QStringList missing;  // scenes and transitions that this project doesn't have by name
};

/// Opens, saves and imports project files. Nothing is announced meanwhile: the caller refreshes its windows afterwards,
/// and hands out the view options, nodes and devices of the content.
class CProjectFiles {
public:
    explicit CProjectFiles(CProject &project);

    /// The scenes that played when the file was saved play again. After a failure the open project is untouched. An
    /// open project with an error is one whose pictures, sounds or videos are missing; so it is with an import.
    /// `letGo` is called once the file has been read, before the open project goes.
    FileReport Open(const QString &path, const std::function<void()> &letGo = {});

    /// Returns when the document is built; a worker writes it and the scenes' previews. See CFileSaver::Save. The
    /// project takes the file's name when it is written.
    void Save(const QString &path, const std::function<void()> &breathe, const CFileSaver::Done &done,
              bool isSure = true);
    /// The same for a backup: the project keeps its name, and no previews are written.
    void SaveCopy(const QString &path, const std::function<void()> &breathe, const CFileSaver::Done &done) {
        saver.Save(path, breathe, done);
    }
    /// Waits for the last save.
    FileReport Wait();
    /// Both in one.
    FileReport SaveNow(const QString &path);
    CFileSaver &Saver() { return saver; }

    ImportReport ImportScenes(const QString &path);
    /// Appends those with these indexes in the report, and drops the others.
    void FinishImportScenes(const QVector<int> &scenes, const QVector<int> &transitions);
    /// Their blocks play this project's scenes and transitions of the same names, else of the same numbers, on all
    /// matrices.
    TimeLineReport ImportTimeLines(const QString &path, bool replace);

private:
    CFileSaver::Document BuildDocument(const std::function<void()> &breathe);
    void SavePreviews(const QString &projectName);

    CProject &project;
    OwnedList<CMatrixScene> importedScenes;
    OwnedList<CTransition> importedTransitions;
    QThreadPool previewWriter;
    CFileSaver saver;
};
