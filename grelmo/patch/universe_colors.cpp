/*
 * Picks from a fixed table of twenty colours by remainder, so universe 21 gets entry 1, the same
 * colour as universe 1.
 */
#include "grelmo/patch/universe_colors.h"

namespace {

constexpr QRgb kColors[] = {0x8AA8E4, 0x4264F4, 0x6842F4, 0xAA42F4, 0xF442DC, 0xF44280, 0xF44242,
                            0xF46842, 0xF4B642, 0xF4DC42, 0xF4F642, 0xC8F442, 0x42F442, 0x42F492,
                            0x42F4D2, 0x42E8F4, 0x42C8F4, 0xC8C8C8, 0xAAAAAA, 0x8C8C8C};

}  // namespace

QColor UniverseColor(int universe) {
    return kColors[size_t(universe) % std::size(kColors)];
}
