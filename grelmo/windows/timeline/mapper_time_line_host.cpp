/*
 * Connects one time line to the mapper around it. Rights are asked of the main window's lock,
 * edits are counted in the project's state, and triggers, player types and time code come from the
 * options. TriggersOf is the step shared by editing and feedback: it turns a command into the
 * trigger set that both then work on.
 */
#include "grelmo/windows/timeline/mapper_time_line_host.h"

#include "grelmo/project/access.h"
#include "grelmo/project/project.h"
#include "grelmo/project/settings/options_store.h"
#include "grelmo/windows/main_wnd.h"

namespace {

LockFeature FeatureOf(TimeLineRight right) {
    // Any right other than Play falls under the edit lock.
    return right == TimeLineRight::Play ? kLockPlayTimeLine : kLockEditTimeLine;
}

}  // namespace

bool CMapperTimeLineHost::Allow(TimeLineRight right) {
    return GetMainWnd().Lock().CheckLock(FeatureOf(right));
}

bool CMapperTimeLineHost::IsLocked(TimeLineRight right) const {
    return GetMainWnd().Lock().IsLocked(FeatureOf(right));
}

/// No other window shows what a time line holds, so none is told.
void CMapperTimeLineHost::MarkModified() {
    GetMapper().state.changes.Add();
}

void CMapperTimeLineHost::MarkPlayed() {
    GetMapper().state.changes.AddPassing();
}

CTriggerSet &CMapperTimeLineHost::TriggersOf(TimeLineCommand command) {
    auto &sets = GetOptions()->timeLineTriggers;
    // The command's value is the index, so the array has to keep the order of the enum. It holds
    // pointers so that callers change the set in the options, not a copy.
    return *std::array{&sets.play, &sets.stop, &sets.go, &sets.previous, &sets.next}[size_t(command)];
}

bool CMapperTimeLineHost::EditTrigger(CTriggerSet &set, QWidget *parent) {
    return GetMainWnd().Triggers().EditTrigger(set, parent);
}

bool CMapperTimeLineHost::EditTriggerOnAlt(TimeLineCommand command) {
    return GetMainWnd().Triggers().EditTriggerOnAlt(TriggersOf(command));
}

void CMapperTimeLineHost::SendTriggerOutput(TimeLineCommand command, bool on) {
    // Play lasts, so its output is switched with `on`; the other commands only flash, and `on` is
    // ignored for them.
    if (command == TimeLineCommand::Play) {
        GetMainWnd().Feedback().SendTriggerOutput(TriggersOf(command), on);
    } else {
        GetMainWnd().Feedback().SendTriggerFlash(TriggersOf(command));
    }
}

bool CMapperTimeLineHost::FollowsTimeCode() const {
    return GetOptions()->midiTimeCode.in;
}

int &CMapperTimeLineHost::PlayerType(int lineKind) {
    auto &types = GetOptions()->playerTypes;
    return lineKind == kVideoTrack ? types.video : types.sound;
}

/// One by one: QueueReleaseAll would also take what a new start plays before the next tick.
void CMapperTimeLineHost::ReleaseScenes() {
    CProject &project = *GetProject();
    project.playSlots.ForEachItem([&](const CSceneRenderer &item) {
        if (!all.Holds(item.id)) {
            project.playback.RemoveItem(item.id);
        }
    });
}
