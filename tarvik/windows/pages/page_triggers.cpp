/*
 * Carries each trigger event through everything on the pages. Fire first drops DMX input that no
 * trigger watches, then derives the event's ending form and picks, for what is shown and what is
 * hidden, which of the two is heard. Tabs come first, then scenes, trigger buttons, effects and
 * the live settings. What an event means for one trigger is decided by the matching functions; the
 * code here supplies the present state and carries out the answer.
 */
#include "tarvik/windows/pages/page_triggers.h"

#include "common/triggers/trigger_match.h"
#include "tarvik/document/show.h"
#include "tarvik/document/structure/page_trigger_sets.h"
#include "tarvik/effects/effect_scene.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/live/commands/common_commands.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages_window.h"

namespace {

// --- Starting and stopping

void FireStart(CPage &page, CScene &scene, const TriggerEvent &event) {
    // The matching needs to know whether the scene goes on, since the same event may start a
    // resting scene and stop a running one.
    const PlayChange change = GetPlayChange(scene.triggers[CScene::StartTrigger], event, page.GoesOn(scene));
    page.ToggleScene(scene, change.mayStart, change.mayStop);
}

void FireStart(CEffectScene &scene, const TriggerEvent &event) {
    // Effects need more care than scenes on pages, because one effect scene can play for several
    // selections of fixtures. A press starts it for the present selection; everything else goes
    // through SwitchEffectScene with separate leave to start and to stop.
    CEffectPlayback &effects = GetShow()->effectPlayback;
    const bool plays = effects.FindPlayingEffectScene(scene) != nullptr;
    const PlayChange change = GetPlayChange(scene.triggers[CScene::StartTrigger], event, plays);
    if (change.isPress && !plays) {
        effects.StartEffectScene(&scene);  // for the selected fixtures, though it may play on others
    } else if (change.mayStart || change.mayStop) {
        // A fader that is up already doesn't take along what was selected since.
        const CTriggerSet &set = scene.triggers[CScene::StartTrigger];
        // True when the scene isn't found playing here but playback still has it, and this event
        // doesn't switch the trigger on. Then the start is held back, while a stop still passes.
        const bool isMovedOn =
            !plays && GetTriggerState(set, event) != true && GetShow()->playback.IsScenePlaying(&scene);
        effects.SwitchEffectScene(scene, change.mayStart && !change.isPress && !isMovedOn, change.mayStop);
    }
}

// --- Live settings of one scene

struct SceneSwitch {
    // A row ties a trigger to the field with its present state and to the live control that
    // changes it, so one loop serves all the switches. A further switch needs just a further row.
    CScene::Trigger trigger;
    bool CScene::*isOn;
    void (LiveControls::*set)(CScene &scene, bool on);
};
const SceneSwitch kSceneSwitches[] = {
    {CScene::PauseTrigger, &CScene::paused, &LiveControls::SetScenePause},
    {CScene::BeamOnTrigger, &CScene::beamOn, &LiveControls::SetSceneBeamOn},
    {CScene::BlackOutTrigger, &CScene::blackOut, &LiveControls::SetSceneBlackOut},
};

// The same for settings with a level in percent.
struct SceneLevel {
    CScene::Trigger trigger;
    int CScene::*level;
    void (LiveControls::*set)(CScene &scene, int percent);
};
const SceneLevel kSceneLevels[] = {
    {CScene::SpeedTrigger, &CScene::speed, &LiveControls::SetSceneSpeed},
    {CScene::DimmerTrigger, &CScene::dimmer, &LiveControls::SetSceneDimmer},
    {CScene::PhasingTrigger, &CScene::phasing, &LiveControls::SetScenePhasing},
};

void FireSettings(CScene &scene, const TriggerEvent &event) {
    LiveControls &live = GetMainWnd().Live();
    for (const SceneSwitch &row : kSceneSwitches) {
        // No value means that the trigger doesn't react to this event, and the setting stays
        // alone. The present state is passed along because a key may turn it over.
        if (const auto on = GetSwitchState(scene.triggers[row.trigger], event, scene.*row.isOn, Hold::Inverts)) {
            (live.*row.set)(scene, *on);
        }
    }
    for (const SceneLevel &row : kSceneLevels) {
        if (const auto level = GetLevel(scene.triggers[row.trigger], event, scene.*row.level, KeyLevel::Toggles)) {
            (live.*row.set)(scene, *level);
        }
    }
}

void FirePresetLevel(CEffectScene &scene, const TriggerEvent &event) {
    if (!scene.IsPresetEffect()) {
        return;
    }
    // The cast and the unchecked pointer rest on the test above: a preset scene has a preset
    // effect as its first.
    auto &effect = static_cast<CPresetEffect &>(*scene.FirstEffect());
    const auto level = GetLevel(scene.levelTriggers, event, effect.value, KeyLevel::Toggles);
    if (!level || !effect.hasCursor) {
        return;
    }
    CShow &show = *GetShow();
    // The value must be set before rendering, which reads it from the effect. Afterwards all desk
    // windows are told, so that sliders showing it follow.
    effect.value = *level;
    show.effectSteps.RenderPresetEffect(scene, show.effectPlayback.FindPlayingEffectScene(scene) != nullptr);
    GetMainWnd().Windows().ForEach(&CDeskWindow::LiveValuesChanged);
}

void FireLive(const TriggerEvent &event) {
    FireLiveSettings(event, LiveTriggers::OfScenes);
    // Phasing of the whole desk is handled here by itself, and its key sets the level rather than
    // toggling it as for a single scene.
    CTriggerSet &phasing = GetOptions()->commandTriggers[COptionsStore::Phasing];
    if (const auto level = GetLevel(phasing, event, GetShow()->live.phasing, KeyLevel::Sets)) {
        GetMainWnd().Live().SetPhasing(*level);
    }
}

}  // namespace

