/*
 * Fades the levels of one scene from `from` towards `target` by a fixed share and writes them into
 * `out`, where other scenes may have left theirs. Merge() hands each run of a step to MergeRun,
 * which splits it by the fixture's fade table into plain channels and pairs of 16 bits; a step
 * without writers goes to MergeToBlack. Masks come last and replace what is there. Universes are
 * checked against `out` alone, so `from` and `target` need at least as many.
 */
#include "tarvik/model/scenes/scene_merge.h"

#include <algorithm>

#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/scenes/scene.h"

CSceneMerge::CSceneMerge(const CScene &scene, float part, const Layer &from, const Layer &target, Layer &out)
    : scene(scene), part(double(part)), replaces(scene.priority != 0), from(from), target(target), out(out) {}

void CSceneMerge::Merge(const CStepRenderer &step) {
    if (step.Writers().empty()) {
        MergeToBlack();
    } else {
        step.ForEachRun([this](const LevelRun &run) { MergeRun(run); });
    }
    MergeMasks();
}

void CSceneMerge::Write(quint8 &level, int value) const {
    if (replaces || level < value) {
        level = quint8(value);
    }
}

void CSceneMerge::MergeRun(const LevelRun &run) {
    if (size_t(run.universe) >= out.size()) {
        return;
    }
    // A run that reaches past the end of its universe is cut there, as the levels of a layer end
    // there too.
    const int count = std::min(run.count, kUniverseChannels - run.address);
    if (!run.profile) {
        MergeChannels(run.universe, run.address, count);
        return;
    }
    const std::vector<qint16> &fades = run.profile->FadeTable();
    const int end = std::min(count, int(fades.size()));
    for (int i = 0; i < end;) {
        const int first = i;
        while (i < end && fades[size_t(i)] == CFixtureProfileData::kSingle) {
            ++i;
        }
        if (i > first) {
            MergeChannels(run.universe, run.address + first, i - first);
            continue;
        }
        // The offset of the fine channel, counted from the start of the run. With two kSingle
        // entries and then a 3, channels 0 and 1 are merged together, then 2 and 3 as a pair.
        // Other negative entries are passed over.
        const int fine = fades[size_t(i)];
        if (fine >= 0 && run.address + fine < kUniverseChannels) {
            MergePair(run.universe, run.address + i, run.address + fine);
        }
        ++i;
    }
}

void CSceneMerge::MergeChannels(int universe, int address, int count) {
    const quint8 *start = from[size_t(universe)].data() + address;
    const quint8 *end = target[size_t(universe)].data() + address;
    const quint8 *active = scene.active.Marks(universe).data() + address;
    const quint8 *forced = scene.forced.Marks(universe).data() + address;
    quint8 *levels = out[size_t(universe)].data() + address;

    // Results of their own, and one kind of work for each loop: the compiler then takes many channels at once.
    Levels faded;
    for (int i = 0; i < count; ++i) {
        faded[size_t(i)] = quint8(Fade(start[i], end[i]));
    }
    for (int i = 0; i < count; ++i) {
        const quint8 level = forced[i] ? end[i] : faded[size_t(i)];
        // A floor of 0 lets std::max change nothing, so the scene replaces. A fade from 100 to 200
        // at 0.25 gives 125; where 150 is there already, priority 0 keeps 150. A forced channel is
        // 200 at once.
        const quint8 lowest = replaces ? quint8(0) : levels[i];
        faded[size_t(i)] = forced[i] ? level : active[i] ? std::max(level, lowest) : levels[i];
    }
    std::copy_n(faded.begin(), count, levels);
}

/// Coarse and fine half fade as one value of 16 bits. The coarse channel's marks count for both.
void CSceneMerge::MergePair(int universe, int coarse, int fine) {
    const Levels &start = from[size_t(universe)], &end = target[size_t(universe)];
    Levels &levels = out[size_t(universe)];
    const size_t high = size_t(coarse), low = size_t(fine);
    if (scene.forced.Test(universe, coarse)) {
        levels[high] = end[high];
        levels[low] = end[low];
    } else if (scene.active.Test(universe, coarse)) {
        // Halfway from 10/0 to 11/0 is 2688, so 10/128; halves faded on their own would give 10/0.
        // The value is complete before the first write, as `from` may be `out`.
        const int value = Fade(start[high] * 256 + start[low], end[high] * 256 + end[low]);
        Write(levels[high], value / 256);
        Write(levels[low], value % 256);
    }
}

void CSceneMerge::MergeToBlack() {
    for (const int universe : scene.active.Universes()) {
        if (size_t(universe) >= out.size()) {
            continue;
        }
        const Levels &active = scene.active.Marks(universe), &forced = scene.forced.Marks(universe);
        const Levels &start = from[size_t(universe)];
        for (size_t i = 0; i < active.size(); ++i) {
            if (forced[i]) {
                out[size_t(universe)][i] = target[size_t(universe)][i];
            } else if (active[i] && start[i]) {
                // 200 at a part of 0.75 gives 50. A channel that starts at 0 has nothing to fade
                // and leaves `out` as it is.
                Write(out[size_t(universe)][i], Fade(start[i], 0));
            }
        }
    }
}

/// They lie over what the other scenes show there, however high that is, and so they come and go.
void CSceneMerge::MergeMasks() {
    for (const Mask *mask : scene.masks) {
        for (const Mask::Channel &channel : mask->channels) {
            const size_t universe = size_t(channel.universe), address = size_t(channel.address);
            if (universe >= out.size()) {
                continue;
            }
            const int end = target[universe][address];
            const bool isForced = scene.forced.Test(channel.universe, channel.address);
            // Not through Write(): even with priority 0, a fade from 240 to 40 at 0.5 puts 140
            // over a 255.
            out[universe][address] = quint8(isForced ? end : Fade(from[universe][address], end));
        }
    }
}
