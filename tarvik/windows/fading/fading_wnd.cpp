/*
 * Keeps two scene lists, a slider, a tool bar and the feedback to outside controls in step with
 * one cross-fade, the member fade. Mouse, timer and triggers act on that object; after a step that
 * may begin or end it they call FollowFade, which compares it with showsFade and resets the
 * display only on a change. The slider works by pressed, moved, released, and FireSlider goes
 * through the same order for a trigger. Edits of the lists or their checks end in ListsEdited,
 * which counts a change of the show and refreshes lists and buttons.
 */
#include "tarvik/windows/fading/fading_wnd.h"

#include <QScrollArea>
#include <utility>

#include "common/triggers/trigger_match.h"
#include "common/widgets/program/editing_keys.h"
#include "tarvik/document/fading/fade_side.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/widgets/panels/skin_tool_bar.h"
#include "tarvik/widgets/panels/time_widget.h"
#include "tarvik/widgets/sliders/wide_slider.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/fading/fading_buttons_wnd.h"
#include "tarvik/windows/fading/fading_column.h"
#include "tarvik/windows/fading/fading_scene_list.h"
#include "tarvik/windows/main_wnd.h"

namespace {

// The slider counts in percent of the fade: TimerTick sets it from fade.Percent(), and a move that
// reaches this value calls MoveToEnd.
constexpr int kSliderEnd = 100;
constexpr int kSpacing = 6, kListWidth = 460, kLeastWidthSideBySide = 1100;
constexpr int kButtonSize = 32, kIconSize = 24, kLeastBarWidth = 360;

CTriggerSet &TriggersOf(COptionsStore::Command command) {
    return GetOptions()->commandTriggers[size_t(command)];
}

void SendPlayLamp(bool on) {
    GetMainWnd().Feedback().SendTriggerOutput(TriggersOf(COptionsStore::PlayFading), on);
}

void SendSliderValue(int value) {
    GetMainWnd().Feedback().SendTriggerValue(TriggersOf(COptionsStore::CursorFading), value, 0, kSliderEnd);
}

// True for a scene in either list, whether it is checked or not.
bool IsListed(const CScene &scene) {
    return scene.inFadeOutList || scene.inFadeInList;
}

}  // namespace

// NewToolBar needs the time widget and sets the button pointers, which have no value before.
// ShowControls uses them, so it has to come last.
CFadingWnd::CFadingWnd(QWidget *parent)
    : QWidget(parent),
      panes(new QHBoxLayout(this)),
      outColumn(new CFadingColumn(kFadeOut, this)),
      inColumn(new CFadingColumn(kFadeIn, this)),
      buttons(new CFadingButtonsWnd(this)),
      slider(new CHWideSlider(this)),
      time(new CTimeWidget(0, this)) {
    slider->SetRange(0, kSliderEnd);
    slider->SetTriggers(&TriggersOf(COptionsStore::CursorFading));
    auto *area = new QScrollArea(this);
    area->setFrameShape(QFrame::NoFrame);
    area->setWidgetResizable(true);
    area->setWidget(buttons);

    auto *centre = new QVBoxLayout;
    centre->addWidget(slider);
    centre->addWidget(NewToolBar());
    centre->addWidget(area, 1);
    panes->setContentsMargins(0, 0, 0, 0);
    panes->setSpacing(kSpacing);
    panes->addWidget(outColumn, 1);
    panes->addLayout(centre, 1);
    panes->addWidget(inColumn, 1);

    for (CFadingColumn *column : {outColumn, inColumn}) {
        connect(column, &CFadingColumn::edited, this, &CFadingWnd::ListsEdited);
        OfferEditingKeys(*column, {{EditingKey::Remove, [column] { column->RemoveSelected(); }}});
    }
    connect(buttons, &CFadingButtonsWnd::buttonSelected, this, &CFadingWnd::SelectFadingButton);
    connect(slider, &CPrecisionSlider::sliderPressed, this, &CFadingWnd::OnSliderPressed);
    connect(slider, &CPrecisionSlider::sliderMoved, this, &CFadingWnd::OnSliderMoved);
    connect(slider, &CPrecisionSlider::sliderReleased, this, &CFadingWnd::OnSliderReleased);
    ShowControls();
}

// The width is that of the tool bar, not the sum that three parts side by side would ask for. So
// the pane can become narrow enough for resizeEvent to stack them.
QSize CFadingWnd::minimumSizeHint() const {
    return {kLeastBarWidth, QWidget::minimumSizeHint().height()};
}

