#pragma once

#include <QString>

class COpenFile;
class QWidget;

/// Takes parts of other projects into the open one.
class CProjectImports {
public:
    CProjectImports(QWidget &window, COpenFile &file) : window(window), file(file) {}

    void ImportScenes();
    void ImportTimeLines();

private:
    QString AskProject();
    void ShowImported();

    QWidget &window;
    COpenFile &file;
};
