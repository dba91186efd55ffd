/*
 * Turns the calls a show makes to its desk into lines of text, in the order they come, so that a
 * test can compare them as a list. Take() hands the lines over and starts anew, while outdated
 * views are gathered apart from them.
 */
#include "tests/tarvik/support/recording_desk.h"

#include "tarvik/model/pages/trigger_button_data.h"
#include "tarvik/model/scenes/scene.h"

QStringList CRecordingDesk::Take() {
    QStringList taken;
    // The swap leaves the member empty, so no line is handed out twice.
    taken.swap(lines);
    return taken;
}

void CRecordingDesk::SceneStarted(CPage &, CScene &scene) {
    lines << "started " + scene.name;
}
void CRecordingDesk::SceneEnding(CPage &, CScene &scene) {
    lines << "ending " + scene.name;
}
void CRecordingDesk::SceneEnded(CPage &, CScene &scene) {
    lines << "ended " + scene.name;
}

void CRecordingDesk::CommandRun(CPage &, CTriggerButtonData &button, bool on) {
    lines << button.name + (on ? " on" : " off");
}

void CRecordingDesk::ViewsOutdated(Views views) {
    outdated |= views;
}

// The name is filled in last, so a percent sign in it can't be taken for a place to fill.
void CRecordingDesk::StepsEdited(int kind, const QString &name) {
    lines << QStringLiteral("edited %1 %2").arg(kind).arg(name);
}

void CRecordingDesk::SceneGone(CScene &scene) {
    lines << "gone " + scene.name;
}

// The one call that is also passed on to CDesk. Its line is written first and so stands before
// those the button causes.
void CRecordingDesk::RunButton(CPage &page, CTriggerButtonData &button, bool on) {
    lines << "run " + button.name + (on ? " on" : " off");
    CDesk::RunButton(page, button, on);
}

void CRecordingDesk::TimeLineGoTo(int ms) {
    lines << QStringLiteral("time line at %1").arg(ms);
}
void CRecordingDesk::TimeLineStop() {
    lines << "time line stopped";
}
void CRecordingDesk::TimeLinePause(bool pause) {
    lines << (pause ? "time line paused" : "time line goes on");
}

// For example "preset 1 2 3: 50 in turn", without the last words if it doesn't toggle.
void CRecordingDesk::TurnPreset(int set, int channelType, int index, int value, bool toggles) {
    lines << QStringLiteral("preset %1 %2 %3: %4%5")
                 .arg(set)
                 .arg(channelType)
                 .arg(index)
                 .arg(value)
                 .arg(toggles ? " in turn" : "");
}
