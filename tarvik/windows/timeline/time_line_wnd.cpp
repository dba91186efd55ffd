/*
 * Keeps one pane in step with the several time lines stored in the show: a time line is loaded
 * into the pane, edited and played there, and written back before another takes its place.
 * LoadTimeLine sets the show's currentTab and StoreTimeLine writes to it, so that index has to
 * name the time line in the pane whenever the pane is stored. While isLoaded is false nothing is
 * written back, which keeps an emptied pane from replacing real data until ShowLoaded fills it
 * again. Calls from trigger buttons, scenes and the desk are handed on to the parts of the pane.
 */
#include "tarvik/windows/timeline/time_line_wnd.h"

#include <QPushButton>
#include <QVBoxLayout>
#include <algorithm>
#include <utility>

#include "common/widgets/message_box.h"
#include "common/widgets/modal_boxes.h"
#include "common/windows/timeline/bars/transport_bar.h"
#include "common/windows/timeline/lines/time_line_ctrl.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/pages/page.h"
#include "tarvik/model/pages/page_scene.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/model/timeline/scene_time_block.h"
#include "tarvik/widgets/tabs/vn_tabs_wnd.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"
#include "tarvik/windows/pages/scene_uses.h"
#include "tarvik/windows/pages_window.h"
#include "tarvik/windows/timeline/scene_recorder.h"

namespace {

// This is the show's own set and not a copy, so what is written through the reference changes the
// show at once.
CTimeLineSet &Stored() {
    return GetShow()->Content().timeLineSet;
}

// Buttons name a time line by its index, which is why closing or dropping a tab has to renumber
// them.
QString ButtonsThatGoTo(int timeLine) {
    return TriggerButtonsThat([=](const CTriggerButtonData &button) { return button.timeLineIndex == timeLine; });
}

// With an empty set even 0 is no time line.
bool IsTimeLine(int index) {
    return index >= 0 && index < int(Stored().timeLines.size());
}

/// Whether the blocks alone don't give the light: a hand has stopped one of their scenes, or has started others after
/// them, or what they took over.
bool IsLitByHand(const TimeLines &lines) {
    bool isByHand = false;
    ForEachBlock(lines, [&isByHand](const CTimeBlock &any) {
        // From gives null for a block of another kind, and a scene block has no scene once that
        // scene is gone, so both are tested before the flags.
        const CSceneTimeBlock *const block = CSceneTimeBlock::From(any);
        isByHand |= block && block->scene && block->playing && !block->scene->followsTimeLine;
    });
    const ShowContent &content = GetShow()->Content();
    for (const auto &page : content.pages) {
        // Held in a const variable because a range-for over a QVector that isn't const may detach
        // it and copy the data.
        const QVector<CScene *> on = page->ScenesOn();
        for (const CScene *scene : on) {
            // A scene that follows the time line should have been started by a block. One that
            // doesn't follow counts here only when its beat is armed; its place among the playing
            // entries is judged below.
            isByHand |= scene->followsTimeLine ? !scene->startedByBlock : scene->beatArmed;
        }
    }
    const QVector<CPageScene *> &entries = content.playingEntries;
    const auto isOther = [](const CPageScene *entry) { return !entry->scene->followsTimeLine; };
    // The entries must be scenes of their own first and followers after them. With o for an own
    // scene and f for a follower, "o o f" passes, "f o" fails the partition, and "o o" passes the
    // partition but is caught by its last entry. An empty list passes both tests.
    return isByHand || !std::is_partitioned(entries.begin(), entries.end(), isOther) ||
           (!entries.isEmpty() && isOther(entries.last()));
}

}  // namespace

