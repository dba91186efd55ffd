#pragma once

#include "grelmo/effects/2d_effect.h"
#include "grelmo/effects/steps/step_list.h"

/// Plays its steps in a loop: it fades their pictures into its image, and their levels straight into the project's
/// universes. The list may be edited while it plays.
class CStepEffect : public C2DEffect, public CStepList {
public:
    CStepEffect() : C2DEffect(EffectType::Steps) {}
    CStepEffect(const CStepEffect &other) : C2DEffect(other), CStepList(other) {}

    EffectIcon Icon() const override;
    void InitName() override;
    /// Begins with the first step, faded in already.
    void Init(const EffectArea &area) override;
    /// Only makes its image anew; it stands where it stood.
    void InitPicture(const EffectArea &area) { C2DEffect::Init(area); }
    void Play(int elapsedMs) override;
    void Step() override;
    /// Puts the channels of all steps to 0.
    void Stop() override;
    bool CanStepOnBeat() const override { return true; }
    bool IsStepEffect() const override { return true; }
    /// Also while it waits for a beat: others may have cleared its channels.
    bool IsTimeDriven() const override { return true; }
    void ForgetMatrix(int index, const CMatrixLayout &layout) override { ForgetMatrixInGroups(index, layout); }
    void FollowLayout(const LayoutChange &change) override { FollowMatrices(change); }
    void MoveLevels(const LevelMoves &moves) override { MoveLevelsOfSteps(moves); }
    void Load(CProjectXml &file) override;
    void Save(CProjectXml &file) const override;

    /// Moves the clock and shows its moment. True when another step has begun.
    bool Advance(int elapsedMs);
    /// Puts the clock so many ms into a step; to the end of its fade when that lies outside the step, and to the first
    /// step when there is no such step.
    void SetPosition(int index, int offsetMs);
    /// Milliseconds of the cycle, on the grid of the steps.
    qint64 DisplayTime() const;

private:
    /// A step's picture at the size of the effect.
    class CScaledPicture {
    public:
        const QImage &Of(const QImage &picture, const QSize &size);

    private:
        qint64 key = 0;
        QImage scaled;
    };

    void MoveClock(int elapsedMs);
    bool WaitsForBeat() const;
    CEffectStep *FollowingStep() const;
    void PassOverSteps();
    void StartNextFade();
    /// After a change of the current step: what its channels fade from.
    void CaptureStartLevels();
    void FadeLevels(float progress);
    void ShowMoment();
    /// With the current step faded in so far, 0 to 1.
    void Show(float progress);

    qint64 timeInStep = 0;
    int spareHundredths = 0;          ///< of a millisecond, that the clock has gone beyond it
    std::vector<quint8> startLevels;  ///< of the current step's channels
    CScaledPicture previousPicture, currentPicture;
};
