/*
 * Turns the frames of a computed effect into playable steps, with one way of rendering for each
 * family of effects. The constructor prepares a blank step that holds the fixtures and levels of
 * the step underneath, and each new step starts as a copy of it. Because of that, the place of a
 * writer is looked up once in the blank step and then used as an index into every copy. While the
 * first step is written, the effect learns which channels it drives; later steps skip this. Long
 * renderings hand control back from time to time through the breathe callback.
 */
#include "tarvik/document/playing/effect_renderer.h"

#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/gradient_effect.h"
#include "tarvik/effects/kinds/matrix_color_effect.h"
#include "tarvik/effects/kinds/pan_tilt_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/kinds/trichro_effect.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/steps/step_renderer.h"

namespace {

constexpr size_t kCellsPerBreath = 2000;  // well below a millisecond
constexpr int kShortestCurveStep = 40;    // ms
constexpr int kPresetStep = 10000;        // ms

/// Where the fixture of each cell stands among the writers of the steps, -1 for none.
template <class Cell>
std::vector<int> FindWriters(const CStepRenderer &step, const std::vector<Cell> &cells) {
    std::vector<int> writers;
    writers.reserve(cells.size());
    const CFixture *last = nullptr;
    for (const Cell &cell : cells) {
        // A cell with the same fixture as the one before takes over its index, so only a change of
        // fixture costs a search. The null check also keeps writers.back() from being called for
        // the first cell, since `last` starts as null.
        writers.push_back(cell.fixture && cell.fixture == last ? writers.back() : step.FindWriterIndex(cell.fixture));
        last = cell.fixture;
    }
    return writers;
}

// A frame past the end reads as 0, so a cell without fine levels simply gets 0 for them.
quint8 LevelAt(const QByteArray &levels, int frame) {
    return frame < levels.size() ? quint8(levels.at(frame)) : quint8(0);
}

// Any colour effect that is no matrix is cast to the trichro kind here. RenderColors therefore has
// to deal with gradients before it calls this.
int GetFrameTime(const CColorEffect &effect) {
    return effect.IsMatrixEffect() ? static_cast<const CMatrixColorEffect &>(effect).frameTime
                                   : static_cast<const CTrichroEffect &>(effect).frameTime;
}

}  // namespace

CEffectRenderer::CEffectRenderer(const CEffectRuntime &computed, CEffect &effect, CScene &scene,
                                 const CStepRenderer *under, std::function<void()> breathe)
    : computed(computed),
      effect(effect),
      scene(scene),
      breathe(std::move(breathe)),
      driven(&effect.driven),
      blank(std::make_unique<CStepRenderer>(scene, 0, 0, effect)) {
    // The first step gathers these marks anew. Whatever the effect brought along would otherwise
    // count as driven too.
    effect.driven.Clear();
    std::vector<CFixture *> fixtures;
    // The test of `under` stands in the loop condition: with null the list stays empty and the
    // blank step keeps no levels from below.
    for (size_t i = 0; under && i < under->Writers().size(); ++i) {
        fixtures.push_back(&under->Writers()[i].Fixture());
    }
    // The fixtures must be in the blank step before the loop below, which uses the result of
    // FindWriter without a check.
    blank->AddMissingFixtures(fixtures);
    for (size_t i = 0; i < fixtures.size(); ++i) {
        const CFixtureLevelWriter levels = under->Writers()[i];
        CFixtureLevelWriter writer = *blank->FindWriter(fixtures[i]);
        for (int channel = 0; channel < levels.Count(); ++channel) {
            writer.StoreLevel(channel, levels.Level(channel));
        }
    }
}

CEffectRenderer::~CEffectRenderer() = default;

// An effect that fits none of the branches yields no steps. One renderer serves one call: the
// steps are moved out, and `driven` may be null by then.
CEffectRenderer::Steps CEffectRenderer::Render() {
    if (effect.Type() == EffectType::Curve) {
        RenderCurve();
    } else if (effect.Type() == EffectType::Preset) {
        RenderPreset();
    } else if (effect.IsPanTiltEffect()) {
        RenderPanTilt();
    } else if (effect.IsColorEffect()) {
        RenderColors();
    }
    return std::move(steps);
}

