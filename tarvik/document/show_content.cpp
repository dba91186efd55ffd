#include "tarvik/document/show_content.h"

#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

ShowContent::ShowContent(int universeCount)
    : universeUsed(size_t(universeCount)),
      channelRecordTable(size_t(universeCount)),
      addressFixtures(size_t(universeCount)),
      addressChannels(size_t(universeCount)) {
    effectsTriggerSet.Init(false, false, true, false);
    saAreaBounds.fill(-1);
}

ShowContent::~ShowContent() {
    // What plays and what is edited goes before the pages that it belongs to, and scenes before their fixtures.
    runningEffectScenes.Clear();
    effectScenes.Clear();
    copiedSteps.reset();
    recordScene.reset();
    pages.Clear();
}
