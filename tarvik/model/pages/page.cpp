/*
 * Keeps the scenes and command buttons of a page: adds, finds, names, places and removes them.
 * Scenes point to their jump targets in memory, while the saved form is a position in the list,
 * and two methods translate between them. Whatever is removed first loses the links to it, then
 * its running state, and last its place in the owning list, so that no pointer outlives it there.
 */
#include "tarvik/model/pages/page.h"

#include <algorithm>

#include "common/base/erase_if.h"
#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/scenes/scene_mixer.h"

// What belongs to a page. page_playing.cpp starts and stops it.

namespace {

// Compares addresses only, so it serves links to scenes and to buttons alike; duplicates go too.
template <class Link, class Target>
void EraseLinks(std::vector<Link> &links, const Target &target) {
    EraseIf(links, [&target](const Link &link) { return link.target == &target; });
}

std::vector<const GridButton *> ButtonsOf(const CPage &page) {
    std::vector<const GridButton *> buttons;
    for (const auto &scene : page.scenes) {
        buttons.push_back(&scene->button);
    }
    for (const auto &button : page.buttons) {
        buttons.push_back(&button->button);
    }
    return buttons;
}

}  // namespace

CPage::CPage(const QString &name) : name(name), mixer(std::make_unique<CSceneMixer>(*this)) {
    triggers.Init(false, false, false, false);
}

CPage::~CPage() = default;

// --- Scenes

CScene &CPage::AddScene(const QString &sceneName, bool recordFirstStep) {
    auto scene = std::make_unique<CScene>(sceneName);
    if (recordFirstStep) {
        // The live levels have to be in the scene before the step that is to hold them is added.
        GetShow()->layers.CopyLiveToScene(*scene);
        scene->AddStep(0, false, nullptr);
        scene->ComputeDuration();
    }
    return *scenes.Append(std::move(scene));
}

CScene *CPage::FindScene(const QString &sceneName) const {
    const auto found =
        std::find_if(scenes.begin(), scenes.end(), [&](const auto &scene) { return scene->name == sceneName; });
    return found == scenes.end() ? nullptr : found->get();
}

CScene *CPage::SceneBeside(const CScene &scene, int direction, bool mustPlay) const {
    const int own = scenes.IndexOf(&scene), count = scenes.Count();
    int next = own;
    // Adding the count keeps a step back from place 0 positive: (0 - 1 + 4) % 4 = 3. The scene
    // must be in the list, because the search ends only when it comes round to it.
    do {
        next = (next + direction + count) % count;
    } while (next != own && mustPlay && !scenes.At(next)->HasContent());
    return scenes.At(next);
}

QString CPage::MakeUniqueSceneName(const QString &sceneName, bool asCopy) const {
    QString unique = sceneName;
    // With "Blue" and "Blue #1" taken the result is "Blue #2": the number goes behind the given
    // name, not behind the last try.
    for (int i = 1; FindScene(unique); ++i) {
        unique = sceneName + (asCopy ? "_copy_" : " #") + QString::number(i);
    }
    return unique;
}

void CPage::UnlinkScene(const CScene &gone) {
    for (const auto &scene : scenes) {
        scene->releaseScenes.removeAll(const_cast<CScene *>(&gone));
        if (scene->jumpTarget != &gone) {
            continue;
        }
        scene->jumpTarget = nullptr;
        scene->jumpMode = Jump::Stop;
        scene->jump = -1;
    }
}

void CPage::RemoveSceneLinks(const CScene &scene, bool buttonsOnly) {
    if (GetShow()->AreScenesLocked()) {
        return;
    }
    for (const auto &button : buttons) {
        EraseLinks(button->scenes, scene);
    }
    // A scene of another page has no place here, so this page only drops its button links.
    const int index = scenes.IndexOf(&scene);
    if (buttonsOnly || index < 0) {
        return;
    }
    UnlinkScene(scene);
    // The entry and the ending record refer to the scene, so they go before Take gives it up. Its
    // result is dropped, which deletes the scene; the reference is dead from there on.
    DropScene(scene);
    scenes.Take(index);
    GetDesk().ViewsOutdated(View::PageButtons);
}

// --- Command buttons

CTriggerButtonData &CPage::AddTriggerButton(const QString &buttonName) {
    return *buttons.Append(std::make_unique<CTriggerButtonData>(buttonName));
}

void CPage::RemoveTriggerButton(CTriggerButtonData &button) {
    for (const auto &other : buttons) {
        EraseLinks(other->buttons, button);
    }
    const int index = buttons.IndexOf(&button);
    if (index < 0) {
        return;
    }
    if (buttonsOn.removeAll(&button) > 0) {
        GetDesk().CommandRun(*this, button, false);  // or the lamp of its controller would stay lit
    }
    buttons.Take(index);
    GetDesk().ViewsOutdated(View::PageButtons);
}

void CPage::SetButtonMode(CTriggerButtonData &button, int mode) {
    // The button is switched off while it still has its old mode.
    if (button.mode != mode && buttonsOn.removeAll(&button) > 0) {
        GetDesk().CommandRun(*this, button, false);
    }
    button.mode = mode;
}

// --- Order and places

void CPage::NumberScenes() {
    // All places are written before any jump is read, since a scene may jump to one further down
    // the list.
    for (int i = 0; i < scenes.Count(); ++i) {
        scenes.At(i)->pagePosition = i;
    }
    for (const auto &scene : scenes) {
        scene->jump = scene->jumpTarget ? scene->jumpTarget->pagePosition : -1;
    }
    for (int i = 0; i < buttons.Count(); ++i) {
        buttons.At(i)->index = i;
    }
}

void CPage::RestoreSceneOrder() {
    for (const auto &scene : scenes) {
        // When the place names no scene, jumpTarget stays as it is.
        if (CScene *target = scenes.At(scene->jump)) {
            scene->jumpTarget = target;
        }
        scene->ResolveReleaseList(*this);
    }
}

void CPage::PlaceSceneButton(int index, int columns, bool reset) {
    PlaceButton(scenes.At(index)->button, ButtonsOf(*this), columns, reset);
}

void CPage::PlaceCommandButton(int index, int columns, bool reset) {
    PlaceButton(buttons.At(index)->button, ButtonsOf(*this), columns, reset);
}

// --- Patch changes

void CPage::UpdateStepFixtures(const QVector<CFixture *> &fixtures, bool unlinkEffects) {
    for (const auto &scene : scenes) {
        scene->UpdateStepFixtures(fixtures, unlinkEffects);
    }
}

void CPage::AdoptChannelRecords(const QVector<CFixture *> &fixtures) {
    for (const auto &scene : scenes) {
        if (!FindEntry(scene.get())) {
            scene->AdoptChannelRecords(fixtures);
        }
    }
}

// Also true when nothing plays.
bool CPage::UsesNoFixtureOf(const QVector<CFixture *> &fixtures) const {
    return std::all_of(runningEntries.begin(), runningEntries.end(),
                       [&fixtures](const auto &entry) { return entry->scene->UsesNoFixtureOf(fixtures); });
}