/// All steps have the same fixtures: copying them is much quicker than looking them up again.
CStepRenderer &CEffectRenderer::AddStep(int fade, int wait) {
    // The test comes before the new step is added, so the pointer survives the first call and
    // becomes null on the second. The write methods get that null for all later steps and have
    // nothing to mark.
    if (!steps.empty()) {
        driven = nullptr;
    }
    steps.push_back(std::make_unique<CStepRenderer>(scene, *blank, &effect));
    steps.back()->fade = fade;
    steps.back()->wait = wait;
    // The step lives behind a unique_ptr, so this reference stays good when the vector grows.
    return *steps.back();
}

// Counts work instead of time. With 300 cells per step, the callback runs after the seventh step,
// when the count reaches 2100.
void CEffectRenderer::Breathe(size_t cells) {
    cellsSinceBreath += cells;
    if (cellsSinceBreath < kCellsPerBreath || !breathe) {
        return;
    }
    cellsSinceBreath = 0;
    breathe();
}

// First collects the channels that follow a curve, with their writers, then writes them all for
// each point. This way the profiles are searched once and not for every step.
void CEffectRenderer::RenderCurve() {
    const auto &curves = static_cast<const CCurveEffect &>(effect);
    /// A channel of a fixture that follows a curve.
    struct Driven {
        const CFixture *fixture;
        int writer;
        const CProfileChannel *channel, *fine;
        const CCurveEffect::Output *output;
    };
    std::vector<Driven> outputs;
    const std::vector<int> writers = FindWriters(*blank, curves.fixtures);
    for (const CCurveEffect::Channel &curve : curves.channels) {
        for (size_t i = 0; curve.active && i < std::min(writers.size(), curve.outputs.size()); ++i) {
            const CFixture *fixture = curves.fixtures[i].fixture;
            // The index is tested first, so the profile of a cell without a writer is not touched.
            // A profile without such a channel gives null, and the fixture is left out for this
            // curve.
            const CProfileChannel *channel =
                writers[i] < 0 ? nullptr : fixture->profile->GetChannelOfType(curve.channelType, curve.channelNumber);
            if (channel) {
                // The fine channel takes part only if the curve asks for it and the channel found
                // is the coarse one of a pair.
                outputs.push_back({fixture, writers[i], channel, curve.fine && channel->msb ? channel->pair : nullptr,
                                   &curve.outputs[i]});
            }
        }
    }
    if (curves.channels.empty()) {
        return;
    }

    const int points = curves.GetPointCount();
    qint64 start = 0;
    for (int k = 0; k < points; ++k) {
        // What is too short for a step is added to the next one.
        const qint64 end = qint64(k + 1) * curves.length / points;
        // Rounds down to whole multiples of 40 ms. With a length of 1000 and 30 points, the first
        // point ends at 33 and gives 0, so it is skipped; the second ends at 66 and gives 40; the
        // third ends at 100, 60 after the start, and gives 40 again. As `start` moves only by what
        // was used, the steps together fall short of the length by less than 40 ms.
        const int duration = int((end - start) / kShortestCurveStep * kShortestCurveStep);
        if (duration <= 0) {
            continue;
        }
        start += duration;
        // Spreads the points evenly over the stored samples: with half as many points as samples,
        // every second sample is read.
        const int sample = k * kCurveSamples / points;
        CStepRenderer &step = AddStep(duration, 0);
        for (const Driven &entry : outputs) {
            const CFixtureLevelWriter writer = step.Writers()[size_t(entry.writer)];
            entry.fixture->WriteChannelLevel(driven, writer, *entry.channel, LevelAt(entry.output->coarse, sample));
            if (entry.fine) {
                entry.fixture->WriteChannelLevel(driven, writer, *entry.fine, LevelAt(entry.output->fine, sample));
            }
        }
        Breathe(outputs.size());
    }
}

// The levels do not depend on time, so a single step holds them. Entries that are disabled or have
// no writer keep the levels from below.
void CEffectRenderer::RenderPreset() {
    CStepRenderer &step = AddStep(0, kPresetStep);
    for (const EffectFixture &entry : effect.fixtures) {
        const auto writer = entry.enabled && entry.fixture ? step.FindWriter(entry.fixture) : std::nullopt;
        if (!writer) {
            continue;
        }
        ForEachPresetLevel(static_cast<const CPresetEffect &>(effect), *entry.fixture,
                           [&](const CProfileChannel &channel, quint8 level) {
                               entry.fixture->WriteChannelLevel(driven, *writer, channel, level);
                           });
    }
}

