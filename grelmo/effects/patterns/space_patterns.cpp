/*
 * Paints patterns into a box of voxels made of one image for each stage. PrepareSpacePattern has
 * to run first: it limits the settings, stores the extents of the box as seen along the direction,
 * readies the fountain and returns the period. PaintSpacePattern then hands the step to the
 * painter in the row of its type. Some painters work out the picture from the position alone,
 * while fountain and wave go on from the state of the step before, and the fountain also from the
 * images themselves.
 */
#include "grelmo/effects/patterns/space_patterns.h"

namespace {

constexpr int kTurnSteps = 40;
constexpr int kFlattestWave = 10;

/// A voxel along the two cross axes and the direction.
struct Voxel {
    // `along` counts from the face where the pattern enters, `a` and `b` run across it.
    int a, b, along;
};

int StageCount(const SpaceStep &step) {
    return int(step.stages.size());
}

Voxel VoxelAt(const SpaceStep &step, int stage, int x, int y) {
    // Directions that run towards index 0 count backwards: with 10 columns and direction Left, x =
    // 9 is along 0. The axes must match those of SpaceExtents::Of, or the fountain's nozzles would
    // be indexed wrongly.
    const int last = step.state.extents.along - 1;
    switch (step.direction) {
        case SpaceDirection::Left:
            return {stage, y, last - x};
        case SpaceDirection::Right:
            return {stage, y, x};
        case SpaceDirection::Up:
            return {x, stage, last - y};
        case SpaceDirection::Down:
            return {x, stage, y};
        case SpaceDirection::ToFirstStage:
            return {x, y, last - stage};
        default:
            return {x, y, stage};
    }
}

/// Gives each pixel the colour colorAt(stage, x, y).
template <class ColorAt>
void PaintStages(const SpaceStep &step, const ColorAt &colorAt) {
    for (int stage = 0; stage < StageCount(step); ++stage) {
        Pixels(step.stages[size_t(stage)]).Paint([&](int x, int y) { return colorAt(stage, x, y); });
    }
}

/// The same by colorAt(voxel).
template <class ColorAt>
void PaintVoxels(const SpaceStep &step, const ColorAt &colorAt) {
    PaintStages(step, [&](int stage, int x, int y) { return colorAt(VoxelAt(step, stage, x, y)); });
}

/// Shells around the centre, by distanceAt(x, y, z) measured from it.
template <class DistanceAt>
void PaintShells(const SpaceStep &step, const DistanceAt &distanceAt) {
    // The first image stands for the size of all stages.
    const float centreX = CentreOf(step.stages.front().width());
    const float centreY = CentreOf(step.stages.front().height());
    const float centreZ = CentreOf(StageCount(step));
    // A rising phase draws the shells towards the centre, a falling one sends them outward.
    const float phase = float(step.Phase(step.sens));
    PaintStages(step, [=, bands = PatternStep(step)](int stage, int x, int y) {
        return bands.Band(distanceAt(x - centreX, y - centreY, stage - centreZ) + phase);
    });
}

void PaintRandom(const SpaceStep &step) {
    // A larger size makes coloured voxels more frequent: a longest side of 10 with size 2 gives
    // 10, so about one voxel in ten is coloured. At 1 every voxel is.
    const int rarity = std::max(step.state.extents.Largest() - step.size + 2, 1);
    int ink = 1;
    PaintStages(step, [&](int, int, int) {
        if (step.state.random.UpTo(100) % rarity != 0) {
            return step.Background();
        }
        // Stays between 1 and count - 1, so the background isn't drawn as an ink. The divisor
        // needs at least two colours, which the row of this pattern demands.
        ink = (ink + 1) % (step.count - 1) + 1;
        return step.colors[size_t(ink)];
    });
}

void PaintSpheres(const SpaceStep &step) {
    PaintShells(step, [](float x, float y, float z) { return std::sqrt(x * x + y * y + z * z); });
}

void PaintHyperboloids(const SpaceStep &step) {
    PaintShells(step, [space = float(step.space)](float x, float y, float z) {
        // The difference is 0 on a double cone and changes its sign there; without the absolute
        // value one side would have no root. With a space of 4, a point 4 from the axis and 1 from
        // the middle plane gives the root of 16 / 4 - 1 = 3.
        return std::sqrt(std::abs((x * x + y * y) / space - z * z));
    });
}

void PaintOctahedra(const SpaceStep &step) {
    const int middle = StageCount(step) / 2;
    for (int stage = 0; stage < StageCount(step); ++stage) {
        QImage &image = step.stages[size_t(stage)];
        if (stage <= middle) {
            // Every stage is one phase further than the one before, so the diamonds change by a
            // pixel from stage to stage and form slanted faces.
            PaintRhombus(Pixels(image), step, (step.Phase(!step.sens) + stage) % step.period);
        } else {
            // The source is at most `middle` and so already painted: of 10 stages, 6 copies 5 and
            // 9 copies 2.
            CopyPixels(step.stages[size_t(2 * middle + 1 - stage)], image);
        }
    }
}

/// Moves all by one voxel. What the entry face holds afterwards is of no use.
void ShiftStages(const SpaceStep &step) {
    std::vector<QImage> &stages = step.stages;
    // Relies on the order of SpaceDirection: Left and Right, then Up and Down, then the two along
    // the stages.
    if (step.direction >= SpaceDirection::ToFirstStage) {
        const bool forward = step.direction == SpaceDirection::ToLastStage;
        // Turns the images around as a ring. Forward, the last one becomes stage 0, which is the
        // entry face; backward, the first one becomes the last stage, which is the entry face
        // then.
        std::rotate(stages.begin(), forward ? stages.end() - 1 : stages.begin() + 1, stages.end());
        return;
    }
    for (QImage &image : stages) {
        Pixels(image).Shift(step.direction >= SpaceDirection::Up,
                            step.direction == SpaceDirection::Left || step.direction == SpaceDirection::Up);
    }
}

void PaintFountain(const SpaceStep &step) {
    SpacePatternState &state = step.state;
    // The nozzles lie in `a` rows of `b` each, stored one row after another.
    const int nozzles = state.extents.b;
    state.fountain.Age();
    for (int trial = 0; trial < state.extents.a * nozzles; ++trial) {
        // About one trial in `space` throws, and with a space of 1 every trial does.
        const bool throws = state.random.UpTo(100) % step.space == 0;
        for (int drop = 0; throws && drop < std::max(1, nozzles / kPixelsPerDrop); ++drop) {
            // The first part is the start of the trial's row: with 8 nozzles, trial 19 gives 16,
            // so its drops stay within 16 to 23.
            state.fountain.Throw(trial / nozzles * nozzles + std::min(state.random.UpTo(nozzles + 1), nozzles - 1));
        }
    }
    // Has to come before painting, because the new entry face would otherwise be moved on at once.
    ShiftStages(step);
    for (int stage = 0; stage < StageCount(step); ++stage) {
        const Pixels pixels(step.stages[size_t(stage)]);
        pixels.Paint([&](int x, int y) {
            const Voxel voxel = VoxelAt(step, stage, x, y);
            // Voxels behind the entry face keep what the shift has brought them.
            return voxel.along == 0 ? state.fountain.ColorAt(voxel.a * nozzles + voxel.b, step) : pixels.Row(y)[x];
        });
    }
}

void PaintHeadlight(const SpaceStep &step) {
    const SpaceExtents extents = step.state.extents;
    // The beams turn in the plane of `a` and `b`. The distance from that plane lengthens the way
    // to a voxel and so lowers its cosine, which lets the beams end in front of and behind the
    // centre.
    const CBeams beams(step, false, std::max(extents.a, extents.b));
    const float centreA = CentreOf(extents.a);
    const float centreB = float(extents.b - 1) - CentreOf(extents.b);
    const float centreAlong = float(extents.along - 1) - CentreOf(extents.along);
    PaintVoxels(step, [&](const Voxel &voxel) {
        return beams.ColorAt(voxel.a - centreA, centreB - voxel.b, centreAlong - voxel.along);
    });
}

// Swings between -10 and 10 by one a step. It turns exactly at the ends, so 20 steps lead from one
// to the other.
void SwingCurvature(SpacePatternState &state) {
    state.curvature += state.curvatureRises ? 1 : -1;
    if (std::abs(state.curvature) == kFlattestWave) {
        state.curvatureRises = state.curvature < 0;
    }
}

/// Saddles, one for each colour but the background.
void PaintWave(const SpaceStep &step) {
    // The shape depends on this swing and not on the position, so each call moves the wave on.
    SwingCurvature(step.state);
    const int curvature = step.state.curvature;
    const SpaceExtents extents = step.state.extents;
    const float thickness = float(step.size) / 10;
    const float gap = step.count < 3 ? 0 : 2 * thickness;
    // Lets the middle of the last sheet pass through the centre; the earlier ones lie a gap apart
    // in front of it.
    const float offset = float(step.count - 1) * gap - CentreOf(extents.along);
    const float centreA = CentreOf(extents.a);
    const float centreB = CentreOf(extents.b);
    // At curvature 0 the saddle turns over, and this step shows background alone.
    const int sheets = curvature == 0 ? 0 : step.count - 1;
    const float flatness = float(std::max(curvature * curvature, 1));
    PaintVoxels(step, [&](const Voxel &voxel) {
        const float a = voxel.a - centreA;
        const float b = voxel.b - centreB;
        // A negative curvature gives the same saddle seen from the other end. The square below has
        // lost the sign.
        const int along = curvature >= 0 ? voxel.along : extents.along - 1 - voxel.along;
        const float height = float(along) + offset - (a * a - b * b) / flatness;
        int sheet = sheets;
        // Later sheets win. With size 10 a sheet reaches less than 1 to either side and the gap is
        // 2, so neighbours don't overlap. Ending at 0 gives the background.
        while (sheet > 0 && std::abs(height - gap * float(sheet)) >= thickness) {
            --sheet;
        }
        return step.colors[size_t(sheet)];
    });
}

/// The edges of boxes around the centre.
void PaintLines(const SpaceStep &step) {
    for (QImage &image : step.stages) {
        image.fill(step.Background());
    }
    const int stages = StageCount(step);
    const float centreX = CentreOf(step.stages.front().width());
    const float centreY = CentreOf(step.stages.front().height());
    for (int ink = 1; ink < step.count; ++ink) {
        // How far the box reaches from the centre. The last colour has the largest way, and the
        // others follow inside it by a line and a space each.
        const int way = step.Phase(!step.sens) - (step.count - ink) * (step.size + step.space);
        const int first = int(float(way) + CentreOf(stages));
        const int end = std::min(first + step.size, stages);
        // Walks through one half and paints the other as its mirror image: of 10 stages it starts
        // at 5, whose twin is 4.
        for (int stage = std::max(first, int(std::ceil(CentreOf(stages)))); stage < end; ++stage) {
            for (const int twin : {stage, stages - 1 - stage}) {
                PaintFrameLines(Pixels(step.stages[size_t(twin)]), int(centreX - float(way)), int(centreY - float(way)),
                                step.size, step.colors[size_t(ink)]);
            }
        }
    }
}

// The fewest colours keep painters from dividing by zero or having nothing but background to show.
struct Row {
    int fewestColors;
    void (*paint)(const SpaceStep &);
};

/// In the order of SpacePattern.
constexpr Row kRows[kSpacePatternCount] = {
    {2, PaintRandom},    {2, PaintSpheres}, {2, PaintOctahedra},    {1, PaintFountain},
    {1, PaintHeadlight}, {2, PaintWave},    {2, PaintHyperboloids}, {1, PaintLines},
};

int PeriodOf(const PatternSettings &settings, const QSize &size) {
    switch (SpacePattern(settings.type)) {
        case SpacePattern::Circles:
        case SpacePattern::Rhombus:
        case SpacePattern::Hyperbol:
            return settings.colorCount * settings.size;
        case SpacePattern::Headlight:
            return kTurnSteps;
        case SpacePattern::Lines:
            return LinesPeriod(settings, size);
        default:
            // Random, fountain and wave don't read the position, so no step of theirs is a natural
            // start. Numbers that stand for no pattern end here too.
            return kEndlessPeriod;
    }
}

}  // namespace

