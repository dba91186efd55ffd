/*
 * Makes one fader for each colour component and carries colours between the faders and the rest of
 * the preset. The component number ties it together: it is the fader's place in the row, the
 * column in the table of looks and the distance from the channel type of Red. Whole colours come
 * in as red, green, blue and white and are converted, while fine values come in, and all values go
 * out, in the model's own components.
 */
#include "tarvik/windows/presets/color/color_sliders.h"

#include <QGridLayout>

#include "common/base/texts.h"
#include "tarvik/model/fixtures/head_levels.h"
#include "tarvik/widgets/colors/color_feedback.h"

namespace {

struct ComponentLook {
    Text name;
    CProSlider::ColumnColor color;
};

/// By ColorModel.
constexpr ComponentLook kLooks[][3] = {
    {{Text::Red, CProSlider::Red}, {Text::Green, CProSlider::Green}, {Text::Blue, CProSlider::Blue}},
    {{Text::Cyan, CProSlider::Cyan}, {Text::Magenta, CProSlider::Magenta}, {Text::Yellow, CProSlider::Yellow}},
    {{Text::Hue, CProSlider::LightBlue},
     {Text::Saturation, CProSlider::LightBlue},
     {Text::Value, CProSlider::LightBlue}},
};
constexpr ComponentLook kWhiteLook{Text::White, CProSlider::White};

}  // namespace

// White is chosen by name because its type isn't counted on from Red. Component 2 gives Red + 2 in
// every colour model.
int CColorSliders::ChannelTypeOf(int component) {
    return component == kWhite ? ChannelType::White : ChannelType::Red + component;
}

CColorSliders::CColorSliders(ColorModel model, bool hasWhite, bool has16Bit, int triggerIndex, bool hasTriggers,
                             QWidget *parent)
    : CFaderRow(parent), model(model) {
    // Runs three times, or four with white, as kWhite + 1 is 4. The order of adding gives each
    // fader the number by which the other methods find it.
    for (int component = 0; component < kWhite + int(hasWhite); ++component) {
        const ComponentLook &look = component == kWhite ? kWhiteLook : kLooks[int(model)][component];
        const QString name = Translate(look.name);
        auto *fader = new CPresetFader(name, has16Bit ? 'u' + name : QString(),
                                       {ChannelTypeOf(component), triggerIndex, hasTriggers}, this);
        fader->SetColor(look.color);
        AddFader(fader);
    }
}

HeadColor CColorSliders::Color() const {
    const QVector<CPresetFader *> &all = Faders();
    // value() gives null past the end of the list, so a row of three faders reports white as 0.
    const CPresetFader *white = all.value(kWhite);
    return {all[0]->Level(),
            all[0]->Fine(),
            all[1]->Level(),
            all[1]->Fine(),
            all[2]->Level(),
            all[2]->Fine(),
            white ? white->Level() : quint8(0),
            white ? white->Fine() : quint8(0)};
}

void CColorSliders::ShowColor(const Rgbw &color) {
    quint8 levels[] = {color.red, color.green, color.blue, color.white};
    // Converts the first three levels in place and leaves white as it is. Without a white fader
    // the loop below stops before the fourth level.
    ConvertToModel(model, levels[0], levels[1], levels[2]);
    for (int component = 0; component < Faders().size(); ++component) {
        Faders()[component]->ShowLevel(levels[component]);
    }
}

void CColorSliders::ShowFine(const HeadColor &color) {
    const quint8 levels[] = {color.c1Fine, color.c2Fine, color.c3Fine, color.whiteFine};
    for (int component = 0; component < Faders().size(); ++component) {
        Faders()[component]->ShowFine(levels[component]);
    }
}

void CColorSliders::SendFeedback() const {
    const HeadColor color = Color();
    const Rgbw coarse{color.c1, color.c2, color.c3, color.white};
    const Rgbw fine{color.c1Fine, color.c2Fine, color.c3Fine, color.whiteFine};
    for (const ColorFeedback &feedback :
         GetColorFeedback(coarse, fine, Faders().first()->HasFine(), Faders().size() > kWhite)) {
        // The reverse of ChannelTypeOf: Red + 1 leads back to fader 1, and White to fader 3.
        const int component =
            feedback.channelType == ChannelType::White ? kWhite : feedback.channelType - ChannelType::Red;
        Faders()[component]->Send(feedback.set != 0, feedback.level);
    }
}
