/*
 * Answers what a kind of preset is called, which picture it shows, which fields it stores and
 * which values a new one starts with, all from one constant table. The table has a row for each
 * PresetType number, and every lookup goes through Row, which turns an unknown number into the
 * Undefined row. Only the starting values need more than the row: those of zoom depend on the beam
 * opening, and the policy can turn the zoom and iris ranges round.
 */
#include "common/profiles/preset_types.h"

#include <utility>

#include "common/profiles/profile_policy.h"

namespace {

struct PresetTypeRow {
    const char *name;
    /// Below "System/Presets/". Where there are others, this one turns clockwise or opens.
    const char *picture;
    int fields = PresetFields::None;
    // Left as {}, this is a range from 0 to 100.
    PresetParameters parameters = {};
    /// Turns back or closes; does both.
    const char *backPicture = nullptr;
    // Needed in each row that has a backPicture, since GetPresetTypeIcon tests only that one
    // before it uses either.
    const char *bothPicture = nullptr;
};

using F = PresetFields;
// The flags add up: kRange is 4 + 8 = 12, kEffect 28 and kTargetEffect 30.
constexpr int kRange = F::ParamMin | F::ParamMax;
constexpr int kEffect = kRange | F::EffectType;
constexpr int kTargetEffect = kEffect | F::Target;

// For types that store a single value. The 0 only fills the place of the maximum, as hasMaximum is
// false.
constexpr PresetParameters Value(int value) {
    return {value, 0, false};
}

// The position of a row is its type number, so a new type needs its row at the same place as in
// the enum. A row put elsewhere shifts those after it, and their types would get the names and
// fields of others.
constexpr PresetTypeRow kTypes[PresetType::Count] = {
    {"Undef", "Undef"},
    {"Color", "Color", F::FirstColor},
    {"Half Color", "Undef", F::EffectType | F::Colors},
    {"Color wheel Rotation",
     "Rotation/ColorRotRight",
     kTargetEffect,
     {0, 10},
     "Rotation/ColorRotLeft",
     "Rotation/ColorRot"},
    {"Dimmer", "Dimmer/Dimmer", kRange},
    {"Dimmer", "Dimmer/Dimmer", F::ParamMin, Value(50)},
    {"Dimmer Pulse", "Dimmer/DimOpen", kEffect, {}, "Dimmer/DimClose", "Dimmer/DimDouble"},
    {"Gobo", "Undef", F::Function, {0, 20}},
    {"Gobo Rotation", "Rotation/GoboRotRight", kTargetEffect, {0, 20}, "Rotation/GoboRotLeft", "Rotation/GoboRot"},
    {"Gobo Index", "Rotation/GoboIndex", kTargetEffect, {0, 720}},
    {"Gobo Shake", "Rotation/GoboShake", kTargetEffect},
    {"Gobo wheel Rotation",
     "Rotation/GoboWheelRotRight",
     kTargetEffect,
     {0, 10},
     "Rotation/GoboWheelRotLeft",
     "Rotation/GoboWheelRot"},
    {"Iris", "Iris/Iris", kRange},
    {"Iris", "Iris/Iris", F::ParamMin, Value(50)},
    {"Iris Pulse", "Iris/IrisPulsOp", kEffect, {}, "Iris/IrisPulsCl", "Iris/IrisPulsDouble"},
    {"Zoom", "Zoom/Zoom", kRange},
    {"Zoom", "Zoom/Zoom", F::ParamMin},
    {"Lamp On", "Lamp/LampOn"},
    {"Lamp Off", "Lamp/LampOff"},
    {"Shutter open", "Shutter/ShutterOpen"},
    {"Shutter closed", "Shutter/ShutterClose"},
    {"Strobe", "Shutter/ShutterStrob", kEffect, {0, 250}},
    {"Flash", "Shutter/ShutterStrobFlash", kEffect, {0, 250}},
    {"Blackout while moving", "Shutter/BlackOutMoving"},
    {"Focus", "Focus/Focus", kRange},
    {"Focus", "Focus/Focus", F::ParamMin, Value(50)},
    {"Frost", "Frost/Frost", kRange},
    {"Frost", "Frost/Frost", F::ParamMin, Value(50)},
    {"Speed", "Speed/Speed", kTargetEffect, {1000, 10000}},
    {"Speed tracking", "Speed/Speed", kTargetEffect, {1000, 10000}},
    {"Speed", "Speed/Speed", F::ParamMin, Value(5000)},
    {"Prism", "Prism/Prism3F", F::PrismType | F::Function, {0, 20}},
    {"Prism Rotation", "Rotation/PrismRotRight", kTargetEffect, {0, 20}, "Rotation/PrismRotLeft", "Rotation/PrismRot"},
    {"Prism Index", "Rotation/PrismIndex", kTargetEffect, {0, 720}},
    {"Filter", "Filter/Filter", kRange, {1, 22}},
    {"Filter", "Filter/Filter", F::ParamMin | F::FirstColor, Value(7)},
    {"Roller", "Rotation/RollerRight", kEffect, {0, 20}, "Rotation/RollerLeft", "Rotation/Roller"},
    {"Smoke", "Smoke/Smoke", kRange},
    {"Smoke", "Smoke/Smoke", F::ParamMin, Value(50)},
    {"Frost Pulse", "Frost/FrostPulsOp", kEffect, {}, "Frost/FrostPulsCl", "Frost/FrostPulsDouble"},
    {"Zoom Pulse", "Zoom/ZoomPulsOp", kEffect, {}, "Zoom/ZoomPulsCl", "Zoom/ZoomPulsDouble"},
    {"Pattern", "Undef"},
    {"Pan", "Pan"},
    {"Tilt", "Tilt"},
    {"Laser", "Laser/Laser Point", F::EffectType},
    {"X Rolling", "Laser/XRolling", kEffect, {0, 20}},
    {"Y Rolling", "Laser/YRolling", kEffect, {0, 20}},
    {"Z Rolling", "Laser/ZRolling", kEffect, {0, 20}},
    {"X Rolling Index", "Laser/XRollingIndex", kEffect, {0, 720}},
    {"Y Rolling Index", "Laser/YRollingIndex", kEffect, {0, 720}},
    {"Z Rolling Index", "Laser/ZRollingIndex", kEffect, {0, 720}},
    {"Color Rolling", "Laser/ColorRolling", kEffect, {0, 20}},
    {"Blackout while color changing", "Shutter/BlackOutColor"},
    {"Blackout while gobo changing", "Shutter/BlackOutGobo"},
    {"Half color Jump", "HalfColorJump"},
    {"Pan Rotation", "PanRotRight", kEffect, {0, 20}},
    {"Tilt Rotation", "TiltRotRight", kEffect, {0, 20}},
};

// Keeps numbers from outside within the table: -1 or Count gives row 0, "Undef".
const PresetTypeRow &Row(int type) {
    return kTypes[type >= 0 && type < PresetType::Count ? type : PresetType::Undefined];
}

}  // namespace

