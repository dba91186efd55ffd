/*
 * A timer asks for the settings, Keep compares the bytes for each path with those it was given
 * last, and changed ones go to a single worker thread, which replaces the file.
 */
#include "common/files/settings_keeper.h"

#include "common/base/safe_file.h"

namespace {

constexpr int kPeriodMs = 1000;

}  // namespace

CSettingsKeeper::CSettingsKeeper() {
    worker.setMaxThreadCount(1);  // in the order in which they were set
    timer.setInterval(kPeriodMs);
}

CSettingsKeeper::~CSettingsKeeper() {
    Stop();
}

void CSettingsKeeper::Start(std::function<void()> collect) {
    timer.disconnect();
    QObject::connect(&timer, &QTimer::timeout, std::move(collect));
    timer.start();
}

void CSettingsKeeper::Stop() {
    // The timer stops first, so that it queues no new writes while the worker empties its queue.
    timer.stop();
    worker.waitForDone();
}

void CSettingsKeeper::Keep(const QString &path, const QByteArray &content) {
    QByteArray &known = kept[path];
    if (known != content) {
        known = content;
        Write([path, content] { ReplaceFile(path, content); });
    }
}

void CSettingsKeeper::Write(std::function<void()> write) {
    worker.start(std::move(write));
}
