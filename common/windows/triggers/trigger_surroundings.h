#pragma once

#include <QRect>
#include <functional>

#include "common/windows/triggers/calendar/calendar_days.h"

/// What the trigger dialog needs of the program around it.
struct TriggerSurroundings {
    // Settings of the program. They are changed in place; the last two at once, even when the user cancels.
    int &tab;            ///< of the last dialog
    QRect &place;        ///< of the last dialog
    bool &closesItself;  ///< once a trigger was learned
    bool &learnsDmx;
    bool &takesDeviceButtons;

    int universes;
    /// The 512 levels that came in last, null for none.
    std::function<const quint8 *(int universe)> dmxInput;

    /// How many of each a stand-alone device may have. Without buttons there are no such triggers.
    int deviceButtons = 10, remoteKeys = 10, contacts = 15;

    /// The user chooses that a control only starts, rather than that it starts and stops.
    bool asksStartOnly = true;
    /// The value that a shortcut sets counts for all triggers.
    bool hasDefaultValue = false;
    CalendarLook calendar = {};
};
