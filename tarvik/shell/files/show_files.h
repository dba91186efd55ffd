#pragma once

#include <QObject>
#include <functional>

class CDeskWindows;
class CDeviceManager;
class CMainActions;
class CTicker;
class CTriggerFiles;
struct FileReport;

/// Opens, makes and saves the show, keeps its path and the recent files, and asks before changes are lost. What plays
/// goes on while a show is written.
class CShowFiles : public QObject {
    Q_OBJECT

public:
    CShowFiles(QWidget &window, CDeskWindows &windows, CDeviceManager &devices, CMainActions &actions, CTicker &ticker,
               CTriggerFiles &triggers);

    void OnNew();
    void OnOpen();
    void OnSave();
    void OnSaveAs();

    void NewShow();
    void OpenShow(const QString &path);
    /// True when the file is written.
    bool SaveShow();
    /// If the user wants it. It also happens by itself, so that a change is in the file within a minute.
    void AutoSave();
    /// Another start of the program names a show.
    void OpenFromOutside(const QString &path);

    /// False when the user cancelled, or wanted to save and that failed: then go no further.
    bool AskSaveChanges();
    /// Whether nothing holds on to the open show: no editor, no dialog. Says so to the user.
    bool CanReplaceShow();
    /// A show needs more universes than the desk runs: asks whether to close it, so that the next start has them.
    void ReportUniverseChange();

    /// Runs a change of the whole show, which may take a while: no tick looks at it, and the user reads the message.
    /// Afterwards all windows show it anew.
    void ChangeShow(const QString &message, const std::function<void()> &change);

signals:
    void showOpened();   // from a file
    void showChanged();  // another one is open, or the patch changed

private:
    void Tell(bool isError, const QString &text);
    void SetShowFile(const QString &path);
    bool Save(const QString &path, bool isAutomatic);
    void OnSaved(const QString &path, const FileReport &report);
    bool WaitForFile();
    void AddRecentFile(const QString &path);
    void FillRecentFiles();
    void OpenRecentFile(const QString &path);

    QWidget &window;
    CDeskWindows &windows;
    CDeviceManager &devices;
    CMainActions &actions;
    CTicker &ticker;
    CTriggerFiles &triggers;

    QString shownName;  // of the file, or the one that a new show would get
    int newShows = 0;
    bool autoSaveFailed = false;  // the user was told, or gave no name: it doesn't try again with this show
    QString refusedPath;          // of a show that needs more universes; the next start opens it
};
