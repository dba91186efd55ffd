#pragma once

#include <QWidget>

class CToolBarDragDrop;
class QIcon;

/// A row of the live commands window: a title bar by which it is dragged or hidden, and below it what the subclass
/// adds.
class CLiveCmdWnd : public QWidget {
    Q_OBJECT

public:
    /// Names the row: below 0 one of these, else the index of a custom channel.
    enum Command { ReleaseRow = -5, LiveButtonsRow, DimmerRow, SpeedRow, ColorRow };

    explicit CLiveCmdWnd(int command, QWidget *parent = nullptr);

    int CommandId() const { return command; }
    void SetHighlighted(bool on);  ///< another row is dragged over this one

signals:
    void startDrag(int command);
    void minimize(int command);  ///< the user hid the row

protected:
    /// The caller puts it into its layout.
    QWidget *CreateTitleBar(const QString &title, const QIcon &icon);

    void paintEvent(QPaintEvent *event) override;

private:
    void OnMinimize();

    const int command;
    bool highlighted = false;
};
