#pragma once

#include "tarvik/model/forward.h"
#include "tarvik/windows/presets/preset_mode_ctrl.h"

class CProfileChannel;

/// What the controls show of the mask, the scene or the live levels, whichever is set by hand now; where that holds
/// nothing, the light that plays there, from which a small change then starts. Made for one refresh, and not kept.
class CEditedLevels {
public:
    CEditedLevels();

    /// False where the level is that of the light.
    bool Holds(int universe, int address) const;
    bool Holds(const CFixture &fixture, const CProfileChannel &channel) const;
    /// 0 for a channel that isn't there.
    quint8 Level(int universe, int address) const;
    quint8 Level(const CFixture &fixture, const CProfileChannel *channel) const;

    PresetState State(int universe, int address) const;
    /// An effect scene holds levels by profile, not by address.
    PresetState State(const CFixture &fixture, const CProfileChannel &channel) const;

private:
    bool IsMarked(int universe, int address) const;
    const Levels &LightOf(int universe) const;

    const CShow &show;
    const EditLayer target;
    const Layer &levels;
    const Layer &marks;
    const bool isPlaying;  // the edited scene, which takes no levels then
    mutable int lightUniverse = -1;
    mutable Levels light;
};
