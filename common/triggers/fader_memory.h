#pragma once

#include <map>
#include <memory>

#include "common/triggers/trigger_event.h"

/// Remembers where all faders outside stand, since a level alone doesn't say whether its fader was moved into a range.
/// All levels of the program pass here, also while nobody listens to them.
class CFaderMemory {
public:
    /// A control change. Many foot switches and pads send the same level at each press and nothing when they are let
    /// go. One that repeats itself after a pause is pressed again; a held one repeats sooner.
    TriggerEvent Controller(int channel, int number, int value, qint64 nowMs = 0);
    /// A universe of DMX input, which starts at 0. `batch` is that of the event.
    TriggerEvent Dmx(int universe, const quint8 *levels, int batch = 0);

private:
    struct Sender {
        FaderPlace place;
        qint64 lastMs = 0;
    };
    std::map<std::pair<int, int>, Sender> controllers;  // by channel and number
    std::map<int, std::shared_ptr<const UniverseMoves>> universes;
};
