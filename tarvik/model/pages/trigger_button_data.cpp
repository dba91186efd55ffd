/*
 * Sets up a command button and tells from its scene links whether others still run.
 */
#include "tarvik/model/pages/trigger_button_data.h"

#include <algorithm>

#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/scenes/scene.h"

CTriggerButtonData::CTriggerButtonData(const QString &name) : name(name) {
    button.color = GetDesk().state.newColors.button;
    triggers.Init(false, false, true, false);
    triggers.timeTrigger = &timeTrigger;
}

bool CTriggerButtonData::NoOtherSceneRunning(const CScene *scene) const {
    // An empty list gives false. A scene with beatArmed set counts as running even without an
    // entry on its page.
    return !scenes.empty() && std::none_of(scenes.begin(), scenes.end(), [scene](const SceneLink &link) {
        return link.start && link.target != scene && link.page &&
               (link.target->beatArmed || link.page->FindEntry(link.target));
    });
}
