/*
 * Drives the transition that the project names as playing. Buttons, slider and triggers end in
 * Run, Pause, OnSliderPressed and OnSliderMoved, which act on it; news from the project ends in
 * UpdateState, which finds the item that owns the transition and what is seen at either end, and
 * ApplyState, which shows that. isReversed mirrors the slider, so a value has to be converted on
 * its way in and out. A hold has two sides: isPaused is what the button shows, while the project's
 * transitionsPaused makes new transitions wait.
 */
#include "grelmo/windows/transitions/dock_play_transition_wnd.h"

#include <QLabel>
#include <QToolBar>
#include <QVBoxLayout>

#include "common/triggers/trigger_match.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/branding.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/sliders/round_slider.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr int kHeight = 76, kMargin = 10, kTitlePixels = 24, kWhole = 100;

struct EndLook {
    SkinColor color;
    Icon32 leftArrow, rightArrow;
};
constexpr EndLook kNothing{SkinColor::SliderGroove, Icon32::GreyLeft, Icon32::GreyRight},
    kTopScene{SkinColor::SliderValue, Icon32::BlueLeft, Icon32::BlueRight},
    kQueuedScene{SkinColor::SliderSecondValue, Icon32::GreenLeft, Icon32::GreenRight};

// Can be null, and the project may change it at any time, so it is asked for anew instead of being
// kept in a member.
CTransition *Playing() {
    return GetProject()->choices.playingTransition;
}

QLabel *NewProgramName() {
    auto *label = new QLabel(ProductName());
    QFont font(QStringLiteral("Arial"), -1, QFont::Bold);
    font.setPixelSize(kTitlePixels);
    label->setFont(font);
    label->setAlignment(Qt::AlignCenter);
    label->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    return label;
}

}  // namespace

CDockPlayTransitionWnd::CDockPlayTransitionWnd(QWidget *parent)
    : OLDockWidget("Slider", Text::Slider, parent), slider(new CCustomHSlider) {
    auto &triggers = GetOptions()->transitionTriggers;
    playBackAction = AddCommand(Icon32::GreyLeft, Text::PlayBack, triggers.playBack, &CDockPlayTransitionWnd::PlayBack);
    pauseAction = AddCommand(Icon32::Pause, Text::Pause, triggers.pause, &CDockPlayTransitionWnd::Pause);
    playAction = AddCommand(Icon32::GreyRight, Text::Play, triggers.play, &CDockPlayTransitionWnd::Play);
    titleBar->addWidget(NewProgramName());
    AddTitleButtons();

    auto *content = new QWidget(this);
    content->setFixedHeight(kHeight);
    auto *column = new QVBoxLayout(content);
    column->setContentsMargins(kMargin, 0, kMargin, 0);
    column->addWidget(slider, 0, Qt::AlignVCenter);
    setWidget(content);

    connect(slider, &CPrecisionSlider::sliderPressed, this, &CDockPlayTransitionWnd::OnSliderPressed);
    connect(slider, &CPrecisionSlider::sliderMoved, this, &CDockPlayTransitionWnd::OnSliderMoved);
    // triggers is itself a reference, so the lambda binds to the object in the options and not to
    // the local name; it stays valid after the constructor for as long as the options do.
    connect(slider, &CPrecisionSlider::editTrigger, this,
            [&triggers] { GetMainWnd().Triggers().EditTriggerOnAlt(triggers.slider); });
    // Nothing plays at the ends yet: this disables the buttons and the slider and puts it at 0
    // without asking for a transition.
    ApplyState(0, 0, 0);
}

// With Alt the click edits the command's trigger instead of running the command.
QAction *CDockPlayTransitionWnd::AddCommand(SkinPicture picture, Text tip, CTriggerSet &triggers,
                                            void (CDockPlayTransitionWnd::*run)()) {
    return AddTitleAction(picture, tip, [this, &triggers, run] {
        if (!GetMainWnd().Triggers().EditTriggerOnAlt(triggers)) {
            (this->*run)();
        }
    });
}

// --- Commands

void CDockPlayTransitionWnd::Run(bool toTheRight) {
    // Start takes the direction of the transition, not of the slider. On a reversed slider the
    // right end is progress 0, so "Play" gives true != true and runs it backwards. A disabled
    // slider shows no ends, and "Play" then runs it forwards even when reversed.
    if (CTransition *transition = Playing()) {
        EndHold();
        // Beside a time line nobody sees the ends: "Play" lets the new scene in.
        transition->Start(toTheRight != (isReversed && slider->isEnabled()), false);
        const auto &triggers = GetOptions()->transitionTriggers;
        GetMainWnd().Feedback().SendTriggerFlash(toTheRight ? triggers.play : triggers.playBack);
    }
}

