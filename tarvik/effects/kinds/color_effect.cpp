/*
 * Supplies the default colours of effects and moves colour settings between memory and an effects
 * file. Reading leaves a value as it was when the file has none, so callers set their defaults
 * beforehand. The readers and writers must keep to the same element names and byte order.
 */
#include "tarvik/effects/kinds/color_effect.h"

#include <array>

#include "tarvik/document/effects_file.h"

const QVector<Rgbw> &GetDefaultEffectColors() {
    static constexpr Rgbw kColors[] = {{0, 0, 255, 0},    {0, 255, 255, 0}, {0, 255, 0, 0},   {255, 255, 0, 0},
                                       {255, 197, 25, 0}, {255, 0, 0, 0},   {255, 0, 255, 0}, {255, 255, 255, 0},
                                       {76, 254, 121, 0}, {76, 121, 254, 0}};
    // Built once, on the first call, and holds the ten colours twice, so colour 10 equals colour
    // 0.
    static const QVector<Rgbw> colors = [] {
        QVector<Rgbw> twice;
        for (int i = 0; i < 2; ++i) {
            for (const Rgbw &color : kColors) {
                twice.append(color);
            }
        }
        return twice;
    }();
    return colors;
}

void FillDefaultEffectColors(QVector<Rgbw> &colors) {
    // Keeps the colours already there and adds the defaults from that position on: 3 colours get
    // defaults 3 to 19, while 20 or more get none.
    colors += GetDefaultEffectColors().mid(colors.size());
}

void ReadEffectColor(const CEffectsFile &file, std::string_view name, Rgbw &color) {
    std::array<quint8, 4> bytes;
    // The bytes are not initialised, so they may be used only after a successful read.
    if (file.ReadByteValues(name, bytes.data(), 4)) {
        color = {bytes[0], bytes[1], bytes[2], bytes[3]};
    }
}

void WriteEffectColor(CEffectsFile &file, std::string_view name, const Rgbw &color) {
    const std::array<quint8, 4> bytes{color.red, color.green, color.blue, color.white};
    file.WriteByteValues(name, bytes.data(), 4);
}

// Appends to `colors` without clearing it. Each element selected is left again through "..", so
// the caller's selection is restored.
void ReadEffectColors(CEffectsFile &file, QVector<Rgbw> &colors) {
    if (!file.SelectElement("VNEParams")) {
        return;
    }
    Rgbw color;  // an entry without one repeats the one before it
    for (int i = 0; file.SelectElement("VNETrichroClr", i); ++i) {
        ReadEffectColor(file, "VNEClr", color);
        colors.append(color);
        file.SelectElement("..");
    }
    file.SelectElement("..");
}

void WriteEffectColors(CEffectsFile &file, const QVector<Rgbw> &colors) {
    file.AddEffectElement("VNEParams", colors.size());
    for (const Rgbw &color : colors) {
        file.AddEffectParam("VNETrichroClr");
        WriteEffectColor(file, "VNEClr", color);
    }
    file.SelectEffect();
}

// The flag blendsFrames is stored under the name VNEFadeTime, here and in WriteXml.
void CColorEffect::ReadXml(CEffectsFile &file) {
    CEffect::ReadXml(file);
    file.ReadInt("VNEChannel", channel);
    file.ReadInt("VNEIntensity", intensity);
    file.ReadInt("VNESaturation", saturation);
    file.ReadBool("VNEFadeTime", blendsFrames);
}

void CColorEffect::WriteXml(CEffectsFile &file) const {
    CEffect::WriteXml(file);
    file.WriteInt("VNEChannel", channel);
    file.WriteInt("VNEIntensity", intensity);
    file.WriteInt("VNESaturation", saturation);
    file.WriteBool("VNEFadeTime", blendsFrames);
}
