#pragma once

#include "tarvik/windows/desk_window.h"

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
};
