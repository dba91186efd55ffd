#pragma once

#include <QtCore/QVector>
#include <string_view>

#include "common/base/color_math.h"
#include "tarvik/effects/effect.h"

/// The colours that new effects start with.
const QVector<Rgbw> &GetDefaultEffectColors();

/// Appends the default colours from the list's size on, so that it holds at least 20.
void FillDefaultEffectColors(QVector<Rgbw> &colors);

/// One colour of the current element; what it doesn't have keeps its value.
void ReadEffectColor(const CEffectsFile &file, std::string_view name, Rgbw &color);
void WriteEffectColor(CEffectsFile &file, std::string_view name, const Rgbw &color);

/// The list of colours below the current effect element. Reading appends.
void ReadEffectColors(CEffectsFile &file, QVector<Rgbw> &colors);
void WriteEffectColors(CEffectsFile &file, const QVector<Rgbw> &colors);

/// What all effects that colour fixtures have in common.
class CColorEffect : public CEffect {
public:
    enum Target { ColorHeads = -1, Dimmers = -2, ColorDimmers = -3 };

    int channel = ColorHeads;  // a Target; 0 or more: that one of the profile's other channels
    int intensity = 100;       // percent
    int saturation = 0;        // percent on top of the intensity
    bool blendsFrames = true;

    bool IsColorEffect() const override { return true; }
    void ReadXml(CEffectsFile &file) override;
    void WriteXml(CEffectsFile &file) const override;

protected:
    using CEffect::CEffect;
};
