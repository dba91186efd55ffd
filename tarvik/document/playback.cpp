#include "tarvik/document/playback.h"

#include <algorithm>
#include <utility>

#include "tarvik/document/show.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/pages/page.h"

TickResult CPlayback::Tick(int elapsedMs) {
    TickResult result;
    if (playbackStarted) {
        const ShowContent &content = show.Content();
        const CStepRenderer *editStep = content.editScene ? content.editScene->currentStep : nullptr;
        Advance(elapsedMs);
        result.editStepChanged = content.editScene && content.editScene->currentStep != editStep;
    }
    result.scenesEnded = std::exchange(ended, false);
    result.playbackStopped = std::exchange(stopped, false) && !playbackStarted;
    return result;
}

void CPlayback::Advance(int elapsedMs) {
    ShowContent &content = show.Content();
    // What starts now fades from the light of the last tick.
    for (const auto &page : content.pages) {
        ended |= page->FinishTick();
    }
    show.layers.ClearSceneOutput();
    // A scene that starts meanwhile moves on from the next tick. One that is called back keeps its place until then.
    const QVector<CPageScene *> entries = content.playingEntries;
    const int newest = entries.isEmpty() ? 0 : entries.last()->start;
    for (CPageScene *entry : entries) {
        if (content.playingEntries.contains(entry)) {  // no other one has ended it
            entry->page->AdvanceScene(*entry, elapsedMs);
        }
    }
    for (CPageScene *entry : qAsConst(content.playingEntries)) {
        if (entry->start > newest) {
            entry->CaptureLevels();  // now that all others have written theirs
        }
    }
}

// --- The time line's scenes

template <class Act>
void CPlayback::ForEachFollower(Act act) {
    for (const auto &page : show.Content().pages) {
        const QVector<CScene *> on = page->ScenesOn();
        for (CScene *scene : on) {
            if (scene->followsTimeLine) {
                act(*page, *scene);
            }
        }
    }
}

void CPlayback::DropFollowers() {
    ForEachFollower([](CPage &page, CScene &scene) {
        page.StopScene(scene, StopFlag::Disarm);
        if (scene.stopping) {
            scene.FinishFadeOut();
        }
    });
}

void CPlayback::SkipTime(int ms) {
    ForEachFollower([this, ms](CPage &, CScene &scene) {
        scene.Skip(ms, show.live.SpeedOf(scene.speed));
        if (scene.HoldsAtEnd() && !scene.externalControl && scene.loopCounter >= scene.loops && !scene.stopping) {
            scene.Hold();
        }
    });
}

void CPlayback::Render() {
    if (playbackStarted) {
        Advance(0);
    }
}

void CPlayback::FreeFollowers() {
    ForEachFollower([](CPage &, CScene &scene) { scene.followsTimeLine = scene.startedByBlock = false; });
}

void CPlayback::OnPageStopped() {
    const OwnedList<CPage> &pages = show.Content().pages;
    if (std::any_of(pages.begin(), pages.end(), [](const auto &page) { return page->playing; })) {
        return;
    }
    playbackStarted = false;
    stopped = true;
    GetDesk().state.playingChanged = true;
}

bool CPlayback::IsScenePlaying(const CScene *scene) const {
    if (!scene) {
        return false;
    }
    const ShowContent &content = show.Content();
    if (scene->IsEffectScene()) {
        for (const auto &instance : content.runningEffectScenes) {
            if (instance->source == scene) {
                return true;
            }
        }
    }
    return std::any_of(content.playingEntries.begin(), content.playingEntries.end(),
                       [scene](const CPageScene *entry) { return entry->scene == scene; });
}

template <class Test>
bool CPlayback::AnyOtherPlaying(const CScene &scene, Test test) const {
    for (const CPageScene *entry : show.Content().playingEntries) {
        const CScene *other = entry->scene;
        const CScene *origin = other->IsEffectScene() ? static_cast<const CEffectScene *>(other)->source : other;
        if (origin != &scene && other != &scene && test(*other)) {
            return true;
        }
    }
    return false;
}

bool CPlayback::IsEditedSceneOutput() const {
    const CScene *scene = show.Content().editScene;
    if (!scene) {
        return false;
    }
    if (!playbackStarted) {
        return true;
    }
    if (!scene->HasContent()) {
        return false;
    }
    const bool playing = IsScenePlaying(scene);
    if (!scene->IsEffectScene()) {
        return playing || !SceneUsedByOtherScene(*scene);
    }
    if (SelectionUsedByOtherScene(*scene)) {
        return false;
    }
    return !playing || show.effectPlayback.FindPlayingEffectScene(static_cast<const CEffectScene &>(*scene));
}

bool CPlayback::SelectionUsedByOtherScene(const CScene &scene) const {
    const QVector<CFixture *> &selected = show.selection.Fixtures();
    return AnyOtherPlaying(scene, [&selected](const CScene &other) {
        for (const CFixture *fixture : selected) {
            const Levels *used = other.active.Row(fixture->Universe());
            if (!used) {
                continue;
            }
            const int end = std::min(fixture->Address() + fixture->ChannelCount(), kUniverseChannels);
            for (int address = fixture->Address(); address < end; ++address) {
                if ((*used)[size_t(address)]) {
                    return true;
                }
            }
        }
        return false;
    });
}

bool CPlayback::SceneUsedByOtherScene(const CScene &scene) const {
    return AnyOtherPlaying(scene, [&scene](const CScene &other) { return scene.active.Overlaps(other.active); });
}
