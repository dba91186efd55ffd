/*
 * Sums up what the selected fixtures can do and sets the selection from outside, from an effect or
 * from a saved show. The summary is rebuilt from the profiles of the current group's selection,
 * while the two methods that set a selection write to the group of all fixtures.
 */
#include "tarvik/document/structure/selection.h"

#include <QtCore/QScopedValueRollback>

#include "tarvik/document/show.h"
#include "tarvik/effects/effect.h"
#include "tarvik/model/access.h"
#include "tarvik/model/desk.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/fixture_profile_data.h"
#include "tarvik/model/fixtures/group.h"
#include "tarvik/model/scenes/scene.h"

namespace {

// Narrows the `all` flags and widens the `any` flags by one profile, so the caller has to set the
// `all` flags to true before the first call. Two different colour models turn colorMode to 0, and
// it stays 0 whatever follows.
void AddProfile(SelectionInfo &info, const ProfileTables &tables) {
    const bool cellColor = !tables.heads.empty();
    const bool panTilt = !tables.pairs.empty();
    info.allCellColor &= cellColor;
    info.allMasterColor &= cellColor && !tables.sharedHeads.empty();
    info.allPanTilt &= panTilt;
    info.allMasterPanTilt &= panTilt && !tables.sharedPairs.empty();
    info.anyCellColor |= cellColor;
    info.anyPanTilt |= panTilt;
    info.anyDimmer |= !tables.dimmers.empty();
    info.anyMasterDimmer |= !tables.sharedDimmers.empty();
    info.anyColorDimmer |= !tables.colorDimmers.empty();
    info.anyWhite |= cellColor && tables.headsHaveWhite;
    info.anyFineColor |= cellColor && tables.heads16Bit;
    info.anyFinePanTilt |= panTilt && tables.pairs16Bit;
    if (cellColor && int(tables.colorModel) != info.colorMode) {
        info.colorMode = 0;
    }
}

}  // namespace

const QVector<CFixture *> &CSelection::Fixtures() const {
    // Static, so that the returned reference stays valid when there is no current group.
    static const QVector<CFixture *> none;
    const CGroup *group = show.Content().currentGroup;
    return group ? group->selectedFixtures : none;
}

void CSelection::UpdateSelectionInfo() {
    SelectionInfo &info = show.Content().selectionInfo;
    info = {};
    const CFixtureProfileData *previous = nullptr;
    for (const CFixture *fixture : Fixtures()) {
        CFixtureProfileData *profile = fixture->profile;
        // Skips a run of fixtures with the same profile: twenty alike in a row are compared with
        // the known profiles once.
        if (std::exchange(previous, profile) == profile) {
            continue;
        }
        const bool known = std::any_of(info.profiles.begin(), info.profiles.end(),
                                       [profile](const auto *other) { return other->IsSameKind(*profile); });
        if (!known) {
            info.profiles.append(profile);
        }
    }
    // Without a profile the summary keeps its reset values; otherwise the `all` flags would be
    // true for an empty selection.
    if (info.profiles.isEmpty()) {
        return;
    }
    info.allCellColor = info.allMasterColor = info.allPanTilt = info.allMasterPanTilt = true;
    info.colorMode = int(info.profiles.first()->tables.colorModel);
    for (const CFixtureProfileData *profile : qAsConst(info.profiles)) {
        AddProfile(info, profile->tables);
    }
}

void CSelection::OnSelectionChanged() {
    UpdateSelectionInfo();
    const CScene *scene = show.Content().editScene;
    if (scene && scene->IsEffectScene()) {
        show.layers.ClearSceneEditLevels();
        show.edit.LoadEffectSceneLevels();
    }
    // Set while the views are told and put back to its former value on return, so a call made
    // while it is already true leaves it true.
    const QScopedValueRollback<bool> busy(show.editBusy, true);
    GetDesk().ViewsOutdated(View::Selection);
}

void CSelection::SelectEffectFixtures(const CEffect &effect) {
    CGroup &group = *show.Content().allFixturesGroup;
    group.selectedFixtures.clear();
    group.selectedMatrices.clear();
    // Cells of every fixture are cleared first, since those left selected from before would be
    // taken for cells of the effect below.
    for (CFixture *fixture : qAsConst(group.fixtures)) {
        fixture->SelectAllCells(false);
    }
    show.effectBinding.SelectCells(effect);
    for (const EffectCell &cell : effect.cells) {
        if (cell.fixture && cell.fixture->selectedCells.contains(true)) {
            group.Select(*cell.fixture);
        }
    }
}

void CSelection::RestoreSaved() {
    const ShowContent &content = show.Content();
    CGroup &group = *content.allFixturesGroup;
    group.selectedFixtures = content.restoreSelFixtures;
    group.selectedMatrices = content.restoreSelItems;
    // Follows the two lists, as the cells belong to the selection just put back.
    group.RestoreCells();
    UpdateSelectionInfo();
}
