#include "grelmo/effects/effect_colors.h"

#include "grelmo/project/file/project_xml.h"

const EffectColors &DefaultEffectColors() {
    static const EffectColors colors{{{0, 0, 0},
                                      {0, 0, 255},
                                      {0, 255, 255},
                                      {0, 255, 0},
                                      {255, 255, 0},
                                      {255, 197, 25},
                                      {255, 0, 0},
                                      {255, 0, 255},
                                      {76, 254, 121},
                                      {76, 121, 254}}};
    return colors;
}

int LoadEffectColors(CProjectXml &file, EffectColors &colors) {
    int count = 0;
    file.ForEachIn("VNEColors", "VNEColor", [&] {
        if (count < kEffectColorCount && file.ReadColor("VNEClr", colors[size_t(count)])) {
            ++count;
        }
    });
    return count;
}

void SaveEffectColors(CProjectXml &file, const EffectColors &colors, int count) {
    file.WriteEffectList("VNEColors", "VNEColor", std::clamp(count, 0, kEffectColorCount),
                         [&](int index) { file.WriteColor("VNEClr", colors[size_t(index)]); });
}