void CDockPlayTransitionWnd::Pause() {
    // With nothing left to stop, the button switches the waiting mode for new transitions on or
    // off. Otherwise it stops the present one and leaves the project's flag alone. Away from a
    // time line a second press keeps it stopped; the play buttons let it go.
    if (!Playing() || !HasEnds() || Playing()->ended || Playing()->Progress() >= 1) {
        SetPaused(!isPaused);
        GetProject()->playback.transitionsPaused = isPaused;
    } else if (Playing()->stopped && GetMainWnd().IsTimeLinePlaying()) {
        Playing()->Start(Playing()->forward, false);  // "Play" can't be clicked there
        EndHold();
    } else {
        OnSliderPressed();
    }
}

void CDockPlayTransitionWnd::OnSliderPressed() {
    if (CTransition *transition = Playing()) {
        transition->Pause();
        // Touching a transition that has already arrived must not show it as held.
        if (!transition->ended) {
            SetPaused(true);
        }
    }
}

void CDockPlayTransitionWnd::OnSliderMoved(int percent) {
    CTransition *transition = Playing();
    if (!transition) {
        return;
    }
    // A reversed slider at 30 means progress 70. The feedback below still gets 30, the place of
    // the handle, as a controller shows the slider and not the progress.
    transition->SetProgress(isReversed ? kWhole - percent : percent);
    GetMainWnd().Feedback().SendTriggerValue(GetOptions()->transitionTriggers.slider, percent, 0, kWhole);
    // Moving the handle to an end can finish the transition, and then there is nothing left to
    // hold.
    if (transition->ended) {
        EndHold();
    } else {
        SetPaused(true);
    }
}

void CDockPlayTransitionWnd::EndHold() {
    // The project's flag has to go too, or the next UpdateState would read it and show the button
    // as paused again.
    GetProject()->playback.transitionsPaused = false;
    SetPaused(false);
}

void CDockPlayTransitionWnd::SetPaused(bool on) {
    // Picture and feedback go out only on a change, so callers can set the same state again
    // without sending anything.
    if (std::exchange(isPaused, on) != on) {
        pauseAction->setIcon(CSkinManager::Picture(on ? Icon32::Paused : Icon32::Pause));
        GetMainWnd().Feedback().SendTriggerOutput(GetOptions()->transitionTriggers.pause, on);
    }
}

void CDockPlayTransitionWnd::ProcessTrigger(const TriggerEvent &event) {
    auto &triggers = GetOptions()->transitionTriggers;
    // The three commands are tested one by one, not as alternatives: an event that matches several
    // triggers runs several commands.
    if (RunsCommand(triggers.play, event)) {
        Play();
    }
    if (RunsCommand(triggers.playBack, event)) {
        PlayBack();
    }
    if (RunsCommand(triggers.pause, event)) {
        Pause();
    }
    if (event.kind == TriggerEvent::KeyPress) {
        return;
    }
    // A transition that runs by itself has no resting place to compare a fader with, so GetLevel
    // is given kMovingLevel instead of the handle's place.
    const bool isMoving = IsLevel(event) && Playing() && !Playing()->stopped;
    // Beside a time line the slider rests at 0, wherever the transition stands.
    const int shown = slider->isEnabled() || !Playing() ? slider->Value() : HandlePlace();
    const int place = isMoving ? kMovingLevel : shown;
    // The first message of a MIDI fader only tells where it is.
    const bool hasMoved = event.kind == TriggerEvent::DmxInput || event.controller.before.level >= 0;
    // With the slider disabled, a fader's first message is ignored once the transition is at
    // progress 1, so that merely reporting its place does not pull an arrived transition back.
    // Below 1, or with the slider enabled, it counts.
    if (const auto percent = GetLevel(triggers.slider, event, place, KeyLevel::Toggles);
        percent && Playing() && HasEnds() && (slider->isEnabled() || hasMoved || Playing()->Progress() < 1)) {
        // Stops the transition first, or the next ticks would move it away from the place that the
        // trigger sets.
        OnSliderPressed();
        if (slider->isEnabled()) {
            slider->SetValue(*percent, true);
        } else {
            // A disabled slider has to stay at 0, so the value goes past it straight to the
            // transition.
            OnSliderMoved(*percent);
        }
    }
}

// --- Following the project

void CDockPlayTransitionWnd::ProjectLoaded(bool) {
    UpdateState();
}

void CDockPlayTransitionWnd::SelectionChanged() {
    UpdateState();
}

