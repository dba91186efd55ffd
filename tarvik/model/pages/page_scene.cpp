/*
 * Ranks scenes by when they start and, for the universes that a scene uses, refreshes the levels
 * from which its fades begin.
 */
#include "tarvik/model/pages/page_scene.h"

#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/scenes/scene.h"

int CPageScene::NextStart() {
    static int last = 0;
    return ++last;
}

CPageScene::CPageScene(CPage &page, CScene &scene)
    : page(&page),
      scene(&scene),
      start(NextStart()),
      from(GetShow()->layers.sceneLevels.size()),
      stepFrom(from.size()),
      seen(scene.fadingIn ? 0 : 1),
      fadesIn(scene.fadingIn) {
    CaptureLevels();
}

void CPageScene::CaptureLevels() {
    const CShow &show = *GetShow();
    SetLevels(show.Content().editScene == scene ? show.layers.sceneEditLevels : show.layers.sceneLevels);
}

// Universes beyond the end of `kept` are skipped. `levels` must reach as far as `kept` does, since
// its own size isn't checked.
void CPageScene::Keep(const Layer &levels, Layer &kept) const {
    for (const int universe : scene->active.Universes()) {
        if (size_t(universe) < kept.size()) {
            kept[size_t(universe)] = levels[size_t(universe)];
        }
    }
}
