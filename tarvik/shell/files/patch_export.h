#pragma once

#include <QString>

class QPrinter;
class ShowContent;
class QWidget;

/// The patch as a list for the rigging crew: on paper, as text and for a spreadsheet.
class CPatchExport {
public:
    explicit CPatchExport(QWidget &window) : window(window) {}

    void PrintPatch();
    /// On paper, or into the file that the printer is set to.
    void Print(QPrinter &printer);
    void ExportPatchText();
    void ExportPatchCsv();

    static QString ToText(const ShowContent &show);
    static QString ToCsv(const ShowContent &show);
    static QString ToHtml(const ShowContent &show, const QString &showName);

private:
    void Export(const QString &text, const QString &suffix);
    void Write(const QString &path, const QByteArray &content);

    QWidget &window;
};
