#pragma once

#include "tarvik/model/forward.h"
#include "tarvik/windows/presets/preset_mode_ctrl.h"

class CProfileChannel;

/// What the controls show of the mask, the scene or the live levels, whichever is set by hand now. Made for one
/// refresh, and not kept.
class CEditedLevels {
public:
    CEditedLevels();

    /// 0 for a channel that isn't set, or isn't there.
    quint8 Level(int universe, int address) const;
    quint8 Level(const CFixture &fixture, const CProfileChannel *channel) const;

    PresetState State(int universe, int address) const;
    /// An effect scene holds levels by profile, not by address.
    PresetState State(const CFixture &fixture, const CProfileChannel &channel) const;

private:
    bool IsMarked(int universe, int address) const;

    const CShow &show;
    const EditLayer target;
    const Layer &levels;
    const Layer &marks;
};
