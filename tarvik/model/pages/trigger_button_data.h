#pragma once

#include <QtCore/QString>
#include <optional>
#include <vector>

#include "common/base/button_look.h"
#include "common/timeline/identity.h"
#include "common/triggers/time_trigger.h"
#include "common/triggers/trigger_set.h"
#include "tarvik/model/forward.h"

class CTimeMarker;

/// Something on a page that a button starts or stops. The indexes are those of the file; the show finds the rest after
/// loading.
template <class Target>
struct ButtonLink {
    int pageIndex = -1, targetIndex = -1;
    CPage *page = nullptr;
    Target *target = nullptr;
    bool start = true;  // else it is stopped
};
using SceneLink = ButtonLink<CScene>;
using CommandLink = ButtonLink<CTriggerButtonData>;

/// A command button of a page: it starts and stops scenes, runs other buttons and moves or pauses the time line.
/// CPage::RunCommand runs it. The page owns it.
class CTriggerButtonData {
public:
    explicit CTriggerButtonData(const QString &name);
    Q_DISABLE_COPY(CTriggerButtonData)

    /// The button lists scenes to start, and none of them plays but perhaps the given one: the button is off again.
    bool NoOtherSceneRunning(const CScene *scene) const;

    /// How a press acts: for a moment, in turn, or for as long as it is held. The numbers are those of the files.
    enum Mode { StartStop, OnOff, AutoRelease };

    QString name;
    QString password;       // empty for none
    bool unlocked = false;  // the password was given since the program started
    int index = -1;         // place on the page, from CPage::NumberScenes
    int mode = StartStop;
    ButtonLook button;
    bool releaseAll = false;  // first stops all scenes that it doesn't start
    bool playInCurPage = true;
    CTriggerSet triggers;  // knows timeTrigger
    CTimeTrigger timeTrigger;

    bool go = false;                           // moves the time line to goTime
    int goTime = 0;                            // ms
    bool pause = false;                        // pauses the time line while it is on
    CTimeMarker *timeMarker = nullptr;         // of the shown time line; where it moves to without `go`
    int timeLineIndex = -1, markerIndex = -1;  // the marker as it is stored
    std::optional<CIdentity> lostMarker;       // that was removed, and that an undo may bring back

    std::vector<SceneLink> scenes;
    std::vector<CommandLink> buttons;
};
