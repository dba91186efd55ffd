/*
 * Keeps the trigger buttons that are on in their page's `buttonsOn` and hands their commands to
 * the page. Press works out the wanted state from the button's mode, while Run takes the state as
 * given. Both go through RunUnlocked, which may put a password question in between, then updates
 * `buttonsOn`, emits changed() and lets the page run the command. The timer and the question
 * outlast the call, so they keep a bare pointer and look it up again with Find before they use the
 * button.
 */
#include "tarvik/windows/pages/buttons/command_buttons.h"

#include <QTimer>
#include <algorithm>

#include "common/effects/play_speed.h"
#include "common/windows/shell/unattended.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/windows/pages/buttons/button_password.h"

namespace {

constexpr int kMarkMs = 1000;

struct PlacedButton {
    CPage *page = nullptr;
    CTriggerButtonData *button = nullptr;
};

/// Nothing for one that has gone meanwhile, with its page or show.
PlacedButton Find(const CTriggerButtonData *button) {
    // The pointer may be stale here, so it is compared with the buttons that exist and not
    // followed. What is returned comes from the page's own list.
    for (const auto &page : GetShow()->Content().pages) {
        if (CTriggerButtonData *own = page->buttons.At(page->buttons.IndexOf(button))) {
            return {page.get(), own};
        }
    }
    return {};
}

bool GoesAnySceneOn() {
    const auto &pages = GetShow()->Content().pages;
    return std::any_of(pages.begin(), pages.end(), [](const auto &page) {
        const QVector<CScene *> on = page->ScenesOn();
        return std::any_of(on.begin(), on.end(), [&page](const CScene *scene) { return page->GoesOn(*scene); });
    });
}

/// The button has started nothing but scenes, and all of them are on their way out, while others go on.
bool IsFadingOut(const CTriggerButtonData &button) {
    if (!button.buttons.empty() || button.go || button.timeMarker || button.pause) {
        return false;
    }
    bool isAnyOn = false;
    for (const SceneLink &link : button.scenes) {
        if (!link.start || !link.page || !link.target) {
            continue;
        }
        // One scene that still goes on is enough for the button to count as on, so the next press
        // switches it off.
        if (link.page->GoesOn(*link.target)) {
            return false;
        }
        // An entry without GoesOn is a scene that is still on its page but already leaving.
        isAnyOn |= link.page->FindEntry(link.target) != nullptr;
    }
    return isAnyOn && GoesAnySceneOn();
}

/// Whether another press since has started or stopped one of its scenes otherwise.
bool IsUndone(const CTriggerButtonData &button) {
    return std::any_of(button.scenes.begin(), button.scenes.end(), [](const SceneLink &link) {
        // GoesOn equal to `start` means that the link still stands as the press left it: started
        // and going on, or stopped and not.
        if (!link.page || !link.target || link.page->GoesOn(*link.target) == link.start) {
            return false;
        }
        const CScene &scene = *link.target;
        const int end = scene.PlayEndTime();
        // A scene with an end time shorter than the mark, scaled by its speed, may simply have run
        // out within that second. That doesn't count as undone, and a negative end time means no
        // such end.
        const bool isOverByItself = end >= 0 && end < ScaleFinely(kMarkMs, scene.speed) / 100;
        // The press itself may have switched off what flashes on the beat.
        return !link.start || (scene.HasContent() && !isOverByItself && scene.beatMode != BeatMode::Toggle);
    });
}

}  // namespace

CCommandButtons::CCommandButtons(QWidget &window) : QObject(&window), window(window) {}

/// Scenes that were released within this tick switch their buttons off as they end.
bool CCommandButtons::EndScenesAndCheck(const CPage &page, CTriggerButtonData &button) {
    // A button can start scenes of other pages, so looking at its own page wouldn't do.
    for (const auto &each : GetShow()->Content().pages) {
        each->EndWhatIsOver();
    }
    return page.buttonsOn.contains(&button);
}

