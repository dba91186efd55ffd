/*
 * Gives a colour pattern its starting values and carries its settings to and from the current
 * element of an effects file. Read and Write agree on the attribute names, except that the caller
 * passes the one for the pattern's number.
 */
#include "tarvik/effects/kinds/color_pattern.h"

#include "tarvik/document/effects_file.h"
#include "tarvik/effects/kinds/color_effect.h"

void ColorPattern::SetDefaults() {
    number = 8;
    size = 2;
    fadeSize = 1;
    hasFade = true;
    colors = GetDefaultEffectColors().mid(0, number);
}

void ColorPattern::Read(CEffectsFile &file, const char *name) {
    file.ReadInt(name, pattern);
    file.ReadInt("VNENumber", number);
    file.ReadInt("VNESize", size);
    // Half the size, rounded down, is the fallback for a missing fade size: 5 gives 2. The size
    // has to be read before this line.
    fadeSize = size / 2;
    file.ReadInt("VNEFadeSize", fadeSize);
    file.ReadInt("VNEStep", step);
    file.ReadBool("VNESens", reverse);
    file.ReadBool("VNEHasFade", hasFade);
    file.ReadBool("VNEComeBack", comeBack);
    ReadEffectColors(file, colors);
}

void ColorPattern::Write(CEffectsFile &file, const char *name) const {
    file.WriteInt(name, pattern);
    file.WriteInt("VNENumber", number);
    file.WriteInt("VNESize", size);
    file.WriteInt("VNEFadeSize", fadeSize);
    file.WriteInt("VNEStep", step);
    file.WriteBool("VNESens", reverse);
    file.WriteBool("VNEHasFade", hasFade);
    file.WriteBool("VNEComeBack", comeBack);
    WriteEffectColors(file, colors);
}
