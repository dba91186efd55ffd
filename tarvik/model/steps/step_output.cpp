/*
 * Merges a step into an output layer and takes video pictures into a step. Render chooses one of
 * three ways: each fixture from a shifted step when the scene is phased, fixture by fixture when
 * the scene alters levels, or whole runs of channels when it doesn't. The masks of the scene come
 * last in each case.
 */
#include "tarvik/model/steps/step_output.h"

#include <algorithm>

#include "tarvik/effects/kinds/matrix_video_effect.h"
#include "tarvik/model/scenes/scene.h"

namespace {

/// Writes levels into the channels that the scene controls.
void MergeRun(quint8 *out, const quint8 *levels, const quint8 *active, int count, bool replaces) {
    // With 80 in the layer and an active level of 50, replacing gives 50 and merging keeps 80.
    // Inactive channels keep what is there in both cases.
    if (replaces) {
        for (int i = 0; i < count; ++i) {
            out[i] = active[i] ? levels[i] : out[i];
        }
    } else {
        for (int i = 0; i < count; ++i) {
            out[i] = std::max(out[i], active[i] ? levels[i] : quint8(0));
        }
    }
}

}  // namespace

void CStepOutput::Render(Layer &out, bool withScene, int morePhasing) const {
    // The addresses may be out of date after a change of the patch, and all ways below rely on
    // them.
    step.UpdatePlaces();
    const bool changesLevels =
        step.scene->dimmer != 50 || step.scene->blackOut || step.scene->beamOn || step.scene->liveColor;
    const int phasing = step.scene->phasing + morePhasing;
    if (withScene && phasing > 0 && !step.scene->steps.IsEmpty()) {
        WritePhased(out, phasing);
    } else if (withScene && changesLevels) {
        for (const CFixtureLevelWriter &writer : step.Writers()) {
            writer.Write(out, true);
        }
    } else {
        WriteRuns(out);
    }
    WriteMasks(out);
}

/// What CFixtureLevelWriter::Write does while the scene changes no level, for all fixtures at once.
void CStepOutput::WriteRuns(Layer &out) const {
    step.ForEachRun([&](const LevelRun &run) {
        // A run that would pass the end of the universe is cut there.
        const int count = std::min(run.count, kUniverseChannels - run.address);
        // Cleared even if the layer lacks this universe, so no forced levels stay from an earlier
        // pass.
        if (Levels *forced = step.scene->forced.Row(run.universe)) {
            std::fill_n(forced->begin() + run.address, count, 0);
        }
        const Levels *active = step.scene->active.Row(run.universe);
        if (active && size_t(run.universe) < out.size()) {
            MergeRun(out[size_t(run.universe)].data() + run.address, run.levels, active->data() + run.address, count,
                     step.scene->priority != 0);
        }
    });
}

/// Each fixture shows the step that lies so many steps behind that of the fixture before it. Most steps have them in
/// the same order.
void CStepOutput::WritePhased(Layer &out, int phasing) const {
    const int steps = step.scene->steps.Count();
    // With 8 steps and a phasing of 25 the shift is 2, so from step 5 the fixtures show 5, 3, 1,
    // 7. At 10 it rounds down to 0, and at 100 the remainder is 0: all show the same step.
    const int shift = phasing * steps / 100 % steps;
    // A step that isn't in the scene's list gives a negative index and starts at the first.
    int shown = std::max(step.scene->steps.IndexOf(&step), 0);
    for (size_t i = 0; i < step.Writers().size(); ++i) {
        const CStepRenderer &other = *step.scene->steps.At(shown);
        other.UpdatePlaces();
        const CFixture &fixture = step.Writers()[i].Fixture();
        // Tries the same position first, which saves a search for each fixture. A fixture that the
        // other step lacks writes nothing.
        if (i < other.Writers().size() && &other.Writers()[i].Fixture() == &fixture) {
            other.Writers()[i].Write(out, true);
        } else if (const auto writer = other.FindWriter(&fixture)) {
            writer->Write(out, true);
        }
        // Adding steps keeps the number from going below zero before the remainder is taken.
        shown = (shown - shift + steps) % steps;
    }
}

void CStepOutput::WriteMasks(Layer &out) const {
    for (const Mask *mask : step.scene->masks) {
        for (const Mask::Channel &channel : mask->channels) {
            if (size_t(channel.universe) < out.size()) {
                // Replaces the level whatever was merged before, so this has to stay the last
                // stage.
                out[size_t(channel.universe)][size_t(channel.address)] = channel.level;
            }
        }
    }
}

bool CStepOutput::TakePicture(CStepRenderer &step, CMatrixVideoEffect &video) {
    // Looked up only once, as the search would otherwise run for each cell of each picture. Cells
    // whose fixture isn't in the step get -1.
    if (video.cellWriters.empty()) {
        for (const EffectCell &cell : video.cells) {
            video.cellWriters.push_back(step.FindWriterIndex(cell.fixture));
        }
    }

    const QImage frame = video.GetFrameImage();
    if (frame.isNull()) {
        return false;
    }
    const int cells = std::min(int(video.cellWriters.size()), frame.width() * frame.height());
    for (int i = 0; i < cells; ++i) {
        const int writer = video.cellWriters[size_t(i)];
        // The cast also catches the -1 of a missing fixture.
        if (size_t(writer) >= step.Writers().size()) {
            continue;
        }
        // Cells run row by row: in a picture 4 wide, cell 6 takes column 2 of row 1.
        step.Writers()[size_t(writer)].SetCellColor(video, video.cells[size_t(i)].head,
                                                    video.ColorOf(frame.pixel(i % frame.width(), i / frame.width())));
    }
    return true;
}
