#include "grelmo/windows/triggers/trigger_button_player.h"

#include "common/base/erase_if.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"

namespace {

OwnedList<CTriggerButtonData> &Buttons() {
    return GetProject()->content.triggerButtons;
}

void Announce(const CTriggerButtonData &button, bool on) {
    GetMapper().TriggerOutput(button.triggers, on);
    GetMainWnd().Windows().ForEach(&CMapperWindow::TriggerButtonState, Buttons().IndexOf(&button), on);
}

/// For a scene that plays already. True when it comes in anew, over another one.
bool BringToTop(CProject &project, CSceneRenderer &item) {
    if (project.playback.RaiseScene(item)) {
        return true;
    }
    project.playback.MoveSlotToTop(project.playSlots.SlotOf(item));
    return false;
}

/// True when a scene has started. What works in turn does so for presses alone.
bool PlayEntry(CProject &project, CTriggerEntry &entry, bool start, bool isPress) {
    using Type = CTriggerEntry::Type;
    const int scene = project.content.scenes.IndexOf(entry.scene);
    if (scene < 0) {
        return false;
    }
    CSceneRenderer *item = project.playSlots.FindItem(*entry.scene, entry.selection);
    if (!item) {
        return start && entry.type != Type::Stop && project.playback.PlaySceneOn(scene, entry.selection, entry.fadeIn);
    }
    if (!start || entry.type == Type::Stop || (entry.type == Type::StartAndStop && isPress)) {
        project.playback.StopItem(*item, entry.fadeOut);
        return false;
    }
    const bool hasReturned = project.playback.BringBack(*item);  // it would go out in spite of the start
    return BringToTop(project, *item) || hasReturned;
}

bool PlaysAll(const CTriggerButtonData &button) {
    return std::all_of(button.entries.begin(), button.entries.end(), [](const CTriggerEntry &entry) {
        return entry.type == CTriggerEntry::Type::Stop || !entry.scene ||
               GetProject()->playSlots.FindItem(*entry.scene, entry.selection);
    });
}

}  // namespace

void CTriggerButtonPlayer::ActivateTriggerButton(int index, bool start, By by) {
    CProject &project = *GetProject();
    CTriggerButtonData *button = Buttons().At(index);
    if (!button) {
        return;
    }
    ForgetButton(button);
    flashes.push_back({button, kFlashMs});

    CTransition *const driven = project.choices.playingTransition;
    const CSceneRenderer *const topBefore = project.playSlots.TopFor(project.choices.Selection());
    bool hasStarted = false;
    for (CTriggerEntry &entry : button->entries) {
        hasStarted |= by != By::Restart && PlayEntry(project, entry, start, by == By::Press);
    }
    project.choices.RefreshPlaySelection();  // the scene buttons stay with the user's selection
    CSceneRenderer *const top = project.playSlots.TopFor(project.choices.Selection());
    if (hasStarted && top) {
        // The slider drives what a button puts on top of the user's selection, but nothing that starts elsewhere.
        const bool isNew = top != topBefore && top->Selection().IsSame(project.choices.Selection());
        CTransition *const ofTop = top->HasTransition() ? &top->transition : nullptr;
        // What "Pause" holds would stay dark.
        const bool isHeld = ofTop && ofTop->stopped && ofTop->Progress() < 1;
        const bool isFree = !driven || (isHeld && driven->Progress() >= 1);
        project.choices.playingTransition = isNew || isFree ? ofTop : driven;
        GetMapper().ViewsOutdated(View::Transition);
    }
    // Files keep what plays and what the calendar has begun, but nobody is asked about what the calendar does.
    if (by == By::Press ? hasStarted : by == By::Calendar && GetOptions()->autoSave) {
        GetMapper().state.changes.AddPassing();
    }
    Announce(*button, true);
}

bool CTriggerButtonPlayer::IsFlashing(int index) const {
    return std::any_of(flashes.begin(), flashes.end(),
                       [button = Buttons().At(index)](const Flash &flash) { return flash.button == button; });
}

void CTriggerButtonPlayer::ForgetButton(const CTriggerButtonData *button) {
    EraseIf(flashes, [button](const Flash &flash) { return !button || flash.button == button; });
}

void CTriggerButtonPlayer::AdvanceTime(int elapsedMs) {
    for (Flash &flash : flashes) {
        flash.remainingMs -= elapsedMs;
    }
    while (!flashes.empty() && flashes.front().remainingMs <= 0) {
        const CTriggerButtonData &button = *flashes.front().button;
        flashes.erase(flashes.begin());
        Announce(button, false);
    }
    sinceCalendarMs += elapsedMs;
    if (sinceCalendarMs >= kCalendarMs) {
        sinceCalendarMs = 0;
        CheckCalendars(QDateTime::currentDateTime());
    }
}

void CTriggerButtonPlayer::CheckCalendars(const QDateTime &now) {
    std::vector<CTimeTrigger *> triggers;
    for (const auto &button : Buttons()) {
        triggers.push_back(&button->timeTrigger);
    }
    // What has come back with the project keeps its place, as long as nothing has to start below it.
    bool isAsBefore = true;
    for (const CCalendarClock::Due &due : calendarClock.Look(now, triggers)) {
        isAsBefore = isAsBefore && due.isAgain && PlaysAll(*Buttons().At(int(due.trigger)));
        ActivateTriggerButton(int(due.trigger), due.starts, isAsBefore ? By::Restart : By::Calendar);
    }
}
