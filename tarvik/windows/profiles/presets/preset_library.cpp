/*
 * Turns fixed tables and picture folders into pages of ready-made presets. Each page is a title
 * with a closure; asking for the pages reads no picture, and a list gets its rows only when the
 * closure is called with it. Table pages pass through AddTemplates, which expands numbered rows
 * and builds the picture paths, while folder pages leave the reading to the list. The tables live
 * as long as the program, and the closures rely on that.
 */
#include "tarvik/windows/profiles/presets/preset_library.h"

#include "common/base/texts.h"
#include "common/profiles/preset_types.h"
#include "tarvik/windows/presets/lists/presets_list.h"

namespace {

using namespace PresetType;

/// Names are stored in profiles, so they are never translated.
struct Template {
    // Read as Latin-1 by AddTemplates. A "%1" is replaced here and in the picture alike, so both
    // carry the same number.
    const char *name;
    // Without the extension: AddTemplates appends ".png".
    const char *picture;  // below "System/Presets/"
    // Rows that leave this out are added as Undefined, with just their name and picture to tell
    // them apart.
    int type = Undefined;
    // Tells apart the rows of one type, such as Laser 0 to 3 for point, line, double line and
    // grating, so it has to be read together with the type.
    int variant = 0;
    /// A row of presets whose numbers, in the place of "%1", rise by the step.
    int count = 1;
    // With a count of 12 and a step of 1000 the numbers run from 1000 to 12000.
    int step = 1;
};
using Templates = std::vector<Template>;

// Used by the laser library, whose beam page gets no shutter rows in front. The last row expands
// to ten presets, from "Group #1" with Group/Group1.png to "Group #10".
const Templates kLaserBeam = {
    {"Point", "Laser/LaserPoint", Laser},
    {"Line", "Laser/LaserLine", Laser, 1},
    {"Dbl Line", "Laser/LaserDblLine", Laser, 2},
    {"Grating", "Laser/LaserGrating", Laser, 3},
    {"Color Rolling", "Laser/ColorRolling", ColorRolling},
    {"Color Jumping", "Laser/ColorJumping", ColorRolling, 1},
    {"Clockwise X Rolling", "Laser/XRollingRight", RollingX},
    {"Counter clockwise X Rolling", "Laser/XRollingLeft", RollingX, 1},
    {"X Rolling Index", "Laser/XRollingIndex", RollingIndexX},
    {"Clockwise Y Rolling", "Laser/YRollingRight", RollingY},
    {"Counter clockwise Y Rolling", "Laser/YRollingLeft", RollingY, 1},
    {"Y Rolling Index", "Laser/YRollingIndex", RollingIndexY},
    {"Clockwise Z Rolling", "Laser/ZRollingRight", RollingZ},
    {"Counter clockwise Z Rolling", "Laser/ZRollingLeft", RollingZ, 1},
    {"Z Rolling Index", "Laser/ZRollingIndex", RollingIndexZ},
    {"DMX Mode", "Laser/DMXMode"},
    {"Group #%1", "Group/Group%1", Undefined, 0, 10},
};

// ShutterPage puts these two before the rows of each page that it makes, so the other tables
// needn't repeat them.
const Templates kShutter = {
    {"Shutter open", "Shutter/ShutterOpen", ShutterOpen},
    {"Shutter closed", "Shutter/ShutterClose", ShutterClosed},
};

// The "Off" rows here have no type. For the pulses, variant 0 opens, 1 closes and 2 is the double
// pulse.
const Templates kBeam = {
    {"Blackout Off", "Shutter/BlackOutOff"},
    {"Blackout while moving", "Shutter/BlackOutMoving", BlackoutMoving},
    {"Blackout while moving Off", "Shutter/BlackOutMovingOff"},
    {"Blackout while moving X", "Shutter/BlackOutMovingX", BlackoutMoving, 1},
    {"Blackout while moving X Off", "Shutter/BlackOutMovingXOff"},
    {"Blackout while moving Y", "Shutter/BlackOutMovingY", BlackoutMoving, 2},
    {"Blackout while moving Y Off", "Shutter/BlackOutMovingYOff"},
    {"Blackout while color changing", "Shutter/BlackOutColor", BlackoutColor},
    {"Blackout while color changing Off", "Shutter/BlackOutColorOff"},
    {"Blackout while gobo changing", "Shutter/BlackOutGobo", BlackoutGobo},
    {"Blackout while gobo changing Off", "Shutter/BlackOutGoboOff"},
    {"Strobe", "Shutter/ShutterStrob", Strobe},
    {"Strobe Off", "Shutter/ShutterStrobOff"},
    {"Flash", "Shutter/ShutterStrobFlash", Flash},
    {"Dimmer", "Dimmer/Dimmer", Dimmer},
    {"Dimmer pulse open", "Dimmer/DimOpen", DimmerPulse},
    {"Dimmer pulse close", "Dimmer/DimClose", DimmerPulse, 1},
    {"Double Dimmer pulse", "Dimmer/DimDouble", DimmerPulse, 2},
    {"Iris", "Iris/Iris", Iris},
    {"Iris pulse open", "Iris/IrisPulsOp", IrisPulse},
    {"Iris pulse close", "Iris/IrisPulsCl", IrisPulse, 1},
    {"Double Iris pulse", "Iris/IrisPulsDouble", IrisPulse, 2},
    {"Zoom", "Zoom/Zoom", Zoom},
    {"Zoom pulse open", "Zoom/ZoomPulsOp", ZoomPulse},
    {"Zoom pulse close", "Zoom/ZoomPulsCl", ZoomPulse, 1},
    {"Double Zoom pulse", "Zoom/ZoomPulsDouble", ZoomPulse, 2},
    {"Focus", "Focus/Focus", Focus},
    {"Frost", "Frost/Frost", Frost},
    {"Frost pulse open", "Frost/FrostPulsOp", FrostPulse},
    {"Frost pulse close", "Frost/FrostPulsCl", FrostPulse, 1},
    {"Double Frost pulse", "Frost/FrostPulsDouble", FrostPulse, 2},
};

// Wheels and rollers share one pattern of variants: 0 is clockwise, 1 counter clockwise, 2 the
// double rotation and 3 an index. Gobos and prisms have separate types for their index instead,
// and the plain rotations at the end have no type.
const Templates kRotation = {
    {"Clockwise Color wheel Rotation", "Rotation/ColorRotRight", ColorWheelRotation},
    {"Counter clockwise Color wheel Rotation", "Rotation/ColorRotLeft", ColorWheelRotation, 1},
    {"Double Color wheel Rotation", "Rotation/ColorRot", ColorWheelRotation, 2},
    {"Color wheel Index", "Rotation/ColorIndex", ColorWheelRotation, 3},
    {"Half color Index", "Rotation/HalfColorIndex", HalfColorJump, 1},
    {"Clockwise Gobo wheel Rotation", "Rotation/GoboWheelRotRight", GoboWheelRotation},
    {"Counter clockwise Gobo wheel Rotation", "Rotation/GoboWheelRotLeft", GoboWheelRotation, 1},
    {"Double Gobo wheel Rotation", "Rotation/GoboWheelRot", GoboWheelRotation, 2},
    {"Gobo wheel Index", "Rotation/GoboWheelIndex", GoboWheelRotation, 3},
    {"Clockwise Gobo Rotation", "Rotation/GoboRotRight", GoboRotation},
    {"Counter clockwise Gobo Rotation", "Rotation/GoboRotLeft", GoboRotation, 1},
    {"Double Gobo Rotation", "Rotation/GoboRot", GoboRotation, 2},
    {"Gobo Index", "Rotation/GoboIndex", GoboIndex},
    {"Gobo Shake", "Rotation/GoboShake", GoboShake},
    {"Clockwise Prism Rotation", "Rotation/PrismRotRight", PrismRotation},
    {"Counter clockwise Prism Rotation", "Rotation/PrismRotLeft", PrismRotation, 1},
    {"Double Prism Rotation", "Rotation/PrismRot", PrismRotation, 2},
    {"Prism Index", "Rotation/PrismIndex", PrismIndex},
    {"Clockwise Roller Rotation", "Rotation/RollerRight", Roller},
    {"Counter clockwise Roller Rotation", "Rotation/RollerLeft", Roller, 1},
    {"Double Roller Rotation", "Rotation/Roller", Roller, 2},
    {"Roller Index", "Rotation/RollerIndex", Roller, 3},
    {"Clockwise X Rolling", "Laser/XRollingRight", RollingX},
    {"Counter clockwise X Rolling", "Laser/XRollingLeft", RollingX, 1},
    {"Clockwise Y Rolling", "Laser/YRollingRight", RollingY},
    {"Counter clockwise Y Rolling", "Laser/YRollingLeft", RollingY, 1},
    {"Clockwise Rotation", "Rotation/RotRight"},
    {"Counter clockwise Rotation", "Rotation/RotLeft"},
    {"Double Rotation", "Rotation/Rotation"},
    {"Rotation Index", "Rotation/RotIndex"},
    {"Rotation Off", "Rotation/RotOff"},
};

// Variants start at 1 here, so a prism preset with variant 0 matches none of these rows.
const Templates kPrisms = {
    {"Prism 2F", "Prism/Prism2F", Prism, 1},    {"Prism 3F", "Prism/Prism3F", Prism, 2},
    {"Prism 4F", "Prism/Prism4F", Prism, 3},    {"Prism 5F", "Prism/Prism5F", Prism, 4},
    {"Prism 5FC", "Prism/Prism5FC", Prism, 5},  {"Prism 3FC", "Prism/Prism3FC", Prism, 6},
    {"Prism 3FL", "Prism/Prism3FL", Prism, 7},  {"Prism 4FC", "Prism/Prism4FC", Prism, 8},
    {"Prism 4FL", "Prism/Prism4FL", Prism, 9},  {"Prism 5FCL", "Prism/Prism5FCL", Prism, 10},
    {"Prism 5FL", "Prism/Prism5FL", Prism, 11},
};

// The first row gives 1000K to 12000K, the second the numbers 1 to 20.
const Templates kColors = {
    {"Temp. Color %1K", "Colors/%1K", Undefined, 0, 12, 1000},
    {"Undef Color #%1", "Colors/Color%1", Undefined, 0, 20},
};

// Half color Jump is variant 0 of the type whose variant 1 is the Half color Index on the rotation
// page. Color Jumping is in the laser table too, with the same type and variant.
const Templates kRest = {
    {"Pan", "Pan", Pan},
    {"Tilt", "Tilt", Tilt},
    {"Clockwise Pan Rotation", "PanRotRight", PanRotation},
    {"Counter clockwise Pan Rotation", "PanRotLeft", PanRotation, 1},
    {"Clockwise Tilt Rotation", "TiltRotRight", TiltRotation},
    {"Counter clockwise Tilt Rotation", "TiltRotLeft", TiltRotation, 1},
    {"DMX", "DMX"},
    {"Lamp On", "Lamp/LampOn", LampOn},
    {"Lamp Off", "Lamp/LampOff", LampOff},
    {"Reset", "Lamp/Reset"},
    {"Filter", "Filter/Filter", Filter},
    {"Speed", "Speed/Speed", Speed},
    {"Smoke", "Smoke/Smoke", Smoke},
    {"Smoke Off", "Smoke/SmokeOff"},
    {"Sound", "Sound"},
    {"Color", "Color"},
    {"Color Jumping", "Laser/ColorJumping", ColorRolling, 1},
    {"Half color Jump", "HalfColorJump", HalfColorJump},
    {"Left Right", "LeftRight"},
    {"Right Left", "RightLeft"},
    {"Left Right Left", "LeftRightLeft"},
    {"UpDown", "UpDown"},
    {"DownUp", "DownUp"},
    {"DownUpDown", "DownUpDown"},
    {"Movement", "Movement"},
    {"Fan 10", "Fan10"},
    {"Fan 100", "Fan100"},
    {"Fan Off", "FanOff"},
    {"On", "On"},
    {"Off", "Off"},
    {"Auto #%1", "Auto/Auto%1", Undefined, 0, 20},
    {"Undef", "Undef"},
};

// Clears nothing first, so several calls can build one page from several tables.
void AddTemplates(CPresetsList &list, const Templates &templates) {
    for (const Template &row : templates) {
        // Counts from 1, so a row with the default count runs once.
        for (int i = 1; i <= row.count; ++i) {
            const auto numbered = [&](const char *text) {
                // For "Temp. Color %1K" the third pass puts in 3 * 1000 and gives "Temp. Color
                // 3000K"; text without a placeholder comes back as it is.
                return QString::fromLatin1(text).replace(QLatin1String("%1"), QString::number(i * row.step));
            };
            // In that same pass the picture is "System/Presets/Colors/3000K.png".
            list.AddPreset(row.type, numbered(row.name), "System/Presets/" + numbered(row.picture) + ".png",
                           row.variant);
        }
    }
}

// The closure copies the type and the folder, because it may be called after the arguments are
// gone.
PresetPage FolderPage(const QString &title, int type, const QString &folder) {
    return {title, [=](CPresetsList &list) { list.LoadImages(type, folder); }};
}

// The table is captured by reference, unlike the folder above. Pass only tables of static
// lifetime, since a temporary would be gone by the time the page is filled.
PresetPage ShutterPage(Text title, const Templates &templates) {
    return {Translate(title), [&templates](CPresetsList &list) {
                AddTemplates(list, kShutter);
                AddTemplates(list, templates);
            }};
}

}  // namespace

