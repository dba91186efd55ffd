// floor: tarvik_windows tarvik_support resources_tarvik
#include <QApplication>
#include <QElapsedTimer>
#include <QThread>
#include <ctime>

#include "bench/limits.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/matrix_anim_effect.h"
#include "tarvik/effects/kinds/matrix_gif_effect.h"
#include "tarvik/effects/kinds/matrix_media_effect.h"
#include "tarvik/effects/kinds/matrix_text_effect.h"
#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/widgets/skin_manager.h"
#include "tarvik/widgets/skin_theme.h"
#include "tarvik/widgets/sliders/pro_slider.h"
#include "tarvik/windows/effects/controls/effect_tiles.h"
#include "tarvik/windows/effects/edit_effect_wnd.h"
#include "tarvik/windows/effects/editors/effect_wnd.h"
#include "tarvik/windows/effects/effects_wnd.h"
#include "tarvik/windows/pages/editors/editor_stack.h"
#include "tests/common/support/media_files.h"
#include "tests/tarvik/support/show_builder.h"

namespace {

// Opens the editor of one kind of effect on a matrix of 128 by 128 fixtures and drags its sliders
// from end to end, with a tick of the desk due every 25 ms. AddCells and NewEffect prepare the
// fixtures and the effect for the kind under test. The drag then alternates between moves, the
// event loop and ticks, and keeps the longest time between two ticks and the most processor time
// used in one. Both are held against the same limit, so that a long pause with little work points
// to waiting.
constexpr int kSide = 128, kTickMs = 25, kTicksOfDrag = 30, kMovesInTick = 3;
// Two ticks of 25 ms.
constexpr double kLongestPauseMs = 50;

/// What this thread has used of the processor: other programs don't add to it.
double WorkMs() {
    timespec used{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &used);
    return double(used.tv_sec) * 1e3 + double(used.tv_nsec) / 1e6;
}

QString TestPicture(const QString &name) {
    // Eight seconds of a moving test picture at 25 frames a second, so 200 frames. The GIF encoder
    // takes rgb8, while yuv420p is the usual format for video.
    return MakeMedia(name, {"-f", "lavfi", "-i", "testsrc2=s=320x240:r=25:d=8", "-pix_fmt",
                            name.endsWith("gif") ? "rgb8" : "yuv420p"});
}

std::vector<CFixture *> AddCells(ShowBuilder &desk, EffectType type) {
    if (type != EffectType::PanTilt) {
        // 16384 fixtures with three channels need 49152 channels, or about 97 universes of 512,
        // which fit into the desk's 128.
        return desk.AddFixtures(GenericProfile::Rgb, kSide * kSide);
    }
    CFixtureProfileData &mirror = desk.AddProfile({ChannelType::Pan, ChannelType::Tilt});
    constexpr int kInUniverse = kUniverseChannels / 2;
    std::vector<CFixture *> mirrors;
    for (int i = 0; i < kSide * kSide; ++i) {
        // Two channels a mirror put 256 into a universe of 512. Mirror 300 is number 44 of
        // universe 1 and starts at channel 88. All 16384 fill 64 universes.
        mirrors.push_back(&desk.AddFixture(mirror, i / kInUniverse, i % kInUniverse * 2));
    }
    return mirrors;
}

std::unique_ptr<CEffect> NewEffect(EffectType type, const CFixtureProfileData &profile) {
    switch (type) {
        case EffectType::Gradient: {
            auto gradient = std::make_unique<CGradientEffect>(10000);
            gradient->gradientType = gradient->direction = 1;
            return gradient;
        }
        case EffectType::Curve: {
            auto curves = std::make_unique<CCurveEffect>(10000);
            // Comes before the loop, which can only switch on the channels that exist by then.
            curves->BuildFromProfile(&profile);
            for (CurveEntry &entry : curves->channels) {
                entry.active = true;
            }
            return curves;
        }
        case EffectType::MatrixText: {
            auto text = std::make_unique<CMatrixTextEffect>(40);
            text->text = "A text that runs over the whole matrix";
            text->direction = 1;
            return text;
        }
        case EffectType::PanTilt: {
            auto path = std::make_unique<CPanTiltEffect>();
            path->pointTime = 40;
            CPanTiltShapeGenerator().SetShape(&path->shape);
            return path;
        }
        case EffectType::MatrixGif: {
            auto gif = std::make_unique<CMatrixGifEffect>(40);
            gif->file = TestPicture("test.gif");
            return gif;
        }
        case EffectType::MatrixMedia: {
            auto media = std::make_unique<CMatrixMediaEffect>(40);
            media->kind = CMatrixMediaEffect::Animation;
            media->file = TestPicture("test.gif");
            return media;
        }
        case EffectType::MatrixVideo: {
            auto video = std::make_unique<CMatrixVideoEffect>(40);
            video->file = TestPicture("test.mp4");
            return video;
        }
        case EffectType::Rgb:
            return std::make_unique<CTrichroEffect>(40);
        // MatrixAnimation comes here, and so would a new type without a case of its own.
        default:
            return std::make_unique<CMatrixAnimEffect>(40);
    }
}

/// Every slider of the editor from one end to the other, while the desk ticks and paints. A tick that is due waits for
/// whatever the window is doing.
void DraggingTheSlidersOfALargeMatrix(benchmark::State &state, EffectType type) {
    ShowBuilder desk(128);
    const std::vector<CFixture *> fixtures = AddCells(desk, type);
    CMatrix &matrix = desk.AddMatrix(fixtures, kSide);
    desk.Select({fixtures.begin(), fixtures.end()});
    desk.show.Content().currentGroup->selectedMatrices = {&matrix};
    CEffectScene &scene = desk.show.effectPlayback.NewEffectScene();
    // The first fixture's profile stands for all, as AddCells gives every cell the same one.
    scene.effects.Append(NewEffect(type, *fixtures[0]->profile));
    CSkinManager::Load(4);
    SetTheme(&GetSkinTheme());
    CEditorStack editors;
    editors.resize(540, 960);
    editors.show();
    editors.Open(std::make_unique<CEditEffectWnd>(scene));
    // Holds only while the window just opened is the front one, and the reference is used to the
    // end of the benchmark.
    CEffectWnd &editor = *static_cast<CEffectsWnd *>(editors.Front())->Editor();
    // Lets the window lay itself out and paint before the clock runs, and before the sliders are
    // asked whether they are visible.
    QApplication::processEvents();

    double longest = 0, mostWork = 0;
    QElapsedTimer sinceTick;
    const auto drag = [&](int least, int most, const std::function<void(int)> &move) {
        sinceTick.start();
        double workAtTick = WorkMs();
        // After the 30 ticks with moves it goes on without them until the editor has finished
        // computing, so that work put off until later is measured too.
        for (int tick = 0; tick < kTicksOfDrag || editor.IsComputing(); ++tick) {
            for (int i = 1; i <= kMovesInTick && tick < kTicksOfDrag; ++i) {
                // Multiplies before it divides, so the last of the 90 moves lands exactly on the
                // end. From 0 to 128 the first gives 128 * 1 / 90 = 1 and the last 128 * 90 / 90 =
                // 128.
                move(least + (most - least) * (tick * kMovesInTick + i) / (kTicksOfDrag * kMovesInTick));
            }
            // The events are handled at least once, even if the moves alone have used up the 25
            // ms. The short sleep keeps the waiting from counting as work.
            do {
                QApplication::processEvents();
                QThread::msleep(1);
            } while (sinceTick.elapsed() < kTickMs);
            longest = std::max(longest, double(sinceTick.nsecsElapsed()) / 1e6);
            mostWork = std::max(mostWork, WorkMs() - workAtTick);
            workAtTick = WorkMs();
            // Restarted before the ticks run, so their own time belongs to the next interval.
            // Otherwise a slow tick would go unseen.
            sinceTick.start();
            editors.Front()->Tick(kTickMs);
            desk.Tick(kTickMs);
        }
    };
    for (auto _ : state) {
        for (CEffectSlider *tile : editor.findChildren<CEffectSlider *>()) {
            // Sizes end where the frames become too many, and then there is only one.
            const int most = std::min(tile->Maximum(), kSide);
            // Asked just before each drag, as an earlier slider may have hidden or disabled this
            // one.
            if (tile->isVisible() && tile->isEnabled()) {
                drag(tile->Minimum(), most, [tile](int value) { tile->SetValue(value, true); });
            }
        }
        for (CProSlider *fader : editor.findChildren<CProSlider *>()) {
            drag(fader->Minimum(), fader->Maximum(), [fader](int value) { fader->SetValue(value, true); });
        }
    }
    LimitFigure(state, "ms between two ticks", longest, kLongestPauseMs);
    LimitFigure(state, "ms of work between them", mostWork, kLongestPauseMs);
    // The editors go while the theme, the scene and the show that they use are still there.
    editors.CloseAll();
    SetTheme(nullptr);
}
// Once is enough: each slider alone takes at least 30 ticks of 25 ms, or 750 ms.
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, Gradient, EffectType::Gradient)->Iterations(1);
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, Sequencer, EffectType::Rgb)->Iterations(1);
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, Curve, EffectType::Curve)->Iterations(1);
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, Matrix, EffectType::MatrixAnimation)->Iterations(1);
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, Text, EffectType::MatrixText)->Iterations(1);
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, PanTilt, EffectType::PanTilt)->Iterations(1);
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, Gif, EffectType::MatrixGif)->Iterations(1);
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, Media, EffectType::MatrixMedia)->Iterations(1);
BENCHMARK_CAPTURE(DraggingTheSlidersOfALargeMatrix, Video, EffectType::MatrixVideo)->Iterations(1);

}  // namespace
