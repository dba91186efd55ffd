#include "common/windows/shell/projects_folder.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

QString OwnProjectsFolder() {
    const QDir program(QCoreApplication::applicationDirPath());
    program.mkpath(QStringLiteral("Projects"));  // where that fails, the dialog shows what there is
    return program.filePath(QStringLiteral("Projects"));
}

QString &ProjectsFolder(const QString &project) {
    static QString folder = OwnProjectsFolder();
    if (!project.isEmpty()) {
        folder = QFileInfo(project).path();
    }
    return folder;
}
