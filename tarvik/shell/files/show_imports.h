#pragma once

#include <QString>
#include <functional>

#include "common/base/texts.h"

class CDeskWindows;
class CShowFiles;
class QWidget;
struct FileReport;

/// Takes parts of other shows into the open one.
class CShowImports {
public:
    CShowImports(QWidget &window, CDeskWindows &windows, CShowFiles &files)
        : window(window), windows(windows), files(files) {}

    void ImportPatch();
    void ImportScenes();
    void ImportTimeLines(const QString &path, bool append);

private:
    QString AskShow();
    bool Import(Text progress, const QString &path, const std::function<FileReport()> &read);

    QWidget &window;
    CDeskWindows &windows;
    CShowFiles &files;
};
