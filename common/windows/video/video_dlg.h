#pragma once

#include <QDialog>
#include <QTimer>

class CVideoPlayer;
class QComboBox;
class QToolBar;
class TimeLineHost;
class TimeLineLook;

/// The window in which a time line shows its videos: framed, with a small tool bar, or filling a screen. Its place and
/// whether it stays on top are kept with the document. It has no parent, so that the audience's picture stays when the
/// main window is minimised.
class CVideoDlg : public QDialog {
    Q_OBJECT

public:
    CVideoDlg(TimeLineHost &host, const TimeLineLook &look);

    CVideoPlayer &Player() const { return *player; }

    /// Shows the window as the document has it.
    void ApplyMaximized();
    void StoreGeometry();
    /// Lets boxes of the main window come before it, if it is in their way.
    void SuspendOnTop();
    void ResumeOnTop();

    // Without signals.
    void SetSound(bool on);
    void SetDisplay(int mode);

signals:
    void closed();
    void soundChanged(bool on);
    void displayChanged(int mode);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void keyReleaseEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    void Retranslate();
    void OnTop();
    void OnMaximize();
    void ShowMenu(const QPoint &point);
    void SetOnTop(bool on);
    bool IsOnTop() const;
    QRect FirstPlace() const;
    /// One that is to fill a screen stays a window while that is missing.
    void ShowInPlace();
    bool CoversProgram() const;
    bool MayBeOnTop() const;
    /// A window manager that is busy with the same change may put the picture elsewhere later: it looks again and
    /// again.
    void FollowScreens();

    TimeLineHost &host;
    const TimeLineLook &look;
    CVideoPlayer *player;
    QToolBar *toolBar;
    QComboBox *displayBox;
    QAction *onTopAction, *soundAction, *maximizeAction;
    bool lowered = false;
    QTimer check;
    int looksLeft = 0;  // after the last change of screens
};