SpaceExtents SpaceExtents::Of(const QSize &size, int stages, SpaceDirection direction) {
    // Relies on the order of the directions, as ShiftStages does.
    if (direction <= SpaceDirection::Right) {
        return {stages, size.height(), size.width()};
    }
    if (direction <= SpaceDirection::Down) {
        return {size.width(), stages, size.height()};
    }
    return {size.width(), size.height(), stages};
}

int PrepareSpacePattern(PatternSettings &settings, SpaceDirection direction, SpacePatternState &state,
                        std::vector<QImage> &stages) {
    const bool isFountain = settings.type == int(SpacePattern::Fountain);
    settings.Limit(isFountain);
    // Raised after Limit, which lets a single colour pass.
    settings.colorCount =
        std::max(settings.colorCount, IsSpacePattern(settings.type) ? kRows[settings.type].fewestColors : 2);
    const QSize size = stages.empty() ? QSize(0, 0) : stages.front().size();
    state.extents = SpaceExtents::Of(size, int(stages.size()), direction);
    if (isFountain) {
        // Needs the extents from above. The drops now take the place of the colour count.
        settings.colorCount = std::max(1, state.extents.b / kPixelsPerDrop);
        settings.size = std::min(settings.size, CFountain::kLongestTrail);
        state.fountain.Reset(state.extents.a * state.extents.b);
        // The first shift moves these pixels into view, so they must be background.
        for (QImage &image : stages) {
            image.fill(PixelOf(settings.colors[0]));
        }
    }
    return PeriodOf(settings, size);
}

void PaintSpacePattern(int type, const SpaceStep &step) {
    // Painters take their measures from the first image, so there has to be one with pixels.
    if (IsSpacePattern(type) && !step.stages.empty() && !step.stages.front().isNull()) {
        kRows[type].paint(step);
    }
}
