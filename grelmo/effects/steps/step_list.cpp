#include "grelmo/effects/steps/step_list.h"

#include <QtCore/QSet>

#include "common/base/erase_if.h"
#include "grelmo/effects/steps/effect_runtime.h"
#include "grelmo/effects/steps/preset_steps.h"
#include "grelmo/project/output/universe_store.h"

std::vector<CEffectStep *> CStepList::All() const {
    std::vector<CEffectStep *> all;
    for (const auto &step : steps) {
        all.push_back(step.get());
    }
    return all;
}

qint64 CStepList::StartOf(int index) const {
    qint64 time = 0;
    for (int i = 0; i < index; ++i) {
        time += qint64(steps.At(i)->fade) + steps.At(i)->wait;
    }
    return time;
}

std::vector<int> CStepList::RowStarts() const {
    std::vector<int> starts;
    for (int i = 0; i < steps.Count(); ++i) {
        if (i == 0 || !steps.At(i)->group || steps.At(i)->group != steps.At(i - 1)->group) {
            starts.push_back(i);
        }
    }
    return starts;
}

int CStepList::GetRowIndex(int row) const {
    const std::vector<int> starts = RowStarts();
    return row >= 0 && row < int(starts.size()) ? starts[size_t(row)] : -1;
}

int CStepList::GetStepIndex(const CEffectStep *step) const {
    const std::vector<int> starts = RowStarts();
    return int(std::upper_bound(starts.begin(), starts.end(), steps.IndexOf(step)) - starts.begin()) - 1;
}

int CStepList::IndexAfterRow(int row) const {
    if (GetRowIndex(row) < 0) {
        return 0;
    }
    const int next = GetRowIndex(row + 1);
    return next < 0 ? steps.Count() : next;
}

void CStepList::SelectRow(int row) {
    const int first = GetRowIndex(row);
    const int end = IndexAfterRow(row);
    current = steps.At(first);
    const QSet<CEffectStep *> before(selected.begin(), selected.end());
    selected.clear();
    for (int i = 0; i < steps.Count(); ++i) {
        if ((i >= first && i < end) || before.contains(steps.At(i))) {
            selected.push_back(steps.At(i));
        }
    }
}

void CStepList::ClearSelection() {
    selected.clear();
    current = nullptr;
}

void CStepList::RemoveSelectedSteps() {
    for (const CEffectStep *step : std::exchange(selected, {})) {
        current = current == step ? nullptr : current;
        previous = previous == step ? nullptr : previous;
        steps.Take(steps.IndexOf(step));
    }
    EraseIf(presets, [this](const auto &preset) {
        return std::none_of(steps.begin(), steps.end(), [&](const auto &step) { return step->group == preset.get(); });
    });
}

void CStepList::SetSelectedLevel(const QVector<PresetFixture> &fixtures, int channel, quint8 level) {
    QVector<StepLevel> levels;
    for (const PresetFixture &fixture : fixtures) {
        if (IsChannel(fixture.universe, fixture.address + channel)) {
            levels.append({fixture.universe, fixture.address + channel, 0});
        }
    }
    // Two of them may have the same address.
    std::sort(levels.begin(), levels.end(), IsBefore);
    levels.erase(std::unique(levels.begin(), levels.end(), std::not_fn(IsBefore)), levels.end());
    for (const auto &step : steps) {
        step->AddMissingLevels(levels);
    }
    for (StepLevel &entry : levels) {
        entry.level = level;
    }
    for (CEffectStep *step : selected) {
        step->SetLevels(levels);
    }
}

void CStepList::PaintSelectedSteps(const QRect &rect, const QBrush &brush, const QImage &shape, QSize pictureSize) {
    for (CEffectStep *step : selected) {
        step->DrawShape(rect, brush, shape, pictureSize);
    }
}

CStepList CStepList::CopySelectedSteps() const {
    CStepList copy;
    copy.InsertCopies(0, selected);
    return copy;
}

CEffectStep *CStepList::NewStep(int row, const CEffectStep *model) {
    current = steps.Insert(IndexAfterRow(row),
                           std::make_unique<CEffectStep>(model && !model->group ? *model : CEffectStep()));
    return current;
}

void CStepList::PasteSteps(int row, const CStepList &source) {
    if (CEffectStep *last = InsertCopies(IndexAfterRow(row), source.All())) {
        current = last;
    }
}

CEffectStep *CStepList::InsertCopies(int index, const std::vector<CEffectStep *> &models) {
    CEffectStep *copy = nullptr;
    const CPresetEffect *modelGroup = nullptr;
    CPresetEffect *group = nullptr;
    for (const CEffectStep *model : models) {
        if (model->group != std::exchange(modelGroup, model->group)) {
            group = modelGroup ? presets.emplace_back(modelGroup->Clone()).get() : nullptr;
        }
        copy = steps.Insert(index++, std::make_unique<CEffectStep>(*model, group));
    }
    return copy;
}

void CStepList::InsertPresetSteps(const CEffectRuntime &runtime, int index, const CEffectStep &model) {
    const std::vector<CEffectStep> made = MakePresetSteps(runtime);
    if (made.empty()) {
        return;
    }
    CPresetEffect *group = presets.emplace_back(runtime.Effect()->Clone()).get();
    // Fixtures are chosen by the rectangles alone, and files hold no shape for them.
    group->selection.shape = SelectionAreas::kNoShape;
    const QVector<StepLevel> byHand = model.LevelsByHand();
    for (const CEffectStep &step : made) {
        CEffectStep &added = *steps.Insert(index++, std::make_unique<CEffectStep>(step, group));
        added.image = model.image;
        added.AddMissingLevels(byHand);
    }
}

void CStepList::Clear() {
    *this = CStepList();
}

void CStepList::ClearLevels(CUniverseStore &store) const {
    // The steps of a group all have the same channels.
    for (const int index : RowStarts()) {
        steps.At(index)->ClearLevels(store);
    }
}

void CStepList::ForgetMatrixInGroups(int index, const CMatrixLayout &layout) {
    for (const auto &preset : presets) {
        preset->selection.ForgetMatrix(index, layout);
        if (index >= 0 && index < preset->fixtures.size()) {
            preset->fixtures.remove(index);
        }
    }
}

void CStepList::MoveLevelsOfSteps(const LevelMoves &moves) {
    for (const auto &step : steps) {
        step->MoveLevels(moves);
    }
}

void CStepList::FollowMatrices(const LayoutChange &change) {
    for (const auto &step : steps) {
        step->image = change.Carry(step->image);
    }
    for (const auto &preset : presets) {
        preset->selection.Follow(change.cells);
        preset->selection.UpdateGeometry(change.layout);
        if (change.cells.matrix >= 0) {
            RemakeGroup(*preset, change.layout);
        }
    }
}

/// As it will be when the project is opened.
void CStepList::RemakeGroup(CPresetEffect &preset, const CMatrixLayout &layout) {
    preset.fixtures = FixturesInSelection(preset.selection, layout);
    CEffectRuntime runtime;
    runtime.SetEffect(preset.Clone(), layout);
    runtime.Generate();
    const std::vector<CEffectStep> made = MakePresetSteps(runtime);
    size_t next = 0;
    for (const auto &step : steps) {
        if (step->group == &preset && next < made.size()) {
            step->ReplacePresetLevels(made[next++].Levels());
        }
    }
}
