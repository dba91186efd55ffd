#include "common/files/file_saver.h"

#include <QCryptographicHash>
#include <QFile>
#include <QScopedValueRollback>
#include <utility>

#include "common/files/vn_file.h"

CFileSaver::CFileSaver(Build build) : build(std::move(build)) {
    worker.setMaxThreadCount(1);
}

CFileSaver::~CFileSaver() {
    worker.waitForDone();
}

void CFileSaver::Save(const QString &path, const std::function<void()> &breathe, const Done &whenDone,
                      const Companion &companion, bool isSure) {
    Wait();
    Document document;
    {
        const QScopedValueRollback<bool> locked(building, true);
        document = build(breathe ? breathe : [] {});
    }
    done = whenDone;
    saving = true;
    // Moved, so that the worker also throws the document away.
    worker.start([this, document = std::move(document), companion, path, isSure, run = ++runs] {
        report = Write(document, companion, path, isSure);
        // Whoever waited has finished this run already, and the next one may be on its way.
        QMetaObject::invokeMethod(
            &context,
            [this, run] {
                if (run == runs) {
                    Finish();
                }
            },
            Qt::QueuedConnection);
    });
}

FileReport CFileSaver::Write(const Document &document, const Companion &companion, const QString &path, bool isSure) {
    FileReport written;
    if (!isSure && marks.contains(path)) {
        const QByteArray found = MarkOf(path);
        written.isTaken = !found.isEmpty() && found != marks[path];
    }
    written.ok = !written.isTaken && (!companion.file || companion.file->Save(companion.path, true, &written.error)) &&
                 document.file->Save(path, document.packed, &written.error);
    if (written.ok) {
        marks[path] = MarkOf(path);
    }
    return written;
}

QByteArray CFileSaver::MarkOf(const QString &path) {
    QFile file(path);
    QCryptographicHash hash(QCryptographicHash::Sha1);
    return file.open(QIODevice::ReadOnly) && hash.addData(&file) ? hash.result() : QByteArray();
}

void CFileSaver::Know(const QString &path, const QByteArray &mark) {
    worker.start([this, path, mark] { marks[path] = mark; });
}

FileReport CFileSaver::Wait() {
    worker.waitForDone();
    Finish();
    return report;
}

void CFileSaver::Finish() {
    if (!saving) {
        return;
    }
    saving = false;
    if (const Done notify = std::exchange(done, nullptr)) {
        notify(FileReport(report));  // it may start the next one
    }
}
