#include "grelmo/effects/pictures/media_workers.h"

#include <QtCore/QCoreApplication>
#include <QtCore/QThreadPool>

namespace {

/// More than there are processors: no video is to wait for a long GIF or a slow disk.
constexpr int kWorkers = 32;

QThreadPool &Pool() {
    static QThreadPool pool;
    [[maybe_unused]] static const bool isSetUp = [] {
        pool.setMaxThreadCount(kWorkers);
        qAddPostRoutine([] { pool.waitForDone(); });
        return true;
    }();
    return pool;
}

}  // namespace

void RunOnMediaWorker(std::function<void()> work) {
    Pool().start(std::move(work));
}
