#pragma once

#include <QString>

class ShowContent;
class QWidget;

/// The patch as a list for the rigging crew.
class CPatchExport {
public:
    explicit CPatchExport(QWidget &window) : window(window) {}

    void PrintPatch();
    void ExportPatchText();
    void ExportPatchCsv();

    static QString ToText(const ShowContent &show);
    static QString ToCsv(const ShowContent &show);

private:
    QWidget &window;
};
