#pragma once

#include "sorvane/link/remote.h"
#include "sorvane/pages/controls/tool_bar.h"

namespace sorvane {

/// The numbers travel to the peer.
enum Menu { kScenesMenu, kColorsMenu, kChannelsMenu, kPeerMenu, kParamsMenu, kExitMenu };

/// The pages to choose from, along the bottom of the window, and the way out.
class CMenuBar : public CToolBar {
    Q_OBJECT

public:
    CMenuBar(const CRemote &remote, QWidget *parent);

    Menu Current() const { return current; }
    /// Without a signal.
    void SelectFirstVisibleMenu();
    /// After the options or the peer have changed.
    void Refresh();

signals:
    /// Not for the current one. The exit never becomes current.
    void menuChanged(sorvane::Menu menu);
    /// A way out of an editor.
    void currentPressed();

private:
    bool IsVisible(int menu) const;

    const CRemote &remote;
    std::vector<CButton *> buttons;
    Menu current = kScenesMenu;
};

}  // namespace sorvane
