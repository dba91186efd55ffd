#pragma once

#include <QObject>
#include <functional>

struct FileReport;
class CMainActions;
class CTickRunner;

/// The commands of the File menu, auto-save, the list of recent projects and the window's title. The show goes on
/// during all of them, but for the moment in which the project is replaced.
class CProjectCommands : public QObject {
public:
    CProjectCommands(QWidget &window, CMainActions &commands, CTickRunner &ticker);

    /// Asks the user for the first matrix of a new project, and returns what adds it to the emptied project; nothing
    /// when he cancels. Without it a new project has the default matrix.
    std::function<std::function<void()>(bool dmxOutput)> askFirstMatrix;
    /// Before the windows hear of it.
    std::function<void()> fileOpened;

    // What the user asks for. Nothing but a save happens under an open editor.
    void New();
    void Open();
    /// After the question about unsaved changes.
    void OpenInPlace(const QString &file);
    void Import();
    /// Appends those of another project.
    void ImportTimeLine();
    // They return while the file is still being written.
    void Save();
    void SaveAs();
    void AutoSave();
    /// Those that put back what they tried out leave a file that still has it.
    void EditorsClosed();

    /// At the start: that file, or a new project when there is none or it can't be opened. The caller tells how it went
    /// once the program runs.
    FileReport OpenFirst(const QString &file);
    /// How a file was read, unless all is well.
    void Tell(const QString &file, const FileReport &report);
    /// False when what would lose the changes must not go on. Afterwards no file is being written.
    bool AskSaveChanges();
    /// Empty until the project was opened or saved.
    QString Path() const { return path; }

private:
    void Replace(const std::function<void()> &change);
    FileReport ReadFile(const QString &file);
    void OpenFile(const QString &file);
    void OpenRecent(const QString &file);
    void ReportUnreadable(const QString &file, const QString &error);
    bool StartSave(const QString &knownPath, bool isAutomatic);
    void OnSaved(const QString &file, const FileReport &report);
    bool WaitForFile();
    void SetPath(const QString &file);
    void FillRecentFiles();

    QWidget &window;
    CMainActions &commands;
    CTickRunner &ticker;
    QString path;
    int newProjects = 0;
    bool wasSaved = false;        // by the last save
    bool autoSaveFailed = false;  // it rests until the user has saved by hand
    bool hasSavedTrial = false;   // the file has what an open editor only tries out
};
