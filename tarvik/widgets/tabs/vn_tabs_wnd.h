#pragma once

#include <QWidget>

#include "tarvik/widgets/tabs/h_tabs_wnd.h"

class CScrollButtons;
class QScrollArea;

/// The tabs at the edge of a pane. They scroll where the pane is too narrow for them.
class CVNTabsWnd : public QWidget {
    Q_OBJECT

public:
    CVNTabsWnd(const QStringList &names, bool bandAtBottom, int lockFeature, QWidget *parent = nullptr);

    void SetTabsVisible(bool visible);

    CHTabsWnd *tabs;

signals:
    /// The user has shown or hidden the tabs.
    void visibleChanged(bool visible);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void UpdateScrollButtons();

    QScrollArea *area;
    CScrollButtons *scrollButtons;
};
