#include "sorvane/pages/menu_bar.h"

namespace sorvane {
namespace {

/// By Menu.
constexpr std::pair<Icon, const char *> kEntries[] = {
    {Icon::Scenes, "Scenes"},     {Icon::Colors, "Colours and commands"},
    {Icon::Channels, "Channels"}, {Icon::TimeLine, "Timeline or device"},
    {Icon::Gear, "Parameters"},   {Icon::Exit, "Exit"},
};

}  // namespace

CMenuBar::CMenuBar(const CRemote &remote, QWidget *parent) : CToolBar(kExitMenu + 1, nullptr, parent), remote(remote) {
    for (const auto &[icon, name] : kEntries) {
        const auto menu = Menu(buttons.size());
        connect(buttons.emplace_back(AddButton(menu, icon, name)), &CButton::pressed, this, [this, menu] {
            if (menu == current) {
                return emit currentPressed();
            }
            current = menu == kExitMenu ? current : menu;
            Refresh();
            emit menuChanged(menu);
        });
    }
    connect(&remote.session, &CSession::connecting, this, &CMenuBar::Refresh);
}

bool CMenuBar::IsVisible(int menu) const {
    return menu >= CDataStore::kHideableMenus || remote.store.menuVisible[size_t(menu)];
}

void CMenuBar::SelectFirstVisibleMenu() {
    current = kScenesMenu;
    while (!IsVisible(current)) {
        current = Menu(current + 1);
    }
    Refresh();
}

void CMenuBar::Refresh() {
    int place = 0;
    for (int menu = 0; menu < kExitMenu; ++menu) {
        CButton *button = buttons[size_t(menu)];
        const Icon icon = menu == kPeerMenu && remote.session.IsDevice() ? Icon::DevicePage : kEntries[menu].first;
        button->SetIcon(menu == current ? Green(icon) : icon);
        button->SetChosen(menu == current);
        button->setVisible(IsVisible(menu));
        if (IsVisible(menu)) {
            MoveButton(button, place++);
        }
    }
}

}  // namespace sorvane
