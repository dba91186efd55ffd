/*
 * Keeps one tab for each time line of the project and passes project events, time, triggers and
 * remote commands on to them. The tabs and the stored records are parallel lists: the same index
 * means the same time line, so adding, closing and dropping have to change both. The tabs hold the
 * edited state, and StoreView() copies it into the records before these are read or saved. A
 * separate list holds the tabs that play, in the order they started, and the first of them gives
 * the leading position.
 */
#include "grelmo/windows/timeline/dock_time_line_wnd.h"

#include <QStackedWidget>

#include "common/base/erase_if.h"
#include "common/media/beat_detector.h"
#include "common/platform/audio_devices.h"
#include "common/triggers/trigger_match.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/timeline/bars/transport_bar.h"
#include "common/windows/timeline/lines/time_line_ctrl.h"
#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/widgets/tabs_wnd.h"
#include "grelmo/windows/main_wnd.h"

namespace {

constexpr int kTitleIconSize = 16;
constexpr int kLooksDelayMs = 200;  // a slider edits the project with each move

CTimeLineSet &Stored() {
    return GetProject()->content.timeLines;
}

QString NameUses(const QStringList &places) {
    return places.isEmpty() ? QString() : NameThings(Translate(Text::UsedInTimelines), places);
}

bool IsEditingLocked() {
    return GetMainWnd().Lock().IsLocked(kLockEditTimeLine);
}

/// Closing a tab deletes a time line, so the user lock holds here too.
class CLockedTabs : public CTabsWnd {
public:
    explicit CLockedTabs(QWidget *parent) : CTabsWnd({}, false, parent) {}

protected:
    bool MayEdit() override { return GetMainWnd().Lock().CheckLock(kLockEditTimeLine); }
};

}  // namespace

template <class Act>
void CDockTimeLineWnd::ForEachTab(Act act) const {
    for (const auto &tab : tabs) {
        act(*tab);
    }
}

CDockTimeLineWnd::CDockTimeLineWnd(QWidget *parent)
    : OLDockWidget("Timeline", Text::Timeline, parent, kTitleIconSize, SkinSheet::LightToolBar),
      pages(new QStackedWidget(this)),
      tabBar(new CLockedTabs(this)) {
    AddTitleSpacer();
    AddTitleButtons();
    setWidget(new QWidget(this));
    auto *column = new QVBoxLayout(widget());
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    column->addWidget(pages, 1);
    column->addWidget(tabBar);

    tabBar->SetFirstMovable(0);
    tabBar->SetDragEnabled(true);
    connect(tabBar, &CTabStrip::tabAdded, this, &CDockTimeLineWnd::OnTabAdded);
    connect(tabBar, &CTabStrip::tabChanged, this, &CDockTimeLineWnd::SelectTab);
    connect(tabBar, &CTabStrip::tabClosed, this, &CDockTimeLineWnd::OnTabClosed);
    connect(tabBar, &CTabStrip::tabDropped, this, &CDockTimeLineWnd::OnTabDropped);
    connect(tabBar, &CTabStrip::doubleClicked, this, &CDockTimeLineWnd::OnTabDoubleClicked);

    looksTimer.setSingleShot(true);
    // One pass over the tabs serves all the edits made since the timer was started.
    connect(&looksTimer, &QTimer::timeout, this, [this] { ForEachTab(std::mem_fn(&CTimeLineTab::UpdateLooks)); });
    wasLocked = IsEditingLocked();
    TakeAudioOutput();
    // The main window and the project's playback now refer to this dock, so the destructor has to
    // clear both.
    GetMainWnd().timeLine = this;
    GetProject()->playback.isHeldByTimeLine = [this](PlayItemId item) { return Holds(item); };
}

CDockTimeLineWnd::~CDockTimeLineWnd() {
    GetMainWnd().timeLine = nullptr;
    GetProject()->playback.isHeldByTimeLine = nullptr;
}

// --- The project

void CDockTimeLineWnd::ProjectClosing() {
    // Stopping comes first, while the tabs still exist, so that OnStateChanged() can take them off
    // the list of those that play. That list holds bare pointers.
    StopAll();
    tabs.clear();
}

