/*
 * Keeps the zone bar, the title and the scrolling list of scenes on one current zone. A press on
 * the bar or a call from outside goes through SelectArea, and a change of the board's tiles goes
 * straight to Refresh. Refresh hands zone and look to the three widgets, and areaChanged tells the
 * owner which zone is current.
 */
#include "sorvane/pages/scenes/scenes_tab.h"

#include "sorvane/pages/controls/basic_controls.h"
#include "sorvane/pages/controls/layouts.h"
#include "sorvane/pages/controls/zone_bar.h"
#include "sorvane/pages/scenes/scene_list.h"

namespace sorvane {

CScenesTab::CScenesTab(CRemote &remote, QWidget *parent)
    : QWidget(parent),
      remote(remote),
      zoneBar(new CZoneBar(remote.store, remote.session, this)),
      title(new CPageTitle(this)),
      list(new CSceneList(remote.scenes, remote.store, remote.session, this)),
      scrollArea(new CScrollParent(list, this)) {
    setLayout(Column({zoneBar, title, {scrollArea, 1}}));
    connect(zoneBar, &CZoneBar::zonePressed, this, &CScenesTab::SelectArea);
    connect(zoneBar, &CZoneBar::editArea, this, &CScenesTab::editArea);
    connect(list, &CSceneList::editButton, this, &CScenesTab::editButton);
    connect(&remote.scenes, &CSceneBoard::tilesChanged, this, &CScenesTab::Refresh);
    Refresh();
}

void CScenesTab::SelectArea(int zone) {
    if (remote.store.mergeAreas || zone >= remote.scenes.ZoneCount()) {
        return;
    }
    // Choosing the current zone again skips Refresh, so the list keeps its scroll position, but
    // the signal is still sent.
    if (std::exchange(currentArea, zone) != zone) {
        Refresh();
    }
    emit areaChanged(zone);
}

void CScenesTab::Refresh() {
    // The board may now have fewer zones: with zone 5 current and 4 left, the page falls back to
    // zone 0 and reports it.
    if (currentArea >= remote.scenes.ZoneCount()) {
        currentArea = 0;
        emit areaChanged(currentArea);
    }
    const CDataStore &store = remote.store;
    const ZoneCustom look = store.GetZone(currentArea);
    // Merged zones leave nothing to choose from, so the bar gets no zones and a title instead.
    store.mergeAreas ? zoneBar->ShowZones(0, -1) : zoneBar->ShowZones(remote.scenes.ZoneCount(), currentArea);
    zoneBar->SetTitle(store.mergeAreas ? tr("Scenes") : QString());
    title->SetText(!store.mergeAreas && store.Applies(look) ? look.name : QString());
    list->SetCurrentArea(currentArea);
    scrollArea->ScrollToTop();
}

}  // namespace sorvane
