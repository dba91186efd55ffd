#include "common/windows/shell/projects_folder.h"

#include <QCoreApplication>
#include <QDir>

QString &ProjectsFolder() {
    static QString folder = [] {
        const QDir program(QCoreApplication::applicationDirPath());
        program.mkpath(QStringLiteral("Projects"));  // where that fails, the dialog shows what there is
        return program.filePath(QStringLiteral("Projects"));
    }();
    return folder;
}
