/*
 * Answers the shared time line's requests by passing them on to the desk: rights go to the main
 * window's lock, changes to the desk's change record, triggers and player types to the options,
 * and the video window's data to the show. TriggersOf, PlayerType and VideoWindow return
 * references into that data, so what a caller writes through them changes the options or the show
 * at once, with no separate step to store it.
 */
#include "tarvik/windows/timeline/desk_time_line_host.h"

#include "common/base/nth.h"
#include "tarvik/document/show.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/settings/options_store.h"
#include "tarvik/windows/desk_windows.h"
#include "tarvik/windows/main_wnd.h"

namespace {

LockFeature FeatureOf(TimeLineRight right) {
    return right == TimeLineRight::Play ? kLockPlayTimeLine : kLockEditTimeLine;
}

}  // namespace

bool CDeskTimeLineHost::Allow(TimeLineRight right) {
    return GetMainWnd().Lock().CheckLock(FeatureOf(right));
}

bool CDeskTimeLineHost::IsLocked(TimeLineRight right) const {
    return GetMainWnd().Lock().IsLocked(FeatureOf(right));
}

void CDeskTimeLineHost::MarkModified() {
    GetDesk().state.showChanges.Add();
}

void CDeskTimeLineHost::MarkPlayed() {
    GetDesk().state.showChanges.AddPassing();
}

// The command's number is counted on from PlayTimeLine, so the time line's entries in the options
// must keep the order of TimeLineCommand.
CTriggerSet &CDeskTimeLineHost::TriggersOf(TimeLineCommand command) {
    return GetOptions()->commandTriggers[Nth(COptionsStore::PlayTimeLine, int(command))];
}

bool CDeskTimeLineHost::EditTrigger(CTriggerSet &set, QWidget *parent) {
    return GetMainWnd().Triggers().EditTrigger(set, parent);
}

bool CDeskTimeLineHost::EditTriggerOnAlt(TimeLineCommand command) {
    return GetMainWnd().Triggers().EditTriggerOnAlt(TriggersOf(command));
}

// Play is a state that lasts, so its output follows `on`. The other commands are over at once:
// they flash, and `on` is ignored.
void CDeskTimeLineHost::SendTriggerOutput(TimeLineCommand command, bool on) {
    if (command == TimeLineCommand::Play) {
        GetMainWnd().Feedback().SendTriggerOutput(TriggersOf(command), on);
    } else {
        GetMainWnd().Feedback().SendTriggerFlash(TriggersOf(command));
    }
}

bool CDeskTimeLineHost::FollowsTimeCode() const {
    return GetOptions()->midiTimeCode.in;
}

// A kind other than kVideoTrack gets the sound player.
int &CDeskTimeLineHost::PlayerType(int lineKind) {
    auto &types = GetOptions()->playerTypes;
    return lineKind == kVideoTrack ? types.video : types.sound;
}

VideoWindowData &CDeskTimeLineHost::VideoWindow() {
    return GetShow()->Content().timeLineSet;
}

void CDeskTimeLineHost::ReleaseScenes() {
    GetMainWnd().Release().ReleaseScenes();
}
