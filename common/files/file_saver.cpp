/*
 * Saves documents in the background, one after the other. Save builds the document on the calling
 * thread, hands it to the single worker thread and has Finish called through the event loop of
 * context; Wait does the same at once. The worker leaves its result in report, and marks holds a
 * hash of each file as last known, by which Write notices a foreign change. SaveAside goes past
 * the worker and the marks.
 */
#include "common/files/file_saver.h"

#include <QCryptographicHash>
#include <QFile>
#include <QScopedValueRollback>
#include <utility>

#include "common/files/in_time.h"
#include "common/files/vn_file.h"

namespace {

FileReport WriteFiles(const CFileSaver::Document &document, const CFileSaver::Companion &companion,
                      const QString &path) {
    FileReport written;
    // The companion goes first; if that fails, the document isn't written.
    written.ok = (!companion.file || companion.file->Save(companion.path, true, &written.error)) &&
                 document.file->Save(path, document.packed, &written.error);
    return written;
}

}  // namespace

CFileSaver::CFileSaver(Builder builder) : builder(std::move(builder)) {
    // With one thread the jobs run in the order in which they were started, and marks needs no
    // lock, as Write and Know touch it only there.
    worker.setMaxThreadCount(1);
}

CFileSaver::~CFileSaver() {
    // The jobs use members of this object, so they have to end first.
    worker.waitForDone();
}

CFileSaver::Document CFileSaver::Build(const std::function<void()> &breathe) {
    const QScopedValueRollback<bool> locked(building, true);
    return builder(breathe ? breathe : [] {});
}

void CFileSaver::Save(const QString &path, const std::function<void()> &breathe, const Done &whenDone,
                      const Companion &companion, bool isSure) {
    do {
        Wait();
    } while (saving);  // whoever was told that it's done has begun the next one
    Document document = Build(breathe);
    done = whenDone;
    saving = true;
    // Moved, so that the worker also throws the document away.
    worker.start([this, document = std::move(document), companion, path, isSure, run = ++runs] {
        report = Write(document, companion, path, isSure);
        // Whoever waited has finished this run already, and the next one may be on its way.
        QMetaObject::invokeMethod(
            &context,
            [this, run] {
                // If Wait has finished run 4 and run 5 has begun, the late call of run 4 finds 5
                // here and does nothing. Otherwise it would report run 5 before that is written.
                if (run == runs) {
                    Finish();
                }
            },
            Qt::QueuedConnection);
    });
}

FileReport CFileSaver::SaveAside(const QString &path, const std::function<void()> &breathe,
                                 const Companion &companion) {
    const Document document = Build(breathe);
    document.file->MakeLateData(breathe ? breathe : [] {});  // only the disk has to be in time
    // Captures copies, so that the writing depends neither on this call's variables nor on this
    // object.
    const auto write = [document, companion, path] { return WriteFiles(document, companion, path); };
    // No result in time counts as a failure without a message.
    return InTime(write).value_or(FileReport());
}

FileReport CFileSaver::Write(const Document &document, const Companion &companion, const QString &path, bool isSure) {
    if (!isSure && marks.contains(path)) {
        const QByteArray found = MarkOf(path);
        // A file that is missing or can't be read has an empty mark and doesn't stop the save.
        if (!found.isEmpty() && found != marks[path]) {
            FileReport taken;
            taken.isTaken = true;
            return taken;
        }
    }
    const FileReport written = WriteFiles(document, companion, path);
    if (written.ok) {
        // Without the new mark, the next save would take our own file for somebody else's.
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
    // Goes through the worker, so it takes effect after the saves already started and before later
    // ones.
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
    // Reset before the notification, as is done, because a save begun in there sets both again.
    saving = false;
    if (const Done notify = std::exchange(done, nullptr)) {
        notify(FileReport(report));  // it may start the next one
    }
}