CTimeLineWnd::CTimeLineWnd(QWidget *mainWindow)
    : QWidget(mainWindow), host(mainWindow), tabs(new CVNTabsWnd({tr("Line 1")}, false, kLockEditTimeLine, this)) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(0, 0, 0, 0);
    column->setSpacing(0);
    // The pane is a member and also becomes a child widget. Members are destroyed before the
    // QWidget base deletes its children, so it isn't deleted twice.
    column->addWidget(&pane, 1);
    column->addWidget(tabs);

    tabs->tabs->alsoGoes = ButtonsThatGoTo;
    tabs->tabs->SetDragEnabled(true);
    // Applied before visibleChanged is connected, so restoring the option can't write it back.
    tabs->SetTabsVisible(GetOptions()->windowParams.timelineTabs);
    connect(tabs, &CVNTabsWnd::visibleChanged, [](bool visible) { GetOptions()->windowParams.timelineTabs = visible; });
    connect(tabs->tabs, &CTabStrip::tabAdded, this, &CTimeLineWnd::OnTabAdded);
    connect(tabs->tabs, &CTabStrip::tabChanged, this, &CTimeLineWnd::OnTabChanged);
    connect(tabs->tabs, &CTabStrip::tabClosed, this, &CTimeLineWnd::OnTabClosed);
    connect(tabs->tabs, &CTabStrip::tabDropped, this, &CTimeLineWnd::OnTabDropped);
    connect(tabs->tabs, &CTabStrip::doubleClicked, this, &CTimeLineWnd::OnTabDoubleClicked);
    connect(pane.transportBar, &CTransportBar::importWanted, this, &CTimeLineWnd::Import);
    connect(&pane.parts.transport, &CTransport::stateChanged, this, &CTimeLineWnd::OnStateChanged);
}

void CTimeLineWnd::OnStateChanged() {
    GetDesk().state.recording = pane.parts.transport.IsRecording();
    // This runs at each change of state, also when nothing was being recorded, so EndRecording has
    // to bear a call without a recording.
    if (!GetDesk().state.recording) {
        EndRecording(pane.parts);
    }
    // A paused time line still counts as playing, which Pause relies on as well, so the followers
    // are freed at a stop and not at a pause.
    if (!IsPlaying()) {
        GetShow()->playback.FreeFollowers();
    }
    CPagesWindow *const pages = GetMainWnd().Windows().pages;
    if (pages && !IsPlaying()) {
        pages->TimeLineStopped();
    }
}

// --- The show

void CTimeLineWnd::ShowClosing() {
    // Stopping comes first, while the pane still holds the time line that plays. isLoaded is
    // cleared before the empty data goes in, so that a later StoreTimeLine can't write that
    // emptiness into the show.
    StopPlaying();
    isLoaded = false;
    markerLinks.Expect(-1);
    pane.Load(CTimeLineData(), MakeTimeLine);
    pane.parts.mediaBlocks.ForgetFiles();
}

void CTimeLineWnd::ShowLoaded() {
    if (isLoaded) {
        return;  // fixtures or scenes were imported: the pane is still right
    }
    // LoadTimeLine falls back to index 0, so there has to be at least one time line.
    if (Stored().timeLines.empty()) {
        Stored().timeLines.emplace_back();
    }
    QStringList names;
    for (const CTimeLineData &timeLine : Stored().timeLines) {
        names << timeLine.name;
    }
    tabs->tabs->SetTabs(names);
    LoadTimeLine(Stored().currentTab);
    // The flags are cleared as they are read, so loading the same content again doesn't start it a
    // second time. StoreView sets at most one of the two.
    if (std::exchange(Stored().playing, false)) {
        pane.outside.GoOn();
    }
    if (std::exchange(Stored().paused, false)) {
        pane.parts.transport.GoOnPaused();
    }
}

void CTimeLineWnd::StoreView() {
    StoreTimeLine();
    // paused has to be set first, as the next two lines read it. A time line that runs or is
    // stopped stores false for isLitByHand, whatever the light is.
    Stored().paused = pane.parts.transport.StandsStill();
    Stored().playing = IsPlaying() && !Stored().paused;
    Stored().isLitByHand = Stored().paused && IsLitByHand(pane.parts.editor.Lines());
}

void CTimeLineWnd::LoadTimeLine(int index) {
    // The set must not be empty, since any invalid index becomes 0. What the pane held is not
    // stored here; a caller that wants to keep it calls StoreTimeLine before.
    index = IsTimeLine(index) ? index : 0;
    Stored().currentTab = index;
    tabs->tabs->SetCurrent(index);
    markerLinks.Expect(index);
    pane.Load(Stored().timeLines[size_t(index)], MakeTimeLine);
    isLoaded = true;
    // Remembered so that OptionsChanged can tell a lock that has just been lifted from one that
    // was never set.
    wasLocked = host.IsLocked(TimeLineRight::Edit);
}

