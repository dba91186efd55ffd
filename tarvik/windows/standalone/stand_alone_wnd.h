#pragma once

#include <QWidget>

class CSaSession;

/// Lays out the desk's stand-alone windows: the interfaces and the two tables of scenes at the left, the settings of
/// the current interface and scene at the right, the calendar below. The compact form shows only what the smallest
/// interfaces need.
class CStandAloneWnd : public QWidget {
public:
    explicit CStandAloneWnd(CSaSession &session);

private:
    QWidget *BuildLists();
    QWidget *BuildToolBar();
    QLayout *BuildFullColumn();
    QLayout *BuildCompactColumn();
    QWidget *BuildWriteBar();
    void EditDimmerChannels();

    CSaSession &session;
};
