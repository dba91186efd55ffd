/*
 * Weak definitions that let a show link with neutral answers: an empty report, an untouched
 * ShowContent, no playing effect, and a yes for whatever effect and fixture are asked about. An
 * ordinary definition of the same function wins at link time.
 */
#include "tarvik/document/show.h"
#include "tarvik/document/show_file.h"

// See unfinished_pages.cpp.

#define STAND_IN __attribute__((weak))

STAND_IN FileReport ReadShowFile(const QString &, ShowContent &) {
    return {};
}
STAND_IN void WriteShow(CTarvikFile &, CShow &, const std::function<void()> &) {}

STAND_IN CShowImport::CShowImport(CShow &show) : show(show) {}
STAND_IN CShowImport::~CShowImport() {}

STAND_IN void CEffectMarks::ClearFilters() {}
STAND_IN void CControlTriggers::UpdateChannelTriggerFlags() {}
STAND_IN void CEffectBinding::BindEffect(CEffect &) {}
STAND_IN bool CEffectBinding::EffectAppliesToFixture(CEffect &, const CFixture &) const {
    return true;
}
// The effect is taken by value, so it is destroyed here and the scene gets no steps.
STAND_IN void CEffectSteps::ComputeEffect(std::unique_ptr<CEffect>, CScene &, int) {}
STAND_IN bool CEffectPlayback::SwitchEffectScene(CEffectScene &, bool, bool) {
    return false;
}
STAND_IN CEffectScene *CEffectPlayback::FindPlayingEffectScene(const CEffectScene &) const {
    return nullptr;
}

