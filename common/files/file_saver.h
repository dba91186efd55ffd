#pragma once

#include <QObject>
#include <QThreadPool>
#include <functional>
#include <memory>

#include "common/files/file_report.h"

class CVNFile;

/// Saves a show or project while it plays: its document is built between ticks, then packed and written by a worker.
/// GUI thread only.
class CFileSaver {
public:
    struct Document {
        std::shared_ptr<const CVNFile> file;
        bool packed = true;
    };
    /// Makes the document, and calls `breathe` every now and then so that a tick that is due can run.
    using Build = std::function<Document(const std::function<void()> &breathe)>;
    using Done = std::function<void(const FileReport &)>;

    explicit CFileSaver(Build build);
    ~CFileSaver();  // waits for the file
    Q_DISABLE_COPY(CFileSaver)

    /// Returns when the document is built. `breathe` runs a tick when one is due; `done` is called on the GUI thread
    /// when the file is written. Either may be empty. A second save waits for the first.
    void Save(const QString &path, const std::function<void()> &breathe, const Done &done);
    /// Waits for the worker and returns how the last save went: for whoever closes the program, or needs the file at
    /// once.
    FileReport Wait();
    bool IsSaving() const { return saving; }
    bool IsBuilding() const { return building; }  // the document: nothing in it may be deleted, also not in `breathe`

private:
    void Finish();

    const Build build;
    QThreadPool worker;
    QObject context;  // of the GUI thread
    Done done;
    FileReport report;
    int runs = 0;
    bool saving = false, building = false;
};
