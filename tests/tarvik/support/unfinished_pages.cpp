/*
 * Weak bodies for CPage that do just enough to hold scenes and find entries. AddScene fills the
 * page's own list, AddEntry registers a running scene with both the page and the show, and
 * FindEntry looks it up again. Starting, stopping and toggling return false and change nothing, so
 * no scene plays through them.
 */
#include "tarvik/model/page.h"

#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"

// Stand-ins for functions that have no body yet, so that the test programs link. A real body takes their place by
// itself; then this file goes.

#define STAND_IN __attribute__((weak))

class CSceneMixer {};

STAND_IN CPage::CPage(const QString &name) : name(name) {}
STAND_IN CPage::~CPage() {}
STAND_IN CScene &CPage::AddScene(const QString &sceneName, bool) {
    return *scenes.Append(std::make_unique<CScene>(sceneName));
}
STAND_IN CTriggerButtonData &CPage::AddTriggerButton(const QString &) {
    // A reference must be returned and there is no neutral one, so a call ends the program.
    qFatal("CPage::AddTriggerButton has no body yet");
}
STAND_IN std::unique_ptr<CScene> CPage::ReplaceScene(CScene &, std::unique_ptr<CScene>) {
    return nullptr;
}
STAND_IN void CPage::RemoveSceneLinks(const CScene &, bool) {}
STAND_IN void CPage::RemoveTriggerButton(CTriggerButtonData &) {}
STAND_IN void CPage::UpdateStepFixtures(const QVector<CFixture *> &, bool) {}
STAND_IN void CPage::AdoptChannelRecords(const QVector<CFixture *> &) {}
STAND_IN bool CPage::UsesNoFixtureOf(const QVector<CFixture *> &) const {
    return true;
}
STAND_IN void CPage::CheckFixtureOverlaps(int, QString &) const {}
STAND_IN bool CPage::StartScene(CScene *, StartFlags, int, int) {
    return false;
}
STAND_IN bool CPage::StopScene(CScene &, StopFlags) {
    return false;
}
STAND_IN bool CPage::ToggleScene(CScene &, bool, bool, bool) {
    return false;
}
STAND_IN void CPage::ReleaseScenes() {}
STAND_IN void CPage::ReleaseOtherScenes(const CTriggerButtonData &) {}
STAND_IN CPageScene *CPage::FindEntry(const CScene *scene) const {
    // Scenes are compared by address; a copy with equal content is not found.
    for (const auto &entry : runningEntries)
        if (entry->scene == scene)
            return entry.get();
    return nullptr;
}
STAND_IN bool CPage::FinishTick() {
    return false;
}
STAND_IN void CPage::AdvanceScene(CPageScene &, int) {}
STAND_IN void CPage::RefreshSceneLevels(CScene &) {}
STAND_IN CPageScene &CPage::AddEntry(CScene &scene) {
    auto entry = std::make_unique<CPageScene>(*this, scene);
    // The page owns the entry and the show keeps a bare pointer, taken before the move empties
    // `entry`. GetShow() must already give a show here.
    GetShow()->Content().playingEntries.append(entry.get());
    return *runningEntries.Append(std::move(entry));
}
