#pragma once

#include <QHash>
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
    using Builder = std::function<Document(const std::function<void()> &breathe)>;
    using Done = std::function<void(const FileReport &)>;
    /// Another file, which the document names.
    struct Companion {
        std::shared_ptr<const CVNFile> file;
        QString path;
    };

    explicit CFileSaver(Builder builder);
    ~CFileSaver();  // waits for the file
    Q_DISABLE_COPY(CFileSaver)

    /// Returns when the document is built. `breathe` runs a tick when one is due; `done` is called on the GUI thread
    /// when the file is written. Either may be empty. A second save waits for the first.
    ///
    /// A companion is written first; when that fails, the old document stays too. `isSure`: the file is written over
    /// though somebody else has changed it since Know was called or it was last written.
    void Save(const QString &path, const std::function<void()> &breathe, const Done &done,
              const Companion &companion = {}, bool isSure = true);
    /// A copy, for whoever has no time: it is written on return, without the worker, which may be waiting for a disk
    /// that hangs. Fails when this one takes too long, too.
    FileReport SaveAside(const QString &path, const std::function<void()> &breathe, const Companion &companion = {});
    /// Has the same worker do something else with the disk, and hands its result to `use` on the GUI thread.
    template <class Task, class Use>
    void Run(Task task, Use use) {
        worker.start([this, task = std::move(task), use = std::move(use)] {
            QMetaObject::invokeMethod(
                &context, [result = task(), use] { use(result); }, Qt::QueuedConnection);
        });
    }

    /// Names the content of a file; empty when there is none. Dates wouldn't do: sticks and clouds change them.
    static QByteArray MarkOf(const QString &path);
    /// The file is open, and had this content when it was read.
    void Know(const QString &path, const QByteArray &mark);
    /// Waits for the worker and returns how the last save went: for whoever closes the program, or needs the file at
    /// once.
    FileReport Wait();
    bool IsSaving() const { return saving; }
    bool IsBuilding() const { return building; }  // the document: nothing in it may be deleted, also not in `breathe`

private:
    Document Build(const std::function<void()> &breathe);
    FileReport Write(const Document &document, const Companion &companion, const QString &path, bool isSure);
    void Finish();

    const Builder builder;
    QThreadPool worker;
    QObject context;                   // of the GUI thread
    QHash<QString, QByteArray> marks;  // of the files as they were left; the worker's own
    Done done;
    FileReport report;
    int runs = 0;
    bool saving = false, building = false;
};
