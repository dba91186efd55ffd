#pragma once

#include "common/triggers/sa_time_trigger.h"

/// What the user has set for something that a stand-alone device can play.
struct SaSettings {
    bool enabled = true;     // goes into the memory
    int position = -1;       // in the table and in the memory; -1 behind all others
    bool isDefault = false;  // the device plays it by itself
    CSaTimeTrigger trigger;
};
