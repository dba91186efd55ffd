/*
 * Supplies the table of patterns for the animations drawn on a matrix, and answers what the base
 * class asks about cell sizes and frame overflow. The base class calls Describe once during
 * construction, and afterwards reads the flags in the table to decide which tiles to show.
 */
#include "tarvik/windows/effects/editors/matrix/matrix_effect_wnd.h"

#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/playing/effect_runtime.h"

namespace {

Form::CCaption Stack(int number) {
    return [number] { return QStringLiteral("%1 %2").arg(Translate(Text::Stack)).arg(number); };
}

}  // namespace

// Static, because it runs before this window's own part is constructed. The position in the table
// is the effect's pattern number: 0 is Circles and 4 is BorderLines, so an entry inserted between
// them would make existing numbers name other patterns.
CPatternEffectWnd::Setup CMatrixEffectWnd::Describe(CEffect &effect) {
    auto &anim = static_cast<CMatrixAnimEffect &>(effect);
    using P = EffectPattern;
    constexpr int kRunsTwoWays = P::Size | P::TwoWays | P::Loop, kRunsFourWays = P::Size | P::FourWays | P::Loop;
    return {anim,
            &anim.space,
            &anim.vertical,
            {{Text::Circles, kRunsTwoWays | P::FadeSwitch | P::Step},
             {Text::Rhombus, kRunsTwoWays | P::FadeSwitch | P::Step},
             {Text::Fountain, P::Size | P::Step | P::FourWays, 2},
             {Text::Headlight, kRunsTwoWays | P::FadeSwitch, 0, Text::Single, &anim.vertical},
             {Text::BorderLines, kRunsTwoWays, 3},
             {Text::Rainbow, kRunsFourWays | P::FadeSwitch | P::Step},
             {Text::Wave, kRunsFourWays | P::FadeWidth | P::Step},
             {Text::Lines, kRunsFourWays | P::Space | P::FadeWidth | P::Step},
             {Text::Ellipse, P::FadeSwitch | P::TwoWays | P::Loop},
             {Text::Bubbles, P::Size | P::FadeSwitch | P::Step | P::FourWays},
             {Text::Grid, kRunsTwoWays | P::Space | P::Step, 2},
             {Text::Checkerboard, P::Size | P::Step | P::FourWays, 4, Text::Static, &anim.hasFade},
             {Text::Tubes, P::Size, 0, Text::Vertical, &anim.vertical},
             {Stack(1), kRunsFourWays},
             {Stack(2), kRunsFourWays | P::Space},
             {Text::Curtain, kRunsFourWays | P::Space | P::Step},
             {Text::Divisions, P::Loop}}};
}

// The longer side counts: 8 rows and 32 columns give 32.
int CMatrixEffectWnd::LargestSize() const {
    return std::max(runtime.Rows(), runtime.Columns());
}

bool CMatrixEffectWnd::HasOverflow(const CEffectRuntime &computed) const {
    return computed.matrixGenerator.frames.HasOverflow();
}
