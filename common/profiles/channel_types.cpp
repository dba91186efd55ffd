/*
 * Tells what a channel type is called and what it allows, from one table with a row for each type.
 * Lookups go through Row, which answers with the row of Undefined for a number outside the list or
 * beyond the last type that a policy knows. The yes-or-no questions about a type test the trait
 * bits of its row. Name, icon and the question for colour components heed the policy's last type,
 * while the other traits are looked up in the whole list.
 */
#include "common/profiles/channel_types.h"

#include <array>

#include "common/base/texts.h"
#include "common/profiles/preset_types.h"
#include "common/profiles/profile_policy.h"

namespace {

// Bits, so that a row can combine them. The last two say what a type lacks, so a row without
// traits allows both presets and buttons.
enum Trait : quint8 {
    Position = 1 << 0,
    Color = 1 << 1,
    ColorRange = 1 << 2,
    Parameters = 1 << 3,
    NoPresets = 1 << 4,
    NoButtons = 1 << 5,
};

struct ChannelTypeRow {
    const char *name;
    const char *icon;
    int traits = 0;
    // Rows that name no range get 0 to 100, the defaults of ParameterRange itself.
    ParameterRange range = {};
    /// The preset types that set the parameter.
    std::array<int, 2> parameterPresets = {PresetType::Speed, PresetType::SpeedTracking};
};

constexpr std::array<int, 2> kWheelPresets{PresetType::ColorWheelRotation, PresetType::GoboWheelRotation};
constexpr std::array<int, 2> kRotationPresets{PresetType::GoboRotation, PresetType::PrismRotation};
constexpr std::array<int, 2> kIndexPresets{PresetType::GoboIndex, PresetType::PrismIndex};
// There is only one such preset type; it stands twice to fill the pair.
constexpr std::array<int, 2> kShakePresets{PresetType::GoboShake, PresetType::GoboShake};

// The type's number is the index, so the rows must keep the order of the enum. A row too few still
// compiles, but leaves null names at the end.
constexpr ChannelTypeRow kTypes[ChannelType::Count] = {
    {"Undef", "Undef", NoButtons},
    {"Pan", "Pan", Position | NoPresets},
    {"Tilt", "Tilt", Position | NoPresets},
    {"Roller X", "RollerX", Position | NoPresets},
    {"Roller Y", "RollerY"},
    {"Color wheel", "ColorWheel"},
    {"Color Wheel Rot", "ColorWheelRot", Parameters, {0, 10}, kWheelPresets},
    {"Dimmer", "Dimmer"},
    {"Gobo wheel", "GoboWheel"},
    {"Gobo Rot", "GoboRot", Parameters, {0, 50}, kRotationPresets},
    {"Gobo Index", "GoboIndex", Parameters, {0, 720}, kIndexPresets},
    {"Gobo Shake", "GoboShake", Parameters, {0, 100}, kShakePresets},
    {"Gobo Wheel Rot", "GoboWheelRot", Parameters, {0, 10}, kWheelPresets},
    {"Iris", "Iris"},
    {"Zoom", "Zoom"},
    {"Shutter", "Shutter"},
    {"Focus", "Focus"},
    {"Frost", "Frost"},
    {"Speed", "Speed", Parameters, {1000, 10000}},
    {"Prism", "Prism"},
    {"Prism Rot", "PrismRot", Parameters, {0, 50}, kRotationPresets},
    {"Prism Index", "PrismIndex", Parameters, {0, 720}, kIndexPresets},
    {"Lamp", "Lamp"},
    {"Filter", "Filter"},
    {"Smoke", "Smoke"},
    {"Red", "Red", Color | NoPresets},
    {"Green", "Green", Color | NoPresets},
    {"Blue", "Blue", Color | NoPresets},
    {"Cyan", "Cyan", Color | NoPresets},
    {"Magenta", "Magenta", Color | NoPresets},
    {"Yellow", "Yellow", Color | NoPresets},
    {"White", "White", Color | ColorRange | NoPresets},
    {"Color Dimmer", "ColorDimmer", ColorRange | NoPresets | NoButtons},
    {"Macro", "Macro", NoButtons},
    {"Control", "Control", NoButtons},
    {"Hue", "Hue", Color | NoPresets},
    {"Saturation", "Saturation", Color | NoPresets},
    {"Value", "Value", Color | NoPresets},
    {"Reset", "Reset", NoButtons},
    {"Hot White", "HotWhite", Color | ColorRange | NoPresets},
    {"UV", "UV", Color | ColorRange | NoPresets},
};

bool IsListed(int type) {
    return type >= 0 && type < ChannelType::Count;
}

const ChannelTypeRow &Row(int type, int lastType = ChannelType::Count - 1) {
    // With Value as the last type, HotWhite gets the row of Undefined although it is listed.
    return kTypes[IsListed(type) && type <= lastType ? type : ChannelType::Undefined];
}

bool Has(int type, Trait trait) {
    return Row(type).traits & trait;
}

}  // namespace

QString GetChannelTypeName(int type, const ProfilePolicy &policy) {
    // The policy alone names white; the name in the table isn't used for it.
    if (type == ChannelType::White) {
        return QString::fromLatin1(policy.whiteName);
    }
    return QString::fromLatin1(Row(type, policy.lastChannelType).name);
}

QString GetChannelTypeIcon(int type, const QString &folder, const ProfilePolicy &policy) {
    // There is a path for any number: unknown types in "icons/" give "icons/Undef.png".
    return folder + QLatin1String(Row(type, policy.lastChannelType).icon) + QLatin1String(".png");
}

QString GetProfileFilter() {
    return Translate(Text::Profiles) + QStringLiteral(" (*.op1 *.txt)");
}

QString GetProfileExtension() {
    return QStringLiteral(".op1");
}

bool IsPositionType(int type) {
    return Has(type, Position);
}

bool IsColorComponentType(int type, const ProfilePolicy &policy) {
    // The limit is tested here because Has knows no policy. A negative type passes it, but then
    // gets the row of Undefined, which has no colour.
    return type <= policy.lastChannelType && Has(type, Color);
}

bool HasColorRange(int type) {
    return Has(type, ColorRange);
}

bool HasParameters(int type) {
    return Has(type, Parameters);
}

bool HasPresets(int type) {
    // The row of Undefined lacks this trait, so unknown types may have presets too.
    return !Has(type, NoPresets);
}

bool HasPresetButtons(int type) {
    // A type that this program doesn't know yet may still be divided into presets.
    return !IsListed(type) || !Has(type, NoButtons);
}

ParameterRange DefaultParameterRange(int type, const ProfilePolicy &policy) {
    // Here the minimum is the larger number, so callers can't take the two for sorted. All other
    // types ignore the policy.
    if (type == ChannelType::Iris && policy.descendingRanges) {
        return {100, 0};
    }
    return Row(type).range;
}

bool IsParameterPreset(int channelType, int presetType) {
    // Rows that name no presets hold the two speed types, so Speed gives true even for a type
    // without parameters, such as Dimmer.
    const auto &presets = Row(channelType).parameterPresets;
    return presetType == presets[0] || presetType == presets[1];
}