/// An import only appends records: the tabs that are there keep their history, and play on.
void CDockTimeLineWnd::ProjectLoaded(bool) {
    // ProjectClosing() has emptied the tabs if another project is being loaded; after an import
    // they are still there.
    const bool isAnother = tabs.empty();
    CTimeLineSet &stored = Stored();
    QStringList names;
    for (const CTimeLineData &timeLine : stored.timeLines) {
        names << timeLine.name;
    }
    // If an import brings three time lines up to five, two tabs are made, for the fourth and the
    // fifth record.
    while (tabs.size() < stored.timeLines.size()) {
        AppendTab();
    }
    tabBar->SetTabs(names);
    SelectTab(stored.currentTab);
    // The exchange stands on the left so that the flag is cleared after an import too. Only a
    // newly loaded project goes on playing from it.
    if (std::exchange(stored.playing, false) && isAnother) {
        CurrentTab()->Pane().outside.GoOn();
    }
    if (std::exchange(stored.paused, false) && isAnother) {
        CurrentTab()->Transport().GoOnPaused();
    }
}

void CDockTimeLineWnd::StoreView() {
    CTimeLineSet &stored = Stored();
    const VideoWindowData *kept = nullptr;  // the project has room for one: the first that is open
    for (size_t i = 0; i < tabs.size(); ++i) {
        tabs[i]->StoreTimeLine(stored.timeLines[i]);
        const VideoWindowData *const window = tabs[i]->VideoWindow();
        // A visible window replaces a hidden one, but nothing replaces a visible one. Of a hidden,
        // a visible and another visible window, the second is kept.
        if (window && (!kept || (window->visible && !kept->visible))) {
            kept = window;
        }
    }
    if (kept) {
        // The cast limits the assignment to the video window's part of the set, so the time lines
        // and flags beside it stay.
        static_cast<VideoWindowData &>(stored) = *kept;
    }
    // This has to be set before the next line, which uses it: a time line that stands still is
    // stored as paused and not also as playing.
    stored.paused = CurrentTab() && CurrentTab()->Transport().StandsStill();
    stored.playing = CurrentTab() && CurrentTab()->Transport().IsPlaying() && !stored.paused;
}

void CDockTimeLineWnd::ProjectEdited() {
    // A timer that is already running is not started again. Otherwise a slider in steady motion
    // would put the update off until it stops; this way the looks follow about every 200 ms.
    if (!looksTimer.isActive()) {
        looksTimer.start(kLooksDelayMs);
    }
}

void CDockTimeLineWnd::SceneGone(CMatrixScene &scene) {
    ForEachTab([&scene](CTimeLineTab &tab) { tab.DetachScene(scene); });
}

void CDockTimeLineWnd::TransitionGone(CTransition &transition) {
    ForEachTab([&transition](CTimeLineTab &tab) { tab.DetachTransition(transition); });
}

QString CDockTimeLineWnd::UsesOf(const CMatrixScene &scene) {
    // The search goes through the stored records, so blocks edited in the tabs have to be copied
    // there first.
    StoreView();
    return NameUses(Stored().PlacesOf([&scene](const CTimeBlockRecord &block) { return block.scene == &scene; }));
}

QString CDockTimeLineWnd::UsesOf(const CTransition &transition) {
    StoreView();
    return NameUses(
        Stored().PlacesOf([&transition](const CTimeBlockRecord &block) { return block.transition == &transition; }));
}

void CDockTimeLineWnd::ForEachSelection(const std::function<void(CMatrixSelection &)> &act) {
    ForEachTab([&act](CTimeLineTab &tab) { tab.ForEachSelection(act); });
}

// --- Tabs

CTimeLineTab *CDockTimeLineWnd::Tab(int index) const {
    // Gives null for an index outside the list, which SelectTab() and the double click use as
    // their check.
    return index >= 0 && size_t(index) < tabs.size() ? tabs[size_t(index)].get() : nullptr;
}

CTimeLineTab *CDockTimeLineWnd::CurrentTab() const {
    return Tab(Stored().currentTab);
}

/// For the first record that has none.
void CDockTimeLineWnd::AppendTab() {
    // The tab lies on the heap, so the reference captured below stays valid when the list grows or
    // its entries are swapped.
    CTimeLineTab &tab = *tabs.emplace_back(std::make_unique<CTimeLineTab>(*this, parentWidget()));
    pages->addWidget(&tab);
    tab.Pane().parts.media.SetAudioDevice(audioOutput);
    // The new tab is already counted, so the index of the last one is also that of its record. The
    // record has to exist before this method is called.
    tab.LoadTimeLine(Stored().timeLines[tabs.size() - 1], Stored());
    connect(&tab.Transport(), &CTransport::stateChanged, this, [this, &tab] { OnStateChanged(tab); });
    connect(&tab.Pane().parts.media, &CTimeLineMedia::beat, this, [] { GetMainWnd().Beat(kBpmTimeLine); });
    connect(tab.Pane().transportBar, &CTransportBar::importWanted, this, &CDockTimeLineWnd::importWanted);
}

