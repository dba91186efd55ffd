/*
 * Moves a scene from the fixtures of one show to those of the open one. Effects come first: an
 * effect stays only if everything it refers to has an equal counterpart, a twin, on the same
 * channels; otherwise it is taken out and its steps remain as plain levels. Then the levels of all
 * steps are moved by universe and address alone, whatever fixture is there now. The old fixtures
 * are read throughout, so they must outlive the call.
 */
#include "tarvik/document/scene_binder.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/scenes/scene.h"

void CSceneBinder::Bind(CScene &scene) const {
    // Runs backwards, because Take closes the gap and would make a forward loop skip the effect
    // that moves up.
    for (int i = scene.effects.Count() - 1; i >= 0; --i) {
        const CEffect *effect = scene.effects.At(i);
        if (BindEffect(*scene.effects.At(i))) {
            continue;
        }
        // Steps refer to their effect by plain pointer, so they must let go of it before it leaves
        // the list.
        for (const auto &step : scene.steps) {
            if (step->effect == effect) {
                step->effect = nullptr;
            }
        }
        scene.effects.Take(i);
    }
    for (const auto &step : scene.steps) {
        BindStep(*step);
    }
    scene.ComputeDuration();
}

CFixture *CSceneBinder::PatchedAt(int universe, int address) const {
    const ShowContent &content = show.Content();
    return content.IsChannel(universe, address) ? content.addressFixtures[size_t(universe)][size_t(address)] : nullptr;
}

CFixture *CSceneBinder::TwinOf(const CFixture *fixture) const {
    CFixture *twin = PatchedAt(fixture->Universe(), fixture->Address());
    // The start address is compared as well, since a fixture that covers this channel may begin at
    // a lower one.
    const bool same = twin && twin->Address() == fixture->Address() && twin->profile && fixture->profile &&
                      twin->profile->fixtPath == fixture->profile->fixtPath &&
                      twin->ChannelCount() == fixture->ChannelCount() &&
                      twin->selectedCells.size() == fixture->selectedCells.size();
    return same ? twin : nullptr;
}

CMatrix *CSceneBinder::TwinOf(const CMatrix &matrix) const {
    // The matrix is looked up through the twin of its first fixture, so one without fixtures has
    // no twin. Size and every fixture, in the same order, must then match too.
    const CFixture *first = matrix.fixtures.empty() ? nullptr : TwinOf(matrix.fixtures.front().fixture);
    CMatrix *twin =
        first && first->matrixId >= 0 ? show.Content().allFixturesGroup->FindMatrix(first->matrixId) : nullptr;
    const bool same =
        twin && twin->columns == matrix.columns && twin->rows == matrix.rows &&
        std::equal(twin->fixtures.begin(), twin->fixtures.end(), matrix.fixtures.begin(), matrix.fixtures.end(),
                   [this](const auto &own, const auto &other) { return own.fixture == TwinOf(other.fixture); });
    return same ? twin : nullptr;
}

bool CSceneBinder::HasTwins(const CEffect &effect) const {
    const auto hasTwin = [this](const auto &entry) { return !entry.fixture || TwinOf(entry.fixture); };
    const auto allHave = [&hasTwin](const auto &list) { return std::all_of(list.begin(), list.end(), hasTwin); };
    const CMatrix *matrix = effect.Matrix();
    // An effect's own matrix moves along with it and needs twins only for its fixtures; a shared
    // one must exist as a whole in the open show.
    return allHave(effect.fixtures) && allHave(effect.cells) &&
           (!matrix || (effect.OwnsMatrix() ? allHave(matrix->fixtures) : TwinOf(*matrix) != nullptr));
}

/// False when the open show lacks a fixture of the effect. Its steps then go on as recorded ones.
bool CSceneBinder::BindEffect(CEffect &effect) const {
    // Everything is checked before the first pointer changes, so a refused effect is left
    // untouched.
    if (!HasTwins(effect)) {
        return false;
    }
    const auto bindAll = [this](auto &list) {
        for (auto &entry : list) {
            if (entry.fixture) {
                entry.fixture = TwinOf(entry.fixture);
            }
        }
    };
    bindAll(effect.fixtures);
    bindAll(effect.cells);
    CMatrix *matrix = effect.Matrix();
    if (!matrix) {
        return true;
    }
    if (!effect.OwnsMatrix()) {
        effect.SetMatrix(TwinOf(*matrix));
        return true;
    }
    bindAll(matrix->fixtures);
    matrix->profile = matrix->fixtures.empty() ? nullptr : matrix->fixtures.front().fixture->profile;
    return true;
}

void CSceneBinder::BindStep(CStepRenderer &step) const {
    struct Channel {
        int universe, address;
        quint8 level;
    };
    // The levels are copied out with absolute channels first, because removing the writers
    // discards them.
    std::vector<Channel> channels;
    for (const CFixtureLevelWriter &writer : step.Writers()) {
        for (int i = 0; i < writer.Count(); ++i) {
            channels.push_back({writer.Fixture().Universe(), writer.Fixture().Address() + i, writer.Level(i)});
        }
    }
    while (!step.Writers().empty()) {
        step.RemoveWriter(int(step.Writers().size()) - 1);
    }
    for (const Channel &channel : channels) {
        // One old fixture may be spread over several new ones. Channel 12 goes to offset 2 of a
        // fixture that starts at 10; a channel without an owner loses its level.
        if (CFixture *fixture = show.patch.GetOwner(channel.universe, channel.address)) {
            step.FindOrAddWriter(*fixture).StoreLevel(channel.address - fixture->Address(), channel.level);
        }
    }
}
