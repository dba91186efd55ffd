#pragma once

#include <QObject>
#include <QStringList>

class CDeskWindows;
class CDeviceManager;
class CMainActions;
class CTicker;

/// Opens, makes and saves the show, keeps its path and the recent files, and asks before changes are lost.
class CShowFiles : public QObject {
    Q_OBJECT

public:
    CShowFiles(QWidget &window, CDeskWindows &windows, CDeviceManager &devices, CMainActions &actions, CTicker &ticker);

    void OnNew();
    void OnOpen();
    void OnSave();
    void OnSaveAs();

    void NewShow();
    void OpenShow(const QString &path);
    bool SaveShow();
    void AutoSave();
    /// Another start of the program names a show.
    void OpenFromOutside(const QString &path);

    /// False when the user wanted to save and that failed or was cancelled: then go no further.
    bool AskSaveChanges();
    /// Whether nothing holds on to the open show: no editor, no dialog. Says so to the user.
    bool CanReplaceShow();
    void SetShowFile(const QString &path);
    /// A show needs more universes than the desk runs: tells the user and closes.
    void ReportUniverseChange();

signals:
    void showChanged();  // another one is open, or the patch changed

private:
    void Replace(const QString &path);  // empty for a new show
    void AddRecentFile(const QString &path);
    void FillRecentFiles();

    QWidget &window;
    CDeskWindows &windows;
    CDeviceManager &devices;
    CMainActions &actions;
    CTicker &ticker;
    int newShows = 0;
};
