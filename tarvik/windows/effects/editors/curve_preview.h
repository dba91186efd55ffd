#pragma once

#include <vector>

#include "common/effects/curve_player.h"
#include "tarvik/model/forward.h"

class CCurveEffect;

/// Plays a curve effect into the levels of the edited scene.
class CCurvePreview {
public:
    /// Remembers the edit levels as they are now.
    CCurvePreview();

    CCurvePlayer player;

    /// Takes the levels of `computed`, a copy of `effect`, for the channels that are still switched on there.
    void Take(const CCurveEffect &effect, const CCurveEffect &computed);
    void Clear() { driven.clear(); }
    /// The effect's fixtures get back what they had on that one of its channels.
    void Release(const CCurveEffect &effect, int channel);
    void Write() const;

private:
    /// One channel of one fixture.
    struct Driven {
        int channel;  // of the effect
        size_t universe;
        int address, fineAddress;  // -1 for none
        QByteArray coarse, fine;
    };

    /// Those of the effect's channel that exist, with their levels where it has some.
    static void Find(const CCurveEffect &effect, int channel, std::vector<Driven> &found);

    const Layer opening;
    std::vector<Driven> driven;
};
