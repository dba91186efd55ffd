#pragma once

#include "common/base/owned_list.h"
#include "grelmo/effects/effect_step.h"
#include "grelmo/effects/steps/preset_effect.h"

class CEffectRuntime;

/// The steps of a step effect, or of a clipboard, with the preset effects that made groups of them, and the user's
/// selection. It is edited in rows: a group is one row, and so is every other step.
class CStepList {
public:
    CStepList() = default;
    /// With groups of its own, and with nothing selected.
    CStepList(const CStepList &other) { InsertCopies(0, other.All()); }
    CStepList(CStepList &&) = default;
    CStepList &operator=(CStepList &&) = default;

    const OwnedList<CEffectStep> &Steps() const { return steps; }
    /// The one that is shown, or that was selected or added last; null for none.
    CEffectStep *CurrentStep() const { return current; }
    /// In the order of the list.
    const std::vector<CEffectStep *> &SelectedSteps() const { return selected; }

    /// Milliseconds. The first pass leaves out the first fade.
    qint64 CycleDuration() const { return StartOf(steps.Count()); }
    qint64 FirstPassDuration() const { return steps.IsEmpty() ? 0 : CycleDuration() - steps.At(0)->fade; }

    int GetRowCount() const { return int(RowStarts().size()); }
    /// The index of the row's first step; -1 when there is no such row.
    int GetRowIndex(int row) const;
    CEffectStep *GetRowStep(int row) const { return steps.At(GetRowIndex(row)); }
    /// The row of a step; -1 when it isn't in the list.
    int GetStepIndex(const CEffectStep *step) const;
    /// The index behind the row; 0 when there is no such row.
    int IndexAfterRow(int row) const;

    /// Adds the row to the selection; its first step becomes the current one.
    void SelectRow(int row);
    void ClearSelection();
    /// With the preset effects that lose their steps.
    void RemoveSelectedSteps();
    /// One channel of each fixture, counted from its address. The other steps get these at 0, unless they have them.
    void SetSelectedLevel(const QVector<PresetFixture> &fixtures, int channel, quint8 level);
    /// See CEffectStep::DrawShape.
    void PaintSelectedSteps(const QRect &rect, const QBrush &brush, const QImage &shape, QSize pictureSize);
    CStepList CopySelectedSteps() const;

    /// After the row: a copy of the model, or a blank step for null and for a step of a group.
    CEffectStep *NewStep(int row, const CEffectStep *model);
    void PasteSteps(int row, const CStepList &source);
    /// Inserts what the runtime has generated before the index, as a group with a copy of its effect. The steps also
    /// get the picture of `model`, and its levels by hand where the effect has none.
    void InsertPresetSteps(const CEffectRuntime &runtime, int index, const CEffectStep &model = {});
    void Clear();
    /// The pictures and the groups; these are made anew when the matrices were patched.
    void FollowMatrices(const LayoutChange &change);

protected:
    /// When the step of that index begins to fade, in ms of the cycle.
    qint64 StartOf(int index) const;
    /// Puts every channel of every step to 0.
    void ClearLevels(CUniverseStore &store) const;
    void ForgetMatrixInGroups(int index, const CMatrixLayout &layout);
    void MoveLevelsOfSteps(const LevelMoves &moves);
    /// "VNESteps" below the current element. Of a group only its preset effect is stored, and what was added by hand.
    void LoadSteps(CProjectXml &file);
    void SaveSteps(CProjectXml &file) const;

    CEffectStep *current = nullptr;
    CEffectStep *previous = nullptr;  ///< from which the current one fades in

private:
    std::vector<CEffectStep *> All() const;
    std::vector<int> RowStarts() const;
    /// Returns the last one, or null.
    CEffectStep *InsertCopies(int index, const std::vector<CEffectStep *> &models);
    void LoadGroup(CProjectXml &file, const CEffectStep &model);
    void RemakeGroup(CPresetEffect &preset, const CMatrixLayout &layout);

    OwnedList<CEffectStep> steps;
    std::vector<std::unique_ptr<CPresetEffect>> presets;
    std::vector<CEffectStep *> selected;
};
