/*
 * Works out what an effect drives. The profile gives a list of units, each named by one channel,
 * and these become the fixtures and cells of the effect. BindEffect clears the old binding and
 * then goes one of two ways: through a matrix, which is chosen before it is asked whether it
 * accepts the effect, or through the fixtures of the selection. Both ways rely on
 * EffectAppliesToFixture and on the same list of units. SelectCells goes in the opposite direction
 * and sets the selectedCells of the fixtures from a bound effect, while the other methods only
 * read them.
 */
#include "tarvik/document/playing/effect_binding.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/effects/kinds/curve_effect.h"
#include "tarvik/effects/kinds/matrix_color_effect.h"
#include "tarvik/effects/kinds/preset_effect.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"

namespace {

using Units = std::vector<const CProfileChannel *>;

/// What a colour effect with that channel setting drives as one unit, each named by one of its channels.
Units GetColorUnits(const ProfileTables &tables, int target) {
    Units units;
    if (target == CColorEffect::ColorHeads) {
        for (const ColorHead &head : tables.heads) {
            // A head counts once, however many colours it mixes: with three entries in color it
            // still gives a single unit, named by the first.
            units.push_back(head.color[0].channel);
        }
    } else if (target == CColorEffect::Dimmers) {
        for (const DimmerChannel &dimmer : tables.dimmers) {
            units.push_back(dimmer.channel);
        }
    } else if (target == CColorEffect::ColorDimmers) {
        units.assign(tables.colorDimmers.begin(), tables.colorDimmers.end());
    } else {
        for (const ChannelSlot &slot : tables.others) {
            units.push_back(slot.channel);
        }
    }
    return units;
}

// The choice goes by the kind of effect: colour effects follow their channel setting, pan/tilt
// effects get one unit per pair, and the rest get every channel of the mode. Without a mode the
// list is empty, which callers take as nothing to drive. The pointers lead into the profile and
// must not outlive it.
Units GetUnits(const CEffect &effect, const CFixtureProfileData &profile) {
    if (effect.IsColorEffect()) {
        return GetColorUnits(profile.tables, static_cast<const CColorEffect &>(effect).channel);
    }
    Units units;
    if (effect.IsPanTiltEffect()) {
        for (const PanTiltPair &pair : profile.tables.pairs) {
            units.push_back(pair.pans.front().channel);
        }
    } else if (const CProfileChannelList *mode = profile.Mode()) {
        for (const auto &channel : *mode) {
            units.push_back(channel.get());
        }
    }
    return units;
}

/// For effects that drive units of their own kind: colours and positions.
bool HasUsedUnit(const CEffect &effect, const CFixture &fixture) {
    const Units units = GetUnits(effect, *fixture.profile);
    // With a single beam there are no cells to tell apart, so having a unit at all is enough. With
    // more beams the fixture must also use at least one of the units.
    if (units.empty() || fixture.profile->GetBeamCount() <= 1) {
        return !units.empty();
    }
    return std::any_of(units.begin(), units.end(),
                       [&fixture](const CProfileChannel *unit) { return fixture.UsesChannel(*unit); });
}

bool SuitsCurves(CCurveEffect &curves, const CFixture &fixture) {
    const CProfileChannelList *mode = fixture.profile->Mode();
    if (!mode) {
        return false;
    }
    // A collecting effect adopts the profile of the first fixture it is asked about, so this test
    // can change the effect and its result depends on the order of the fixtures. Later fixtures
    // suit it when they have the same profile or share at least one channel type with it.
    if (curves.collectsProfile) {
        if (!curves.collectedProfile) {
            curves.collectedProfile = fixture.profile;
        }
        const CFixtureProfileData &collected = *curves.collectedProfile;
        return &collected == fixture.profile || std::any_of(mode->begin(), mode->end(), [&](const auto &channel) {
            return collected.GetChannelOfType(channel->type, 0) != nullptr;
        });
    }
    // One active curve whose channel type occurs in the mode is enough; inactive entries don't
    // count.
    return std::any_of(curves.channels.begin(), curves.channels.end(), [mode](const CurveEntry &entry) {
        return entry.active && std::any_of(mode->begin(), mode->end(), [&entry](const auto &channel) {
                   return channel->type == entry.channelType;
               });
    });
}

bool SuitsPresets(const CPresetEffect &effect, const CFixture &fixture) {
    const std::vector<ChannelSlot> &others = fixture.profile->tables.others;
    return std::any_of(others.begin(), others.end(), [&effect](const ChannelSlot &slot) {
        // The index says which entry of the effect is tried against the slot. Channels and presets
        // are separate lists, so each gets its own loop, and one match in either settles it.
        for (int i = 0; i < int(effect.channels.size()); ++i) {
            if (effect.AppliesToChannel(*slot.channel, i)) {
                return true;
            }
        }
        for (int i = 0; i < int(effect.presets.size()); ++i) {
            for (const auto &preset : slot.channel->presets) {
                if (effect.AppliesToPreset(*preset, *slot.channel, i)) {
                    return true;
                }
            }
        }
        return false;
    });
}

}  // namespace

