#pragma once

#include <QWidget>

class CTransportBar;
class QTableView;
class QToolBar;
struct TimeLineParts;

/// The list of what was recorded onto a time line, with the buttons that a recording needs. A click on an event moves
/// the cursor there.
class CTimeEventWnd : public QWidget {
    Q_OBJECT

public:
    CTimeEventWnd(TimeLineParts &parts, CTransportBar &transportBar, QWidget *parent = nullptr);

    /// A start takes its block with it; without its end a block has its natural length again.
    void RemoveEvent();
    /// It then has a button that closes it.
    void SetFloating(bool floating);
    void Retranslate();

signals:
    void eventPicked();
    /// The user wants it to float, or to dock again.
    void dockToggled();
    void closeWanted();

private:
    void MakeTable();

    TimeLineParts &parts;
    QToolBar *toolBar;
    QTableView *table;
    QAction *play, *record, *pause, *remove, *dock, *close;
};
