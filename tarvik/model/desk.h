#pragma once

#include <QtCore/QFlags>

#include "tarvik/model/desk_state.h"
#include "tarvik/model/forward.h"

class CTimeMarker;

enum class View {
    Output = 1,
    PresetValues = 2,
    ChannelValues = 4,
    EditMarks = 8,
    Selection = 16,
    PageButtons = 32,
    MaskRow = 64
};
Q_DECLARE_FLAGS(Views, View)
Q_DECLARE_OPERATORS_FOR_FLAGS(Views)

/// The desk around the show, as the show sees it. Used as it stands it is a silent desk; a test overrides what it wants
/// to record. GUI thread only. A notice comes when the core's own state is complete, and its receiver starts and stops
/// nothing; a request may.
class CDesk {
public:
    CDesk() = default;
    virtual ~CDesk() = default;
    Q_DISABLE_COPY(CDesk)

    DeskState state;

    // Notices: what plays. An effect instance is named by the effect scene that it came from.
    virtual void SceneStarted(CPage &page, CScene &scene);
    virtual void SceneEnding(CPage &page, CScene &scene);  // was told to stop; may still fade out
    virtual void SceneEnded(CPage &page, CScene &scene);   // a plain scene plays no more, or no beat starts it any more
    virtual void CommandRun(CPage &page, CTriggerButtonData &button, bool on);

    // Notices: what was edited.
    virtual void ViewsOutdated(Views views);                  // come at once, so that echoes meet the show's editBusy
    virtual void StepsEdited(int kind, const QString &name);  // one undo step of the scene editor
    virtual void SceneGone(CScene &scene);                    // forget it; still valid here

    // Requests: what only windows hold.

    /// Here it runs the button's command, without the buttons that it lists.
    virtual void RunButton(CPage &page, CTriggerButtonData &button, bool on);
    virtual void TimeLineGoTo(int ms);
    virtual void TimeLineGoToMarker(CTimeMarker &marker);
    virtual void TimeLineStop();
    virtual void TimeLinePause(bool pause);
    /// `toggles`: it goes to 0 when it has the value already.
    virtual void TurnPreset(int set, int channelType, int index, int value, bool toggles);
    /// A show is about to be written: put what the windows show into it.
    virtual void StoreViews();
};
