#pragma once

#include <QtCore/QVector>

#include "common/base/color_math.h"
#include "common/base/owned_list.h"
#include "tarvik/model/fixtures/channel_marks.h"
#include "tarvik/model/forward.h"
#include "tarvik/model/steps/step_renderer.h"

/// A range of channels that may go on in the next universes, both ends included.
struct ChannelRange {
    int startUniverse = 0, startAddress = 0;
    int endUniverse = 0, endAddress = 0;

    bool operator==(const ChannelRange &other) const {
        return startUniverse == other.startUniverse && startAddress == other.startAddress &&
               endUniverse == other.endUniverse && endAddress == other.endAddress;
    }
};
/// One behind the other.
using ChannelRanges = std::vector<ChannelRange>;

/// The first layer of a scene: its steps, the channels that they control, and the settings that change their levels
/// while they play. What changes the patch, or edits single channels, works on this.
class CSceneLevels {
public:
    CSceneLevels(const CSceneLevels &) = delete;
    CSceneLevels &operator=(const CSceneLevels &) = delete;
    virtual ~CSceneLevels();

    // --- Fixtures in the steps

    /// Every step gets the fixture, with levels 0 where it is new.
    void AddFixtureToSteps(CFixture &fixture);
    /// Every step gets the fixtures of both steps. A null step adds none.
    void SyncStepFixtures(const CStepRenderer *a, const CStepRenderer *b);
    void SyncStepFixtures(const QVector<const CStepRenderer *> &sources);
    /// The fixtures leave the patch: their levels stay as single channels. With `unlinkEffects` the steps forget the
    /// effects that they were made from, and the effects lose the fixtures.
    void UpdateStepFixtures(const QVector<CFixture *> &fixtures, bool unlinkEffects);
    /// The fixtures are new on channels that the steps may hold as single ones: they take over their levels.
    void AdoptChannelRecords(const QVector<CFixture *> &fixtures);
    bool UsesNoFixtureOf(const QVector<CFixture *> &fixtures) const;

    // --- Channels

    void ReleaseChannel(int universe, int address);  // its levels become 0 in every step
    void ReleaseFixtureChannel(const CFixture &fixture, int channelIndex);
    /// Fixtures moved: the marks of their channels move with them, and replace what the scene holds there of single
    /// channels. Blocks may swap or overlap.
    virtual void Repatch(const std::vector<ChannelMove> &moves);
    /// Moves all levels from some channels to others, which repeat them when they are more. Effects become plain steps.
    void OffsetScene(const ChannelRanges &source, const ChannelRanges &target);

    // --- Masks

    void AddMask(const Mask *mask);
    void RemoveMask(const Mask *mask);
    void ApplyMask(const Mask *mask, bool set);  // after the mask changed, for a scene that has it
    void RecomputeChannelActive(int universe, int address);

    // --- Effects that steps were made from

    /// Hands over the effect when no step was made from it; else null.
    std::unique_ptr<CEffect> TakeEffectIfUnused(const CEffect *effect);
    void RemovePresetEffects();
    void ClearSteps();  // and the effects
    /// The video that takes the place of the steps' levels; null for none.
    CMatrixVideoEffect *Video() const;
    /// The next step after this one, or after all those in a row that the same effect made.
    int NextVisibleStep(int stepIndex) const;
    /// How long the effect that made the step repeats its steps; 0 when they play once, like recorded ones.
    static int RunLength(const CStepRenderer &step);

    /// Recomputes the lengths. To be called after steps were added, removed or got other times.
    virtual void ComputeDuration() = 0;

    int speed = 50;    // 0 to 100, 50 is normal
    int dimmer = 50;   // 0 to 100, 50 changes nothing
    int phasing = 0;   // each fixture is that many percent of the steps behind the one before
    int priority = 1;  // 0: the higher level wins; else the scene's levels replace what is there
    bool paused = false, blackOut = false, beamOn = false, liveColor = false;
    Rgbw color;  // of liveColor

    OwnedList<CStepRenderer> steps;
    OwnedList<CEffect> effects;  // an effect scene has one
    QVector<CStepRenderer *> selectedSteps;
    CStepRenderer *currentStep = nullptr;  // its levels are shown

    ChannelMarks active;          // the scene controls the channel
    ChannelMarks forced;          // set while a step renders: the channel takes its level at once, without a fade
    QVector<const Mask *> masks;  // owned by the show

protected:
    CSceneLevels();
};
