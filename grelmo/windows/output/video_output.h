#pragma once

#include <QWidget>

struct VideoOutputParams;

/// A window that shows one matrix, or all on one canvas, for a screen or a video wall. It has no parent, so that the
/// picture stays when the main window is minimised. How it is shown is kept in the settings.
class CVideoOutput : public QWidget {
    Q_OBJECT

public:
    /// A number that is no matrix means all of them, also when more are added later.
    explicit CVideoOutput(int number);
    /// As it is called in the menu, too.
    static QString Title(int number);

    /// With Control held it forgets its settings first.
    void ShowOutput();
    void StoreGeometry();
    /// In each tick.
    void Refresh();
    /// Lets boxes come before it while it lies over this part of the screen.
    void StepAside(const QRect &area);
    void StepBack();

signals:
    void closed();

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    VideoOutputParams &Params() const;
    QImage Picture() const;
    void ApplyParams();
    QSize FramedSize() const;
    /// One that is to fill a screen stays a window while that is missing.
    void ShowInPlace();
    void FollowScreens();
    void SetPlace(const QRect &place);
    void Switch(bool VideoOutputParams::*flag);
    void Maximize();
    void ShowMenu(const QPoint &globalPos);

    const int number;
    const bool showsAll;
    QPoint grip;  // from the window's corner to the pointer
    bool isAside = false;
    QSize pictureSize;  // as it was painted last
};