void CDockTimeLineWnd::SelectTab(int index) {
    // An index without a tab falls back to the first. At least one tab has to exist, because the
    // lines below use it unchecked.
    index = Tab(index) ? index : 0;
    Stored().currentTab = index;
    tabBar->SetCurrent(index);
    pages->setCurrentWidget(Tab(index));
    // A tab that is playing keeps the players it has.
    if (!Tab(index)->Transport().IsPlaying()) {
        Tab(index)->Pane().parts.media.TakePlayerTypes();  // they may have been chosen in another
    }
    GetMainWnd().SendTimeLineState(RemoteState());
}

void CDockTimeLineWnd::OnTabAdded() {
    // The record comes first, since AppendTab() loads the new tab from it.
    Stored().timeLines.emplace_back().name = Translate(Text::New);
    AppendTab();
    SelectTab(int(tabs.size()) - 1);
    GetMainWnd().SetModified();
}

void CDockTimeLineWnd::OnTabClosed(int index) {
    Tab(index)->Transport().StopPlaying();
    // Held until the end of the method, so the page is deleted only after SelectTab() has put
    // another one in its place.
    const std::unique_ptr<CTimeLineTab> closed = std::move(tabs[size_t(index)]);
    tabs.erase(tabs.begin() + index);
    // The record goes from the same position as the tab, or all later tabs would be stored into
    // the wrong time lines.
    Stored().timeLines.erase(Stored().timeLines.begin() + index);
    SelectTab(0);
    GetMainWnd().SetModified();
}

/// The one that was dragged is the shown one.
void CDockTimeLineWnd::OnTabDropped(int from, int to) {
    // Records and tabs change places alike, which keeps each tab at the index of its own record.
    std::swap(Stored().timeLines[size_t(from)], Stored().timeLines[size_t(to)]);
    std::swap(tabs[size_t(from)], tabs[size_t(to)]);
    SelectTab(to);
    GetMainWnd().SetModified();
}

void CDockTimeLineWnd::OnTabDoubleClicked(int index) {
    if (!Tab(index) || !GetMainWnd().Lock().CheckLock(kLockEditTimeLine)) {
        return;
    }
    const QString name = AskText(this, Translate(Text::Rename), Translate(Text::Name) + " :", tabBar->Name(index));
    // An empty answer leaves the old name.
    if (!name.isEmpty()) {
        Stored().timeLines[size_t(index)].name = name;
        tabBar->SetName(index, name);
        GetMainWnd().SetModified();
    }
}

// --- Playing

void CDockTimeLineWnd::OnStateChanged(CTimeLineTab &tab) {
    // Taken before the list changes, so that the comparison below can tell the first start and the
    // last stop from the rest. A second tab that starts while one is playing changes nothing for
    // the project.
    const bool wasPlaying = IsPlaying();
    if (!tab.Transport().IsPlaying()) {
        EraseIf(playing, [&tab](const CTimeLineTab *other) { return other == &tab; });
    } else if (std::find(playing.begin(), playing.end(), &tab) == playing.end()) {
        // Added at the end and only once, even if the state changes several times while the tab
        // plays. The front stays the one that has played longest.
        playing.push_back(&tab);
    }
    if (wasPlaying != IsPlaying()) {  // these rest while a time line plays
        GetProject()->playback.timeLinePlays = IsPlaying();
        GetMapper().ViewsOutdated(View::Selections | View::Transition);
    }
    if (&tab == CurrentTab()) {
        GetMainWnd().SendTimeLineState(RemoteState());
    }
}

bool CDockTimeLineWnd::Holds(PlayItemId item) const {
    // Tabs that don't play are not asked, so an item that merely occurs in their blocks doesn't
    // count as held.
    return std::any_of(playing.begin(), playing.end(),
                       [item](const CTimeLineTab *tab) { return CBlockPlayer::Holds(tab->Lines(), item); });
}

void CDockTimeLineWnd::StopAll() {
    ForEachTab([](CTimeLineTab &tab) { tab.Transport().StopPlaying(); });
}