void CEffectBinding::SelectCells(const CEffect &effect) const {
    QHash<CFixture *, std::vector<int>> bound;
    for (const EffectCell &cell : effect.cells) {
        // The head is checked against the present number of cells, because the fixture may have
        // fewer of them than when the effect was bound.
        if (cell.enabled && cell.fixture && cell.head >= 0 && cell.head < cell.fixture->selectedCells.size()) {
            cell.fixture->selectedCells[cell.head] = true;
            bound[cell.fixture].push_back(cell.head);
        }
    }
    // What drives several cells is named by the first of them, which needn't have been selected.
    for (auto i = bound.cbegin(); !effect.Matrix() && i != bound.cend(); ++i) {
        CFixture &fixture = *i.key();
        const Units units = GetUnits(effect, *fixture.profile);
        for (const CProfileChannel *unit : units) {
            bool &first = fixture.selectedCells[FirstCell(*unit)];
            // The exchange clears the cell as a trial, and only for a multi-beam unit whose cell
            // was set. UsesChannel then answers for the selection without that cell.
            if (!unit->multiBeam || !std::exchange(first, false)) {
                continue;
            }
            std::vector<int> cells;
            for (const CProfileChannel *other : units) {
                if (fixture.UsesChannel(*other)) {
                    cells.push_back(FirstCell(*other));
                }
            }
            // The cell stays cleared only if the remaining selection leads to the same bound cells
            // and isn't empty. Say 0 and 4 were bound: if clearing 0 leaves only 4, the lists
            // differ and 0 is selected again.
            first = cells != *i || !fixture.selectedCells.contains(true);
        }
    }
}

void CEffectBinding::BindEffect(CEffect &effect) {
    effect.ClearFixtures();
    // Pan/tilt effects are bound by selection even if they hold a matrix. Other effects that
    // aren't matrix effects use theirs only while the current group is a matrix selection.
    const bool onMatrix = effect.Matrix() && !effect.IsPanTiltEffect() &&
                          (effect.IsMatrixEffect() || show.Content().currentGroup->IsMatrixSelection());
    if (onMatrix) {
        ChooseMatrix(effect);
        // A matrix that doesn't accept the effect leaves it without fixtures and cells, as they
        // were cleared above.
        if (MatrixAcceptsEffect(effect, *effect.Matrix())) {
            BindMatrix(effect);
        }
    } else {
        effect.ReleaseMatrix();
        BindSelection(effect);
    }
    // The runtime works with cells of its own for the effect it holds, so they are rebuilt after
    // each new binding, also after one that found nothing.
    if (&effect == show.effectRuntime.Effect()) {
        show.effectRuntime.RebuildCells();
    }
}

void CEffectBinding::BindSelection(CEffect &effect) {
    for (CFixture *fixture : show.selection.Fixtures()) {
        if (!EffectAppliesToFixture(effect, *fixture)) {
            continue;
        }
        effect.fixtures.push_back({fixture, true});
        if (fixture->profile->GetBeamCount() <= 1) {
            effect.cells.push_back({fixture, 0, true});
            continue;
        }
        // The cell is the first one of the unit, so a unit that spans several selected cells is
        // still entered once.
        for (const CProfileChannel *unit : GetUnits(effect, *fixture->profile)) {
            if (fixture->UsesChannel(*unit)) {
                effect.cells.push_back({fixture, FirstCell(*unit), true});
            }
        }
    }
}

