#pragma once

#include <QDir>
#include <QDirIterator>

#include "tests/harness/folder.h"
#include "tests/harness/network.h"

/// Qt exports this, but installs no header for it.
class QCoreApplicationPrivate {
public:
    static void setApplicationFilePath(const QString &path);
};

/// Where a program inside the test can do no harm: a network from which nothing leaves, and a folder that it takes for
/// its own and for the user's home, with no other program in it. It has to be there before main() starts.
class CPlayground {
public:
    CPlayground() {
        TestNetwork::Enter();
        QCoreApplicationPrivate::setApplicationFilePath(folder.filePath("program"));
        if (!qEnvironmentVariableIsSet("XDG_CACHE_HOME")) {
            qputenv("XDG_CACHE_HOME", qgetenv("HOME") + "/.cache");  // fonts and shaders take seconds without it
        }
        qputenv("HOME", folder.path().toLocal8Bit());
        qputenv("XDG_CONFIG_HOME", folder.filePath(".config").toLocal8Bit());
    }

    QString Path() const { return folder.path(); }

    /// As after the installation: no settings, and the profiles and pictures that lie beside the programs.
    void Reset() const {
        const QDir from(SUITE_PROGRAM_DIR), to(Path());
        for (const QFileInfo &old : to.entryInfoList(QDir::Files | QDir::Dirs | QDir::NoDotAndDotDot)) {
            if (old.isDir()) {
                QDir(old.filePath()).removeRecursively();
            } else {
                QFile::remove(old.filePath());
            }
        }
        for (const char *shipped : {"Profiles", "Media", "System"}) {
            for (QDirIterator files(from.filePath(shipped), QDir::Files, QDirIterator::Subdirectories);
                 files.hasNext();) {
                const QString copy = to.filePath(from.relativeFilePath(files.next()));
                to.mkpath(QFileInfo(copy).path());
                QFile::copy(files.filePath(), copy);
            }
        }
        QDir::setCurrent(Path());
    }

private:
    CTestFolder folder;
};

inline const CPlayground playground;
