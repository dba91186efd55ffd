#pragma once

#include <QtCore/QSet>
#include <QtCore/QVector>
#include <memory>
#include <optional>
#include <vector>

#include "tarvik/model/fixtures/fixture_level_writer.h"
#include "tarvik/model/steps/step_editor.h"
#include "tarvik/model/steps/step_output.h"
#include "tarvik/model/steps/step_recorder.h"

/// Levels of one or more neighbouring fixtures that can be merged in one go.
struct LevelRun {
    int universe = 0, address = 0, count = 0;
    const quint8 *levels = nullptr;
    /// The one fixture's profile when some of its channels are halves of 16-bit pairs; else null.
    const CFixtureProfileData *profile = nullptr;
};

/// One step of a scene: the levels of every fixture that takes part, how long the fade to them lasts and how long the
/// scene stays. Steps come by the thousands: all levels lie in one block, in the order of the writers, and steps with
/// the same fixtures share the list of them.
class CStepRenderer {
public:
    static constexpr int kNewWaitMs = 1000;

    explicit CStepRenderer(CScene &scene, int fade = 0, int wait = kNewWaitMs);
    /// A step that an effect fills: one writer for each of its enabled fixtures.
    CStepRenderer(CScene &scene, int fade, int wait, CEffect &effect);
    /// A copy for the scene; `effect` is the scene's own one that the copy belongs to.
    CStepRenderer(CScene &scene, const CStepRenderer &other, CEffect *effect);
    CStepRenderer(const CStepRenderer &) = delete;
    CStepRenderer &operator=(const CStepRenderer &) = delete;

    int fade, wait;             // ms
    CScene *scene;              // that it belongs to
    CEffect *effect = nullptr;  // that it was made from, owned by the scene; null for a recorded step

    int Duration() const { return fade + wait; }

    // --- Fixtures

    CLevelWriters<CFixtureLevelWriter> Writers() { return {*this, places->list.size()}; }
    CLevelWriters<const CFixtureLevelWriter> Writers() const {
        return {const_cast<CStepRenderer &>(*this), places->list.size()};
    }
    std::optional<CFixtureLevelWriter> FindWriter(const CFixture *fixture);
    std::optional<const CFixtureLevelWriter> FindWriter(const CFixture *fixture) const;
    bool HasSameLevels(const CStepRenderer &other) const;  // for the same fixtures in the same order
    int FindWriterIndex(const CFixture *fixture) const;    // -1 for none
    /// Adds a writer with levels 0, or with `count` given levels. The scene's channels stay as they are.
    CFixtureLevelWriter AddWriter(CFixture &fixture);
    CFixtureLevelWriter AddWriter(CFixture &fixture, const quint8 *levels, int count);
    CFixtureLevelWriter FindOrAddWriter(CFixture &fixture);
    CFixtureLevelWriter InsertWriter(int position, CFixture &fixture);
    void AddMissingFixtures(const std::vector<CFixture *> &fixtures);  // each once; with levels 0
    void RemoveWriter(int position);
    void RemoveFixtures(const QSet<const CFixture *> &leaving);
    /// Takes the other step's places for its own if they are the same. Worth it after a change of many steps.
    void SharePlaces(const CStepRenderer &other);

    // --- Recording what the edit layer or the DMX input holds

    /// The fixtures with edited levels and the edited channels without a fixture, or the selected fixtures. All steps
    /// get those that are new.
    void RecordEditLevels(bool selectedOnly) { CStepRecorder(*this).RecordEditLevels(selectedOnly); }
    /// The channels of a universe that the settings record.
    void RecordFromInput(int universe) { CStepRecorder(*this).RecordFromInput(universe); }

    // --- Rendering

    /// Merges the step into a layer, with the phasing, dimmer and switches of its scene or without them. The scene's
    /// masks lie over it in any case. `morePhasing` is added to that of the scene.
    void Render(Layer &out, bool withScene, int morePhasing = 0) const {
        CStepOutput(*this).Render(out, withScene, morePhasing);
    }
    void RenderTo(Layer &out) const { Render(out, false); }
    /// Takes the current picture of a video first; without one nothing is rendered.
    void RenderMatrix(Layer &out, CMatrixVideoEffect &video, bool withScene, int morePhasing = 0) {
        if (CStepOutput::TakePicture(*this, video)) {
            Render(out, withScene, morePhasing);
        }
    }

    void UpdatePlaces() const;  // before its levels are used, since fixtures may have moved
    /// Calls use(const LevelRun &) for all levels in the order of the writers.
    template <class Use>
    void ForEachRun(Use use) const;

    // --- Setting levels while the step is edited. A fixture that isn't part of the scene joins all of its steps.

    void SetFixtureChannel(CFixture &fixture, const CProfileChannel &channel, quint8 level, bool checkUse) {
        CStepEditor(*this).SetFixtureChannel(fixture, channel, level, checkUse);
    }
    void SetFixtureChannelAt(CFixture &fixture, int channelIndex, quint8 level) {
        CStepEditor(*this).SetFixtureChannelAt(fixture, channelIndex, level);
    }
    void SetFixtureColor(CFixture &fixture, int head, const HeadColor &color, Heads heads) {
        CStepEditor(*this).SetFixtureColor(fixture, head, color, heads);
    }
    void SetFixturePanTilt(CFixture &fixture, const PanTilt &position, Heads heads) {
        CStepEditor(*this).SetFixturePanTilt(fixture, position, heads);
    }
    void SetFixtureHeadPanTilt(CFixture &fixture, int head, const PanTilt &position, Heads heads) {
        CStepEditor(*this).SetFixtureHeadPanTilt(fixture, head, position, heads);
    }
    // The same for all selected fixtures.
    void SetChannelOnSelected(const CProfileChannel &channel, quint8 level) {
        CStepEditor(*this).SetChannelOnSelected(channel, level);
    }
    void SetAllFixturesColor(const HeadColor &color, Heads heads) {
        CStepEditor(*this).SetAllFixturesColor(color, heads);
    }
    void SetAllPanTilt(const PanTilt &position, Heads heads) { CStepEditor(*this).SetAllPanTilt(position, heads); }
    void SetAllHeadPanTilt(int head, const PanTilt &position, Heads heads) {
        CStepEditor(*this).SetAllHeadPanTilt(head, position, heads);
    }

private:
    friend class CFixtureLevelWriter;

    std::vector<LevelPlace> &OwnPlaces();  // to change them
    void ResizeLevels(size_t writer, int count);

    std::shared_ptr<LevelPlaces> places;
    std::vector<quint8> levels;
    mutable int lastFound = -1;  // fixtures are looked up in order
};

template <class Use>
void CStepRenderer::ForEachRun(Use use) const {
    UpdatePlaces();
    const std::vector<LevelPlace> &list = places->list;
    for (size_t i = 0; i < list.size();) {
        const LevelPlace &place = list[i];
        LevelRun run{place.universe, place.address, place.count, levels.data() + place.first, nullptr};
        if (place.hasPairs) {
            run.profile = Writers()[i].Profile();
            ++i;
        } else {
            for (++i; i < list.size() && !list[i].hasPairs && list[i].universe == run.universe &&
                      list[i].address == run.address + run.count;
                 ++i) {
                run.count += list[i].count;
            }
        }
        use(const_cast<const LevelRun &>(run));
    }
}
