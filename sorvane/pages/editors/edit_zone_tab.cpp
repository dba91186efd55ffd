/*
 * Edits either a zone, with its look and the visibility of its scenes, or a page of custom faders,
 * which has a name and an icon but no picture. isZone tells the two apart from loading to storing.
 * Storing a zone writes its look first and then its buttons, under the keys they have by then.
 */
#include "sorvane/pages/editors/edit_zone_tab.h"

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/choice.h"
#include "sorvane/pages/editors/look_panel.h"
#include "sorvane/pages/editors/scenes_list.h"

namespace sorvane {

// AddPanel can run in the initialiser list because the base class is complete by then, and scenes
// is declared ahead of panelButtons, so it exists when its scroll panel is made.
CEditZoneTab::CEditZoneTab(CRemote &remote, QWidget *parent)
    : CEditorTab(remote, parent),
      scenes(new CScenesList(this)),
      panelButtons{AddPanel(Icon::Camera, tr("Name and picture"), lookPanel),
                   AddPanel(Icon::TickedBox, tr("Shown scenes"), new CScrollParent(scenes, this))} {}

bool CEditZoneTab::LoadZone(int zone) {
    if (!remote.store.CanEditZones()) {
        return false;
    }
    Load(zone, true, remote.store.GetZone(zone));
    scenes->SetArea(zone, remote.scenes.Tiles());
    Begin(tr("Edit zone %1").arg(zone + 1));
    return true;
}

bool CEditZoneTab::LoadChannelPage(int page) {
    if (!remote.store.CanEditScenes()) {
        return false;
    }
    Load(page, false, remote.store.GetChannelPage(page));
    // The panel buttons are hidden for a page, so the user couldn't get back from the scenes panel
    // if it was left open.
    panelChoice->Choose(0);
    Begin(tr("Edit page %1").arg(page + 1));
    return true;
}

void CEditZoneTab::Load(int newNumber, bool asZone, const ZoneCustom &look) {
    number = newNumber;
    isZone = asZone;
    customSwitch->SetState(look.custom);
    lookPanel->Load(look.name, look.icon, isZone ? std::optional(look.picture) : std::nullopt);
    for (CButton *button : panelButtons) {
        button->setVisible(isZone);
    }
}

QVariantList CEditZoneTab::Held() const {
    QVariantList held{lookPanel->Held(), customSwitch->State()};
    for (const SceneTile &row : scenes->Rows()) {
        held << row.look.visible;
    }
    return held;
}

bool CEditZoneTab::IsThere() const {
    const QHash<ButtonKey, ButtonCustom> present = PresentButtons();
    const auto isPresent = [&present](const SceneTile &row) { return present.contains(row.Key()); };
    // One row without a present button is enough to make this false, since storing a zone looks up
    // each row there.
    return CEditorTab::IsThere() && std::all_of(scenes->Rows().begin(), scenes->Rows().end(), isPresent);
}

void CEditZoneTab::Store() {
    CDataStore &store = remote.store;
    const ZoneCustom look{lookPanel->ChosenIcon(), lookPanel->Name(), lookPanel->PicturePath(), customSwitch->State()};
    if (!isZone) {
        return store.SetChannelPage(number, look);
    }
    // Read before SetZone replaces the stored look, or the loss could no longer be seen.
    const bool losesLook = store.GetZone(number).custom && !look.custom;
    store.SetZone(number, look);
    const QHash<ButtonKey, ButtonCustom> present = PresentButtons();
    for (const SceneTile &row : scenes->Rows()) {
        ButtonCustom button = store.StoredButton(present[row.Key()].key, present[row.Key()].scene);
        button.visible = row.look.visible;
        // A zone takes the looks of its buttons along when it loses its own. It gives them none: a button would keep
        // today's name for whatever takes its place.
        button.custom = button.custom && !losesLook;
        store.SetButton(button);
    }
}

}  // namespace sorvane
