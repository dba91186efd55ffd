/*
 * Manages which fixtures and matrices belong to a group, which are selected, and the sub-groups
 * and preset window settings that hang on them. `fixtures` and `fixtureCells` run in parallel, so
 * adding, removing and sorting must treat both alike. The group lists the selected fixtures, but
 * their selected cells live in the fixtures themselves; StoreView() and the sub-groups take copies
 * of them. As the lists hold plain pointers, a fixture that leaves is also taken out of the
 * selection and the sub-groups.
 */
#include "tarvik/model/group.h"

#include <algorithm>
#include <numeric>

#include "common/base/erase_if.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixture.h"
#include "tarvik/model/fixture_profile_data.h"

namespace {

CellSelection AllCells(CFixture *fixture) {
    return {fixture, QVector<bool>(fixture->selectedCells.size(), true)};
}

// Asks for the same number of cells too, so that callers can compare both lists index by index. An
// entry made when the fixture had another number of cells isn't found.
const CellSelection *FindCells(const std::vector<CellSelection> &list, const CellSelection &like) {
    const auto found = std::find_if(list.begin(), list.end(), [&](const CellSelection &entry) {
        return entry.fixture == like.fixture && entry.cells.size() == like.cells.size();
    });
    return found == list.end() ? nullptr : &*found;
}

// `cells` must be at least as long as `others`. Cells 1, 1, 0 include 1, 0, 0 but not 0, 0, 1.
bool Includes(const QVector<bool> &cells, const QVector<bool> &others) {
    for (int i = 0; i < others.size(); ++i)
        if (others[i] && !cells[i])
            return false;
    return true;
}

}  // namespace

// --- CSubGroup

CSubGroup::CSubGroup() : color(GetDesk().state.newColors.group) {
    triggers.Init(false, false, false, false);
}

bool CSubGroup::Equals(const CSubGroup &other) const {
    // Looking up one side is enough when the sizes agree, provided that no sub-group lists a
    // fixture twice.
    return fixtures.size() == other.fixtures.size() &&
           std::all_of(other.fixtures.begin(), other.fixtures.end(), [this](const CellSelection &entry) {
               const CellSelection *own = FindCells(fixtures, entry);
               return own && own->cells == entry.cells;
           });
}

bool CSubGroup::Contains(const CSubGroup &other) const {
    return other.fixtures.size() <= fixtures.size() &&
           std::all_of(other.fixtures.begin(), other.fixtures.end(), [this](const CellSelection &entry) {
               const CellSelection *own = FindCells(fixtures, entry);
               return own && Includes(own->cells, entry.cells);
           });
}

// --- CGroup: fixtures and matrices

CGroup::CGroup(const QString &name) : name(name), backColor(GetDesk().state.newColors.groupView) {
    triggers.Init(false, false, false, false);
}

// Doesn't look for duplicates, so a fixture added twice is listed twice. The group starts with the
// cells that are selected at this moment.
void CGroup::AddFixture(CFixture &fixture) {
    fixtures.append(&fixture);
    fixtureCells.append(fixture.selectedCells);
}

void CGroup::RemoveFixture(CFixture &fixture, bool fromMatrix) {
    const int index = fixtures.indexOf(&fixture);
    // A fixture that isn't in this group keeps its matrix as well, even with `fromMatrix`.
    if (index < 0)
        return;
    if (fromMatrix && fixture.matrixId >= 0)
        LeaveMatrix(fixture);
    selectedFixtures.removeAll(&fixture);
    // A sub-group that loses its last fixture stays in the list, empty.
    for (const auto &subGroup : subGroups)
        EraseIf(subGroup->fixtures, [&](const CellSelection &entry) { return entry.fixture == &fixture; });
    fixtures.remove(index);
    fixtureCells.remove(index);
}

void CGroup::LeaveMatrix(const CFixture &fixture) {
    for (CMatrix *matrix : qAsConst(matrices)) {
        const auto holdsFixture = [&](const CMatrix::Entry &entry) { return entry.fixture == &fixture; };
        // The id alone isn't enough: the matrix must really hold the fixture.
        if (matrix->id != fixture.matrixId ||
            std::none_of(matrix->fixtures.begin(), matrix->fixtures.end(), holdsFixture))
            continue;
        matrix->RemoveFixture(&fixture);
        // The emptied matrix remains in `matrices` too, until RemoveMatrix() takes it out of all
        // three lists.
        if (matrix->fixtures.empty())
            emptiedMatrices.append(matrix);
        return;
    }
}

