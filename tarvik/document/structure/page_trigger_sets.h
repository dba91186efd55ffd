#pragma once

#include "tarvik/document/show_content.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/pages/page.h"

/// Calls use(set) for all triggers on the pages: of tabs, scenes, effects and trigger buttons.
template <class Use>
void ForEachPageTrigger(const ShowContent &content, Use use) {
    const auto visitScene = [&use](CScene &scene) {
        for (CTriggerSet &set : scene.triggers) {
            use(set);
        }
    };
    for (const auto &page : content.pages) {
        use(page->triggers);
        for (const auto &scene : page->scenes) {
            visitScene(*scene);
        }
        for (const auto &button : page->buttons) {
            use(button->triggers);
        }
    }
    for (const auto &scene : content.effectScenes) {
        visitScene(*scene);
        use(scene->levelTriggers);
    }
}
