#pragma once

#include <QPointer>

#include "common/windows/shell/main_window_face.h"
#include "grelmo/windows/mapper_window.h"
#include "grelmo/windows/time_line_face.h"

class CMatrixView;
class QWidget;

/// The commands that add, patch and remove matrices. Each asks the user what it needs, and refuses under an open
/// editor.
class MatrixCommands {
public:
    virtual ~MatrixCommands() = default;
    virtual void AddMatrix() = 0;
    virtual void EditMatrix(int index) = 0;
    virtual void RemoveMatrix(int index) = 0;
};

/// The main window, as the windows in it see it.
class CMainWnd : public CMainWindowFace {
public:
    /// Null where there are none: then don't offer them.
    virtual MatrixCommands *Matrices() { return nullptr; }
    CMapperWindows &Windows() { return windows; }

    /// After every change of the project.
    void SetModified();
    /// Off while an editor holds parts of the project: it can't be replaced, and its matrices stay. Counts.
    virtual void EnableFileActions(bool /*on*/) {}
    virtual bool IsEditorOpen() const { return false; }

    virtual void ShowOptions() {}
    virtual void StartManual() {}

    /// Counts while that BpmMode is the chosen source of beats.
    void Beat(int source) { windows.ForEach(&CMapperWindow::ExternalBeat, source); }
    /// To the remote controls.
    void SendTimeLineState(const SpTimeLine &state) { windows.ForEach(&CMapperWindow::TimeLineState, state); }
    bool IsTimeLinePlaying() const { return timeLine && timeLine->IsPlaying(); }

    TimeLineFace *timeLine = nullptr;  // not owned; null while there is none
    QPointer<CMatrixView> matrixView;  // likewise

    /// While a CBusyGuard lives.
    bool IsBusy() const { return busyCount > 0; }

private:
    friend class CBusyGuard;

    CMapperWindows windows;
    int busyCount = 0;
};

using CPublishedMainWnd = CPublishedWindow<CMainWnd>;

inline CMainWnd &GetMainWnd() {
    return CPublishedMainWnd::Current();
}

/// As long as one lives nothing plays and no trigger fires; the levels go out as they stand in the project's store. For
/// patch dialogs, the set-up of an editor and the moment in which a project is replaced, never for a save or a file
/// dialog. May be nested.
class CBusyGuard {
public:
    CBusyGuard() { window.busyCount++; }
    ~CBusyGuard() { window.busyCount--; }
    Q_DISABLE_COPY(CBusyGuard)

private:
    CMainWnd &window = GetMainWnd();
};
