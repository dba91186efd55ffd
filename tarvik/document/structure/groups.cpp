/*
 * Creates, fills, swaps and removes fixture groups. A group's index in the list is also the index
 * of its layout in each matrix and in each fixture outside a matrix, so a change to the list of
 * groups has to be matched in those layouts. Fixtures with a matrixId of 0 or more are skipped
 * there, as their matrix holds the layout. The selection of the current group is what gets copied
 * or taken out.
 */
#include "tarvik/document/structure/groups.h"

#include <algorithm>

#include "tarvik/document/show.h"
#include "tarvik/effects/matrix.h"
#include "tarvik/model/fixtures/fixture.h"
#include "tarvik/model/fixtures/group.h"

namespace {

constexpr int kGroupKeys = 12;

}  // namespace

CGroup &CGroups::CreateGroup(const QString &name) {
    ShowContent &content = show.Content();
    const CGroup &source = *content.currentGroup;
    const int sourceIndex = content.groups.IndexOf(&source);
    // The place that the group gets when it is appended at the end. The layouts added below must
    // land at the same index.
    const int index = content.groups.Count();
    auto group = std::make_unique<CGroup>(name);
    group->commonPos = source.commonPos;

    // Every fixture and matrix gets a place in the new group: that of "General", or of the group that it comes from.
    for (CFixture *fixture : qAsConst(content.allFixturesGroup->fixtures)) {
        if (fixture->matrixId < 0) {
            fixture->AddGroupLayout(fixture->GetGroupLayout(0));
        }
    }
    for (CMatrix *matrix : qAsConst(content.allFixturesGroup->matrices)) {
        matrix->AddGroupLayout(matrix->GetGroupLayout(0));
    }

    for (CFixture *fixture : source.selectedFixtures) {
        if (fixture->matrixId < 0) {
            fixture->SetGroupLayout(index, fixture->GetGroupLayout(sourceIndex));
            group->AddFixture(*fixture);
            continue;
        }
        // One selected cell brings its whole matrix.
        const CMatrix *matrix = group->fixtures.contains(fixture) ? nullptr : source.FindMatrix(fixture->matrixId);
        // Null when an earlier cell has already brought the matrix in, so its cells aren't gone
        // through again.
        if (matrix) {
            for (const CMatrix::Entry &cell : matrix->fixtures) {
                group->AddFixture(*cell.fixture);
            }
        }
    }
    for (CMatrix *matrix : source.selectedMatrices) {
        matrix->SetGroupLayout(index, matrix->GetGroupLayout(sourceIndex));
        group->AddMatrix(*matrix);
    }
    group->SortFixtures();  // as it comes back from the file
    group->selectedFixtures = source.selectedFixtures;
    group->selectedMatrices = source.selectedMatrices;

    // Index 3 gives F4, and index 12 starts over with F1. If another group has the key, the new
    // one goes without a shortcut.
    const QString key = QStringLiteral("F%1").arg(index % kGroupKeys + 1);
    if (std::none_of(content.groups.begin(), content.groups.end(),
                     [&key](const auto &other) { return other->triggers.shortCut == key; })) {
        group->triggers.SetShortCut(key);
    }
    content.currentGroup = content.groups.Append(std::move(group));
    return *content.currentGroup;
}

void CGroups::AddSelectionToGroup(int index) {
    ShowContent &content = show.Content();
    CGroup *group = content.groups.At(index);
    const CGroup &source = *content.currentGroup;
    if (index < 1 || !group || group == &source) {
        return;
    }
    const int sourceIndex = content.groups.IndexOf(&source);
    // A copy from before anything is added: it tells what was there already while the group grows
    // below.
    const QSet<CFixture *> members(group->fixtures.begin(), group->fixtures.end());
    // Only what is new there is selected.
    for (CFixture *member : members) {
        member->SelectAllCells(false);
    }
    group->selectedFixtures.clear();
    group->selectedMatrices.clear();
    for (CFixture *fixture : source.selectedFixtures) {
        if (members.contains(fixture)) {
            continue;
        }
        group->selectedFixtures.append(fixture);
        // A fixture of a matrix is only selected here. For the selected matrices,
        // AddMatrixWithFixtures brings the fixtures in below.
        if (fixture->matrixId < 0) {
            fixture->SetGroupLayout(index, fixture->GetGroupLayout(sourceIndex));
            group->AddFixture(*fixture);
        }
    }
    for (CMatrix *matrix : source.selectedMatrices) {
        // A matrix that was there before keeps its layout in the group and isn't selected, but
        // still goes through AddMatrixWithFixtures.
        if (!group->matrices.contains(matrix)) {
            matrix->SetGroupLayout(index, matrix->GetGroupLayout(sourceIndex));
            group->selectedMatrices.append(matrix);
        }
        group->AddMatrixWithFixtures(*matrix);
    }
    group->SortFixtures();  // as it comes back from the file
    group->StoreCells();
    content.currentGroup = group;
}

void CGroups::RemoveSelectionFromGroup() {
    CGroup &group = *show.Content().currentGroup;
    if (&group == show.Content().allFixturesGroup) {
        return;
    }
    // Worked out before anything is removed, because it depends on the selection that the removal
    // changes.
    const QVector<CFixture *> leaving = group.SelectionWithWholeMatrices();
    group.RemoveFixtures({leaving.begin(), leaving.end()});
    // Needs RemoveMatrix to take the matrix out of selectedMatrices as well, or the loop would not
    // end.
    while (!group.selectedMatrices.isEmpty()) {
        group.RemoveMatrix(*group.selectedMatrices.last());
    }
}

void CGroups::SwapGroups(int a, int b) {
    ShowContent &content = show.Content();
    const int first = std::min(a, b), second = std::max(a, b);
    if (first < 1 || first == second || !content.groups.IsValid(second)) {
        return;
    }
    // The higher index is taken first, so the lower one still fits; inserting goes the other way
    // round. With 2 and 5, taking 5 leaves 2 in place, and filling 2 makes 5 the right place
    // again.
    std::unique_ptr<CGroup> later = content.groups.Take(second), earlier = content.groups.Take(first);
    content.groups.Insert(first, std::move(later));
    content.groups.Insert(second, std::move(earlier));
    for (const auto &fixture : content.fixtures) {
        if (fixture->matrixId < 0) {
            fixture->SwapGroupLayouts(a, b);
        }
    }
    for (const auto &matrix : content.matrices) {
        matrix->SwapGroupLayouts(a, b);
    }
}

void CGroups::RemoveGroup(int index) {
    ShowContent &content = show.Content();
    const CGroup *group = content.groups.At(index);
    if (index < 1 || !group) {
        return;
    }
    if (content.currentGroup == group) {
        // Has to happen before Take, whose result isn't kept: the group is destroyed there.
        content.currentGroup = content.allFixturesGroup;
    }
    content.groups.Take(index);
    // The groups behind the removed one have moved up, so the layouts have to close the same gap:
    // what was group 4 is now 3 when 2 goes.
    for (CFixture *fixture : qAsConst(content.allFixturesGroup->fixtures)) {
        if (fixture->matrixId < 0) {
            fixture->RemoveGroupLayout(index);
        }
    }
    for (CMatrix *matrix : qAsConst(content.allFixturesGroup->matrices)) {
        matrix->RemoveGroupLayout(index);
    }
}
