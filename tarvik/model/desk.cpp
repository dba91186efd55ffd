/*
 * The empty bodies let the core send notices and requests without asking whether anybody listens.
 * Only RunButton acts, as it has the page run the command itself, so buttons work without windows
 * too.
 */
#include "tarvik/model/desk.h"

#include "tarvik/model/pages/page.h"

void CDesk::SceneStarted(CPage &, CScene &) {}
void CDesk::SceneEnding(CPage &, CScene &) {}
void CDesk::SceneEnded(CPage &, CScene &) {}
void CDesk::CommandRun(CPage &, CTriggerButtonData &, bool) {}

void CDesk::ViewsOutdated(Views) {}
void CDesk::StepsEdited(int, const QString &) {}
void CDesk::SceneGone(CScene &) {}

void CDesk::TimeLineGoTo(int) {}
void CDesk::TimeLineGoToMarker(CTimeMarker &) {}
void CDesk::TimeLineStop() {}
void CDesk::TimeLinePause(bool) {}
void CDesk::TurnPreset(int, int, int, int, bool) {}
void CDesk::StoreViews() {}

void CDesk::RunButton(CPage &page, CTriggerButtonData &button, bool on) {
    page.RunCommand(button, on, true);
}
