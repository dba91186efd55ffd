#pragma once

#include <QWidget>

class CConnectWnd;
class CLiveSettings;
class CLiveState;
class CPanelLink;
class QBoxLayout;
class QLabel;
class QScrollArea;
class QTabWidget;

/// The panel: the scenes of each area above the programmes, and the live tools beside them.
class CQuorbelWnd : public QWidget {
public:
    /// On a low screen the connection leaves its place beside the buttons to the faders, and stands below them; on a
    /// very low one the colour wheel is smaller.
    CQuorbelWnd(CPanelLink &link, CLiveState &state, const CLiveSettings &settings, int availableHeight,
                QWidget *parent);

    CConnectWnd *const connection;

private:
    QBoxLayout *NewToolColumn(bool isSmall);
    /// Shows the areas that the desk has; tabs only for more than one.
    void RebuildAreas();
    /// In the place of the buttons, for as long as there are none.
    void ShowHint();

    const CPanelLink &link;
    CLiveState &state;
    QLabel *hint;
    QTabWidget *tabs;
    QScrollArea *programs;
};