void CCommandButtons::Press(CPage &page, CTriggerButtonData &button, bool on) {
    const bool isOn = EndScenesAndCheck(page, button);
    if (button.mode == CTriggerButtonData::OnOff) {
        // A button that is off goes on, one that is on goes off. If its scenes are just fading out
        // for others, the press starts them again.
        on = !isOn || IsFadingOut(button);  // what another one is about to end comes back
    } else if (button.mode == CTriggerButtonData::AutoRelease) {
        // What can't be let go, such as a text from a serial port, comes a second time.
        on = on && !isOn;
        // Letting go of a button that is off already does nothing. A second press while it is on
        // passes as switching off.
        if (!on && !isOn) {
            return;
        }
    }
    RunUnlocked(page, button, on, true, button.mode == CTriggerButtonData::AutoRelease);
}

void CCommandButtons::RunUnlocked(CPage &page, CTriggerButtonData &button, bool on, bool withListed, bool isHeld) {
    // Has to come before `buttonsOn` changes: until the password is given, the button must not
    // look as if it were on.
    if (!CUnattended::IsActive() && !button.password.isEmpty() && !button.unlocked) {
        return RunWhenUnlocked(button, on, withListed, isHeld);
    }
    if (button.mode == CTriggerButtonData::StartStop) {
        // The mark of the last press still shows and its scenes stand as it left them, so running
        // again would only restart them. If something has undone the press, it runs again.
        if (on && EndScenesAndCheck(page, button) && !IsUndone(button)) {
            return;  // a double click
        }
        TurnOn(page, button, on || (withListed && !CUnattended::IsActive()));
        const CTriggerButtonData *pressed = &button;
        // The button can be deleted within this second, so the timer hands on the pointer for
        // EndMark to look up.
        QTimer::singleShot(kMarkMs, this, [this, pressed] { EndMark(pressed); });
    } else if (on) {
        TurnOn(page, button, true);
    } else {
        page.buttonsOn.removeAll(&button);
    }
    emit changed();
    page.RunCommand(button, on, !withListed);
}

void CCommandButtons::RunWhenUnlocked(const CTriggerButtonData &button, bool on, bool withListed, bool isHeld) {
    const auto run = [this, pressed = &button, on, withListed, isHeld] {
        const auto [page, own] = Find(pressed);
        if (!own) {
            return;
        }
        own->unlocked = true;
        // A held button has been let go while the question was open, so the password only unlocks
        // it and the next press plays. The others run now, and `unlocked` keeps RunUnlocked from
        // asking again.
        if (!isHeld) {
            Run(*page, *own, on, withListed);
        }
    };
    // The password is copied, as the button may be gone by the time the question opens.
    password.Ask([this, secret = button.password] { return AskButtonPassword(&window, secret); }, run);
}

void CCommandButtons::TurnOn(CPage &page, CTriggerButtonData &button, bool mayRelease) {
    if (mayRelease && button.releaseAll) {
        GetShow()->pages.StopScenesNotStartedBy(button);
        // A copy, because SwitchOff removes from `buttonsOn` during the loop.
        const QVector<CTriggerButtonData *> others = page.buttonsOn;
        for (CTriggerButtonData *other : others) {
            if (other != &button) {
                SwitchOff(page, *other);
            }
        }
    }
    // Asked again after the stopping above, which may have ended scenes and switched this button
    // off. The check also keeps it from being listed twice.
    if (!EndScenesAndCheck(page, button)) {
        page.buttonsOn.append(&button);
    }
}

/// Without running it: only its picture and the lamp of its controller go out.
void CCommandButtons::SwitchOff(CPage &page, CTriggerButtonData &button) {
    page.buttonsOn.removeAll(&button);
    GetDesk().CommandRun(page, button, false);
}

void CCommandButtons::EndMark(const CTriggerButtonData *button) {
    const auto [page, own] = Find(button);
    // Within the second the button may have got another mode or been released by another one; then
    // there is no mark to end.
    if (own && own->mode == CTriggerButtonData::StartStop && page->buttonsOn.contains(own)) {
        SwitchOff(*page, *own);
        emit changed();
    }
}

void CCommandButtons::ReleaseOnOffButtons(const CScene *scene) {
    for (const auto &page : GetShow()->Content().pages) {
        const QVector<CTriggerButtonData *> on = page->buttonsOn;
        for (CTriggerButtonData *button : on) {
            // With null the time line has stopped, which concerns just the buttons that start it
            // or jump to a marker in it.
            const bool isMeant = scene || button->go || button->timeMarker;
            if (isMeant && button->mode == CTriggerButtonData::OnOff && button->NoOtherSceneRunning(scene)) {
                SwitchOff(*page, *button);
                emit changed();
            }
        }
    }
}
