#pragma once

#include <QWidget>

class CToolBarDragDrop;
class QVBoxLayout;

/// A row of the live commands window: a title bar by which it is dragged or hidden, and below it what the subclass
/// adds.
class CLiveCmdWnd : public QWidget {
    Q_OBJECT

public:
    /// Names the row: below 0 one of these, else the index of a custom channel.
    enum Command { ReleaseRow = -5, LiveButtonsRow, DimmerRow, SpeedRow, ColorRow };

    explicit CLiveCmdWnd(int command, QWidget *parent = nullptr);

    int CommandId() const { return command; }
    void SetCommandId(int id) { command = id; }  ///< a custom channel before this one has gone
    void SetHighlighted(bool on);                ///< another row is dragged over this one
    /// Shows what the show holds now.
    virtual void Refresh() {}

signals:
    void startDrag(int command);
    void minimize(int command);  ///< the user hid the row

protected:
    static constexpr int kNarrowWidth = 100;

    /// The row's layout, which holds the title bar so far. Once, before SetTitle.
    QVBoxLayout &CreateColumn();
    void SetTitle(const QString &title, const QIcon &icon);
    virtual QBrush Ground() const;

    void paintEvent(QPaintEvent *event) override;

private:
    void OnMinimize();

    int command;
    bool highlighted = false;
    CToolBarDragDrop *handle = nullptr;
};
