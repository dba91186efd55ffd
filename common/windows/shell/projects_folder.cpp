#include "common/windows/shell/projects_folder.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

QString &ProjectsFolder(const QString &project) {
    static QString folder = [] {
        const QDir program(QCoreApplication::applicationDirPath());
        program.mkpath(QStringLiteral("Projects"));  // where that fails, the dialog shows what there is
        return program.filePath(QStringLiteral("Projects"));
    }();
    if (!project.isEmpty()) {
        folder = QFileInfo(project).path();
    }
    return folder;
}
