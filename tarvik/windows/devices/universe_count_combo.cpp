/*
 * Offers a fixed list of universe counts, with the number as each item's data and a text that is
 * renewed with the language.
 */
#include "tarvik/windows/devices/universe_count_combo.h"

#include <algorithm>

#include "common/widgets/form.h"

namespace {

// Must stay in rising order, since ShowCount searches it by halves.
constexpr int kCounts[] = {4, 5, 6, 7, 8, 9, 10, 12, 14, 16, 18, 20, 26, 32, 40, 48, 56, 64, 80, 96, 112, 128};

}  // namespace

CUniverseCountCombo::CUniverseCountCombo() {
    for (const int universes : kCounts) {
        addItem({}, universes);
    }
    setCurrentIndex(-1);
    setSizeAdjustPolicy(AdjustToContents);
    Form::Follow(this, [this] {
        for (int i = 0; i < count(); ++i) {
            setItemText(i, QStringLiteral("%1 %2").arg(kCounts[i]).arg(Translate(Text::DmxUniverse)));
        }
    });
}

void CUniverseCountCombo::ShowCount(int universes) {
    // For example, 11 isn't offered and selects 12, at index 7.
    const int *fitting = std::lower_bound(std::begin(kCounts), std::end(kCounts), universes);
    setCurrentIndex(fitting == std::end(kCounts) ? 0 : int(fitting - std::begin(kCounts)));
}
