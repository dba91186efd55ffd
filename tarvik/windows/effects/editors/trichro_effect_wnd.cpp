#include "tarvik/windows/effects/editors/trichro_effect_wnd.h"

#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/effects/playing/effect_runtime.h"

namespace {

constexpr int kFirstFadeSteps = 5;

}  // namespace

CPatternEffectWnd::Setup CTrichroEffectWnd::Describe(CEffect &effect) {
    auto &rgb = static_cast<CTrichroEffect &>(effect);
    using P = EffectPattern;
    constexpr int kRuns = P::Size | P::TwoWays | P::Loop;
    return {rgb,
            nullptr,
            nullptr,
            {{Text::Rainbow, kRuns | P::FadeSwitch | P::Step},
             {Text::Wave, kRuns | P::FadeWidth | P::Step, 0, Text::Continue, &rgb.continuous},
             {Text::HalfWave, P::Size | P::Step},
             {Text::Random, P::Size},
             {Text::Wagons, P::Size},
             {Text::Checkerboard, P::Size | P::Step | P::TwoWays, 4, Text::Static, &rgb.continuous},
             {Text::Multi, kRuns},
             {Text::Divisions, P::Loop},
             {Text::Fade, P::Size | P::FadeSteps | P::Loop},
             {Text::Stack, kRuns},
             {Text::InOut, kRuns},
             {Text::LeftRight, kRuns}}};
}

int CTrichroEffectWnd::LargestSize() const {
    return runtime.CellCount();
}

/// With a single frame it is quickly computed again.
bool CTrichroEffectWnd::HasOverflow(const CEffectRuntime &computed) const {
    CColorGenerator generator;
    if (computed.FrameCount() == 1) {
        generator.Generate(static_cast<const CTrichroEffect &>(*computed.Effect()), computed.CellCount());
    }
    return generator.frames.HasOverflow();
}

void CTrichroEffectWnd::PatternChosen(const EffectPattern &pattern) {
    if (pattern.parameters & EffectPattern::FadeWidth) {
        fields.fadeSize = std::max(fields.size / 2, 1);
    } else if (pattern.parameters & EffectPattern::FadeSteps) {
        fields.fadeSize = kFirstFadeSteps;
    }
}
