#pragma once

#include <QString>
#include <functional>

class CPresetsList;

// The ready-made presets that a channel can be given.

enum class PresetLibrary { Gobos, Laser, Other };
/// The pages of PresetLibrary::Other.
enum OtherPage { kBeamPage, kRotationPage, kPrismPage, kColorsPage, kRestPage };

struct PresetPage {
    QString title;
    std::function<void(CPresetsList &)> fill;
};
std::vector<PresetPage> GetPresetPages(PresetLibrary library);
