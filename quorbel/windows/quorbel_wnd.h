#pragma once

#include <QWidget>

class CConnectWnd;
class CLiveSettings;
class CLiveState;
class CPanelLink;
class QScrollArea;
class QTabWidget;

/// The panel: the scenes of each area above the programmes, and the live tools beside them.
class CQuorbelWnd : public QWidget {
public:
    CQuorbelWnd(CPanelLink &link, CLiveState &state, const CLiveSettings &settings, QWidget *parent);

    CConnectWnd *const connection;

private:
    QLayout *NewToolColumn();
    /// Shows the areas that the desk has; tabs only for more than one.
    void RebuildAreas();

    CLiveState &state;
    QTabWidget *tabs;
    QScrollArea *programs;
};
