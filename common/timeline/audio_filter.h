#pragma once

#include "common/timeline/records.h"

/// The filter of a media block as its user thinks of it. Blocks store it as half the width and the centre of the band
/// that passes. Frequencies are Hz.
struct AudioFilter {
    enum Kind { HighPass, BandPass, LowPass };

    static AudioFilter Of(const TimeMedia &media);
    /// What is offered when the kind is chosen.
    static AudioFilter Usual(Kind kind);
    /// The ends of a band may have been given the wrong way round.
    void StoreIn(TimeMedia &media) const;

    // The range of `frequency`.
    int Lowest() const { return kind == HighPass ? kHighestFilter / 2 : 0; }
    int Highest() const { return kind == LowPass ? kHighestFilter / 2 : kHighestFilter; }

    Kind kind = LowPass;
    int frequency = 0;  // where it cuts off; the upper end of a band
    int bandStart = 0;
};