void CPageTriggers::Fire(const TriggerEvent &event) {
    if (event.kind == TriggerEvent::DmxInput && !IsWatched(event)) {
        return;
    }
    // Heard keeps references, so this must be a local that lives until the end of Fire.
    const TriggerEvent end = EndOf(event);
    // Under an editor nothing starts, but what was held when it opened still ends.
    const Heard heard{GetDesk().state.pagesMode == PagesMode::Buttons ? event : end, end};
    // Tabs go first: if the event changes the page, IsShown already answers for the new one below,
    // and the same event can start scenes there.
    FireTabs(heard.ofShown);
    const OwnedList<CPage> &all = GetShow()->Content().pages;
    // By index: a trigger button may ask for its password, and the desk goes on meanwhile.
    for (int i = 0; i < all.Count(); ++i) {
        // The scenes of all pages come before the buttons of any page, so this loop can't be
        // merged with the next.
        FireScenes(*all.At(i), heard);
    }
    for (int i = 0; i < all.Count(); ++i) {
        FireButtons(*all.At(i), heard);
    }
    FireEffects(heard);
    FireLive(heard.ofShown);
}

/// Input comes in every tick, mostly on universes that no trigger reacts to.
bool CPageTriggers::IsWatched(const TriggerEvent &input) {
    // The universes are looked up once for each batch. Three inputs of batch 7 cost one search;
    // input with batch 0 belongs to none and searches each time.
    if (input.batch != watchedBatch || input.batch == 0) {
        FindWatchedUniverses();
        watchedBatch = input.batch;
    }
    // The range is tested first because bitset::test throws for a position outside it.
    return input.universe >= 0 && input.universe < kMaxUniverses && watched.test(size_t(input.universe));
}

void CPageTriggers::FindWatchedUniverses() {
    watched.reset();
    // Sets without DMX input or with a universe out of range are passed over; bitset::set would
    // throw for the latter.
    const auto add = [this](const CTriggerSet &set) {
        if (set.dmxIn.kind > 0 && set.dmxIn.universe >= 0 && set.dmxIn.universe < kMaxUniverses) {
            watched.set(size_t(set.dmxIn.universe));
        }
    };
    add(GetShow()->Content().effectsTriggerSet);
    ForEachPageTrigger(GetShow()->Content(), add);
    // Goes through the command triggers by number, which needs every command from BlackOut to
    // Phasing to lie between these two.
    for (int command = COptionsStore::BlackOut; command <= COptionsStore::Phasing; ++command) {
        add(GetOptions()->commandTriggers[size_t(command)]);
    }
}

bool CPageTriggers::IsShown(const CPage &page) const {
    // Pages are told apart by address. While the effects are shown no page counts as shown, though
    // one remains current.
    return &page == GetShow()->Content().currentPage && !pages.ShowsEffects();
}

void CPageTriggers::FireTabs(const TriggerEvent &event) {
    ShowContent &content = GetShow()->Content();
    // No answer and a switching off both leave the tab alone.
    if (GetTriggerState(content.effectsTriggerSet, event).value_or(false)) {
        pages.SetCurrentPage(0);
    }
    for (int i = 0; i < content.pages.Count(); ++i) {
        if (GetTriggerState(content.pages.At(i)->triggers, event).value_or(false)) {
            // Tab 0 is the effects, so page i is tab i + 1. If pages 0 and 2 react to the same
            // event, both are chosen in turn and tab 3 stays.
            pages.SetCurrentPage(i + 1);
        }
    }
}

void CPageTriggers::FireScenes(CPage &page, const Heard &heard) {
    const bool isShown = IsShown(page);
    for (int i = 0; i < page.scenes.Count(); ++i) {
        CScene &scene = *page.scenes.At(i);
        // A scene on a hidden page hears the full event if playInCurPage is set, and otherwise
        // just its ending.
        const TriggerEvent &event = heard.By(isShown || scene.playInCurPage);
        FireStart(page, scene, event);
        FireSettings(scene, event);
    }
}

void CPageTriggers::FireButtons(CPage &page, const Heard &heard) {
    const bool isShown = IsShown(page);
    for (int i = 0; i < page.buttons.Count(); ++i) {
        CTriggerButtonData &button = *page.buttons.At(i);
        const TriggerEvent &event = heard.By(isShown || button.playInCurPage);
        // A held button has to hear the release as well, so it is pressed with true and later with
        // false. The other modes react to switching on alone, and a false for them is dropped.
        const bool isHeld = button.mode == CTriggerButtonData::AutoRelease;
        const std::optional<bool> state =
            isHeld ? GetSwitchState(button.triggers, event, page.buttonsOn.contains(&button), Hold::Always)
                   : GetTriggerState(button.triggers, event);
        if (state && (*state || isHeld)) {
            pages.PressButton(page, button, *state);
        }
    }
}

void CPageTriggers::FireEffects(const Heard &heard) {
    const OwnedList<CEffectScene> &scenes = GetShow()->Content().effectScenes;
    const bool isShown = pages.ShowsEffects();
    for (int i = 0; i < scenes.Count(); ++i) {
        CEffectScene &scene = *scenes.At(i);
        const TriggerEvent &event = heard.By(isShown || scene.playInCurPage);
        // The start comes before the level, so a preset begun by this event is already found
        // playing when its new value is rendered.
        FireStart(scene, event);
        FirePresetLevel(scene, event);
        FireSettings(scene, event);
    }
}
