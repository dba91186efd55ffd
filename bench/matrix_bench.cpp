// floor: tarvik_support

#include <QtCore/QCoreApplication>
#include <algorithm>
#include <chrono>

#include "bench/limits.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/playing/effect_runtime.h"
#include "tarvik/effects/playing/effect_worker.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// Times the effects that draw on a matrix of 128 x 128 cells, at three depths: the pattern
// generator alone, the whole generation in a runtime, and the generation by a worker beside the
// event loop. The first two divide the time by the number of frames, so effects of different
// length share one limit. The last looks for the longest single stretch that the calling thread is
// held up.
constexpr QSize kMatrix(128, 128);

CMatrixAnimEffect MakeEffect(int pattern) {
    CMatrixAnimEffect effect(40);
    effect.pattern = pattern;
    effect.number = 8;
    effect.size = 16;
    // Two patterns get gaps as wide as their size of 16; the others get 4.
    effect.space = pattern == int(MatrixPattern::Stack2) || pattern == int(MatrixPattern::Curtain) ? 16 : 4;
    effect.fadeSize = 4;
    effect.rows = kMatrix.height();
    effect.columns = kMatrix.width();
    return effect;
}

/// Drawing one frame of a pattern takes a small part of a tick.
void MatrixFrame(benchmark::State &state) {
    const CMatrixAnimEffect effect = MakeEffect(int(state.range(0)));
    CMatrixGenerator generator;
    double total = 0;
    qint64 frames = 0;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        // The call returns how many frames it made. Three rounds of 40 frames, for example, divide
        // the total by 120.
        frames += generator.GeneratePattern(effect, kMatrix);
        total += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    }
    LimitFigure(state, "ms a frame", total / double(frames), 2.5);
}
BENCHMARK(MatrixFrame)->ArgName("pattern")->DenseRange(0, kMatrixPatterns - 1)->Unit(benchmark::kMillisecond);

/// All that happens when an editor changes a value: frames, levels, one track for each cell.
template <class Effect>
void Generate(benchmark::State &state, Effect effect) {
    ShowBuilder desk;
    CEffectRuntime runtime;
    // The effect came by value, so callers may leave the dimensions and cells unset; all three are
    // filled in here for the full matrix, 128 * 128 = 16384 cells.
    effect.rows = kMatrix.height();
    effect.columns = kMatrix.width();
    effect.cells.assign(size_t(kMatrix.width() * kMatrix.height()), {nullptr, 0, true});
    // The runtime owns a copy and generates it anew in each round; setting the effect is not
    // timed.
    runtime.SetEffect(std::make_unique<Effect>(effect));
    double total = 0;
    qint64 frames = 0;
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        runtime.Generate();
        total += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        // Read after generating, when the count is known, and outside the clock.
        frames += runtime.FrameCount();
    }
    LimitFigure(state, "ms a frame", total / double(frames), 2.5);
}

void WholeAnimation(benchmark::State &state) {
    Generate(state, MakeEffect(int(MatrixPattern::Circles)));
}
BENCHMARK(WholeAnimation)->Unit(benchmark::kMillisecond);

void WholeText(benchmark::State &state) {
    CMatrixTextEffect effect(40);
    effect.text = QStringLiteral("The quick brown fox");
    effect.font.setPointSize(60);
    effect.direction = 1;
    Generate(state, effect);
}
BENCHMARK(WholeText)->Unit(benchmark::kMillisecond);

void WholePictureSequence(benchmark::State &state) {
    CMatrixMediaEffect effect(40);
    effect.kind = CMatrixMediaEffect::Sequence;
    QImage picture(640, 480, QImage::Format_RGB32);
    picture.fill(Qt::red);
    for (int i = 0; i < 100; ++i) {
        effect.AddFrame(picture);
    }
    Generate(state, effect);
}
BENCHMARK(WholePictureSequence)->Unit(benchmark::kMillisecond);

/// The longest effect that there is: what it takes from the desk's own thread, a tick at most.
void LongMatrixEffectBesideTheDesk(benchmark::State &state) {
    using Clock = std::chrono::steady_clock;
    ShowBuilder desk;
    CMatrixAnimEffect effect = MakeEffect(int(MatrixPattern::Circles));
    // Replaces the 8 and 16 of MakeEffect, so that one shape is as wide as the whole matrix.
    effect.number = 20;
    effect.size = 128;
    effect.cells.assign(size_t(kMatrix.width() * kMatrix.height()), {nullptr, 0, true});
    CEffectRuntime runtime;
    runtime.SetEffect(std::make_unique<CMatrixAnimEffect>(effect));
    CEffectWorker worker;
    double longest = 0;
    // Keeps the maximum, not the sum: pieces of 3, 11 and 6 ms give 11. As the variable lives
    // outside the loop, it covers both iterations.
    const auto measure = [&longest](const auto &work) {
        const auto start = Clock::now();
        work();
        longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    };
    for (auto _ : state) {
        bool done = false;
        measure([&] {
            // The worker takes ownership, so each round hands it a fresh copy. The callback writes
            // to locals of this round, which is why the round may not end before it has run.
            worker.Start(std::make_unique<CMatrixAnimEffect>(effect),
                         [&](CEffectRuntime &computed) { done = runtime.TakeComputed(computed); });
        });
        // Only a successful TakeComputed ends the wait. Each pass over the event queue is timed
        // alone, so the time the worker needs in total doesn't count, only what blocks this
        // thread.
        while (!done) {
            measure([] { QCoreApplication::processEvents(); });
        }
    }
    LimitFigure(state, "longest pause, ms", longest, 25);
}
BENCHMARK(LongMatrixEffectBesideTheDesk)->Iterations(2)->Unit(benchmark::kMillisecond);

}  // namespace