QString GetPresetTypeName(int type) {
    return QString::fromLatin1(Row(type).name);
}

// A row with a single picture ignores the variant. For GoboRotation, 0 gives GoboRotRight, 1
// GoboRotLeft and 2 GoboRot.
QString GetPresetTypeIcon(int type, int variant) {
    const PresetTypeRow &row = Row(type);
    const char *picture = row.picture;
    if (row.backPicture && variant != 0) {
        picture = variant == 1 ? row.backPicture : row.bothPicture;
    }
    return QLatin1String("System/Presets/") + QLatin1String(picture) + QLatin1String(".png");
}

int GetPresetFields(int type) {
    return Row(type).fields;
}

PresetParameters DefaultPresetParameters(int type, int beamOpening, const ProfilePolicy &policy) {
    // Depends on the fixture, so the parameters of its row are not used. Halves are dropped: an
    // opening of 25 gives 12.
    if (type == PresetType::ZoomValue) {
        return Value(beamOpening / 2);
    }
    PresetParameters parameters = Row(type).parameters;
    if (type == PresetType::Zoom) {
        parameters = {5, beamOpening};
    }
    // Comes after the zoom range is set, so that this is turned as well: an opening of 40 gives 40
    // to 5, and the iris runs from 100 to 0.
    if (policy.descendingRanges && (type == PresetType::Zoom || type == PresetType::Iris)) {
        std::swap(parameters.minimum, parameters.maximum);
    }
    return parameters;
}