void CGroup::AddMatrix(CMatrix &matrix) {
    matrices.append(&matrix);
}

void CGroup::RemoveMatrix(CMatrix &matrix) {
    matrices.removeAll(&matrix);
    selectedMatrices.removeAll(&matrix);
    emptiedMatrices.removeAll(&matrix);
}

// Sorts indexes instead of the fixtures, so that the cells can follow in the same order. Places
// (1, 20), (0, 5) and (0, 1) give the order 2, 1, 0. `selectedFixtures` keeps its own order.
void CGroup::SortFixtures() {
    std::vector<int> order(size_t(fixtures.size()));
    std::iota(order.begin(), order.end(), 0);
    const auto place = [this](int index) {
        return std::make_pair(fixtures[index]->Universe(), fixtures[index]->Address());
    };
    std::stable_sort(order.begin(), order.end(), [&](int a, int b) { return place(a) < place(b); });

    // Both lists are filled in place, so the old order must be read from copies.
    const QVector<CFixture *> oldFixtures = fixtures;
    const QVector<QVector<bool>> oldCells = fixtureCells;
    for (int i = 0; i < oldFixtures.size(); ++i) {
        fixtures[i] = oldFixtures[order[size_t(i)]];
        fixtureCells[i] = oldCells[order[size_t(i)]];
    }
}

// The name, the triggers and the settings of the view stay as they are.
void CGroup::Clear() {
    for (auto *list : {&selectedFixtures, &fixtures})
        list->clear();
    for (auto *list : {&selectedMatrices, &emptiedMatrices, &matrices})
        list->clear();
    fixtureCells.clear();
    subGroups.Clear();
    presetConfigs.clear();
}

CFixture *CGroup::FindFixture(int id) const {
    const auto found =
        std::find_if(fixtures.begin(), fixtures.end(), [id](CFixture *fixture) { return fixture->id == id; });
    return found == fixtures.end() ? nullptr : *found;
}

CMatrix *CGroup::FindMatrix(int id) const {
    const auto found =
        std::find_if(matrices.begin(), matrices.end(), [id](CMatrix *matrix) { return matrix->id == id; });
    return found == matrices.end() ? nullptr : *found;
}

bool CGroup::UsesProfile(const CFixtureProfileData *profile) const {
    return std::any_of(fixtures.begin(), fixtures.end(),
                       [=](CFixture *fixture) { return fixture->profile == profile; });
}

bool CGroup::HasWhiteHeads() const {
    return std::any_of(fixtures.begin(), fixtures.end(),
                       [](CFixture *fixture) { return fixture->profile && fixture->profile->tables.headsHaveWhite; });
}

// Goes by the highest end and fills no gaps: 10 channels from 0 and 5 from 30 give 35. The result
// isn't limited to the size of a universe, and fixtures outside this group aren't seen.
int CGroup::NextFreeAddress(int universe) const {
    int next = 0;
    for (const CFixture *fixture : fixtures)
        if (fixture->Universe() == universe)
            next = std::max(next, fixture->Address() + fixture->ChannelCount());
    return next;
}

// Counts up to the highest universe, with unused ones between: fixtures in 0 and 3 give 4. An
// empty group gives 1.
int CGroup::UsedUniverseCount() const {
    int last = 0;
    for (const CFixture *fixture : fixtures)
        last = std::max(last, fixture->Universe());
    return last + 1;
}

// --- Selection

void CGroup::Select(CFixture &fixture) {
    if (!selectedFixtures.contains(&fixture))
        selectedFixtures.append(&fixture);
    // Several fixtures of one matrix add it once. The cells of the fixture aren't touched.
    CMatrix *matrix = fixture.matrixId < 0 ? nullptr : FindMatrix(fixture.matrixId);
    if (matrix && !selectedMatrices.contains(matrix))
        selectedMatrices.append(matrix);
}

bool CGroup::AreSelectedFixturesInMatrix() const {
    return std::all_of(selectedFixtures.begin(), selectedFixtures.end(),
                       [](CFixture *fixture) { return fixture->matrixId >= 0; });
}

bool CGroup::IsMatrixSelection() const {
    // The test for a matrix is needed because the second condition also holds when no fixture is
    // selected.
    return !selectedMatrices.isEmpty() && AreSelectedFixturesInMatrix();
}