/// In a narrow pane its three parts stand one below the other.
void CFadingWnd::resizeEvent(QResizeEvent *) {
    // From 1100 pixels on the parts stand in a row with each list at most 460 wide: at 2000 the
    // centre gets 2000 - 2 * 460 - 2 * 6 = 1068. Stacked lists lose that limit and fill the width.
    const bool isWide = width() >= kLeastWidthSideBySide;
    panes->setDirection(isWide ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
    for (CFadingColumn *column : {outColumn, inColumn}) {
        column->setMaximumWidth(isWide ? kListWidth : QWIDGETSIZE_MAX);
    }
}

QWidget *CFadingWnd::NewToolBar() {
    auto *bar = new CSkinToolBar(this);
    bar->setMinimumWidth(kLeastBarWidth);
    const auto add = [this, bar](Icon32 icon, Text tip, const std::function<void()> &action) {
        auto *button = new CSkinButton(icon, tip, kButtonSize, kIconSize);
        connect(button, &QToolButton::clicked, this, action);
        bar->addWidget(button);
        return button;
    };
    playButton = add(Icon32::Play, Text::Play, [this] { PlayStop(); });
    // The click has already toggled this checkable button, so the new state is taken from the
    // fade; SetPaused then sets the check mark to what the fade really does.
    pauseButton = add(Icon32::Pause, Text::Pause, [this] { SetPaused(!fade.IsPaused()); });
    pauseButton->setCheckable(true);
    endButton = add(Icon32::Next, Text::End, [this] {
        fade.End();
        FollowFade();
    });
    bar->AddStretching(time);
    addButton = add(Icon32::AddFading, Text::Add, [this] { buttons->AddButton(); });
    invertButton = add(Icon32::Swap, Text::InvertSelection, [this] {
        if (InvertFadeChecks()) {
            ListsEdited();
        }
    });
    return bar;
}

// --- The lists

void CFadingWnd::AddScene(CScene &scene, const FadeSide &side) {
    // A scene that the list doesn't take anew leaves the show unchanged, so no change is counted.
    if (side.Add(scene)) {
        ListsEdited();
    }
}

void CFadingWnd::RefreshLists() {
    outColumn->Refresh();
    inColumn->Refresh();
}

// For edits only: ShowLoaded refreshes the same views without it, as loading must not count as a
// change. The buttons follow too, because their selection depends on which scenes are checked.
void CFadingWnd::ListsEdited() {
    GetDesk().state.showChanges.Add();
    RefreshLists();
    buttons->RefreshSelection();
}

void CFadingWnd::ShowPlaying(const CScene &scene) {
    if (IsListed(scene)) {
        // A repaint is enough here, since the rows stay the same when a scene starts or ends.
        outColumn->list->viewport()->update();
        inColumn->list->viewport()->update();
    }
}

void CFadingWnd::SelectFadingButton(int index, bool play) {
    const CFadingButton &button = *GetShow()->Content().fadingButtons.At(index);
    // Read before the checks change: the set-up is toggled by it, and only one that has just been
    // applied may start the fade, not one that was taken away.
    const bool wasSelected = IsSetupChecked(button);
    wasSelected ? UncheckSetup(button) : CheckSetup(button);
    ListsEdited();
    if (play && !wasSelected) {
        PlayFade();
    }
}

// --- What the desk tells

void CFadingWnd::ShowClosing() {
    // The fade lets go of its scenes before the lists are emptied, and FollowFade puts slider,
    // time and lamps back to rest.
    fade.Forget();
    FollowFade();
    outColumn->list->Clear();
    inColumn->list->Clear();
}

void CFadingWnd::ShowLoaded() {
    RefreshLists();
    buttons->LayoutButtons();
    buttons->RefreshSelection();
}

void CFadingWnd::ViewsOutdated(Views views) {
    if (views.testFlag(View::PageButtons)) {
        RefreshLists();  // the copy of a listed scene is listed too
    }
}

void CFadingWnd::EditModeChanged(bool) {
    ShowControls();
}

void CFadingWnd::SceneRenamed(CScene &scene) {
    if (IsListed(scene)) {
        RefreshLists();
    }
}

void CFadingWnd::SceneGone(CScene &scene) {
    // The fade hears of it first, listed or not, as it may be using the scene. FollowFade then
    // shows whether the fade has ended by that.
    fade.SceneGone(scene);
    FollowFade();
    if (IsListed(scene)) {
        // It is still on its page.
        scene.inFadeOutList = scene.inFadeInList = false;
        ListsEdited();
    }
}

// An empty text means that the scene may be edited. Only a running fade blocks it, and only for
// scenes that one of the sides takes.
QString CFadingWnd::WhyNotEdited(const CScene &scene) const {
    const bool takesPart = fade.IsFading() && (kFadeOut.Takes(scene) || kFadeIn.Takes(scene));
    return takesPart ? Translate(Text::FadingBlocksEditing) : QString();
}

void CFadingWnd::TimerTick(int) {
    // A fade that ends in this tick is followed at once, so the slider is already back at 0 and
    // the condition below keeps it there. While the hand holds the slider or the fade is paused,
    // the slider is left where it is.
    fade.Tick();
    FollowFade();
    if (fade.IsFading() && !isSliderGrabbed && !fade.IsPaused()) {
        slider->SetValue(fade.Percent(), false);
        time->SetTime(fade.Elapsed());
    }
}

// --- The fade

void CFadingWnd::FollowFade() {
    // Makes repeated calls harmless to the display: without a beginning or an end since the last
    // call, no lamp or value is sent and no control is reset.
    if (showsFade == fade.IsFading()) {
        return;
    }
    showsFade = fade.IsFading();
    ShowControls();
    if (showsFade) {
        SendPlayLamp(true);
        return;
    }
    slider->SetValue(0, false);
    time->SetTime(0);
    GetMainWnd().Feedback().SendTriggerFlash(TriggersOf(COptionsStore::StopFading));
    SendPlayLamp(false);
    SendSliderValue(0);
}

// Lists, adding and inverting are locked during a fade, pause and end outside of one. Play depends
// on the edit mode alone, since the same button also stops.
void CFadingWnd::ShowControls() {
    for (QWidget *widget : std::initializer_list<QWidget *>{outColumn->list, inColumn->list, addButton, invertButton}) {
        widget->setDisabled(showsFade);
    }
    pauseButton->setEnabled(showsFade);
    pauseButton->setChecked(fade.IsPaused());
    endButton->setEnabled(showsFade);
    playButton->setDisabled(GetDesk().state.editMode);
    playButton->SetIcon(showsFade ? Icon32::Stop : Icon32::Play);
    playButton->SetTip(showsFade ? Text::Stop : Text::Play);
}

void CFadingWnd::PlayStop() {
    const bool stops = fade.IsFading();
    // When this returns true the click was meant for the trigger and the fade stays as it is. The
    // trigger offered is that of what the button would do now: stop or play.
    if (GetMainWnd().Triggers().EditTriggerOnAlt(
            TriggersOf(stops ? COptionsStore::StopFading : COptionsStore::PlayFading))) {
        return;
    }
    // Start returns a value and Stop doesn't; the cast gives both branches the type void.
    stops ? fade.Stop() : void(fade.Start());
    FollowFade();
}

void CFadingWnd::PlayFade() {
    fade.Start();
    FollowFade();
}

void CFadingWnd::SetPaused(bool on) {
    // The play lamp is dark while the fade is paused, and is sent only when the state really
    // changes.
    if (fade.IsFading() && on != fade.IsPaused()) {
        fade.SetPaused(on);
        SendPlayLamp(!on);
    }
    pauseButton->setChecked(fade.IsPaused());
}

void CFadingWnd::OnSliderPressed() {
    isSliderGrabbed = true;
    // Noted before the first move can start a fade, because OnSliderReleased treats a fade begun
    // by this hand differently.
    isNewFade = !fade.IsFading();
    fade.SetHeld(true);
    // A fade that already runs takes the place of the slider at once, without waiting for the
    // first move.
    if (fade.IsFading()) {
        OnSliderMoved(slider->Value());
    }
}

void CFadingWnd::OnSliderMoved(int value) {
    // Any place above 0 starts the fade, 0 starts none. In a fade that runs, 0 is a place like
    // others and goes on to MoveTo.
    if (isSliderGrabbed && value > 0) {
        PlayFade();
    }
    if (!isSliderGrabbed || !fade.IsFading()) {
        return;
    }
    if (value >= kSliderEnd) {
        fade.MoveToEnd();
        FollowFade();
        // Ends the grab although the mouse button may still be down, so that further moves of the
        // same drag can't start another fade.
        OnSliderReleased();
        return;
    }
    time->SetTime(fade.MoveTo(value));
    SendSliderValue(value);
}

void CFadingWnd::OnSliderReleased() {
    isSliderGrabbed = false;
    fade.SetHeld(false);
    // Pulled to 30 and back to 0, a fade that this hand began is taken back. One that was already
    // running goes on from 0, unless it is paused. The exchange clears the mark, so a second
    // release, as after reaching 100, finds it false.
    if (const bool wasNew = std::exchange(isNewFade, false); slider->Value() == 0 && (wasNew || fade.IsPaused())) {
        fade.TakeBack();
        FollowFade();
    }
    pauseButton->setChecked(fade.IsPaused());
    if (!fade.IsFading()) {
        slider->SetValue(0, false);
    }
}

// --- Triggers

void CFadingWnd::FireTrigger(const TriggerEvent &event) {
    // One event may serve several commands, so each part looks at it in turn and sees the fade as
    // the part before has left it.
    FirePlay(event);
    if (RunsCommand(TriggersOf(COptionsStore::StopFading), event)) {
        fade.Stop();
        FollowFade();
    }
    FireSlider(event);
    FireButtons(event);
}

void CFadingWnd::FirePlay(const TriggerEvent &event) {
    const std::optional<bool> runs =
        GetRunState(TriggersOf(COptionsStore::PlayFading), event, fade.IsFading() && !fade.IsPaused());
    // During a fade the play trigger resumes or pauses: a paused one counts as not running.
    // Without a fade only "on" has an effect.
    if (runs && fade.IsFading()) {
        SetPaused(!*runs);
    } else if (runs.value_or(false)) {
        PlayFade();
    }
}

/// After a key the fade goes on by time; a fader keeps it in its hand.
void CFadingWnd::FireSlider(const TriggerEvent &event) {
    CTriggerSet &triggers = TriggersOf(COptionsStore::CursorFading);
    // A level is compared with where the fade stands: unknown without a fade, the slider's place
    // when paused, moving otherwise. A key always starts from the slider.
    const int faderPlace = !fade.IsFading() ? kUnknownLevel : fade.IsPaused() ? slider->Value() : kMovingLevel;
    const int place = IsLevel(event) ? faderPlace : slider->Value();
    const std::optional<int> value = GetLevel(triggers, event, place, KeyLevel::Toggles);
    if (!value) {
        return;
    }
    const bool isDriven = event.kind == TriggerEvent::Midi && triggers.HasMidiOutput();  // to 0 after each fade
    const bool isFader = IsLevel(event) && !isDriven;
    // A fader left at 100 after a fade is up: a move to 80 is swallowed, 0 clears the mark but
    // starts nothing, and the next move to 5 begins a new fade. Controls that are driven back
    // don't need this.
    if (IsLevel(event) && (fade.IsDecided() || (isFader && isFaderUp && !fade.IsFading()))) {
        isFaderUp = isFader && *value > 0;
        return;
    }
    // Stands in for a hand on the slider: without the grab OnSliderMoved would ignore the value.
    // OnSliderReleased below lets go again.
    isSliderGrabbed = true;
    fade.SetHeld(true);
    slider->SetValue(*value, true);
    if (event.kind != TriggerEvent::KeyPress) {
        // A level of 40 leaves the fade paused at 40, where the next level takes it further.
        SetPaused(*value < kSliderEnd);
        isFaderUp = isFader && *value > 0;
    }
    OnSliderReleased();
}

/// Keys and the buttons of an interface also take a set-up away again. A text applies all that wait for it.
void CFadingWnd::FireButtons(const TriggerEvent &event) {
    const bool toggles = event.kind == TriggerEvent::KeyPress || event.kind == TriggerEvent::Buttons;
    const OwnedList<CFadingButton> &all = GetShow()->Content().fadingButtons;
    for (int i = 0; i < all.Count(); ++i) {
        if (!GetTriggerState(all.At(i)->triggers, event).value_or(false)) {
            continue;
        }
        // Other events only apply a set-up, so one that is already checked stays checked when its
        // trigger fires again.
        if (toggles || !IsSetupChecked(*all.At(i))) {
            SelectFadingButton(i, false);
        }
        // The first button that fires uses up the event, even if its set-up was checked already
        // and nothing changed.
        if (event.kind != TriggerEvent::Text) {
            return;
        }
    }
}