// The order of the pages becomes the order of the tabs in CLibraryTab, which also finds a page by
// its tab index.
std::vector<PresetPage> GetPresetPages(PresetLibrary library) {
    if (library == PresetLibrary::Gobos) {
        std::vector<PresetPage> pages{FolderPage("Generic", Gobo, "System/Gobos")};
        // These titles double as folder names, so "Glass" reads System/Gobos/Glass and a
        // translated title would break the path.
        for (const char *name : {"Classic", "Color", "Filter", "Glass"}) {
            pages.push_back(FolderPage(name, Gobo, QStringLiteral("System/Gobos/") + name));
        }
        return pages;
    }
    if (library == PresetLibrary::Laser) {
        return {{Translate(Text::Beam), [](CPresetsList &list) { AddTemplates(list, kLaserBeam); }},
                FolderPage(Translate(Text::Patterns), Pattern, "System/Patterns")};
    }
    // Must stay in the order of OtherPage: kBeamPage is 0 and kRestPage is 4, so a page put in
    // between would shift the later constants away from their pages.
    return {ShutterPage(Text::Beam, kBeam), ShutterPage(Text::Rotation, kRotation), ShutterPage(Text::Prism, kPrisms),
            ShutterPage(Text::Colors, kColors), ShutterPage(Text::Other, kRest)};
}
