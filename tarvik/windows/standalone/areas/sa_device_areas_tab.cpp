/*
 * Shows the areas of the show as a bar without gaps and opens the dialog that changes them. The
 * bar is filled from the host through the session, and an accepted edit goes straight into the
 * bounds of the show.
 */
#include "tarvik/windows/standalone/areas/sa_device_areas_tab.h"

#include <QContextMenuEvent>

#include "common/widgets/popup_menu.h"
#include "common/windows/standalone/sa_form.h"
#include "common/windows/standalone/sa_session.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/windows/standalone/areas/sa_areas_dlg.h"

CSaDeviceAreasTab::CSaDeviceAreasTab(CSaSession &shown) : CSaAreasCtrl(0), session(shown) {
    session.Follow(this, [this] { SetEnds(session.host.AreaEnds()); });
}

void CSaDeviceAreasTab::mouseDoubleClickEvent(QMouseEvent *) {
    Edit();
}

void CSaDeviceAreasTab::contextMenuEvent(QContextMenuEvent *event) {
    QMenu *menu = NewPopupMenu(this);
    menu->addAction(CSkinManager::Picture(Icon32::Edit), Translate(Text::Edit), this, &CSaDeviceAreasTab::Edit);
    PopUpBeside(*menu, event->globalPos());
}

void CSaDeviceAreasTab::Edit() {
    const QList<DeviceRef> &devices = session.devices.List();
    // One open interface with areas is enough to leave out the warning in the dialog.
    const bool hasUse =
        std::any_of(devices.begin(), devices.end(), [](const auto &it) { return it->IsOpen() && it->hasAreas; });
    CSaAreasDlg dialog(ends, !hasUse, this);
    if (SaForm::Run(dialog)) {
        // The dialog keeps the number of ends, so just as many bounds are overwritten and those
        // behind them stay.
        std::copy(dialog.Ends().begin(), dialog.Ends().end(), GetShow()->Content().saAreaBounds.begin());
        session.SetModified();
    }
}
