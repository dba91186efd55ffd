#pragma once

#include <QPointer>
#include <QSplitter>

class CMainActions;
class CToolsWnd;
class QMainWindow;

/// Arranges the main window's panes: the fixtures window, the pages window and the tools panel, side by side or one
/// above the other. A pane that the desk doesn't have takes no room.
class CPaneLayout : public QObject {
    Q_OBJECT

public:
    CPaneLayout(QMainWindow &window, CMainActions &actions);

    /// Null for a pane that isn't there. The main window owns them.
    void SetPanes(QWidget *fixtures, QWidget *pages, CToolsWnd *tools);
    /// By the settings.
    void Apply();
    void StoreSizes() const;

    void OnVnSplitPressed(bool vertical);  // the other arrangement
    void OnLivePanel();                    // only the pages, without a frame
    /// While the live panel is locked, so is all that lies behind it. May ask for the password.
    static bool MayLeaveLivePanel();
    void OnStayOnTop();
    void Maximize();
    void Minimize();

private:
    void Rebuild();
    void ApplyLivePanel();
    void ApplySkin();
    void SetWindowFlag(Qt::WindowType flag, bool on);
    void RaiseDialogs();

    QMainWindow &window;
    CMainActions &actions;
    QPointer<QWidget> fixtures, pages;
    QPointer<CToolsWnd> tools;
    QPointer<QSplitter> outer, inner;
};
