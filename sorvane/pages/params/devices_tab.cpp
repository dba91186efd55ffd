#include "sorvane/pages/params/devices_tab.h"

#include "sorvane/pages/controls/button.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"
#include "sorvane/pages/params/server_list.h"
#include "sorvane/pages/params/status_label.h"

namespace sorvane {

CDevicesTab::CDevicesTab(CRemote &remote, QWidget *parent) : QWidget(parent) {
    const auto newButton = [this, &remote](Icon icon, Icon grey, const QString &name, SpKind request) {
        auto *button = new CButton(icon, OfWidth(0.1), name, this);
        connect(button, &CButton::pressed, this, [=, &remote] {
            button->Flash(Green(icon));
            if (!remote.discovery.Peers().isEmpty()) {
                emit requested(request);
            }
        });
        const auto show = [=, &remote] { button->SetIcon(remote.store.internet ? icon : grey); };
        connect(&remote.discovery, &CDiscovery::peersChanged, button, show);
        show();
        return button;
    };
    QLayout *foot =
        Row({newButton(Icon::Add, Icon::AddGrey, tr("Add the serial to the account"), SpKind::AddSerial),
             newButton(Icon::Remove, Icon::RemoveGrey, tr("Remove the serial from the account"), SpKind::RemoveSerial),
             {new CStatusLabel(remote, this), 1}},
            Margin());
    setLayout(Column({{new CScrollParent(new CServerList(remote, this), this), 1}, foot}, Margin()));
}

}  // namespace sorvane
