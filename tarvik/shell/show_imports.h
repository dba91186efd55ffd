#pragma once

#include <QString>
#include <functional>

class CDeskWindows;
class CShowFiles;
class QWidget;
struct FileReport;

/// Takes parts of other shows into the open one, and reads and writes trigger files.
class CShowImports {
public:
    CShowImports(QWidget &window, CDeskWindows &windows, CShowFiles &files)
        : window(window), windows(windows), files(files) {}

    void ImportPatch();
    void ImportScenes();
    void ImportTimeLines(const QString &path, bool append);

    void OpenTriggers();
    bool SaveTriggers();
    void ResetTriggers();

private:
    QWidget &window;
    CDeskWindows &windows;
    CShowFiles &files;
};