void CDockPlayTransitionWnd::ViewsOutdated(Views views) {
    if (!views.testFlag(View::Transition)) {
        return;
    }
    if (Playing() && Playing()->ended && slider->isEnabled() && !GetMainWnd().IsTimeLinePlaying()) {
        SyncSlider();  // it has just arrived; what went with it is told in the next tick
    } else {
        UpdateState();
    }
}

void CDockPlayTransitionWnd::ItemsRemoved() {
    if (!Playing()) {
        CProject &project = *GetProject();
        CSceneRenderer *top = project.playSlots.TopFor(project.choices.Selection());
        // Points into the item, not into the project's list of transitions, and so is good only as
        // long as the item. Without a chosen transition, or when the top item has none, nothing
        // plays here.
        project.choices.playingTransition =
            top && top->HasTransition() && project.choices.Transition() ? &top->transition : nullptr;
        if (slider->IsDragging()) {
            slider->EndDrag();  // the hand would go on with another transition
        }
    }
    UpdateState();
}

void CDockPlayTransitionWnd::TimerTick(int) {
    // A stopped transition stays where the hand has put it, and a disabled slider rests at 0.
    if (Playing() && !Playing()->stopped && slider->isEnabled()) {
        SyncSlider();
    }
}

void CDockPlayTransitionWnd::SyncSlider() {
    slider->SetValue(HandlePlace(), false);
}

// Needs a playing transition: it does not test for one, so each caller has to.
int CDockPlayTransitionWnd::HandlePlace() const {
    const int progress = Playing()->GetProgress();
    return isReversed ? kWhole - progress : progress;
}

void CDockPlayTransitionWnd::UpdateState() {
    const CProject &project = *GetProject();
    // While a transition is stopped by hand, the button keeps showing that; otherwise it follows
    // the project's waiting mode.
    if (!Playing() || !Playing()->stopped) {
        SetPaused(project.playback.transitionsPaused);
    }
    const CSceneRenderer *driven = nullptr;
    // The owner is found by address, since the playing transition is a member of its item. The
    // walk can't be left early, so the lambda carries the find along.
    project.playSlots.ForEachItem(
        [&driven](const CSceneRenderer &item) { driven = &item.transition == Playing() ? &item : driven; });
    if (!driven || (project.playback.isHeldByTimeLine && project.playback.isHeldByTimeLine(driven->id))) {
        return ApplyState(0, 0, 0);
    }
    if (driven->state == CSceneRenderer::State::Queued) {
        return;  // it is told when it has gone
    }
    PlayItemId other = 0;  // what is seen without it: the scene below it, or the one that covers it
    // For items 3, 5 and a driven 7, other is 5 when the loop breaks at 7. For a driven 7 followed
    // by 9, other is still 0 at 7, so the loop goes on and takes 9. Alone, the driven item leaves
    // 0, which is nothing.
    for (const CSceneRenderer *item : project.playSlots.PlayingOn(driven->Selection())) {
        if (item == driven && other) {
            break;
        }
        other = item == driven ? other : item->id;
    }
    // A closing item is what the transition leaves, so it is the beginning; in other states it is
    // the end.
    const bool isClosing = driven->state == CSceneRenderer::State::Closing;
    ApplyState(isClosing ? driven->id : other, isClosing ? other : driven->id, driven->id);
}

void CDockPlayTransitionWnd::ApplyState(PlayItemId from, PlayItemId to, PlayItemId driven) {
    const bool plays = driven != 0;
    const bool keepsEnd = left == from || right == to;
    // With 5 at the left and 7 at the right, a transition from 7 to 9 reverses: 9 goes left and 7
    // stays right. The next one from 9 to 11 finds 9 at the left already and runs the plain way.
    // Calling this again with the same items changes nothing. It has to be worked out before left
    // and right are overwritten.
    isReversed = plays && left != right && !keepsEnd && (right == from || left == to);
    left = isReversed ? to : from;
    right = isReversed ? from : to;
    const bool isFree = plays && !GetMainWnd().IsTimeLinePlaying();  // beside one, only triggers move it
    // As on the scenes' buttons, so that the slider leads to the scene of its colour.
    const auto lookOf = [driven, isFree](PlayItemId end) {
        return !end || !isFree ? kNothing : end == driven ? kTopScene : kQueuedScene;
    };
    playBackAction->setIcon(CSkinManager::Picture(lookOf(left).leftArrow));
    playAction->setIcon(CSkinManager::Picture(lookOf(right).rightArrow));
    playBackAction->setEnabled(isFree);
    playAction->setEnabled(isFree);
    slider->setEnabled(isFree);
    slider->SetEndColors(lookOf(left).color, lookOf(right).color);
    // HandlePlace needs both isReversed from above and a playing transition, so it is asked only
    // when the slider is free.
    slider->SetValue(isFree ? HandlePlace() : 0, false);
}
