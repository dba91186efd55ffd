/*
 * Converts between cut-off frequencies and the stored centre and half width. A centre at either
 * end of the range, 0 or kHighestFilter, marks a low or high pass.
 */
#include "common/timeline/audio_filter.h"

#include <cstdlib>

namespace {

constexpr int kUsualLow = 4000, kUsualHigh = 16000;

}  // namespace

AudioFilter AudioFilter::Of(const TimeMedia &media) {
    if (media.filterShift == 0) {
        return {LowPass, media.filterWidth, 0};
    }
    if (media.filterShift == kHighestFilter) {
        return {HighPass, kHighestFilter - media.filterWidth, 0};
    }
    // Centre 6000 and half width 2000 give a band from 4000 to 8000; StoreIn turns these back into
    // the same pair.
    return {BandPass, media.filterShift + media.filterWidth, media.filterShift - media.filterWidth};
}

AudioFilter AudioFilter::Usual(Kind kind) {
    return {kind, kind == LowPass ? kUsualLow : kUsualHigh, kind == BandPass ? kUsualLow : 0};
}

void AudioFilter::StoreIn(TimeMedia &media) const {
    if (kind == BandPass) {
        // The absolute value makes swapped ends give the same band.
        media.filterWidth = std::abs(frequency - bandStart) / 2;
        media.filterShift = (frequency + bandStart) / 2;
        return;
    }
    media.filterWidth = kind == LowPass ? frequency : kHighestFilter - frequency;
    media.filterShift = kind == LowPass ? 0 : kHighestFilter;
}
