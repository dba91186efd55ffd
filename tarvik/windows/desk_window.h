#pragma once

#include "common/triggers/trigger_event.h"
#include "tarvik/model/desk.h"

struct TickResult;

/// One of the desk's windows, as the main window speaks to it. A window overrides what concerns it; all bodies here are
/// empty. It hears of everything as long as it is listed in CDeskWindows, also while it is hidden.
class CDeskWindow {
public:
    CDeskWindow() = default;
    virtual ~CDeskWindow() = default;
    Q_DISABLE_COPY(CDeskWindow)

    // The show
    virtual void ShowClosing();  // its objects end with this call: stop playing, let go of them
    virtual void ShowLoaded();   // another show is open
    virtual void KeepEdits();    // the user saves: an editor takes over what it shows, and stays open
    virtual void StoreView();    // the show is about to be written: put what the window shows into it
    virtual void StorePlaces();  // put places and sizes into the settings, which are about to be saved
    virtual void LanguageChanged();
    /// A page of the options was applied: read again what concerns the window (locks, time code, 2D refresh).
    virtual void OptionsChanged();

    // Time and events
    virtual void TimerTick(int elapsedMs);
    virtual void FireTrigger(const TriggerEvent &event);

    // What plays
    virtual void SceneStarted(CPage &page, CScene &scene);
    virtual void SceneEnding(CPage &page, CScene &scene);
    virtual void SceneEnded(CPage &page, CScene &scene);
    virtual void ScenesReleased();  // all that plays was told to end
    virtual void CommandRun(CPage &page, CTriggerButtonData &button, bool on);
    virtual void PlaybackChanged(const TickResult &result);  // a tick did more than move levels
    virtual void LiveValuesChanged();                        // black-out, dimmer, pause ... of the desk or of a scene
    virtual void CommandsReleased();                         // all of them are back at their defaults

    // What is edited
    virtual void ViewsOutdated(Views views);
    virtual void StepsEdited(int kind, const QString &name);
    virtual void EditModeChanged(bool on);
    virtual void DmxRecorded();  // a recording of DMX input ended, by itself or not
    virtual void SceneRenamed(CScene &scene);
    virtual void SceneGone(CScene &scene);
    /// Why the scene can't be edited now, for the user to read; empty when it can.
    virtual QString WhyNotEdited(const CScene &scene) const;

    // The fixtures
    virtual void PatchChanging();                    // fixtures or their profiles are about to go: let go of them
    virtual void PatchChanged();                     // fixtures came, went, moved or got another profile
    virtual void ColorPicked(const HeadColor &rgb);  // with the pipette, in the view of the fixtures
};
