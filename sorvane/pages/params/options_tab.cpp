#include "sorvane/pages/params/options_tab.h"

#include "common/base/password.h"
#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/look.h"

namespace sorvane {

COptionsTab::COptionsTab(CRemote &link, QWidget *parent)
    : QWidget(parent),
      remote(link),
      password(new CZuLineEdit(tr("Lock password"), 16, this)),
      lockSwitch(new CSwitchIconCtrl(ControlSize(), tr("Lock"), this)),
      switches(NewSwitches()) {
    password->setEchoMode(QLineEdit::PasswordEchoOnEdit);
    QLayout *lockRow =
        Row({new CIconLabel(Icon::Lock, ControlSize(), this), {password, 1}, lockSwitch}, Margin() * 2 / 3);
    setLayout(Column({lockRow, switches, kStretch}, 2 * Margin()));
    connect(lockSwitch, &CSwitchCtrl::stateChanged, this, &COptionsTab::OnPwdStateChanged);
    ApplyLock();
}

CSwitchIconCtrl *COptionsTab::NewSwitch(Icon icon, const QString &name, bool &flag) {
    auto *control = new CSwitchIconCtrl(OfWidth(0.1), icon, name, this);
    control->SetState(flag);
    connect(control, &CSwitchCtrl::stateChanged, this, [this, &flag](bool on) {
        flag = on;
        remote.scenes.ApplyCustom();
        emit menusChanged();
    });
    return control;
}

QWidget *COptionsTab::NewSwitches() {
    CDataStore &store = remote.store;
    CSwitchIconCtrl *scenes = NewSwitch(Icon::Scenes, tr("Scenes page"), store.menuVisible[0]);
    CSwitchIconCtrl *colors = NewSwitch(Icon::Colors, tr("Colour page"), store.menuVisible[1]);
    CSwitchIconCtrl *channels = NewSwitch(Icon::Channels, tr("Channels page"), store.menuVisible[2]);
    CSwitchIconCtrl *timeLine = NewSwitch(Icon::TimeLine, tr("Timeline or device page"), store.menuVisible[3]);
    CSwitchIconCtrl *rows = NewSwitch(Icon::List, tr("One scene in a row"), store.buttonSize);
    CSwitchIconCtrl *merge = NewSwitch(Icon::Merge, tr("All zones together"), store.mergeAreas);
    CSwitchIconCtrl *custom = NewSwitch(Icon::Edit, tr("Custom looks"), store.customScenes);
    connect(&remote.session, &CSession::connecting, this,
            [this, timeLine] { timeLine->ShowIcon(remote.session.IsDevice() ? Icon::DevicePage : Icon::TimeLine); });
    const auto pair = [](CSwitchIconCtrl *left, CSwitchIconCtrl *right) {
        return Row({{left->Captioned(), 1}, {right->Captioned(), 1}}, Margin());
    };
    return Panel(Column({pair(scenes, colors), pair(channels, timeLine), pair(rows, merge), custom->Captioned()},
                        Margin() * 3 / 2),
                 this);
}

void COptionsTab::OnPwdStateChanged(bool on) {
    CDataStore &store = remote.store;
    store.isLocked = on || !MatchesPassword(password->text(), store.lockPassword);
    if (on) {
        store.lockPassword = ProtectPassword(password->text());
    } else if (!store.isLocked) {
        store.lockPassword = password->text();
    }
    ApplyLock();
}

void COptionsTab::ApplyLock() {
    const CDataStore &store = remote.store;
    lockSwitch->SetState(store.isLocked);
    switches->setVisible(!store.isLocked);
    password->clearFocus();  // which hides what was typed
    password->setText(store.isLocked ? QString() : store.lockPassword);
}

}  // namespace sorvane