/// An effect that was bound before may hold a matrix of the cells that were selected then.
void CEffectBinding::ChooseMatrix(CEffect &effect) {
    CMatrix *whole = effect.Matrix();
    // Starting from the original rather than from the effect's own matrix lets a new selection
    // reach cells that the earlier one left out. If no matrix with that id is found, the effect's
    // own one serves as the whole.
    if (effect.OwnsMatrix()) {
        if (CMatrix *original = show.Content().allFixturesGroup->FindMatrix(whole->id)) {
            whole = original;
        }
    }
    std::unique_ptr<CMatrix> selected;
    if (effect.IsMatrixEffect() && static_cast<const CMatrixColorEffect &>(effect).appliesToSelection) {
        selected = whole->CreateSelectionMatrix();
    }
    if (selected) {
        // The new matrix is built from the whole one before SetMatrix replaces what the effect
        // held. When none could be made, the whole matrix is used.
        effect.SetMatrix(std::move(selected));
    } else if (whole != effect.Matrix() || !effect.OwnsMatrix()) {
        effect.SetMatrix(whole);  // also the same one: it may have another size by now
    }
}

void CEffectBinding::BindMatrix(CEffect &effect) {
    const CMatrix &matrix = *effect.Matrix();
    if (!matrix.profile) {
        return;
    }
    // Both lists are laid out by place and not by fixture: 4 columns and 2 rows give 8 fixture
    // places, and those without a fixture keep an empty entry. A negative product becomes 0
    // instead of a huge size.
    effect.fixtures.assign(size_t(std::max(matrix.columns * matrix.rows, 0)), {});
    effect.cells.assign(size_t(std::max(matrix.width * matrix.height, 0)), {});
    const Units units = GetUnits(effect, *matrix.profile);
    for (int i = 0; i < int(matrix.fixtures.size()); ++i) {
        CFixture *fixture = matrix.fixtures[size_t(i)].fixture;
        const bool selected = fixture->selectedCells.contains(true);
        // As size_t a negative index turns into a very large number, so the one comparison below
        // rejects places on either side of the matrix.
        const size_t place = size_t(matrix.FixtureCellIndex(i));
        if (place < effect.fixtures.size()) {
            effect.fixtures[place] = {fixture, selected};
        }
        for (const CProfileChannel *unit : units) {
            const size_t cell = size_t(matrix.GetChannelCell(i, *unit));
            if (cell < effect.cells.size()) {
                // Cells that aren't selected are entered too, but disabled, so that the grid keeps
                // its shape.
                effect.cells[cell] = {fixture, FirstCell(*unit), selected && fixture->UsesChannel(*unit)};
            }
        }
    }
}

// The effect isn't const because the test for curves may store a profile in it. Matrix kinds also
// need a fixture that belongs to a matrix, which a matrixId of 0 or more tells.
bool CEffectBinding::EffectAppliesToFixture(CEffect &effect, const CFixture &fixture) const {
    if (!fixture.profile) {
        return false;
    }
    switch (effect.Type()) {
        case EffectType::None:
            return false;
        case EffectType::Curve:
            return SuitsCurves(static_cast<CCurveEffect &>(effect), fixture);
        case EffectType::Preset:
            return SuitsPresets(static_cast<const CPresetEffect &>(effect), fixture);
        case EffectType::Gradient:
        case EffectType::Rgb:
        case EffectType::PanTilt:
            return HasUsedUnit(effect, fixture);
        case EffectType::MatrixAnimation:
        case EffectType::MatrixGif:
        case EffectType::MatrixMedia:
        case EffectType::MatrixText:
        case EffectType::MatrixVideo:
            return fixture.matrixId >= 0 && HasUsedUnit(effect, fixture);
    }
    return false;
}

bool CEffectBinding::MatrixAcceptsEffect(CEffect &effect, const CMatrix &matrix) const {
    // Fixtures without a selected cell are passed over before the effect is asked, so a collecting
    // curve effect can't adopt the profile of one of them.
    return std::any_of(matrix.fixtures.begin(), matrix.fixtures.end(), [&](const CMatrix::Entry &entry) {
        return entry.fixture->selectedCells.contains(true) && EffectAppliesToFixture(effect, *entry.fixture);
    });
}
