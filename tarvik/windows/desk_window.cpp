/*
 * Gives each call to a window a default that does nothing, so a call can be added to the base
 * without touching the classes derived from it. No default leads to another call, so an override
 * need not call the base.
 */
#include "tarvik/windows/desk_window.h"

void CDeskWindow::ShowClosing() {}
void CDeskWindow::ShowLoaded() {}
void CDeskWindow::KeepEdits() {}
void CDeskWindow::StoreView() {}
void CDeskWindow::StorePlaces() {}
void CDeskWindow::LanguageChanged() {}
void CDeskWindow::OptionsChanged() {}

void CDeskWindow::TimerTick(int) {}
void CDeskWindow::FireTrigger(const TriggerEvent &) {}

void CDeskWindow::SceneStarted(CPage &, CScene &) {}
void CDeskWindow::SceneEnding(CPage &, CScene &) {}
void CDeskWindow::SceneEnded(CPage &, CScene &) {}
void CDeskWindow::CommandRun(CPage &, CTriggerButtonData &, bool) {}
void CDeskWindow::PlaybackChanged(const TickResult &) {}
void CDeskWindow::LiveValuesChanged() {}
void CDeskWindow::ScenesReleased() {}
void CDeskWindow::CommandsReleased() {}

void CDeskWindow::ViewsOutdated(Views) {}
void CDeskWindow::StepsEdited(int, const QString &) {}
void CDeskWindow::EditModeChanged(bool) {}
void CDeskWindow::DmxRecorded() {}
void CDeskWindow::SceneRenamed(CScene &) {}
void CDeskWindow::SceneGone(CScene &) {}
// The empty string means no objection, so a window without an override never keeps a scene from
// being edited.
QString CDeskWindow::WhyNotEdited(const CScene &) const {
    return {};
}

void CDeskWindow::PatchChanging() {}
void CDeskWindow::PatchChanged() {}
void CDeskWindow::ColorPicked(const HeadColor &) {}
