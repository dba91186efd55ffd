#pragma once

#include <QWidget>

#include "tarvik/windows/desk_window.h"

class CCustomChannelWnd;
class CLiveCmdWnd;
class CMiniCmdList;
class QHBoxLayout;
class QScrollArea;

/// The tool that acts on all that plays: a strip of rows for colour, speed, dimmer, live buttons, releases and the
/// show's custom channels. The user moves and minimises them, and the show keeps where they are. In a pane that is too
/// narrow for the strip and high enough, its end continues below.
class CLiveCommandsWnd : public QWidget, public CDeskWindow {
    Q_OBJECT

public:
    explicit CLiveCommandsWnd(QWidget *parent = nullptr);

    /// Null for an id that no row has.
    CLiveCmdWnd *CommandById(int id) const;
    /// Behind the row at the point, or to the end where none is.
    void MoveCommand(int id, const QPoint &point);

    void ShowClosing() override;
    void ShowLoaded() override;
    void TimerTick(int elapsedMs) override;
    void FireTrigger(const TriggerEvent &event) override;
    void LiveValuesChanged() override;
    void CommandsReleased() override;
    void OptionsChanged() override { LiveValuesChanged(); }
    void LanguageChanged() override { Arrange(); }

protected:
    bool event(QEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;
    void dragEnterEvent(QDragEnterEvent *event) override;
    void dragMoveEvent(QDragMoveEvent *event) override;
    void dragLeaveEvent(QDragLeaveEvent *event) override;
    void dropEvent(QDropEvent *event) override;

private:
    /// The fixed ones and then the custom ones: the order of their positions in the show.
    QVector<CLiveCmdWnd *> AllRows() const;
    CLiveCmdWnd *CommandAt(const QPoint &point) const;
    void Adopt(CLiveCmdWnd &row);
    CCustomChannelWnd *AddCustomRow();
    void Arrange();
    /// The pane's room decides how many rows stand in the upper line.
    int RowsAbove() const;
    void BreakStrip();
    /// After the user has changed the strip.
    void Rearranged();
    void StartDragging(int id);
    void Highlight(const CLiveCmdWnd *target);

    void AddCustomChannel();
    void EditCustomChannel(CCustomChannelWnd &row);
    void RemoveCustomChannel(CCustomChannelWnd &row);

    QVector<CLiveCmdWnd *> fixedRows;
    QVector<CCustomChannelWnd *> customRows;  // as the show's channels
    QVector<CLiveCmdWnd *> strip;             // those that aren't minimised, from the left
    QHBoxLayout *upperLine, *lowerLine;
    QWidget *addChannel;
    CMiniCmdList *minimised;
    QScrollArea *minimisedArea;
};
