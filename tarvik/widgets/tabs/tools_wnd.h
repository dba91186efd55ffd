#pragma once

#include <QWidget>

#include "tarvik/widgets/tabs/v_tabs_wnd.h"

class CVNScrollArea;
class QPushButton;

/// The panel of the desk's tools: tabs choose which one it shows. Its owner answers their signals.
class CToolsWnd : public QWidget {
    Q_OBJECT

public:
    explicit CToolsWnd(QWidget *parent = nullptr);

    /// Returns the tool that was shown before; it then has no parent.
    QWidget *SetContent(QWidget *tool, Qt::Alignment alignment, Qt::ScrollBarPolicy horizontalBar);
    QWidget *TakeContent();

    CVTabsWnd *tabs;
    QPushButton *button;  ///< below the tabs, for the tool that is shown

private:
    CVNScrollArea *content;
};
