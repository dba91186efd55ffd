#pragma once

#include <QWidget>

#include "sorvane/link/remote.h"
#include "sorvane/pages/controls/pictures.h"

class QBoxLayout;
class QStackedWidget;

namespace sorvane {

class CButton;
class CChoice;
class CLookPanel;
class CSwitchIconCtrl;
class CToolBar;

/// The frame of the editors: a tool bar with "OK", the switch that lets the look apply, and panels with a button each.
/// An editor is loaded from the store and writes to it at "OK" alone, so leaving it by the menu changes nothing.
class CEditorTab : public QWidget {
    Q_OBJECT

signals:
    /// The edit is stored, or what was edited is gone.
    void finished();

protected:
    CEditorTab(CRemote &remote, QWidget *parent);

    virtual void Store() = 0;
    /// Called when an edit begins.
    void Begin(const QString &title);
    CButton *AddPanel(Icon icon, const QString &name, QWidget *panel);

    CRemote &remote;
    CSwitchIconCtrl *const customSwitch;
    CChoice *const panelChoice;
    CLookPanel *const lookPanel;  ///< for the editor to add

private:
    CToolBar *bar;
    QBoxLayout *head;
    QStackedWidget *panels;
    QString serial;  ///< of the peer when the edit began
};

}  // namespace sorvane