bool CGroup::IsSelection(const std::vector<CellSelection> &cells) const {
    // Fixtures that are selected but not listed in `cells` don't matter: with A and B selected,
    // the exact cells of A alone give true. So does an empty list, as long as something is
    // selected.
    return !selectedFixtures.isEmpty() && std::all_of(cells.begin(), cells.end(), [this](const CellSelection &entry) {
        return selectedFixtures.contains(entry.fixture) && entry.fixture->selectedCells == entry.cells;
    });
}

void CGroup::StoreView(int groupIndex, const QPoint &newScroll, const QRect &crop,
                       const std::vector<GroupLayout> &fixtureLayouts, const std::vector<GroupLayout> &matrixLayouts) {
    scroll = newScroll;
    cropRect = crop;
    // With `commonPos` the layout goes to slot 0, the one of the first group, so moving items here
    // moves them there too.
    const int slot = commonPos && groupIndex > 0 ? 0 : groupIndex;
    for (int i = 0; i < fixtures.size(); ++i) {
        fixtureCells[i] = fixtures[i]->selectedCells;
        // Fixtures in a matrix keep their layout, yet they need their entry in `fixtureLayouts`,
        // as both lists share the index.
        if (fixtures[i]->matrixId < 0 && size_t(i) < fixtureLayouts.size())
            fixtures[i]->SetGroupLayout(slot, fixtureLayouts[size_t(i)]);
    }
    for (int i = 0; i < matrices.size() && size_t(i) < matrixLayouts.size(); ++i)
        matrices[i]->SetGroupLayout(slot, matrixLayouts[size_t(i)]);
}

// --- Sub-groups

CSubGroup *CGroup::NewSubGroup(const QVector<CFixture *> &withAllCells) {
    auto subGroup = std::make_unique<CSubGroup>();
    for (CFixture *fixture : withAllCells)
        subGroup->fixtures.push_back(AllCells(fixture));
    // The candidate is built first because Equals() compares whole sub-groups; one that exists
    // already is dropped on return.
    return HasEqualSubGroup(*subGroup) ? nullptr : subGroups.Append(std::move(subGroup));
}

CSubGroup *CGroup::NewSubGroupFromSelection() {
    if (selectedFixtures.isEmpty())
        return nullptr;
    auto subGroup = std::make_unique<CSubGroup>();
    // Copies the cells, so a later change of the selection leaves the sub-group as it is.
    for (CFixture *fixture : qAsConst(selectedFixtures))
        subGroup->fixtures.push_back({fixture, fixture->selectedCells});
    return subGroups.Append(std::move(subGroup));
}

bool CGroup::HasEqualSubGroup(const CSubGroup &subGroup) const {
    return std::any_of(subGroups.begin(), subGroups.end(), [&](const auto &own) { return own->Equals(subGroup); });
}

bool CGroup::RemoveSubGroup(int index) {
    return subGroups.Take(index) != nullptr;
}

void CGroup::PlaceSubGroup(int index, int columns, bool restart) {
    CSubGroup *subGroup = subGroups.At(index);
    if (!subGroup)
        return;
    std::vector<const GridButton *> places;
    // The sub-group's own button is among the places that PlaceButton() gets.
    for (const auto &other : subGroups)
        places.push_back(&other->place);
    PlaceButton(subGroup->place, places, columns, restart);
}

// --- Presets window

PresetConfig *CGroup::GetPresetConfig(const CFixtureProfileData *profile, int channel, int channelIndexType) {
    if (!profile)
        return nullptr;
    auto entry = std::find_if(presetConfigs.begin(), presetConfigs.end(),
                              [profile](const ProfileConfigs &configs) { return configs.profile == profile; });
    if (entry == presetConfigs.end())
        entry = presetConfigs.insert(entry, {profile, {}});
    for (const auto &config : entry->configs)
        if (config->channel == channel && config->channelIndexType == channelIndexType)
            return config.get();
    // The display fields keep their -1 until something is chosen. The new entry is stored at once,
    // so the next call with the same key finds it.
    auto config = std::make_unique<PresetConfig>();
    config->channel = channel;
    config->channelIndexType = channelIndexType;
    return entry->configs.Append(std::move(config));
}

void CGroup::RemoveProfileConfigs(const CFixtureProfileData *profile) {
    // Entries are found by the profile's address, so they should go when the profile does; another
    // one at the same address would inherit them. Pointers from GetPresetConfig() for this profile
    // end here.
    EraseIf(presetConfigs, [profile](const ProfileConfigs &configs) { return configs.profile == profile; });
}
