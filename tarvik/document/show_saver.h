#pragma once

#include <QtCore/QObject>
#include <QtCore/QThreadPool>
#include <functional>

#include "tarvik/document/reports.h"

/// Saves the show while it plays: the document is built between ticks, then packed and written by a worker.
class CShowSaver {
public:
    explicit CShowSaver(CShow &show);
    ~CShowSaver();  // waits for the file
    Q_DISABLE_COPY(CShowSaver)

    using Done = std::function<void(const FileReport &)>;

    /// Returns when the document is built. `breathe` runs a tick when one is due; `done` is called on the GUI thread
    /// when the file is written. Either may be empty. A second save waits for the first.
    void Save(const QString &path, const std::function<void()> &breathe, const Done &done);
    /// Waits for the worker and returns how the last save went: for whoever closes the program, or needs the file at
    /// once.
    FileReport Wait();
    bool IsSaving() const { return saving; }
    bool IsBuilding() const { return building; }  // the document: no scene may be deleted, also not in `breathe`

private:
    void Finish();

    CShow &show;
    QThreadPool worker;
    QObject context;  // of the GUI thread
    Done done;
    FileReport report;
    int runs = 0;
    bool saving = false, building = false;
};
