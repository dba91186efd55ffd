#pragma once

#include <QtCore/QVector>

#include "grelmo/effects/effect.h"
#include "grelmo/effects/matrix_selection.h"

/// Steps last a multiple of this.
constexpr int kStepGridMs = 40;
/// No step and no cycle lasts longer.
constexpr int kLongestStepMs = 24 * 3600 * 1000;

/// A patched fixture; both count from 0.
struct PresetFixture {
    int universe = 0;
    int address = 0;
};
/// One list for each matrix, in patch order. Matrices at the end may be missing.
using PresetFixtures = QVector<QVector<PresetFixture>>;

PresetFixtures FixturesInSelection(const CMatrixSelection &selection, const CMatrixLayout &layout);

/// The numbers that project files store.
enum class PresetKind { Curve = 3, PanTilt = 4 };

/// A movement of fixtures, from which a step effect makes a group of steps. It is no layer and paints nothing.
class CPresetEffect {
public:
    /// Null for a number that is no kind.
    static std::unique_ptr<CPresetEffect> Make(PresetKind kind);

    explicit CPresetEffect(PresetKind kind) : kind(kind) {}
    CPresetEffect(const CPresetEffect &) = default;
    virtual ~CPresetEffect() = default;

    virtual std::unique_ptr<CPresetEffect> Clone() const = 0;
    virtual EffectIcon Icon() const = 0;
    virtual QString Name() const = 0;
    /// Its attributes and lists on the current element, without the selection.
    virtual void Load(CProjectXml &file);
    virtual void Save(CProjectXml &file) const;

    const PresetKind kind;
    int length = 10000;  ///< ms of one cycle
    int phi = 0;         ///< delay from fixture to fixture, percent of the cycle; curves have their own
    int id = -1;         ///< -1 for none
    /// Where its fixtures are looked for when the project is opened.
    CMatrixSelection selection;
    PresetFixtures fixtures;
};

/// A cycle cut into steps on the grid.
struct StepDivision {
    /// Into so many steps, or fewer where they would be too short; none when even one would.
    static StepDivision Of(int lengthMs, int wanted);
    int TimeOf(int step) const { return stepMs + (step < longerSteps ? kStepGridMs : 0); }

    int count = 0;
    int stepMs = 0;
    int longerSteps = 0;  ///< the first ones take what is left over
};
