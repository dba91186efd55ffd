#pragma once

#include <map>
#include <memory>
#include <vector>

#include "common/effects/curve_player.h"
#include "tarvik/model/forward.h"

class CCurveEffect;

/// Plays a curve effect into the levels of the edited scene.
class CCurvePreview {
public:
    /// Remembers the edit levels as they are now. The effect has to outlive it.
    explicit CCurvePreview(const CCurveEffect &effect);

    CCurvePlayer player;

    /// The effect has other fixtures: nothing plays until levels come for them.
    void Rebind();
    /// A copy of the effect that holds the levels.
    void Take(std::unique_ptr<CEffect> copy);
    /// The fixtures get back what they had on that one of the effect's channels.
    void Release(int channel);
    /// The channels that are switched on.
    void Write();

private:
    /// One channel of one fixture.
    struct Driven {
        size_t output, universe;
        int address, fineAddress;  // -1 for none
    };

    const std::vector<Driven> &DrivenBy(int channel);

    const CCurveEffect &effect;
    const Layer opening;
    std::shared_ptr<const CEffect> computed;
    std::map<int, std::vector<Driven>> driven;  // by the effect's channel, once it was asked for
};
