#include "common/files/file_saver.h"

#include <QScopedValueRollback>
#include <utility>

#include "common/files/vn_file.h"

CFileSaver::CFileSaver(Build build) : build(std::move(build)) {
    worker.setMaxThreadCount(1);
}

CFileSaver::~CFileSaver() {
    worker.waitForDone();
}

void CFileSaver::Save(const QString &path, const std::function<void()> &breathe, const Done &whenDone) {
    Wait();
    Document document;
    {
        const QScopedValueRollback<bool> locked(building, true);
        document = build(breathe ? breathe : [] {});
    }
    done = whenDone;
    saving = true;
    // Moved, so that the worker also throws the document away.
    worker.start([this, document = std::move(document), path, run = ++runs] {
        FileReport written;
        written.ok = document.file->Save(path, document.packed, &written.error);
        report = written;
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
        notify(report);
    }
}
