/*
 * Makes the frames of a matrix animation: the effect's pattern number picks a drawing function
 * from a table, and that fills the frames through a painter. An unknown pattern or an empty matrix
 * ends it before the frames are touched.
 */
#include "tarvik/effects/frames/matrix_generator.h"

#include "tarvik/effects/frames/matrix_painter.h"

namespace {

struct Pattern {
    void (*draw)(CMatrixPainter &);
    bool canComeBack;
};

// In the order of MatrixPattern.
constexpr Pattern kPatterns[kMatrixPatterns] = {
    {DrawCircles, true},     {DrawRhombus, true},       {DrawFountain, false},  {DrawHeadlight, true},
    {DrawBorderLines, true}, {DrawMatrixRainbow, true}, {DrawMatrixWave, true}, {DrawLines, true},
    {DrawEllipse, true},     {DrawBubbles, false},      {DrawGrid, true},       {DrawCheckerboard, false},
    {DrawTubes, false},      {DrawBarStack, true},      {DrawBrickStack, true}, {DrawCurtain, true},
    {DrawDivisions, true},
};

}  // namespace

int CMatrixGenerator::GeneratePattern(const CMatrixAnimEffect &effect, const QSize &cells) {
    if (effect.pattern < 0 || effect.pattern >= kMatrixPatterns || cells.isEmpty()) {
        return 0;
    }
    const Pattern &pattern = kPatterns[effect.pattern];
    const bool comesBack = effect.comeBack && pattern.canComeBack;
    CMatrixPainter painter(effect, cells, comesBack, frames);
    pattern.draw(painter);
    // The drawing functions return no count, so the mirroring starts at the middle of the doubled
    // frames. After an overflow there is one frame, the middle is 1 and nothing is copied.
    if (comesBack) {
        frames.Mirror();
    }
    return frames.Count();
}
