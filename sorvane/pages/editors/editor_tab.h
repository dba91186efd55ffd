#pragma once

#include <QVariant>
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
/// An editor is loaded from the store and writes to it at "OK" alone. Who leaves it by the menu is asked before changes
/// are lost.
class CEditorTab : public QWidget {
    Q_OBJECT

public:
    bool IsChanged() const { return Held() != loaded; }
    /// As "OK" does: in the show that was edited, whichever is played by now.
    void Keep();

signals:
    /// The edit is stored.
    void finished();

protected:
    CEditorTab(CRemote &remote, QWidget *parent);

    /// Whether what is edited is played: another peer, or another show, may have come meanwhile.
    virtual bool IsThere() const { return serial == remote.store.PlayedSerial(); }
    virtual void Store() = 0;
    /// All that the user can change, to compare.
    virtual QVariantList Held() const = 0;
    /// Called when an edit begins, with all controls loaded.
    void Begin(const QString &title);
    /// The buttons of the show that is edited, as they are now.
    QHash<ButtonKey, ButtonCustom> PresentButtons() const { return remote.store.ButtonsSince(buttons); }
    CButton *AddPanel(Icon icon, const QString &name, QWidget *panel);

    CRemote &remote;
    CSwitchIconCtrl *const customSwitch;
    CChoice *const panelChoice;
    CLookPanel *const lookPanel;  ///< for the editor to add

private:
    void FollowShow();

    CToolBar *bar;
    QBoxLayout *head;
    QStackedWidget *panels;
    QString serial;                 ///< of the peer when the edit began
    QVector<ButtonCustom> buttons;  ///< of the show that is edited
    QVariantList loaded;
};

}  // namespace sorvane
