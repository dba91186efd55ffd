/*
 * Reads and writes the settings of a pattern and brings them into range. Load doesn't limit what
 * it reads, so Limit has to run before the numbers are used to draw.
 */
#include "grelmo/effects/patterns/pattern_settings.h"

#include "grelmo/project/file/project_xml.h"

void PatternSettings::Limit(bool isFountain) {
    colorCount = std::clamp(colorCount, 1, isFountain ? kLargestSize : kEffectColorCount);
    size = std::clamp(size, 1, kLargestSize);
    space = std::clamp(space, 1, kLargestSize);
    fadeSize = std::clamp(fadeSize, 0, kLargestSize);
}

void PatternSettings::Load(CProjectXml &file) {
    file.ReadInt("VNEType", type);
    file.ReadInt("VNENum", colorCount);
    file.ReadInt("VNESize", size);
    // The size just read is the default for the space, and half of it for the soft edge, so the
    // order of these reads matters.
    space = size;
    file.ReadInt("VNESpace", space);
    file.ReadBool("VNEFade", fade);
    fadeSize = size / 2;
    file.ReadInt("VNEFadeSize", fadeSize);
    file.ReadBool("VNESens", sens);
    LoadEffectColors(file, colors);
}

void PatternSettings::SaveAttributes(CProjectXml &file) const {
    file.WriteInt("VNEType", type);
    file.WriteInt("VNENum", colorCount);
    file.WriteInt("VNESize", size);
    file.WriteInt("VNESpace", space);
    file.WriteBool("VNEFade", fade);
    file.WriteInt("VNEFadeSize", fadeSize);
    file.WriteBool("VNESens", sens);
}
