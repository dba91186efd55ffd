// floor: grelmo_core resources_grelmo
// The mapper's effects on 255 x 170 pixels, each against the barest code that does its kind of work.
#include <QtCore/QTemporaryFile>
#include <cmath>

#include "bench/limits.h"
#include "common/effects/picture_area.h"
#include "grelmo/effects/objects/particles_effect.h"
#include "grelmo/effects/patterns/2d_matrix_effect.h"
#include "grelmo/effects/patterns/3d_matrix_effect.h"
#include "grelmo/effects/pictures/gradient_effect.h"
#include "grelmo/effects/shaders/shader_effect.h"
#include "grelmo/project/file/project_xml.h"
#include "grelmo/project/project.h"
#include "tests/harness/display.h"

namespace {

// The bare gradients further down have their 254, 127.5 and 85 worked out by hand from this size,
// so they must change along with it.
constexpr QSize kSize(255, 170);
// 35 x 35 x 35 is 42,875 cells, close to the 43,350 pixels of the flat picture, so both kinds of
// pattern can be held against the same BareRings.
constexpr int kCubeSide = 35;
constexpr int kTickMs = 25;
constexpr int kPatienceMs = 60'000;
using Clock = std::chrono::steady_clock;

/// Without a screen there is no OpenGL. It is there before the application.
const CDisplay display;
// The flag is there only to get both calls made during static setup. Variables of one file are set
// up in the order they stand in, so the display has its name by now.
const bool hasDisplay = qputenv("DISPLAY", display.Name()) && qputenv("QT_QPA_PLATFORM", "xcb");

template <class Work>
double MsOf(const Work &work) {
    const auto start = Clock::now();
    work();
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

/// Of a few runs, so that the machine's mood doesn't count.
template <class Work>
double LeastMsOf(const Work &work) {
    // Seven runs in all, the first of them here. An effect moves on with each run, so it is timed
    // over seven successive ticks.
    double least = MsOf(work);
    for (int run = 0; run < 6; ++run) {
        least = std::min(least, MsOf(work));
    }
    return least;
}

/// One root and one mix for each pixel.
void BareRings(QImage &image) {
    // Read through volatile, once per call, so that the compiler can't build the two values into
    // the loop as constants.
    static volatile int count = kEffectColorCount;
    static volatile float size = 7;
    const int colors = count;
    const float width = size;
    std::array<QRgb, kEffectColorCount> inks;
    std::transform(DefaultEffectColors().begin(), DefaultEffectColors().end(), inks.begin(), PixelOf);
    Pixels(image).Paint([&](int x, int y) {
        // For the pixel 30, 40 the root is 50 and the ring 50 / 7 = 7.14, so inks 7 and 8 are
        // mixed by the fraction 0.14. The remainders start the inks anew after the last.
        const float ring = std::sqrt(float(x * x + y * y)) / width;
        const int whole = int(ring);
        return MixPixels(ring - float(whole), inks[size_t((whole + 1) % colors)], inks[size_t(whole % colors)]);
    });
    // Nothing reads the image, so without this the compiler might leave the painting out.
    benchmark::ClobberMemory();
}

/// The worst of a small, a middling and the largest size.
template <class Effect>
void ComparePattern(benchmark::State &state, Effect &effect, const EffectArea &area) {
    QImage bare(kSize, kImageFormat);
    double worst = 0;
    for (auto _ : state) {
        for (const int size : {2, 20, area.size.width()}) {
            // The last value follows the size: 1 for 2, 10 for 20, 127 for 255. It is all set
            // before Init, so that each size starts afresh with its own pattern.
            effect.pattern = {int(state.range()), kEffectColorCount, size, 2, size / 2};
            effect.speed = C2DEffect::kNormalSpeed;
            effect.Init(area);
            // 50 ticks of 25 ms bring the effect 1.25 s in, so that its start isn't what gets
            // timed.
            for (int tick = 0; tick < 50; ++tick) {
                effect.Play(kTickMs);
            }
            worst = std::max(worst, LeastMsOf([&] { effect.Play(kTickMs); }) / LeastMsOf([&] { BareRings(bare); }));
        }
    }
    LimitFigure(state, "ratio", worst, 3);
}

void StepOfFlatPattern(benchmark::State &state) {
    CMatrixLayout layout;
    CMatrix &matrix = *layout.matrices.Append(std::make_unique<CMatrix>("", PatchKind::Grid, kSize, nullptr));
    for (int pixel = 0; pixel < kSize.width() * kSize.height(); ++pixel) {
        // Column by column, with the whole division done before the conversion: pixel 171 lands in
        // column 171 / 170 = 1 and row 171 % 170 = 1.
        matrix.AppendPatchEntry({0, 0, float(pixel / kSize.height()), float(pixel % kSize.height())});
    }
    const CMatrixSelection whole = layout.WholeSelection();
    C2DMatrixEffect effect;
    ComparePattern(state, effect, {whole, 0, layout});
}

void StepOfSpacePattern(benchmark::State &state) {
    C3DMatrixEffect effect;
    ComparePattern(state, effect, EffectArea({kCubeSide, kCubeSide}, kCubeSide));
}

void VideoFrame(benchmark::State &state) {
    // A line has 1920 x 3 = 5760 bytes, a multiple of four, so QImage adds no padding and the bare
    // code can index without bytesPerLine.
    QImage frame(1920, 1080, QImage::Format_RGB888), image(kSize, kImageFormat);
    frame.fill(Qt::gray);
    const PictureArea part{state.range() != 0, {40, 20, 200, 120}, {0, 0, 320, 180}};
    const auto bare = [&] {
        const uchar *source = frame.constBits();
        Pixels(image).Paint([&](int x, int y) {
            // The row must be whole before it is multiplied by 1920: y = 85 gives row 85 * 1080 /
            // 170 = 540, and x = 127 gives column 956.
            const uchar *pixel = source + (y * 1080 / kSize.height() * 1920 + x * 1920 / kSize.width()) * 3;
            return qRgb(pixel[0], pixel[1], pixel[2]);
        });
        benchmark::ClobberMemory();
    };
    CompareTimes(
        state, [&] { part.Sample(frame, image); }, bare, 2.5);
}

void Gradient(benchmark::State &state) {
    CGradientEffect effect;
    effect.pegs = {{Qt::red, 0}, {Qt::green, 0.5}, {Qt::red, 1}};
    effect.shape = GradientShape(state.range());
    effect.InitSize(kSize.width(), kSize.height());
    // In the order of GradientShape, as one argument picks both the effect's shape and the bare
    // one.
    const QGradient shapes[] = {QLinearGradient(0, 0, 254, 0), QRadialGradient(127.5, 85, 127.5),
                                QConicalGradient(127.5, 85, 127.5)};
    QImage image(kSize, kImageFormat);
    int frame = 0;
    const auto bare = [&] {
        QGradient gradient = shapes[state.range()];
        // Runs from 0.001 to 0.4, so the stops stay in rising order and the later one ends at 0.9
        // at most. No frame has the stops of the one before, so its colours can't simply be taken
        // over.
        const double moved = (++frame % 400 + 1) / 1000.0;
        gradient.setStops({{0, Qt::gray}, {moved, Qt::red}, {moved + 0.5, Qt::green}, {1, Qt::gray}});
        QPainter(&image).fillRect(image.rect(), gradient);
    };
    CompareTimes(
        state, [&] { effect.Play(kTickMs); }, bare, 1.3);
}

// The loop has no early way out: each pixel costs 48 steps whatever it shows.
constexpr char kRayMarch[] = R"(#version 120
varying vec2 texCoordOut;
uniform float time;
void main() {
    vec3 ray = normalize(vec3(2.0 * texCoordOut - 1.0, 1.5));
    float way = 0.0;
    for (int i = 0; i < 48; ++i) {
        vec3 p = way * ray + vec3(0.0, 0.0, time);
        way += length(mod(p, 2.0) - 1.0) - 0.4 + 0.05 * sin(3.0 * p.z);
    }
    gl_FragColor = vec4(vec3(1.0 / (1.0 + 0.1 * way)), 1.0);
})";

void SlowestShader(benchmark::State &state) {
    QTemporaryFile file;
    file.open();
    file.write(kRayMarch);
    // The shader is handed over by file name, so the text must have left the buffer before the
    // first order.
    file.flush();
    CGlMailbox mailbox;
    const auto drawMs = [&](const CShaderPlan::Order &order) {
        return LeastMsOf([&] {
            mailbox.Post<CShaderPlan>(kSize, order);
            // Without the wait only the posting would be timed.
            mailbox.Wait(kPatienceMs);
        });
    };
    CShaderEffect effect;
    // A copy of the effect's own order with just the file replaced, so that both drawings go the
    // same way.
    CShaderPlan::Order reference = effect.Inputs();
    reference.file = file.fileName();
    double worst = 0;
    for (auto _ : state) {
        for (effect.shaderNumber = 1; effect.shaderNumber <= kShaderCount; ++effect.shaderNumber) {
            const double ratio = drawMs(effect.Inputs()) / drawMs(reference);
            if (ratio > worst) {
                worst = ratio;
                state.counters["shader"] = effect.shaderNumber;
            }
        }
    }
    if (CGlThread::ForEffects().TakeFailure()) {
        state.SkipWithError("OpenGL failed");
    }
    LimitFigure(state, "ratio", worst, 1.5);
}

/// What the tick pays; the drawing is another thread's.
void PlayWithOpenGl(benchmark::State &state) {
    const std::unique_ptr<CEffect> effect = MakeEffect(EffectType(state.range()));
    effect->InitSize(kSize.width(), kSize.height());
    for (auto _ : state) {
        effect->Play(kTickMs);
    }
    LimitTime(state, 0.2);
}

/// The first start of each kind in the life of the program, from a layer that has been there for a moment.
void FirstStartOfEachKind(benchmark::State &state) {
    const auto project = std::make_unique<CProject>();
    double worst = 0;
    for (auto _ : state) {
        for (int type = 0; type <= int(EffectType::Gradient); ++type) {
            CProjectXml file(project->Layout());
            file.NewDocument();
            const std::unique_ptr<CEffect> layer = MakeEffect(EffectType(type));
            layer->Load(file);
            // Cloning, sizing and the first tick count, and so does destroying the copy, which
            // ends with this block. Making and loading the layer don't.
            const double ms = MsOf([&] {
                const std::unique_ptr<CEffect> copy = CloneEffect(layer.get());
                copy->InitSize(kSize.width(), kSize.height());
                copy->Play(kTickMs);
            });
            if (ms > worst) {
                worst = ms;
                state.counters["kind"] = type;
            }
        }
    }
    LimitFigure(state, "ms", worst, 10);
}

}  // namespace

// A second iteration would find each kind already started, so there is just one, registered ahead
// of the other benchmarks, which start effects too.
BENCHMARK(FirstStartOfEachKind)->Iterations(1);
BENCHMARK(StepOfFlatPattern)->ArgName("pattern")->DenseRange(0, kFlatPatternCount - 1)->Iterations(1);
BENCHMARK(StepOfSpacePattern)->ArgName("pattern")->DenseRange(0, kSpacePatternCount - 1)->Iterations(1);
BENCHMARK(VideoFrame)->ArgName("cropped")->DenseRange(0, 1);
BENCHMARK(Gradient)->ArgName("shape")->DenseRange(0, int(GradientShape::Conical));
BENCHMARK(PlayWithOpenGl)->ArgName("kind of effect")->DenseRange(int(EffectType::Shader), int(EffectType::Object3D));
BENCHMARK(SlowestShader)->Iterations(1);