std::optional<int> CDockTimeLineWnd::LeadingPosition() const {
    const CTransport *const leader = playing.empty() ? nullptr : &playing.front()->Transport();
    // If the first one plays but isn't running, there is no position, even if another time line
    // runs.
    return leader && leader->IsRunning() ? std::optional(leader->PositionNow()) : std::nullopt;
}

void CDockTimeLineWnd::AdvanceTime(int elapsedMs) {
    ForEachTab([elapsedMs](CTimeLineTab &tab) { tab.AdvanceTime(elapsedMs); });
}

void CDockTimeLineWnd::SceneState(CMatrixScene &scene, bool on) {
    ForEachTab([&](CTimeLineTab &tab) { tab.RecordSceneEvent(scene, on); });
}

void CDockTimeLineWnd::OnTimeCode(int ms) {
    ForEachTab([ms](CTimeLineTab &tab) { tab.Transport().AdvanceTime(ms, true); });
}

// --- Keys, triggers and remote controls

/// That of the current tab; null while it is being rendered.
CTimeLinePane *CDockTimeLineWnd::ActivePane() const {
    CTimeLineTab *const tab = CurrentTab();
    return tab && tab->isEnabled() ? &tab->Pane() : nullptr;
}

void CDockTimeLineWnd::ProcessTrigger(const TriggerEvent &event) {
    CTimeLinePane *const pane = ActivePane();
    if (!pane) {
        return;
    }
    const CTriggerSet &addMarker = GetOptions()->timeLineTriggers.addMarker;
    // The trigger for adding a marker goes first; an event that matches it doesn't reach the time
    // line's own triggers.
    if (RunsCommand(addMarker, event)) {
        pane->AddMarkerByKey();
        GetMainWnd().Feedback().SendTriggerFlash(addMarker);
    } else {
        pane->outside.FireTrigger(event);
    }
}

void CDockTimeLineWnd::OnRemoteCommand(const SpTimeLine &command) {
    if (CTimeLinePane *pane = ActivePane()) {
        pane->outside.OnRemoteCommand(command);
    }
}

SpTimeLine CDockTimeLineWnd::RemoteState() const {
    // Without an active pane the answer is a default state, so callers need no special case.
    return ActivePane() ? ActivePane()->outside.RemoteState() : SpTimeLine();
}

std::vector<TimeLineFace::Marker> CDockTimeLineWnd::Markers() {
    std::vector<Marker> markers;
    if (const CTimeLinePane *pane = ActivePane()) {
        for (const auto &marker : pane->parts.scale.Markers().markers) {
            markers.push_back({marker->GetLabel(), &marker->triggers});
        }
    }
    return markers;
}

// --- Settings

void CDockTimeLineWnd::LanguageChanged() {
    ForEachTab([](CTimeLineTab &tab) { tab.Pane().Retranslate(); });
}

/// The bars show the lock and whether time code is followed.
void CDockTimeLineWnd::OptionsChanged() {
    // True only on the step from locked to unlocked. The exchange on the left stores the new state
    // in either case, ready for the next call.
    const bool isFreed = std::exchange(wasLocked, IsEditingLocked()) && !IsEditingLocked();
    ForEachTab([isFreed](CTimeLineTab &tab) { tab.Pane().SetLock(isFreed); });
    TakeAudioOutput();
}

void CDockTimeLineWnd::TakeAudioOutput() {
    const QString &wanted = GetOptions()->audioDevices.output;
    // Options change for many reasons; the device is looked up and handed to the tabs only if its
    // name differs from the last one. The name is remembered at the same time.
    if (std::exchange(audioName, wanted) != wanted) {
        audioOutput = FindAudioDevice(QAudio::AudioOutput, wanted);
        ForEachTab([this](CTimeLineTab &tab) { tab.Pane().parts.media.SetAudioDevice(audioOutput); });
    }
}

void CDockTimeLineWnd::BoxOpening() {
    // A video that stays on top could cover the box. Each call needs its BoxClosed() to bring the
    // video back to the front.
    ForEachTab([](CTimeLineTab &tab) { tab.Pane().parts.media.SuspendVideoOnTop(); });
}

void CDockTimeLineWnd::BoxClosed() {
    ForEachTab([](CTimeLineTab &tab) { tab.Pane().parts.media.ResumeVideoOnTop(); });
}