void CTimeLineWnd::StoreTimeLine() {
    const int index = Stored().currentTab;
    if (isLoaded && IsTimeLine(index)) {
        pane.Store(Stored().timeLines[size_t(index)], MakeTrack);
        markerLinks.Number(index);
    }
}

/// Nothing when the user cancels.
std::optional<bool> CTimeLineWnd::AskToAppend() {
    const CModalGuard guard;
    CMessageBox box(QMessageBox::Question, Translate(Text::Import), Translate(Text::AddOrReplaceTimeLines),
                    QMessageBox::Yes | QMessageBox::No | QMessageBox::Cancel, this);
    box.button(QMessageBox::Yes)->setText(Translate(Text::Add));
    box.button(QMessageBox::No)->setText(Translate(Text::ReplaceAll));
    box.setDefaultButton(QMessageBox::Yes);
    const QMessageBox::StandardButton answer = box.Run();
    // Yes gives true for adding, No gives false for replacing, and Cancel gives no value, so the
    // caller has to test for a value before reading the answer.
    return answer == QMessageBox::Cancel ? std::nullopt : std::optional(answer == QMessageBox::Yes);
}

void CTimeLineWnd::Import() {
    if (IsPlaying() || GetDesk().state.editMode || !host.Allow(TimeLineRight::Edit)) {
        return;
    }
    const QString path =
        AskOpenFile(this, Translate(Text::OpenProject), importFolder, Translate(Text::Projects) + " (*.ol3)");
    if (path.isEmpty()) {
        return;
    }
    const std::optional<bool> appends = AskToAppend();
    if (!appends) {
        return;
    }
    StopPlaying();  // a trigger may have started it meanwhile
    // The edits in the pane have to be in the show before the receiver works on it, and isLoaded
    // has to be false or ShowLoaded would return without reloading. The signal needs a direct
    // connection, because ShowLoaded follows it at once.
    StoreView();
    isLoaded = false;
    emit importWanted(path, *appends);
    ShowLoaded();
}

// --- Settings

void CTimeLineWnd::SetLock(bool release) {
    pane.SetLock(release);
    wasLocked = host.IsLocked(TimeLineRight::Edit);
}

/// The bars show the lock and whether time code is followed.
void CTimeLineWnd::OptionsChanged() {
    // The argument is true only when the lock has gone from set to lifted. Staying locked, staying
    // unlocked and becoming locked all give false. SetLock then updates wasLocked for the next
    // comparison.
    SetLock(wasLocked && !host.IsLocked(TimeLineRight::Edit));
    pane.parts.media.TakePlayerTypes();
}

// --- Tabs

void CTimeLineWnd::AddTimeLine() {
    if (tabs->tabs->AddTab(Translate(Text::New))) {
        OnTabAdded();
    }
}

void CTimeLineWnd::OnTabAdded() {
    const int added = tabs->tabs->Current();
    // The time line is appended, so the new tab has to be the last one and already the current one
    // for tab and index to agree. If the user then refuses to stop playback, the time line is kept
    // but the old tab is shown again.
    Stored().timeLines.emplace_back().name = tabs->tabs->Name(added);
    OnTabChanged(added);
    host.MarkModified();
}

/// Only the shown one plays.
bool CTimeLineWnd::MayLeaveTimeLine() {
    return !IsPlaying() || AskToGoOn(this, Translate(Text::Timeline), Translate(Text::StopTimelineQuestion));
}

void CTimeLineWnd::OnTabChanged(int tab) {
    // Until LoadTimeLine runs, currentTab still names the old tab. That lets a refusal put the tab
    // strip back, and it lets StoreTimeLine write the pane to the time line it came from.
    if (!MayLeaveTimeLine()) {
        tabs->tabs->SetCurrent(Stored().currentTab);
        return;
    }
    StopPlaying();
    StoreTimeLine();
    LoadTimeLine(tab);
}

