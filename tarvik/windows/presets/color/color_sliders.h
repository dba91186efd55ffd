#pragma once

#include "common/base/color_math.h"
#include "common/profiles/profile_tables.h"
#include "tarvik/model/forward.h"
#include "tarvik/windows/presets/fader_row.h"

/// The faders of a colour's components: the three of its colour model, then white where the fixtures have it.
class CColorSliders : public CFaderRow {
public:
    static constexpr int kWhite = 3;

    /// That of the component's triggers, in every colour model.
    static int ChannelTypeOf(int component);

    CColorSliders(ColorModel model, bool hasWhite, bool has16Bit, int triggerIndex, bool hasTriggers, QWidget *parent);

    /// In the colour model.
    HeadColor Color() const;
    void ShowColor(const Rgbw &color);
    void ShowFine(const HeadColor &color);
    void SendFeedback() const override;

private:
    const ColorModel model;
};
