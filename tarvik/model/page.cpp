/*
 * Builds a page with a scene mixer of its own and finds the running entry of a scene by its
 * address, null when the scene isn't among them.
 */
#include "tarvik/model/page.h"

#include <algorithm>

#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/scene_mixer.h"

CPage::CPage(const QString &name) : name(name), mixer(std::make_unique<CSceneMixer>()) {
    triggers.Init(false, false, false, false);
}

CPage::~CPage() = default;

CPageScene *CPage::FindEntry(const CScene *scene) const {
    const auto found = std::find_if(runningEntries.begin(), runningEntries.end(),
                                    [scene](const auto &entry) { return entry->scene == scene; });
    return found == runningEntries.end() ? nullptr : found->get();
}