// Static, because CEffectSteps::RenderPresetEffect uses the same rules for instances that already
// play. A channel can be reported several times, and the presets come after the plain channels, so
// the last call decides where the caller just stores the level.
void CEffectRenderer::ForEachPresetLevel(const CPresetEffect &effect, const CFixture &fixture,
                                         const std::function<void(const CProfileChannel &, quint8)> &use) {
    if (!fixture.profile) {
        return;
    }
    for (const ChannelSlot &slot : fixture.profile->tables.others) {
        const CProfileChannel &channel = *slot.channel;
        for (int i = 0; i < int(effect.channels.size()); ++i) {
            if (effect.AppliesToChannel(channel, i)) {
                use(channel, effect.GetChannelLevel());
            }
        }
        for (int i = 0; i < int(effect.presets.size()); ++i) {
            // For each chosen preset, only the first one that matches on the channel counts.
            const auto preset =
                std::find_if(channel.presets.begin(), channel.presets.end(),
                             [&](const auto &candidate) { return effect.AppliesToPreset(*candidate, channel, i); });
            if (preset != channel.presets.end()) {
                use(channel, effect.GetPresetLevel(**preset));
            }
        }
    }
}

void CEffectRenderer::RenderPanTilt() {
    const std::vector<PanTiltCell> &cells = computed.PanTiltCells();
    const std::vector<int> writers = FindWriters(*blank, cells);
    const int pointTime = static_cast<const CPanTiltEffect &>(effect).pointTime;
    for (int frame = 0; frame < computed.FrameCount(); ++frame) {
        CStepRenderer &step = AddStep(pointTime, 0);
        for (size_t i = 0; i < cells.size(); ++i) {
            if (writers[i] < 0) {
                continue;
            }
            const PanTiltCell &cell = cells[i];
            const PanTilt position{LevelAt(cell.pan, frame), LevelAt(cell.tilt, frame), LevelAt(cell.panFine, frame),
                                   LevelAt(cell.tiltFine, frame)};
            // One cell may stand for several heads, and all of them get the same position.
            cell.fixture->profile->ForEachOfCell(CellUnit::PanTiltPair, cell.head, [&](size_t head) {
                cell.fixture->WriteHeadPanTilt(driven, step.Writers()[size_t(writers[i])], int(head), position,
                                               Heads::Cell);
            });
        }
        Breathe(cells.size());
    }
}

void CEffectRenderer::RenderColors() {
    const auto &colors = static_cast<const CColorEffect &>(effect);
    const std::vector<int> writers = FindWriters(*blank, computed.ColorCells());
    // Type 0 is a single step from frame 0 that waits for the whole length. The other types have
    // one step per frame, each with its own fade time.
    if (effect.Type() == EffectType::Gradient) {
        const auto &gradient = static_cast<const CGradientEffect &>(effect);
        if (gradient.gradientType == 0) {
            RenderColorFrame(0, 0, gradient.length, writers);
        } else {
            for (int frame = 0; frame < computed.FrameCount(); ++frame) {
                RenderColorFrame(frame, gradient.frameTimes.value(frame), 0, writers);
            }
        }
        return;
    }
    const int time = GetFrameTime(colors);
    for (int frame = 0; frame < computed.FrameCount(); ++frame) {
        // The frame time goes either into the fade or into the wait: 100 ms become fade 100 and
        // wait 0 when frames blend, else fade 0 and wait 100.
        RenderColorFrame(frame, colors.blendsFrames ? time : 0, colors.blendsFrames ? 0 : time, writers);
    }
}

// `writers` must come from the same list of colour cells, since both are read with the same index.
void CEffectRenderer::RenderColorFrame(int frame, int fade, int wait, const std::vector<int> &writers) {
    const int target = static_cast<const CColorEffect &>(effect).channel;
    const std::vector<ColorCell> &cells = computed.ColorCells();
    CStepRenderer &step = AddStep(fade, wait);
    for (size_t i = 0; i < cells.size(); ++i) {
        if (writers[i] < 0) {
            continue;
        }
        const ColorCell &cell = cells[i];
        cell.fixture->WriteColorLevels(target, driven, step.Writers()[size_t(writers[i])], cell.head,
                                       {LevelAt(cell.red, frame), LevelAt(cell.green, frame), LevelAt(cell.blue, frame),
                                        LevelAt(cell.white, frame)});
    }
    Breathe(cells.size());
}
