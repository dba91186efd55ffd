#pragma once

#include <QStringList>

#include "tarvik/windows/desk_window.h"

class QAudioDeviceInfo;
struct SpTimeLine;

/// The window with the time lines, as the rest of the desk speaks to it.
class CTimeLineWindow : public CDeskWindow {
public:
    virtual bool IsPlaying() const = 0;  // also while it is paused
    virtual void StopPlaying() = 0;
    virtual void Pause(bool pause) = 0;
    virtual void GoTo(int ms) = 0;
    virtual void GoToMarker(CTimeMarker &marker) = 0;
    /// By the given time, or to it when it is the time code of another machine.
    virtual void AdvanceTime(int ms, bool isTimeCode) = 0;
    virtual void OnRemoteCommand(const SpTimeLine &command) = 0;

    /// The lines of the shown time line that take scenes.
    virtual QStringList SceneLineNames() const = 0;
    /// At the cursor, on one of those lines; -1 for a new one.
    virtual void AddSceneBlock(CPage &page, CScene &scene, int sceneLine) = 0;
    /// For the question before scenes are removed: the blocks that play them. Empty when there are none.
    virtual QString UsesOf(const QVector<CScene *> &scenes) = 0;
    /// Those of the shown time line, by time: what a trigger button can go to.
    virtual QVector<CTimeMarker *> Markers() const = 0;
    /// Elsewhere; when they are those of a marker, this can be undone here.
    virtual void TriggersEdited(const CTriggerSet &triggers) = 0;

    virtual void SetVolume(int percent) = 0;
    virtual void SetAudioDevice(const QAudioDeviceInfo &device) = 0;
    /// Locks blocks and markers if the user lock asks for that; `release`: it doesn't any more.
    virtual void SetLock(bool release) = 0;
};
