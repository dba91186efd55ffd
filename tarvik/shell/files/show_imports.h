/*
 * Declares the import of a patch, of scenes or of time lines from another show into the open one.
 * It holds only references to the window, the desk windows, the show and its file, so all four
 * must outlive it.
 */
#pragma once

#include <QString>
#include <functional>

#include "common/base/texts.h"

class CDeskWindows;
class CFiledShow;
class COpenFile;
class QWidget;
struct FileReport;

/// Takes parts of other shows into the open one.
class CShowImports {
public:
    CShowImports(QWidget &window, CDeskWindows &windows, CFiledShow &show, COpenFile &file)
        : window(window), windows(windows), show(show), file(file) {}

    void ImportPatch();
    void ImportScenes();
    void ImportTimeLines(const QString &path, bool append);

private:
    QString AskShow();
    bool Import(Text progress, const QString &path, const std::function<FileReport()> &read);
    void AskToRestart();

    QWidget &window;
    CDeskWindows &windows;
    CFiledShow &show;
    COpenFile &file;
};
