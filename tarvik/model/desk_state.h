#pragma once

#include <QtCore/QString>
#include <QtGui/QColor>

#include "common/base/change_count.h"

enum class PagesMode { Buttons, SceneEditor, EffectEditor, Effects, Masks, ButtonEditor };

/// The colours that new scenes, trigger buttons, custom channels and sub-groups get. The skin manager sets them.
struct NewColors {
    QColor scene{66, 66, 66}, button{66, 66, 66}, channel{66, 66, 66}, group{66, 66, 66};
    QColor groupView = Qt::white;  // background of a new group's view
};

/// What the desk's parts know of each other beyond the show. Plain values that anybody may read and set.
struct DeskState {
    CChangeCount showChanges, triggerChanges;
    bool levelsChanged = false, playingChanged = false;  // the next tick sets the release actions
    bool restartRequired = false;                        // the show needs more universes than the desk runs
    bool busy = false, standAloneOpen = false, dmxMute = false, recording = false, remoteMessage = false,
         started = false;
    bool dmxInputAvailable = false;
    quint8 identify = 0;
    bool editMode = false;
    PagesMode pagesMode = PagesMode::Buttons;
    QString showPath;
    NewColors newColors;
};
