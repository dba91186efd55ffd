#pragma once

#include <functional>

#include "common/effects/curve_generator.h"
#include "common/profiles/profile.h"
#include "common/profiles/profile_tables.h"
#include "grelmo/effects/steps/curve_effect.h"
#include "grelmo/effects/steps/pan_tilt_effect.h"

/// Works out what a preset effect sends to each of its fixtures, for an editor's preview and for making steps. It owns
/// the effect, and copies of the profiles.
class CEffectRuntime {
public:
    struct Fixture : PresetFixture {
        const ProfileTables *profile = nullptr;  ///< valid until the next SetEffect or UpdateFixtures
    };
    /// Takes a level for a sample of the cycle. The channel counts within the fixture's universe; a fine one is the low
    /// byte of the channel before it.
    using LevelSink = std::function<void(int sample, int channel, quint8 level, bool isFine)>;

    /// Null takes the effect away. Nothing is generated yet.
    void SetEffect(std::unique_ptr<CPresetEffect> newEffect, const CMatrixLayout &layout);
    /// After the effect's fixtures have changed. A curve effect without an active entry gets new ones.
    void UpdateFixtures(const CMatrixLayout &layout);

    CPresetEffect *Effect() const { return effect.get(); }
    /// Null when the effect is of the other kind.
    CCurveEffect *Curve() const { return dynamic_cast<CCurveEffect *>(effect.get()); }
    CPanTiltEffect *PanTilt() const { return dynamic_cast<CPanTiltEffect *>(effect.get()); }
    /// Matrix after matrix.
    const std::vector<Fixture> &Fixtures() const { return fixtures; }

    /// After a change of the effect. Of the curves only those that are active or selected are computed.
    void Generate();
    /// Of one cycle; 0 before Generate and without fixtures.
    int SampleCount() const { return sampleCount; }

    /// One byte for each sample; `fine` only for an entry of 16 bits.
    void GetCurveLevels(int entry, int fixture, QByteArray &coarse, QByteArray &fine) const;
    /// Pan and tilt, 0 to 65535.
    QPoint GetPosition(int fixture, int sample) const;
    /// All that the fixture gets in a cycle.
    void ForEachLevel(int fixture, const LevelSink &sink) const;
    /// The same as GetPosition, so far (0 to 1) on the way to the next sample.
    QPoint GetPositionBetween(int fixture, int sample, double fraction) const;
    /// Writes what all fixtures get at that moment.
    void Show(int sample, double fraction, CUniverseStore &store) const;

private:
    struct ProfileData {
        explicit ProfileData(const CProfile &source);

        CProfile profile;
        ProfileTables tables;  ///< points into the profile
    };

    void ShowCurve(const CurveEntry &entry, int sample, double fraction, CUniverseStore &store) const;
    void ForEachCurveLevel(int fixture, const LevelSink &sink) const;
    void ForEachPositionLevel(int fixture, const LevelSink &sink) const;

    std::unique_ptr<CPresetEffect> effect;
    OwnedList<ProfileData> profiles;
    std::vector<Fixture> fixtures;
    CCurveGenerator curveGenerator;
    CPanTiltShapeGenerator shapeGenerator;
    QVector<QPoint> positions;  ///< of the first fixture, by sample
    int sampleCount = 0;
};
