/*
 * Builds the document on the calling thread and hands it to a single worker thread that writes it.
 * The outcome returns through a queued call to Finish, or earlier when someone calls Wait, which
 * Save itself does first so that two saves never overlap.
 */
#include "tarvik/document/show_saver.h"

#include <QtCore/QMetaObject>
#include <QtCore/QScopedValueRollback>
#include <memory>

#include "tarvik/document/show.h"
#include "tarvik/document/show_file.h"
#include "tarvik/document/tarvik_file.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/group.h"

namespace {

constexpr int kMostPackedUniverses = 16;  // greater shows are stored as plain text

}  // namespace

CShowSaver::CShowSaver(CShow &show) : show(show) {
    worker.setMaxThreadCount(1);
}

CShowSaver::~CShowSaver() {
    worker.waitForDone();
}

void CShowSaver::Save(const QString &path, const std::function<void()> &breathe, const Done &whenDone) {
    Wait();
    auto file = std::make_shared<CTarvikFile>();
    {
        const QScopedValueRollback<bool> locked(building, true);
        GetDesk().StoreViews();
        file->NewDocument();
        WriteShow(
            *file, show, breathe ? breathe : [] {});
    }
    const bool packed = show.Content().allFixturesGroup->UsedUniverseCount() <= kMostPackedUniverses;
    done = whenDone;
    saving = true;
    worker.start([this, file, path, packed, run = ++runs] {
        FileReport written;
        written.ok = file->Save(path, packed, &written.error);
        report = written;
        // Whoever waited has finished this run already, and the next one may be on its way.
        QMetaObject::invokeMethod(
            &context,
            [this, run] {
                // Wait may have finished this run before the queued call arrives. If run 2 has
                // started by then, the late call of run 1 must not end it.
                if (run == runs) {
                    Finish();
                }
            },
            Qt::QueuedConnection);
    });
}

FileReport CShowSaver::Wait() {
    worker.waitForDone();
    Finish();
    return report;
}

void CShowSaver::Finish() {
    if (!saving) {
        return;
    }
    saving = false;
    // The callback is moved out and the member cleared before it is called, so it may itself start
    // another save.
    if (const Done notify = std::move(done)) {
        done = nullptr;
        notify(report);
    }
}
