#include "tarvik/effects/frames/color_generator.h"

#include <iterator>

#include "tarvik/effects/frames/color_sequences.h"
#include "tarvik/effects/kinds/trichro_effect.h"

namespace {

/// How one kind of sequence makes its frames: it allocates them, draws the first ones and returns how many it drew.
struct Kind {
    int (*draw)(CColorSequence &);
    bool canComeBack;  // when the effect asks for it
    bool alwaysComesBack;
};
const Kind kKinds[] = {
    {DrawRainbow, true, false},     {DrawWave, true, false},           {DrawHalfWave, false, true},
    {DrawRandom, false, false},     {DrawWagons, false, true},         {DrawFourColors, false, false},
    {DrawInterleaved, true, false}, {DrawHalvingBlocks, true, false},  {DrawCentreFade, true, false},
    {DrawStack, true, false},       {DrawConvergingBars, true, false}, {DrawAlternatingBars, true, false},
};

}  // namespace

int CColorGenerator::Generate(const CTrichroEffect &effect, int cells) {
    if (effect.pattern < 0 || effect.pattern >= int(std::size(kKinds)) || cells <= 0) {
        return 0;
    }
    const Kind &kind = kKinds[effect.pattern];
    CColorSequence sequence(effect, cells, kind.canComeBack && effect.comeBack, frames);
    const int drawn = kind.draw(sequence);
    if (!frames.HasOverflow() && (sequence.comesBack || kind.alwaysComesBack)) {
        frames.Mirror(drawn);
    }
    return frames.Count();
}