void CTimeLineWnd::OnTabClosed(int tab) {
    if (!IsTimeLine(tab)) {
        return;
    }
    int &shown = Stored().currentTab;
    const bool isShown = tab == shown;
    if (isShown) {
        StopPlaying();
    }
    // Has to happen while the old indices still hold; after the erase, currentTab could name a
    // neighbour.
    StoreTimeLine();
    Stored().timeLines.erase(Stored().timeLines.begin() + tab);
    // Closing tab 1 of four maps 0 to 0, 1 to -1, 2 to 1 and 3 to 2.
    GetShow()->pages.RenumberTimeLines([tab](int index) { return index == tab ? -1 : index - (index > tab); });
    if (isShown) {
        // LoadTimeLine doesn't write the pane back, so the closed time line isn't stored over the
        // one that moved into its place.
        LoadTimeLine(0);
    } else {
        // The pane keeps its time line and only the index moves: with 3 shown, closing 1 gives 2,
        // while closing 4 leaves 3.
        shown -= shown > tab;
        tabs->tabs->SetCurrent(shown);
    }
    host.MarkModified();
}

/// The one that was dragged is the shown one, and plays on.
void CTimeLineWnd::OnTabDropped(int from, int to) {
    if (!IsTimeLine(from) || !IsTimeLine(to)) {
        return;
    }
    // The two change places and those between them stay: dropping 0 on 2 maps 0 to 2 and 2 to 0,
    // and 1 keeps its index.
    const auto swapped = [from, to](int index) { return index == from ? to : index == to ? from : index; };
    std::swap(Stored().timeLines[size_t(from)], Stored().timeLines[size_t(to)]);
    // The index moves along with its entry, so the pane needs no reload and its next store goes to
    // the right time line.
    Stored().currentTab = swapped(Stored().currentTab);
    GetShow()->pages.RenumberTimeLines(swapped);
    host.MarkModified();
}

void CTimeLineWnd::OnTabDoubleClicked(int tab) {
    if (!host.Allow(TimeLineRight::Edit)) {
        return;
    }
    const QString name = AskText(this, Translate(Text::Rename), Translate(Text::Name) + " :", tabs->tabs->Name(tab));
    // The index is tested after the dialog, because the set may have changed while it was open.
    if (!name.isEmpty() && IsTimeLine(tab)) {
        Stored().timeLines[size_t(tab)].name = name;
        tabs->tabs->SetName(tab, name);
        host.MarkModified();
    }
}

// --- Trigger buttons and triggers

/// With the desk's own pause, which halts the light, too.
void CTimeLineWnd::Pause(bool pause) {
    CTransport &transport = pane.parts.transport;
    if (IsPlaying() && pause != transport.IsPaused()) {
        pane.outside.WhenAllowed([this, &transport, pause] {
            transport.SetPaused(pause);
            // Read back from the transport rather than taken from the argument, so that the light
            // halts only if the time line did.
            haltsLight = transport.IsPaused();
            GetMainWnd().Live().SetPause(haltsLight);
        });
    } else if (!pause && std::exchange(haltsLight, false)) {  // a jump or "Play" has let the time line go on alone
        // The exchange lets this happen once per halt. A further release finds haltsLight false,
        // so a pause of the light that didn't come from here is left alone.
        GetMainWnd().Live().SetPause(false);
    }
}

void CTimeLineWnd::GoTo(int ms) {
    pane.outside.WhenAllowed([this, ms] { pane.parts.transport.SetPosition(ms); });
}

void CTimeLineWnd::GoToMarker(CTimeMarker &marker) {
    // The callable holds the index and not the marker, so it needs nothing of the marker when it
    // runs.
    const int index = pane.parts.scale.Markers().IndexOf(&marker);
    pane.outside.WhenAllowed([this, index] { pane.parts.transport.GoToMarker(index); });
}

QVector<CTimeMarker *> CTimeLineWnd::Markers() const {
    // The pointers stay owned by the scale and are good only until its markers change.
    QVector<CTimeMarker *> markers;
    for (const auto &marker : pane.parts.scale.Markers().markers) {
        markers.append(marker.get());
    }
    return markers;
}

void CTimeLineWnd::TriggersEdited(const CTriggerSet &triggers) {
    const auto &markers = pane.parts.scale.Markers().markers;
    // The set is recognised by its address, not by its content, so equal triggers that belong to a
    // button don't count.
    if (std::any_of(markers.begin(), markers.end(),
                    [&triggers](const auto &marker) { return &marker->triggers == &triggers; })) {
        pane.parts.editor.Commit();
    }
}

