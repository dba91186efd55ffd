/*
 * Names temporary folders after the owning process and, at the first use in a process, removes
 * those whose owner is gone.
 */
#include "tests/harness/folder.h"

#include <signal.h>
#include <unistd.h>

#include <QDir>
#include <cerrno>

namespace {

/// The folder's name says which process owns it.
QString Template() {
    static const bool swept = [] {
        const QDir temporary = QDir::temp();
        for (const QString &name : temporary.entryList({"suite-test-*"}, QDir::Dirs)) {
            const int owner = name.section('-', 2, 2).toInt();
            // Signal 0 only asks whether the process exists; another user's living process gives
            // EPERM, so only ESRCH counts.
            if (owner > 0 && kill(owner, 0) != 0 && errno == ESRCH) {
                QDir(temporary.filePath(name)).removeRecursively();
            }
        }
        return true;
    }();
    Q_UNUSED(swept)
    return QDir::temp().filePath(QStringLiteral("suite-test-%1-XXXXXX").arg(getpid()));
}

}  // namespace

CTestFolder::CTestFolder() : QTemporaryDir(Template()) {}