void CTimeLineWnd::FireTrigger(const TriggerEvent &event) {
    // Return is kept for adding a marker and isn't passed on as a trigger; in edit mode it does
    // nothing. Enter on the keypad is another key in Qt and goes on like the rest.
    if (event.kind != TriggerEvent::KeyPress || event.key != Qt::Key_Return) {
        pane.outside.FireTrigger(event);
    } else if (!GetDesk().state.editMode) {
        pane.AddMarkerByKey();
    }
}

// --- Scenes

QVector<CTimeLine *> CTimeLineWnd::SceneLines() const {
    // A position in this list is what AddSceneBlock takes as sceneLine, and SceneLineNames has the
    // same order, so both have to go through here.
    QVector<CTimeLine *> lines;
    for (const auto &line : pane.parts.editor.Lines()) {
        if (line->kind == kSceneTrack) {
            lines.append(line.get());
        }
    }
    return lines;
}

QStringList CTimeLineWnd::SceneLineNames() const {
    QStringList names;
    for (const CTimeLine *line : SceneLines()) {
        names << line->name;
    }
    return names;
}

void CTimeLineWnd::AddSceneBlock(CPage &page, CScene &scene, int sceneLine) {
    if (!host.Allow(TimeLineRight::Edit)) {
        return;
    }
    // A negative number asks for a new line. A number past the end, such as 2 when there are two
    // scene lines, gives null, and nothing is added.
    CTimeLine *const line = sceneLine < 0 ? &pane.parts.editor.InsertSceneLine(-1) : SceneLines().value(sceneLine);
    if (line) {
        pane.commands.AddAtCursor(*line, CSceneTimeBlock::New(page, scene));
    }
}

QString CTimeLineWnd::UsesOf(const QVector<CScene *> &scenes) {
    // The search goes through the stored data, so edits that are only in the pane have to be
    // written there first.
    StoreTimeLine();
    const QStringList places = Stored().PlacesOf(
        [&scenes](const CTimeBlockData &block) { return block.scene && scenes.contains(block.scene); });
    return places.isEmpty() ? QString() : NameThings(Translate(Text::UsedInTimelines), places);
}

void CTimeLineWnd::SceneStarted(CPage &page, CScene &scene) {
    RecordSceneStart(pane.parts, page, scene);
}

void CTimeLineWnd::SceneEnding(CPage &, CScene &scene) {
    RecordSceneStop(pane.parts, scene);
}

void CTimeLineWnd::EditModeChanged(bool on) {
    pane.transportBar->SetSceneEditing(on);
    // Relies on the show still naming the edited scene when edit mode is switched off.
    CScene *const edited = GetShow()->Content().editScene;
    if (!on && edited) {
        SceneRenamed(*edited);  // and it may have another length
    }
}

void CTimeLineWnd::SceneRenamed(CScene &scene) {
    // With the same scene as old and new, this only renews the page and the text of its blocks.
    FollowScene(scene, &scene);
}

void CTimeLineWnd::SceneGone(CScene &scene) {
    FollowScene(scene, nullptr);
}

/// Undo points and the clipboard follow too: they must not bring back a scene that is gone.
void CTimeLineWnd::FollowScene(const CScene &scene, CScene *now) {
    // The page is null when the scene is gone or no page holds it, and the blocks then lose their
    // scene too: they have both or neither.
    CPage *const page = now ? GetShow()->pages.PageOf(*now) : nullptr;
    bool isUsed = false;
    pane.parts.editor.ForEachCopy([&](CTimeBlock &block) {
        CSceneTimeBlock *const sceneBlock = CSceneTimeBlock::From(block);
        if (sceneBlock && sceneBlock->scene == &scene) {
            sceneBlock->page = page;
            sceneBlock->scene = page ? now : nullptr;
            sceneBlock->UpdateText();
            isUsed = true;
        }
    });
    if (isUsed) {
        pane.parts.editor.Refresh();
    }
}

// An empty text means that nothing speaks against editing. Searching the pane alone is enough, as
// only the time line in it plays.
QString CTimeLineWnd::WhyNotEdited(const CScene &scene) const {
    bool isUsed = false;
    ForEachBlock(pane.parts.editor.Lines(), [&](const CTimeBlock &block) {
        isUsed |= CSceneTimeBlock::From(block) && CSceneTimeBlock::From(block)->scene == &scene;
    });
    return IsPlaying() && isUsed ? Translate(Text::TimelineBlocksEditing) : QString();
}
